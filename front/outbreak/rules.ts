/**
 * How the Varrow spreads over thirteen sites in twenty waves. The server decides with these functions and the player's
 * screen foresees with them, so constants, order of steps and ties are one agreement.
 */
import type { Outbreak, OutbreakSite } from '../snapshot.ts';

/** A wave lasts six hours; four a day from Monday to Friday. */
export const WAVE = 21_600_000;
export const FINAL = 20;
export const capital = 263;
export const mine = 262;
export const village = 264;
/** The first wave of Thursday, from which the site that won Wednesday's vote recovers. */
export const RELIEF_WAVE = 12;

const COLUMNS = 25;
/** A source below this level passes nothing on; percent, as the share that it passes on. */
export const CONTAGIOUS = 20;
export const PASSED_ON = 19;
/** Points a wave. */
export const RELIEF = 8;
export const CAPITAL_GROWTH = 8;
export const GROWTH = 2;
/** Gold, or merit, that the site which won Wednesday's vote adds to Sunday's repair. */
export const RELIEF_PAY = 2;
/** Percent that a second job by somebody else adds to what the order takes off the world's infection. */
export const COOPERATION = 10;
/** Waves for which supplies keep the infection out. */
export const SHIELDED = 2;
/** What each job takes away: mark, treat, supply. */
const CARE = [6, 24, 10];
const BONUS = 6;
/** A world of so many members treats at full strength. */
const FULL_STRENGTH = 13;

/** The diamond of sites around the capital, row by row. */
export const ids: number[] = [-2, -1, 0, 1, 2].flatMap((y) =>
  [-2, -1, 0, 1, 2].filter((x) => Math.abs(x) + Math.abs(y) <= 2).map((x) => capital + COLUMNS * y + x),
);

/** Sites that touch: north, west, east, south. */
export const neighbours: Record<number, number[]> = Object.fromEntries(
  ids.map((id) => [id, [id - COLUMNS, id - 1, id + 1, id + COLUMNS].filter((next) => ids.includes(next))]),
);

export interface SpreadSite {
  id: number;
  /** Percent, 0 to 100, not rounded. */
  level: number;
  /** The first wave at which it passes the infection on, and at which it can receive it, again. */
  sealed: number;
  shield: number;
}

export interface SpreadState {
  /** Waves run this week. */
  wave: number;
  /** Wednesday's votes for either priority site. */
  mine: number;
  village: number;
  sites: SpreadSite[];
}

/** The flows of a wave, source first. */
export type Edge = [source: number, target: number];

/** What a forecast reads of the public outbreak. */
type PublicOutbreak = Pick<Outbreak, 'wave' | 'dose' | 'mine' | 'village' | 'vote' | 'previous'> & {
  sites: Pick<OutbreakSite, 'id' | 'exact' | 'links' | 'sealEnd' | 'shieldEnd'>[];
};

interface OutbreakProjection {
  state: SpreadState;
  /** The chosen site's level right after the order. */
  immediate: number;
  /** Flows of the last wave. */
  edges: Edge[];
}

export interface OutbreakTrial {
  without: OutbreakProjection;
  withOrder: OutbreakProjection;
  /** The vote that the order casts, or 0. */
  priority: number;
}

/** A level that stays between 0 and 100. */
export const percent = (level: number): number => Math.min(100, Math.max(0, level));

/** The site that a vote count puts first; 0 when it is even. */
export function mandate(s: { mine: number; village: number }): number {
  if (s.mine === s.village) return 0;
  return s.mine > s.village ? mine : village;
}

/** Orders of a large world weigh less each. */
export const doseFor = (base: number): number => Math.min(1, FULL_STRENGTH / Math.max(1, base));

/** Points that a job takes off a site. */
export const reduction = (kind: number, dose: number, linked = false, recovery = false): number =>
  (CARE[kind]! + (linked ? BONUS : 0) + (recovery ? BONUS : 0)) * dose;

/** One order on one site: 0 marks, 1 treats, 2 supplies. */
export function treat(
  s: SpreadState,
  x: SpreadSite,
  kind: number,
  dose: number,
  linked: boolean,
  recovery: boolean,
  priority: number,
): void {
  x.level = percent(x.level - reduction(kind, dose, linked, recovery));
  if (kind === 0) x.sealed = Math.max(x.sealed, s.wave + 1);
  if (kind === 2) x.shield = Math.max(x.shield, s.wave + SHIELDED);
  if (priority === mine) s.mine++;
  if (priority === village) s.village++;
}

/** One wave. Every new level comes from the levels before it; only the strongest source of a site counts. */
export function advance(s: SpreadState, edges?: Edge[] | null): void {
  if (s.wave >= FINAL) return;
  const before = new Map(s.sites.map((x) => [x.id, x.level]));
  const open = new Set(s.sites.filter((x) => x.sealed <= s.wave).map(({ id }) => id));
  const safe = s.wave >= RELIEF_WAVE ? mandate(s) : 0;
  for (const x of s.sites) {
    const level = before.get(x.id)!;
    if (x.id === safe) {
      x.level = percent(level - RELIEF);
      continue;
    }
    const sources = (neighbours[x.id] ?? []).filter((id) => open.has(id));
    const peak = sources.reduce((most, id) => Math.max(most, before.get(id)!), 0);
    const incoming = peak >= CONTAGIOUS && x.shield <= s.wave ? (PASSED_ON / 100) * peak : 0;
    const growth = x.id === capital ? CAPITAL_GROWTH : level > 0 ? GROWTH : 0;
    x.level = percent(level + growth + incoming);
    if (edges && incoming > 0 && level + growth < 100)
      for (const id of sources) if (before.get(id) === peak) edges.push([id, x.id]);
  }
  s.wave++;
}

/** The vote that an order on this site casts: one a player, on Wednesday, on either priority site. */
export function ballot(o: { vote?: number }, day: number, id: number): number {
  return day === 3 && !o.vote && (id === mine || id === village) ? id : 0;
}

/** What becomes of the sites in some waves, with and without an order, if nobody else acts. */
export function forecast(
  o: PublicOutbreak,
  day: number,
  id: number,
  kind: number | null | undefined,
  steps: number,
): OutbreakTrial {
  const ordered = kind !== null && kind !== undefined;
  const priority = ordered ? ballot(o, day, id) : 0;
  const links = o.sites.find((site) => site.id === id)?.links;
  const project = (order: boolean): OutbreakProjection => {
    const state: SpreadState = {
      wave: o.wave,
      mine: o.mine,
      village: o.village,
      sites: o.sites.map((site) => ({
        id: site.id,
        level: site.exact,
        sealed: site.sealEnd,
        shield: site.shieldEnd,
      })),
    };
    const site = state.sites.find((x) => x.id === id);
    if (order && site) treat(state, site, kind!, o.dose, !!links?.[kind!], day === 1 && id === o.previous, priority);
    const immediate = site?.level ?? 0;
    const edges: Edge[] = [];
    const waves = Math.min(FINAL - o.wave, steps);
    for (let wave = 1; wave <= waves; wave++) advance(state, wave === waves ? edges : null);
    return { state, immediate, edges };
  };
  const without = project(false);
  return { without, withOrder: ordered ? project(true) : without, priority };
}
