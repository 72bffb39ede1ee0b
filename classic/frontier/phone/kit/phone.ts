/**
 * The phone's one record. The shell makes it at mount and hands it to every function that draws a screen or answers a
 * tap. It is plain data: the last snapshot, where the player is, and what he has chosen. Nothing hides in closures, so a
 * reset is a fresh record, and a test can put the phone into any state.
 */
import type { PhoneSnapshot } from '../../../frames.ts';
import type { AudioHandle } from '../../../quaddle/audio.ts';
import type { LaneBattleView } from '../../battles/lane/rules.ts';
import type { SiegeArchiveRecord } from '../../battles/siege/archive.ts';
import type { SiegeCombat } from '../../battles/siege/rules.ts';
import type { Order } from '../../engine/commands.ts';
import type { PublicMarch, SeatPrivate } from '../../engine/snapshots.ts';
import type { Plot } from '../../numbers/town-plots.ts';
import type { Column } from '../lane/controls.ts';
import type { ActivityKey } from '../news/activity.ts';
import type { features } from '../shell/features.ts';

export type Tab = 'base' | 'world' | 'heroes' | 'alliance' | 'season';
export type Resource = 'food' | 'metal' | 'cores' | 'troops';

/** What the phone asks of the page that shows it. */
export type PageCall =
  | { type: 'leavePhone' | 'supply' }
  | { type: 'cityHarvest'; id: string }
  | { type: 'dominion'; tab: string; objective: boolean; target?: string };

// What a feature adds to the phone.

/**
 * A feature's line in the registry, made by its `panel.ts`: what the shell asks for at every render. Whatever a player has
 * to open first stands in `screens.ts` and comes with `screens`.
 */
export interface Feature<Choice = null> {
  /** What the player has chosen in the feature before he touches anything: `phone.chosen.<feature>`. */
  fresh?(): Choice;
  /** Its dialogs' headings as markup, by dialog id. An action of that name opens the dialog. */
  headings?(phone: Phone): Record<string, string>;
  /** Fetches its dialogs: `() => import('./screens.ts')`. */
  screens?(): Promise<Screens>;
}

/** What `screens.ts` exports, each a table by the name that the markup uses. */
export interface Screens {
  /** Bodies by dialog id; only the open one is built. */
  dialogs?: Record<string, (phone: Phone) => string>;
  /** Bodies of the tabs, and of the lane battle that takes their place. */
  tabs?: Partial<Record<Tab | 'battle', (phone: Phone) => string>>;
  /** What buttons do, by their action. */
  taps?: Record<string, Tap>;
  /** What typed text changes, by the field's `data-…` attribute. */
  fields?: Record<string, (phone: Phone, text: string) => void>;
  /** Who paints a canvas, by its `data-art`. */
  canvases?: Record<string, Painter>;
  /** Pictures with which the next screen opens, by the dialog that leads there: they are fetched while it is read. */
  ahead?: Record<string, (phone: Phone) => readonly string[]>;
  /** Those of the fight that a dialog leads to or shows: they stay unpacked while it is open, so that nobody fights in the void. */
  fights?: Record<string, (phone: Phone) => readonly string[]>;
  /** Once a mount: adds the listeners that taps and fields cannot replace, such as for dragging. */
  attach?(phone: Phone): void;
}

/** The screen is drawn again afterwards, unless the tap answers false. */
export type Tap = (phone: Phone, id: string, element: HTMLElement) => void | false;

/** Called for every frame that the canvas shows. */
export type Painter = (phone: Phone, canvas: HTMLCanvasElement, options: PaintOptions) => void;

/** What every painter of a canvas gets. */
export interface PaintOptions {
  lang: string;
  /** Animation clock, ms. */
  time: number;
  /** The seat's colour. */
  color: string;
  /** Play seconds. */
  gameTime: number;
  /** What lies behind a dialog is drawn too: a few times a second while one is open. */
  backdrop: boolean;
}

type ChoiceOf<F> = F extends { fresh?(): infer Choice } ? Choice : null;

/** What the player has chosen, by feature. */
export type Chosen = { [Name in keyof typeof features]: ChoiceOf<(typeof features)[Name]> };

// Records that the phone holds.

/** A surplus that a building holds ready; inside the main front. */
export interface HarvestBatch {
  resource: Resource;
  amount: number;
}

/** The seat, and what the main front's server adds to it. */
interface Seat extends SeatPrivate {
  /** By building. */
  harvest?: Record<string, HarvestBatch>;
  /** Seconds to the building's next batch. */
  harvestWait?: Record<string, number>;
}

/** A march, or a lane battle, which has no `kind`. */
export type Operation = PublicMarch | LaneBattleView;

/** Anything that runs from one play second to another. */
export interface Job {
  start: number;
  end: number;
}

/** A dialog's button: what it does, and to what. */
export interface Opener {
  act: string;
  id: string | undefined;
}

/** A dialog to return to, with the subjects that it showed. */
interface TrailEntry {
  dialog: string;
  hero: string;
  building: string;
  tile: number;
  /** Scroll offset of its content, CSS pixels. */
  top: number;
  /** The button that had the focus, and led on. */
  opener: Opener | null;
}

/** Where the player was when a panel sent them away. */
export interface Origin {
  dialog: string;
  tab: Tab;
  trail: TrailEntry[];
  top: number;
  opener: Opener | null;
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
interface PriorCity {
  camera: CityCamera;
  focus: string | null;
  clear: boolean;
}

/** Fingers on the map or the city. */
interface Gesture {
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
interface SteeringDrag {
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

/** The siege on the screen, live or recorded. */
export interface FilmState {
  /** The rally. */
  id: string;
  replay: boolean;
  paused: boolean;
  rate: 1 | 2 | 0.5;
  /** Seconds into the combat. */
  position: number;
  /** Seconds since it came to its end: what flew then lands, and the smoke clears. */
  after: number;
  /** Monotonic milliseconds of the last advance. */
  last: number;
  data: SiegeCombat | null;
  /** Monotonic milliseconds until which a power just ordered counts as on its way. */
  pending: number;
  finalRequested: boolean;
  /** Its armies can't be drawn yet: a recording stands still, and the bare ground lies over the stage. */
  coming: boolean;
  analysis: boolean;
  /** The analysis as markup, drawn once. */
  chart: string;
  /** Arrivals already shown; one more redraws the film. */
  arrivals: number;
}

/** Something around the control that holds the focus. Another look after a render tells another piece in its place. */
export interface Piece {
  element: Element;
  look: string;
  /** What a button does. */
  action: string | undefined;
}

/** What the page shows since the last render; the next one compares with it. */
export interface Shown {
  /** The markup of each region. */
  markup: Record<'top' | 'scroll' | 'nav' | 'modal' | 'theater', string>;
  /** The first alert at the head. */
  alert: string;
  /** The dialog whose scroll position was last set, once its content was there. */
  dialog: string;
  /** What had the focus when the first dialog opened. */
  opener: Element | null;
  /** What last held the focus, and all around it. */
  held: Piece[];
  /** A control that went out under the focus, and what holds the focus until it can be pressed again. */
  resting: { control: Piece; place: Element } | null;
  /** Since when (ms) a result hides the toast, and the last message that came behind it; null while one sees the toast. */
  veil: { since: number; message: string; at: number } | null;
  /** Where controls cover the city; null after a change. */
  cover: { key: string; canvas: HTMLCanvasElement; boxes: Cover[] } | null;
}

// The record.

/** What the page gives the phone; tests give less. */
export interface Page {
  root: HTMLElement;
  /** Head, body, bottom bar and dialog. */
  regions: Record<'top' | 'scroll' | 'nav' | 'modal', HTMLElement>;
  toast: HTMLElement;
  /** The siege film's layer. */
  theater: HTMLElement;
  /** The main front frames the city, and owns map, alliance, war and chat. */
  embedded: boolean;
  /** Sends an order with exactly the fields that its rule reads, or a call to the page around the phone. */
  send(order: Order | PageCall): void;
  /** Adds a listener on the root; it goes with the mount. */
  listen<K extends keyof HTMLElementEventMap>(
    event: K,
    handler: (event: HTMLElementEventMap[K]) => void,
    options?: AddEventListenerOptions,
  ): void;
}

/** Times "ms" are monotonic. */
export interface Phone extends Page {
  /** The newest snapshot. No screen is asked for anything before the first one has come. */
  v: PhoneSnapshot;
  /** Its seat. */
  readonly m: Seat;
  /** Draws again what has changed. */
  render(): void;
  /** Removes the topmost layer, as the browser's Back does, and draws. */
  dismiss(): void;
  /** Shows the city, and draws: Back leads there from a fight, which goes on by itself. */
  toCity(): void;

  // Where the player is.
  tab: Tab;
  /** The open dialog's id; empty when none. */
  dialog: string;
  /** Earlier dialogs, oldest first, at most 16. */
  trail: TrailEntry[];
  /** Scroll offset for the dialog at the next render; null leaves it. */
  returnScroll: number | null;
  /** The button that gets the focus then. */
  returnFocus: Opener | null;
  /** Where the current excursion began. */
  journalReturn: Origin | null;
  /** Subjects of the building, hero and sector dialogs. */
  building: string;
  hero: string;
  tile: number;
  /** The army whose operation the map follows. */
  watching: number | null;
  /** The tab from which the player went along with that army. */
  setOut: Tab;
  /** The lane battle shown full screen. */
  battle: LaneBattleView | null;

  // What he has chosen.
  chosen: Chosen;
  /** What the next tap would confirm; any other tap empties it. */
  armed: string;
  /** Orders that wait for the host's answer, by feature: the revision that they knew, and until when (ms) they count. */
  asked: Record<string, { revision: number; until: number }>;

  // What one render works out for all its screens.
  /** Every dialog's heading, by id. */
  headings: Record<string, string>;
  /** What waits behind each destination. */
  counts: Record<ActivityKey, number>;
  /** ms of the last render. */
  lastRender: number;
  shown: Shown;

  // Toast and read marks.
  message: string;
  /** ms until which the message shows; 0 when none. */
  until: number;
  /** The last notice shown, as JSON. */
  lastNotice: string;
  /** Play time of the newest report read, and stamp of the last away summary read; −1 when none. */
  readTo: number;
  awayRead: number;

  // Map and city.
  mapCam: PhoneMapCamera;
  cityCam: CityCamera;
  /** The season whose map shows. */
  selectedSeason: number | null;
  /** Map and city controls are hidden. */
  clearMap: boolean;
  /** The next city frame centres on this plot. */
  centerSite: Plot | null;
  /** The building highlighted in the city. */
  cityFocus: string | null;
  /** The city changes its light with the campaign's hours, on this device. */
  seasonalLight: boolean;
  placement: Placement | null;
  priorCity: PriorCity | null;
  /** Height of the head, CSS pixels; observed, never measured in a frame. */
  hudHeight: number;

  // Fingers and steering.
  drag: SteeringDrag | null;
  points: Map<number, { x: number; y: number }>;
  gesture: Gesture | null;
  /** The aim that waits to be sent, and the last one sent. */
  nextX: number | null;
  heldAim: number;
  /**
   * Where a button was last pressed, CSS pixels of the page, when it last sent an order, animation-clock milliseconds, and
   * whether that opens a chest.
   */
  pressed: { x: number; y: number; at: number; chest?: boolean };
  /** Animation-clock time of the last steering order. */
  lastMove: number;
  /** The player steers; the autopilot is off. */
  manual: boolean;
  /** Where the lane battle's column is drawn between two snapshots. */
  column: Column;

  // Lane battle and siege film.
  laneSound: boolean;
  mix: AudioHandle | null;
  /** What the lane's sounds compare the next snapshot with; theirs alone. */
  lastCue: unknown;
  /** The lane report shown by the result dialog. */
  resultKey: string;
  /** Serial of the last draw shown. */
  lastRecruit: number;
  film: FilmState | null;
  audioOn: boolean;
  replayCache: SiegeArchiveRecord | null;
  /** ms at which the live siege's time last changed. */
  sampleAt: number;
  /** Sieges that have been opened. */
  seen: Set<string>;
}
