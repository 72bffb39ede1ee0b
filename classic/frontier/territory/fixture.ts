import { tileOf } from '../ground/lookups.ts';
import { cohesion } from '../numbers/cohesion.ts';
import type { Alliance, Commander, World } from '../ground/records.ts';
import { createWorld, join } from '../engine/world-creation.ts';

type Commanders<Names extends readonly string[]> = { [Name in keyof Names]: Commander };
/** A test's world and one commander for each name. */
export type Seated<Names extends readonly string[]> = [World, ...Commanders<Names>];

/** Lets people join, one for each name. */
export const seat = <const Names extends readonly string[]>(w: World, ...names: Names): Commanders<Names> =>
  names.map((name) => join(w, name, name)!) as unknown as Commanders<Names>;

/**
 * A world for tests: humans only, on a board of empty ruins with its headquarters, four cities and the core.
 * "ann+" is a member of Ann's alliance, "bob+" of Bob's; everybody else plays alone.
 */
export function emptyBoard<const Names extends readonly string[]>(...names: Names): Seated<Names> {
  const w = createWorld(1, 0, { individualCity: true });
  const players = seat(w, ...names);
  for (const tile of w.tiles) {
    tile.level = 1;
    if (tile.kind !== 'base') tile.owner = null;
    if (tile.kind !== 'base' && tile.kind !== 'city' && tile.kind !== 'core') tile.kind = 'ruins';
  }
  for (const p of players) {
    const leader = p.id.replace(/\++$/, '');
    if (!names.includes(`${leader}+`)) continue;
    p.alliance = `a-${leader}`;
    if (w.alliances.some(({ id }) => id === p.alliance)) continue;
    const alliance = { id: p.alliance, name: `Team ${leader}`, leader, score: 0, war: null, cohesion: cohesion() };
    w.alliances.push(alliance as Alliance);
  }
  return [w, ...players];
}

/** The tiles between two sectors, first along the row, then along the column; both ends included. */
export function way(w: World, from: number, to: number): number[] {
  const path = [from];
  for (let id = from; id !== to; path.push(id)) {
    const { x, y } = tileOf(w, id);
    const goal = tileOf(w, to);
    id += x === goal.x ? Math.sign(goal.y - y) * w.w : Math.sign(goal.x - x);
  }
  return path;
}

/** Hands sectors over, headquarters excepted. */
export function give(w: World, p: Commander | null, ...tiles: number[]): void {
  for (const id of tiles) if (w.tiles[id]!.kind !== 'base') w.tiles[id]!.owner = p?.id ?? null;
}

/** Sites of the 37-wide board. */
export const NORTH = 351;
export const WEST = 675;
export const CORE = 684;
export const EAST = 693;
