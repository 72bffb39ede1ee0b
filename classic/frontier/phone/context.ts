import type { PhoneSnapshot } from '../../frames.ts';
import type { SiegeCombat } from '../battles/siege/rules.ts';
import type { Cost, Label } from '../engine/records.ts';
import type { ArmySummary, SeatPrivate } from '../engine/snapshots.ts';
import type { SortiePanel } from '../progression/sortie-size/panel.ts';
import type * as markup from './markup.ts';

export type Lang = 'fr' | 'en';

/** Anything with a French and an English name. */
export type Named = Pick<Label, 'fr' | 'en'>;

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
  go(action: string, text: string): string;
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
  send(command: { type: string; [field: string]: unknown }): void;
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
  locateSite(site: string): void;
  building(id: string): void;
  hero(id: string): void;
  planAttack(sector: number): void;
  track(army: number): void;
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
