import type { Order } from '../../engine/commands.ts';
import type { PhoneSnapshot } from '../../../frames.ts';
import type { drawBase } from '../../art/town/renderer.ts';
import type { RallyView } from '../../battles/rally/rules.ts';
import type { SiegeCombat } from '../../battles/siege/rules.ts';
import type { Cost, Label } from '../../ground/records.ts';
import type { ArmySummary, PublicCommander, SeatPrivate } from '../../engine/snapshots.ts';
import type { Plot } from '../../numbers/town-plots.ts';
import type { SortiePanel } from '../../progression/sorties/panel.ts';
import type * as markup from './markup.ts';
import type { Chrome, Lineup, Operation } from './state.ts';

export type Lang = 'fr' | 'en';

/** Anything with a French and an English name. */
export type Named = Pick<Label, 'fr' | 'en'>;

/** What the phone asks of the page that shows it. */
export type PageCall =
  | { type: 'leavePhone' | 'supply' }
  | { type: 'cityHarvest'; id: string }
  | { type: 'dominion'; tab: string; objective: boolean };

/** A building or hero in the catalogues that panels search. */
export interface CatalogEntry {
  id: string;
  label: string;
  status: string;
  fr: string;
  en: string;
}

/**
 * All that a panel sees of the phone. Members are read when used, so a panel always has the current snapshot; a context
 * with more members inherits this one and is never a copy.
 */
export interface PanelContext extends Pick<
  typeof markup,
  'esc' | 'button' | 'row' | 'panel' | 'pair' | 'title' | 'tiny' | 'icon' | 'clock' | 'meter'
> {
  readonly v: PhoneSnapshot;
  readonly m: SeatPrivate;
  lang: Lang;
  root: HTMLElement;
  readonly sound: boolean;
  /** The alliance message being typed. */
  roomDraft: string;
  t(fr: string, en: string): string;
  /** The record's name, escaped. */
  label(record: Named | null | undefined): string;
  /** The record's description, escaped. */
  desc(record: Pick<Label, 'descFr' | 'descEn'> | null | undefined): string;
  /** A button that sends an order; disabled while the link is down or play is paused. */
  control(action: string, text: string, disabled?: boolean, id?: string | number, cls?: string): string;
  /** A wide link to another screen. */
  go(action: string, text: string, id?: string | number): string;
  /** A whole number as the phone's language writes it. */
  n(value: number | null | undefined): string;
  /** A hero's portrait. */
  art(hero: string, cls?: string, ceremony?: boolean): string;
  cost(cost: Partial<Cost> | null | undefined): string;
  can(cost: Partial<Cost> | null | undefined): boolean;
  afford(cost: Partial<Cost> | null | undefined): boolean;
  /** The seat has a march or lane battle of its own. */
  busy(): boolean;
  unavailable(): boolean;
  armyName(army: number, owner?: string): string;
  teamStatus(army: ArmySummary): string;
  readonly sortie: SortiePanel;
  readonly catalogSites: CatalogEntry[];
  readonly catalogHeroes: CatalogEntry[];
  /** An order with exactly the fields that its rule reads, or a call to the page around the phone. */
  send(order: Order | PageCall): void;
  render(): void;
  /** Shows a text for a moment. */
  note(text: string): void;
  /** Opens a dialog over the current one; `rememberSame` keeps a dialog that opens itself again on the way back. */
  open(dialog: string, rememberSame?: boolean): void;
  close(): void;
  back(): void;
  currentDialog(): string;
  scrollTop(): void;
  goto(tab: string, combat?: boolean): void;
  visit(id: string): void;
  focusMap(sector: number): void;
  locateTile(sector: number): void;
  /** Shows a place in the city, and remembers the open dialog for the way back. */
  locateSite(site: Plot): void;
  building(id: string): void;
  hero(id: string): void;
  planAttack(sector: number): void;
  track(army: number): void;
}

/** Names sectors; for the calendar and, with more members, for the contexts below. */
export interface SectorContext extends PanelContext {
  coords(sector: number): string;
}

export interface RecruitmentContext extends SectorContext {
  /** A row that calls a computer ally to guard the headquarters, or to join the rally. */
  supportOrder(ally: PublicCommander, rally?: RallyView | null, compact?: boolean): string;
}

export interface FreightContext extends SectorContext {
  /** Shows the world map, centred on the sector. */
  map(sector: number): void;
}

export interface ProvincesContext extends SectorContext {
  /** Somebody fights for the sector or marches on it. */
  busyTile(sector: number): boolean;
  /** The name of a terrain, as markup. */
  tileName(kind: string): string;
}

export interface LandmarksContext extends PanelContext {
  /** Starts placing a building or landmark in the city. */
  beginPlace(id: string, target?: Plot): void;
}

export interface CityPlansContext extends PanelContext {
  place: LandmarksContext['beginPlace'];
  /** The city renderer. */
  draw: typeof drawBase;
}

export interface AstrolabeContext extends PanelContext {
  locateWonder(): void;
}

export interface SquadContext extends PanelContext {
  /** The army is on a march, in a battle or lent to the main front. */
  occupied(army: number): boolean;
  /** The hero is in the field. */
  deployed(hero: string): boolean;
  /** Heroes that fit into a squad. */
  slots(): number;
  /** The bonuses of a list of heroes; with the rules behind them when `teach` is set. */
  synergy(heroes: string[], teach?: boolean): string;
  /** Adds a listener on the phone's root; it goes with the phone. */
  listen<K extends keyof HTMLElementEventMap>(event: K, handler: (event: HTMLElementEventMap[K]) => void): void;
  /** The squad being edited. */
  draft(): Lineup | null;
}

export interface GuideContext extends PanelContext {
  launch: Chrome['launch'];
  /** Every dialog's heading by id. */
  headings(): Record<string, string>;
  operations(): Operation[];
  /** The armies that could leave. */
  teams(): ArmySummary[];
  /** What waits behind each destination. */
  counts(): Partial<Record<string, number>>;
  badgeCount(count: number): string;
  /** A rally is on its way to the seat's headquarters. */
  underAttack(): boolean;
  /** The main front frames the city and offers part of the activities itself. */
  readonly embedded: boolean;
}

/** What a feature adds to the phone. */
export interface PanelExtension {
  /** Headings by dialog id; asked for at every tap, so they stay cheap. */
  headings?(): Record<string, string>;
  /** Dialog bodies by id; only the open one's is built. */
  panels?(): Record<string, () => string>;
  /** True when the panel has handled the action. */
  click?(action: string, id: string, element: HTMLElement): boolean;
  /** Forgets selections and confirmations: another seat or campaign. */
  reset?(): void;
  /** The feature's part of the command dialog. */
  home?(): string;
}

/** The siege on the screen, live or recorded; shared by the shell and the battle views. */
export interface FilmState {
  /** The rally. */
  id: string;
  replay: boolean;
  paused: boolean;
  rate: 1 | 2 | 0.5;
  /** Seconds into the combat. */
  position: number;
  /** Monotonic milliseconds of the last advance. */
  last: number;
  data: SiegeCombat | null;
  /** Monotonic milliseconds until which a power just ordered counts as on its way. */
  pending: number;
  finalRequested: boolean;
  analysis: boolean;
  /** The analysis as markup, drawn once. */
  chart: string;
  /** Arrivals already shown; one more redraws the film. */
  arrivals: number;
}
