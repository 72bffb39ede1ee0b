import { legible } from '../../../shared/typed-text.ts';
import type { Alliance, Commander, Levels, Tile } from './records.ts';

interface Named {
  id: string;
}
interface Seats<P> {
  players: P[];
  /** Absent on the phone, where `players` holds the rivals too. */
  bots?: P[];
}
interface Sides {
  alliances: Alliance[];
  botAlliances?: Alliance[];
}

export const DAY = 86_400;
/** A town goes on by itself for so long. */
export const MAX_ABSENCE = 7 * DAY;

export function pick<T extends { id: unknown }>(list: T[], id: unknown): T | undefined {
  for (const entry of list) if (entry.id === id) return entry;
  return undefined;
}

/** The human with that id, else the rival. */
export function player<P extends Named>(w: Seats<P>, id: unknown): P | undefined {
  return pick(w.players, id) ?? (w.bots && pick(w.bots, id));
}

/** Humans, then rivals: the order of every walk over all commanders. */
export function everyone<P>(w: Seats<P>): P[] {
  return w.bots ? w.players.concat(w.bots) : w.players;
}

/** Human alliances, then the rival ones. */
export function factions(w: Sides): Alliance[] {
  return w.botAlliances ? w.alliances.concat(w.botAlliances) : w.alliances;
}

export function faction(w: Sides, id: unknown): Alliance | undefined {
  return pick(w.alliances, id) ?? (w.botAlliances && pick(w.botAlliances, id));
}

/** The sector with this number, which must be one of the board's. */
export const tileOf = <T>(w: { tiles: readonly T[] }, id: number): T => w.tiles[id]!;

/** The heroes of an army, which must be one of the three. */
export const teamOf = (p: Pick<Commander, 'formations'>, army: number): string[] => p.formations[army]!;

/** Whether the commander has recruited a hero, whose id may come from outside. */
export const owns = (p: Pick<Commander, 'heroes'>, hero: string): boolean =>
  Object.hasOwn(p.heroes, hero) && p.heroes[hero]! > 0;

/** Neighbours share an edge, never only a corner. */
export function near(a: Pick<Tile, 'x' | 'y'>, b: Pick<Tile, 'x' | 'y'>): boolean {
  return Math.abs(a.x - b.x) + Math.abs(a.y - b.y) === 1;
}

interface Member extends Named {
  alliance: string | null;
}

export function ally(a: Member | null | undefined, b: Member | null | undefined): boolean {
  return !!a && !!b && (a.id === b.id || (!!a.alliance && a.alliance === b.alliance));
}

export type Theme = 0 | 1 | 2 | 3;
export type PerTheme<T> = readonly [T, T, T, T];

/** Index of the season's rule set. */
export function theme(w: { season: number }): Theme {
  return ((w.season - 1) % 4) as Theme;
}

/** Calendar day, counted from 1970; days turn at midnight UTC. */
export function day(w: { clock: number }): number {
  return Math.floor(w.clock / DAY);
}

/** A record with every key of a table. */
export function levels<T extends object>(catalog: T, value = 0): Levels<keyof T & string> {
  return Object.fromEntries(Object.keys(catalog).map((key) => [key, value])) as Levels<keyof T & string>;
}

const UNSAFE = /[<>&"'`\u0000-\u001f]/g;

/** A text typed by a player, safe to store and show; `n` counts code points, so that no emoji is cut in half. */
export function clean(text: unknown, n: number): string {
  if (typeof text !== 'string') return '';
  return Array.from(legible(text.replace(UNSAFE, '')).trim())
    .slice(0, n)
    .join('');
}
