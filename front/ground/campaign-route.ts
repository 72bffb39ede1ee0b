/** The shortest chain of captures from an alliance's frontier to a land it wants, and the lands worth wanting. */
import type { PlayerSnapshot, Territory, WorldState } from '../snapshot.ts';
import { CAPITAL, COLUMNS, SECTORS, type Point } from './geometry.ts';

const FORTRESS_RATE = 500;
const REGIONAL_CAPITAL_RATE = 600;

/** Soldiers that it takes for each one in a garrison, whom walls help. */
export const ENOUGH = 1.2;

/** The soldiers of its own that hold a neutral stronghold, when the player has too few at home to beat them; else 0. */
export function tooMany({ armies, available }: WorldState, { id, rate }: Territory): number {
  if (rate < FORTRESS_RATE) return 0;
  const count = armies.find(({ player, sector }) => !player && sector === id)?.count ?? 0;
  return available < ENOUGH * count ? count : 0;
}

/** Sectors that share a side: north, west, east, south. */
export function neighbours(id: number): number[] {
  const list: number[] = [];
  if (id > COLUMNS) list.push(id - COLUMNS);
  if (id % COLUMNS !== 1) list.push(id - 1);
  if (id % COLUMNS !== 0) list.push(id + 1);
  if (id <= SECTORS - COLUMNS) list.push(id + COLUMNS);
  return list;
}

/** What a goal may wait for: nothing, the way to it, its day, or enough lands. */
const OPENS_LATER = ['', 'border', 'calendar', 'capital'];

/** Sectors from the capture to make now to the goal; empty without a way. */
export function campaignPath(s: PlayerSnapshot, goal: number): number[] {
  const { alliance, territories = [] } = s.social;
  const wanted = territories[goal - 1];
  if (!alliance || !wanted || wanted.owner === alliance.id) return [];
  const { home } = s.world;
  const distance = (t: Point): number => Math.hypot(t.x - home.x, t.y - home.y);
  const hasLand = territories.some(({ owner }) => owner === alliance.id);
  const queue = territories
    .filter((t) => t.available && !t.blocked && t.owner !== alliance.id)
    // Whoever may choose freely begins beside a stronghold, not in it.
    .filter((t) => (hasLand && t.id === goal) || !tooMany(s.world, t))
    .sort((a, b) => distance(a) - distance(b) || a.id - b.id)
    .map(({ id }) => id);
  const before = new Map(queue.map((id) => [id, 0]));
  for (const id of queue) {
    if (id === goal) {
      const path: number[] = [];
      for (let step = id; step; step = before.get(step)!) path.unshift(step);
      return path;
    }
    for (const next of neighbours(id)) {
      const t = territories[next - 1];
      if (before.has(next) || !t || t.owner === alliance.id || t.until > s.now) continue;
      if (next === goal ? !OPENS_LATER.includes(t.blockCode) : t.blockCode !== 'border' || tooMany(s.world, t))
        continue;
      before.set(next, id);
      queue.push(next);
    }
  }
  return [];
}

/** The world's capital, three regional capitals and two fortresses, those within reach first. */
export function landmarks(s: PlayerSnapshot): Territory[] {
  const { home } = s.world;
  const reach = (t: Territory): number => (t.available ? 0 : t.blockCode === 'border' ? 1 : 2);
  const distance = (t: Territory): number => Math.hypot(t.x - home.x, t.y - home.y);
  const rich = (s.social.territories ?? [])
    .filter(({ rate }) => rate >= FORTRESS_RATE)
    .sort((a, b) => reach(a) - reach(b) || distance(a) - distance(b));
  return [
    ...rich.filter(({ id }) => id === CAPITAL),
    ...rich.filter(({ rate }) => rate === REGIONAL_CAPITAL_RATE).slice(0, 3),
    ...rich.filter(({ rate }) => rate === FORTRESS_RATE).slice(0, 2),
  ];
}
