import { tileOf } from '../ground/lookups.ts';
import { services } from '../engine/services.ts';
import type { Alliance, Commander, Tile, World } from '../ground/records.ts';
import { createWorld, join } from '../engine/world-creation.ts';
import { adjacentPosts } from './command-post/fronts.ts';

/** Worlds for the tests of the alliances' rules. */

export const s = services;

/** Seats the named humans, each with stocks and troops. Without rivals unless asked for. */
export function seated<Name extends string>(names: readonly Name[], rivals = false): [World, Record<Name, Commander>] {
  const w = createWorld(7, 0, rivals ? {} : { individualCity: true });
  const seats = {} as Record<Name, Commander>;
  for (const name of names) {
    const p = join(w, name, name)!;
    Object.assign(p, { food: 1000, metal: 1000, troops: 200 });
    seats[name] = p;
  }
  return [w, seats];
}

/** Founds a human alliance led by its first member. */
export function founded(w: World, id: string, ...members: Commander[]): Alliance {
  const cohesion = { rank: 0, xp: 0, next: 4, bonus: 0 };
  const alliance: Alliance = { id, name: id.toUpperCase(), leader: members[0]!.id, score: 0, war: null, cohesion };
  w.alliances.push(alliance);
  for (const p of members) p.alliance = id;
  return alliance;
}

/** The first city and the approaches that an alliance can hold there. */
export function city(w: World): { site: Tile; posts: number[] } {
  const site = w.tiles.find(({ kind }) => kind === 'city')!;
  return { site, posts: adjacentPosts(w, site.id).map(({ id }) => id) };
}

/** Gives a commander the sectors from his headquarters to a tile: first up or down, then across. */
export function road(w: World, p: Commander, goal: number): void {
  let { x, y } = tileOf(w, p.home);
  const end = tileOf(w, goal);
  while (x !== end.x || y !== end.y) {
    if (y === end.y) x += Math.sign(end.x - x);
    else y += Math.sign(end.y - y);
    const tile = tileOf(w, x + y * w.w);
    if (tile.kind !== 'base') tile.owner = p.id;
  }
}
