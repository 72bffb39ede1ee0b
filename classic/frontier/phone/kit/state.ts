/**
 * The phone's one typed record. The shell makes it at mount and hands it to every screen's factory; panels get the same
 * record, but see only their `PanelContext` of it. Read members when they are used: snapshots, states and screens change
 * or arrive after the factory ran.
 */
import type { PhoneSnapshot } from '../../../frames.ts';
import type { FormationCopy, FormationEditor } from '../../progression/formations/panel.ts';
import type { LaneScreen } from '../lane/panel.ts';
import type { LaneResultScreen } from '../lane/result.ts';
import type { LaneReport } from '../../battles/lane/report.ts';
import type { LaneBattleView } from '../../battles/lane/rules.ts';
import type { LaneCues } from '../lane/sound.ts';
import type { SiegeArchiveRecord } from '../../battles/siege/archive.ts';
import type { SiegeFilm } from '../siege-film/film.ts';
import type { Cost, Notice, WorldTeam } from '../../ground/records.ts';
import type { ArmySummary, PublicAlliance, PublicCommander, PublicMarch, SeatPrivate } from '../../engine/snapshots.ts';
import type { Plot } from '../../numbers/town-plots.ts';
import type { BuildJob } from '../../progression/construction-crews.ts';
import type { exchangeQuote } from '../../progression/hero-mastery/rules.ts';
import type { FactoryBatch } from '../../progression/factory/rules.ts';
import type { AudioHandle } from '../../../quaddle/audio.ts';
import type { AlertsScreen } from '../news/alerts.ts';
import type { AllianceScreen } from '../alliance/alliance.ts';
import type { ArmyScreen } from '../war/army.ts';
import type { BasesScreen } from '../war/bases.ts';
import type { BuildingsScreen } from '../city/buildings.ts';
import type { CityScreen } from '../city/city.ts';
import type { CommandScreen } from '../news/command.ts';
import type { FilmState, PanelContext, PanelExtension } from './context.ts';
import type { DailiesScreen } from '../city/dailies.ts';
import type { DeployScreen } from '../war/deploy.ts';
import type { HeroesScreen } from '../heroes/heroes.ts';
import type { MailboxScreen } from '../news/mailbox.ts';
import type { PlacementRules } from '../city/placement.ts';
import type { PopupScreen } from '../shell/popup.ts';
import type { RalliesScreen } from '../war/rallies.ts';
import type { Panels } from '../shell/registry.ts';
import type { ReportsScreen } from '../news/reports.ts';
import type { SeasonScreen } from '../war/season.ts';
import type { SquadsScreen } from '../heroes/squads.ts';
import type { TradeScreen } from '../heroes/trade.ts';
import type { WorldScreen } from '../war/world.ts';

export type Tab = 'base' | 'world' | 'heroes' | 'alliance' | 'season';
export type Resource = 'food' | 'metal' | 'cores' | 'troops';
export type Mission = 'attack' | 'gather' | 'siege' | 'rally' | 'joinRally' | 'reinforce';

/** A surplus that a building holds ready; embedded mode. */
export interface HarvestBatch {
  resource: Resource;
  amount: number;
}

/** What the main front's server adds to the seat. */
export interface HarvestOffers {
  /** By building. */
  harvest?: Record<string, HarvestBatch>;
  /** Seconds to the building's next batch. */
  harvestWait?: Record<string, number>;
}

/** What every painter of a canvas gets. */
export interface PaintOptions {
  lang: string;
  /** Animation clock, ms. */
  time: number;
  /** The seat's colour. */
  color: string;
  /** Play seconds. */
  gameTime: number;
}

/** A march, or a lane battle, which has no `kind`. */
export type Operation = PublicMarch | LaneBattleView;

/** Anything that runs from one play second to another. */
export interface Job {
  start: number;
  end: number;
}

/** A running job of the seat, with the button that leads to it. */
export interface RunningTask {
  /** Markup. */
  name: string;
  job: Job;
  action: string;
  id: string;
}

/** A dialog to return to, with the subjects that it showed. */
export interface TrailEntry {
  dialog: string;
  hero: string;
  building: string;
  tile: number;
  /** Scroll offset of its content, CSS pixels. */
  top: number;
}

/** Where the player was when a panel sent them away. */
export interface Origin {
  dialog: string;
  tab: Tab;
  trail: TrailEntry[];
  top: number;
  /** Only when the player went to see a place in the city. */
  building?: string;
  hero?: string;
  tile?: number;
}

/** The requested view of the world map; the renderer resolves it. */
export interface PhoneMapCamera {
  /** 1 (whole board) to 8. */
  zoom: number;
  /** Centre in sectors; a sector's middle is its column and row + 0.5. */
  cx: number;
  cy: number;
  /** The player has moved the map. */
  freePan: boolean;
}

export interface CityCamera {
  /** 0.32 to 2.5. */
  zoom: number;
  /** CSS pixels by which the city's centre is off the middle of its free area. */
  panX: number;
  panY: number;
}

/** The building or landmark being placed. */
export interface Placement extends Plot {
  id: string;
  valid: boolean;
  /** Monotonic milliseconds at which the order left; absent while editing. */
  pending?: number;
}

/** The city as it was before a placement. */
export interface PriorCity {
  camera: CityCamera;
  focus: string | null;
  clear: boolean;
}

/** The squad being edited. */
export type Lineup = FormationCopy;

export type ExchangeQuote = NonNullable<ReturnType<typeof exchangeQuote>>;

/** The shard exchange being prepared. */
export interface Swap {
  /** The five-star hero who gives; may be empty. */
  from: string;
  /** A hero, "sparks" or "minutes"; empty when none is chosen. */
  target: string;
  kind: 'hero' | 'sparks' | 'minutes';
  count: number;
  /** The quote under review; it lives for one press. */
  check: ExchangeQuote | null;
}

/** Fingers on the map or the city. */
export interface Gesture {
  /** Midpoint of the first two pointers, client pixels. */
  x: number;
  y: number;
  /** Their distance; 0 with one. */
  d: number;
  /** Too far for a tap. */
  moved: boolean;
  el: HTMLCanvasElement;
  /** The building being placed is in hand. */
  moving: boolean;
  /** From the pointer's cell to the building's. */
  offset: Plot;
}

/** The pointer that steers the lane battle. */
export interface SteeringDrag {
  pointer: number;
  el: Element;
  dir: -1 | 0 | 1;
  /** The aim, a fraction of the road's width. */
  x: number;
  /** Animation-clock time of the last step. */
  at: number;
}

/** Screen rectangles that controls cover, in pixels of the canvas. */
export interface Cover {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/** What the player has chosen and opened; all of it goes with the mount. Times "ms" are monotonic. */
export interface ShellState {
  /** The newest snapshot that shows a seat. */
  v: PhoneSnapshot | null;
  /** The lane battle shown full screen. */
  battle: LaneBattleView | null;
  /** Counts renders: what is worked out once for a render compares it. */
  renders: number;
  /** ms of the last render. */
  lastRender: number;

  // Where the player is.
  tab: Tab;
  /** The open dialog's id; empty when none. */
  dialog: string;
  /** Earlier dialogs, oldest first, at most 16. */
  trail: TrailEntry[];
  /** Scroll offset for the dialog at the next render; null leaves it. */
  returnScroll: number | null;
  /** Where the current excursion began. */
  journalReturn: Origin | null;
  /** Subjects of the building, hero and sector dialogs. */
  building: string;
  hero: string;
  tile: number;

  // Toast and read marks.
  message: string;
  /** ms until which the message shows; 0 when none. */
  until: number;
  /** The last notice shown, as JSON. */
  lastNotice: string;
  /** Play time of the newest report read, and stamp of the last away summary read; −1 when none. */
  readTo: number;
  awayRead: number;
  awayExpanded: boolean;

  // Map and city.
  mapCam: PhoneMapCamera;
  cityCam: CityCamera;
  selectedSeason: number | null;
  mapQuery: string;
  /** Map and city controls are hidden. */
  clearMap: boolean;
  /** The next city frame centres on this plot. */
  centerSite: Plot | null;
  /** The building highlighted in the city. */
  cityFocus: string | null;
  /** The army whose operation the map follows. */
  watching: number | null;
  /** The city changes its light with the campaign's hours, on this device. */
  seasonalLight: boolean;

  // Fingers and steering.
  drag: SteeringDrag | null;
  points: Map<number, { x: number; y: number }>;
  gesture: Gesture | null;
  /** The aim that waits to be sent, and the last one sent. */
  nextX: number | null;
  heldAim: number;
  /** Animation-clock time of the last steering order. */
  lastMove: number;
  /** The player steers; the autopilot is off. */
  manual: boolean;

  // Orders being prepared.
  placement: Placement | null;
  priorCity: PriorCity | null;
  lineup: Lineup | null;
  /** Deployment: army, troops, mission, and the rally to join. */
  selection: number;
  amount: number;
  mission: Mission;
  rallyId: string | null;
  /** Filters of the hero collection and the building catalogue. */
  filter: string;
  catalog: string;
  district: string;
  swap: Swap;
  /** The typed name of a new alliance. */
  draft: string;
  /** The hero greeted after a first recruitment. */
  welcomeId: string | null;
  /** Serial of the last draw shown. */
  lastRecruit: number;

  // Lane battle and siege film.
  laneSound: boolean;
  mix: AudioHandle | null;
  /** What the lane's sounds compare the next snapshot with; theirs alone. */
  lastCue: unknown;
  /** The lane report shown by the result dialog. */
  resultKey: string;
  film: FilmState | null;
  audioOn: boolean;
  replayCache: SiegeArchiveRecord | null;
  /** A recording that was asked for again. */
  missingReplay: string;
  /** ms at which the live siege's time last changed. */
  sampleAt: number;
  /** Sieges that have been opened. */
  seen: Set<string>;
}

/** Resources, costs, heroes and running jobs as every screen shows them. Functions that return text return markup. */
export interface Display {
  player(id: string | null | undefined): PublicCommander | undefined;
  alliance(id: string | null | undefined): PublicAlliance | undefined;
  /** A sector's name, "B4". */
  coords(sector: number): string;
  /** Sectors that a commander holds. */
  holdings(owner: string): number;
  /** A resource's name. */
  resource(key: Resource): string;
  /** A resource's icon and amount; `low` marks a shortage. */
  numeric(key: Resource, count: number | null | undefined, low?: boolean, suffix?: string): string;
  /** The cost line, and what land and laboratory still lack. */
  req(cost: Partial<Cost> | null | undefined): string;
  /** A button that shows only its action's icon. */
  tool(action: string, name: string): string;
  /** A framed portrait with rarity and journey badge. */
  portrait(hero: string): string;
  stars(hero: string): string;
  rarity(hero: string): string;
  tickets(amount: number): string;
  /** "Niv." or "Lv." and the level. */
  level(level: number): string;
  countdown(job: Pick<Job, 'end'>): string;
  /** Construction jobs, one a busy crew. */
  jobs(): BuildJob[];
  builders(): number;
  jobFor(building: string): BuildJob | undefined;
  fullCrew(): boolean;
  /** Every running job, soonest end first. */
  availableTasks(): RunningTask[];
  jobLine(job: Job, name: string): string;
  batchName(batch: FactoryBatch): string;
  /** The seat's marches and lane battles, by army. */
  operations(): Operation[];
  operation(army: number): Operation | undefined;
  /** The hero is in the field. */
  deployed(hero: string): boolean;
  /** The armies that are not blocked and have heroes. */
  teams(): ArmySummary[];
  /** The army's detachment on the main front's world. */
  worldTeam(army: number): WorldTeam | undefined;
  /** The army has an operation or such a detachment. */
  occupied(army: number): boolean;
  /** What a lane battle is fought for. */
  laneName(battle: LaneBattleView): string;
}

/** What waits behind each destination; keys are dialogs and tabs. */
export type ActivityKey =
  | 'fxStock'
  | 'pzVisits'
  | 'ftHome'
  | 'buildings'
  | 'dailies'
  | 'msSeason'
  | 'msBook'
  | 'season'
  | 'trHome'
  | 'spHome'
  | 'lgHome'
  | 'front'
  | 'jointOffer'
  | 'twCommand'
  | 'twDiplomacy'
  | 'twWorld'
  | 'reports'
  | 'twRoom'
  | 'pgClinic'
  | 'pgAid'
  | 'heroes'
  | 'jrBook'
  | 'rvTown';

export type Message = Notice | LaneReport;
/** The away summary, once it can be shown. */
export type AwaySummary = NonNullable<SeatPrivate['lastAway']>;

/** Counted once a render, on first use. */
export interface Activity {
  counts(): Record<ActivityKey, number>;
  /** Destinations with something to do, for the tasks button. */
  mailboxCount(): number;
  /** Reports and lane reports in one list, newest first, duplicates dropped. */
  messages(): Message[];
  /** Reports not read yet; a new away summary counts as one. */
  unread(): number;
  away(): AwaySummary | null;
  /** The away summary has not been read. */
  newAway(): boolean;
  /** Reads this seat's marks from the device. */
  loadReadMarks(): void;
  /** While the reports are open, everything counts as read; the device remembers it. */
  markReportsRead(): void;
}

/** The main front's latest word to the city page; every field may be missing. */
export interface MainFrontContext {
  world?: string;
  /** A test world. */
  scenario?: boolean;
  season?: number;
  week?: number;
  /** 1 to 7. */
  day?: number;
  enemy?: string;
  /** 0 to 100. */
  infection?: number;
  updateVersion?: string;
  alliance?: string;
  announcement?: string;
  admin?: boolean;
  /** A summary waits. */
  pending?: boolean;
  /** The next step that it suggests, and that step's page. */
  next?: string;
  nextTab?: string;
  inventoryCount?: number;
}

/** The furniture around the screens. */
export interface Chrome {
  /** Nothing for 0, "99+" above 99. */
  countBadge(count: number): string;
  noticeDot(on: boolean): string;
  /** A wide row with icon, bold name, small line and count, ending in ›. Name and information are markup. */
  launch(action: string, icon: string, name: string, info?: string, id?: string | number, count?: number): string;
  /** A shortcut over the city; `notice` is a dot, or the number of things that wait. */
  dock(action: string, icon: string, text: string, notice?: boolean | number, id?: string | number): string;
  /** A button that scrolls to the element marked `data-gd-anchor` with that name. */
  jumpTo(anchor: string, text: string): string;
  /** Puts links into one group. */
  shortcuts(markup: string): string;
  /** The links to first steps and directory. */
  guideLinks(): string;
  /** Embedded: a button to a page of the main front. */
  strategic(page: string, icon: string, title: string): string;
  orderLabel(order: Operation): string;
  orderTime(order: Operation): string;
  /** The running operations, under the head. */
  strip(): string;
  /** The menu of the embedded mode. */
  worldMenu(): string;
  mainFront(): MainFrontContext;
}

/** Ways through the phone beyond those of the panels. None renders by itself unless it says so. */
export interface Navigation {
  /** Every dialog's heading by id, the shell's over the panels'; built once a render. */
  headings(): Record<string, string>;
  /** Follows an army's operation; false when there is none. */
  follow(army: number): boolean;
  /** Embedded: hands a page to the main front, and renders. */
  strategicPage(page: string, objective?: boolean): void;
  /** Shows a place of the city and remembers the dialog that asked. */
  showSite(site: Plot | undefined, building: string | null, zoom: number): void;
  /** Ends an excursion where it began. */
  returnToSource(): void;
  /** Removes the topmost layer, and renders. */
  dismissOverlay(): void;
  /** Prepares and opens the deployment dialog for the selected sector. */
  chooseMission(mission: Mission): void;
  /** The open dialog as a place to return to; null when none is open. */
  origin(): Origin | null;
  /** Puts the open dialog on the trail. */
  remember(): void;
}

/** The views of map and city. The camera in use is the map's on the world tab, else the city's. */
export interface Cameras {
  /** Selects a sector of the board and centres the map on it. */
  centerMap(sector: number): void;
  /** The map's zoom after a search or a reset. */
  closeZoom(): number;
  /** Buttons to zoom, recentre and hide the controls, for the world map. */
  cameraTools(): string;
  /** Zooms about a point, in CSS pixels from the canvas's centre; without one, about the view's centre. */
  zoomAt(scale: number, x?: number, y?: number): void;
  /** Moves the view with the fingers, CSS pixels. */
  panBy(dx: number, dy: number): void;
  /** The canvas of map or city. */
  sceneCanvas(): HTMLCanvasElement | null;
  /** Where controls cover the city; measured again only after `forgetCover`. */
  cityOverlays(canvas: HTMLCanvasElement): Cover[];
  forgetCover(): void;
}

/** The core screens, each in its own file. */
export interface Screens {
  city: CityScreen;
  placement: PlacementRules;
  trade: TradeScreen;
  army: ArmyScreen;
  deploy: DeployScreen;
  world: WorldScreen;
  heroes: HeroesScreen;
  squads: SquadsScreen;
  dailies: DailiesScreen;
  buildings: BuildingsScreen;
  bases: BasesScreen;
  rallies: RalliesScreen;
  alliance: AllianceScreen;
  reports: ReportsScreen;
  alerts: AlertsScreen;
  mailbox: MailboxScreen;
  season: SeasonScreen;
  command: CommandScreen;
  popup: PopupScreen;
  lane: LaneScreen;
  laneResult: LaneResultScreen;
  laneCues: LaneCues;
  film: SiegeFilm;
}

export interface Shell extends PanelContext, Display, Activity, Chrome, Navigation, Cameras {
  readonly m: SeatPrivate & HarvestOffers;
  state: ShellState;
  /** The phone is framed by the main front, which owns map, alliance, war and chat. */
  readonly embedded: boolean;
  /** Height of the head, CSS pixels; observed, never measured in a frame. */
  hudHeight(): number;
  /** Head, body, bottom bar and dialog. */
  regions: Record<'top' | 'scroll' | 'nav' | 'modal', HTMLElement>;
  toast: HTMLElement;
  /** The siege film's layer. */
  theater: HTMLElement;
  screens: Screens;
  /** The features' panels by name, for their hooks. */
  panels: Panels;
  /** The same in registry order. */
  extensions: PanelExtension[];
  /** The squad editor, which stands outside the registry. */
  squadEditor: FormationEditor;
  /** Adds a listener on the root; it goes with the mount. */
  listen<K extends keyof HTMLElementEventMap>(
    event: K,
    handler: (event: HTMLElementEventMap[K]) => void,
    options?: AddEventListenerOptions,
  ): void;
}
