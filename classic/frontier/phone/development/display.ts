import './panel.css';
import type { Cost } from '../../ground/records.ts';
import { BUILDINGS, HEROES } from '../../ground/vocabulary.ts';
import type { PanelContext } from '../kit/context.ts';
import { own } from '../kit/display.ts';
import { picture } from '../kit/pieces.ts';
import type { Job } from '../kit/state.ts';
import { FACILITIES, UNLOCK } from '../../ground/facilities.ts';
import { talentAvailable } from '../../progression/hero-mastery/rules.ts';
import { TALENTS } from '../../progression/hero-mastery/tables.ts';
import type { DrillType } from '../../progression/specialists/rules.ts';
import { type Branch, CORPS } from '../../progression/specialists/tables.ts';

/** What the player has selected in the development panel. It outlives renders and snapshots. */
export interface Selection {
  /** The troop branch on the army screen. */
  branch: Branch;
  mode: DrillType;
  /** The branch that a transfer takes from; empty when none is chosen. */
  source: string;
  /** The size of the next drill; null for the largest on offer. */
  amount: number | null;
  /** The army whose deployment priority shows. */
  army: number;
  /** The size of the next treatment; null for the largest that can be paid. */
  patients: number | null;
  /** The hero whose talents show. */
  hero: string;
  /** The hero who would wear a relic. */
  recipient: string;
  /** The armed confirmation: "speed:", "charter:", "equip:" or "respec:" and its subject. */
  confirm: string;
}

export const freshSelection = (): Selection => ({
  branch: 'infantry',
  mode: 'drill',
  source: '',
  amount: null,
  army: 0,
  patients: null,
  hero: 'nova',
  recipient: 'nova',
  confirm: '',
});

/** What a tap on a control does. `armed` is the confirmation that stood when the finger came down. */
export type Taps = Record<string, (id: string, armed: string) => void>;

/** A screen group of the development panel. */
export interface Section {
  panels: Record<string, () => string>;
  taps: Taps;
}

const NUMERALS = ['–', 'I', 'II', 'III', 'IV', 'V', 'VI'];

/** The number of a grade, row or era; 0 is a dash. */
export const numeral = (value: number): string => NUMERALS[value] ?? String(value);

const TABS = [
  ['pgArmy', 'Troupes', 'Troops'],
  ['pgHeroes', 'Talents', 'Talents'],
  ['pgWorks', 'Ville', 'City'],
] as const;

export type Development = ReturnType<typeof development>;

/** What all screens of the development panel share: the phone, the selection, and the pieces they are made of. */
export function development(ui: PanelContext) {
  const { t } = ui;
  const selection = freshSelection();

  const level = (value: number): string => `${t('Niv.', 'Lv.')} ${value}`;
  const hq = (value: number): string => `${t('QG', 'HQ')} ${value}`;
  const rank = (value: number): string => `${t('Rang', 'Rank')} ${value}`;

  const timeLeft = (job: Pick<Job, 'end'>): string => ui.clock(job.end - ui.v.time);

  function bar({ start, end }: Job): string {
    return `<div class="time">${ui.meter((ui.v.time - start) / Math.max(1, end - start))}</div>`;
  }

  const siteName = (id: string): string => ui.label(own(BUILDINGS, id));

  /** At work, its level, what it waits for, or that it can be built. */
  function siteState(id: string): string {
    const job = ui.m.jobs.find((entry) => entry.id === id);
    if (job) return `${t('Chantier', 'Building')} · ${timeLeft(job)}`;
    if (ui.m.buildings[id]) return level(ui.m.buildings[id]);
    const unlock = own<number>(UNLOCK, id) ?? 0;
    return ui.m.buildings.hq < unlock ? hq(unlock) : t('À construire', 'Build now');
  }

  const siteLink = (id: string, text: string): string => ui.go('pgSite', text, id);

  /** Whether the stocks cover a price; levels that it asks for are not looked at. */
  const funds = (cost: Partial<Cost> | null | undefined): boolean =>
    !!cost && ui.m.food >= (cost.food ?? 0) && ui.m.metal >= (cost.metal ?? 0) && ui.m.cores >= (cost.cores ?? 0);

  /** The price line, without the levels that some prices also hold. */
  const price = ({ food, metal, cores, seconds }: Partial<Cost>): string => ui.cost({ food, metal, cores, seconds });

  const notice = (text: string): string => `<p class="vr-note">${text}</p>`;

  /** A card that leads on; its content is a caption. */
  const link = (action: string, content: string, id: string | number = ''): string =>
    ui.button(action, content, 'vr-launch', false, id);

  const tabs = (selected = ''): string =>
    `<div class="vr-tabs">${TABS.map(([id, fr, en]) =>
      ui.button(id, t(fr, en), id === selected ? 'on' : '', false, '', `aria-pressed="${id === selected}"`),
    ).join('')}</div>`;

  /** Recruited heroes, in the catalogue's order. */
  const ownedHeroes = (): string[] => Object.keys(HEROES).filter((id) => ui.m.heroes[id]);
  const talentReady = (hero: string): boolean => Object.keys(TALENTS).some((id) => talentAvailable(ui.m, hero, id));

  /** Sends an order at the second tap in a row on its control; the first one arms it. */
  function confirmed(key: string, armed: string, command: Parameters<PanelContext['send']>[0]): void {
    if (armed === key) ui.send(command);
    else selection.confirm = key;
  }

  return {
    ui,
    selection,
    level,
    hq,
    rank,
    timeLeft,
    bar,
    siteName,
    siteState,
    siteLink,
    funds,
    price,
    notice,
    link,
    tabs,
    ownedHeroes,
    talentReady,
    confirmed,
  };
}

// Pictures. The sheets hold their cells in the order of the tables.

const cellOf = (table: object, id: string): number => Object.keys(table).indexOf(id);

export const facilityPicture = (id: string): string => picture('works', 4, 2, cellOf(FACILITIES, id));
export const branchPicture = (branch: Branch): string => illustration(cellOf(CORPS, branch));

/** Illustrations of the regiments' sheet, after the three branches. */
export const OFFICE = 3;
export const DEVELOPMENT = 5;
export const MASTERY = 6;
export const REFINERY = 7;

export const illustration = (cell: number, classes = ''): string => picture('regiments', 4, 2, cell, classes);
