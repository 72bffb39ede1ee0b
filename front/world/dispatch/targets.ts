/** Which land to take next, and how long an army in the field needs to another one. */
import type { PlayerSnapshot, Territory, WorldArmy } from '../../snapshot.ts';
import { center, SECTOR_HEIGHT, SECTOR_WIDTH, type Point } from '../../ground/geometry.ts';
import { tooMany } from '../../ground/campaign-route.ts';
import { marchPosition, remaining } from '../../ground/position.ts';
import { ownMarch } from '../../ground/travel.ts';

/** A step towards a land that is out of reach weighs more than any distance from home. */
const STEP = 4000;
const BUSY = 1000;
const ENGAGED = ['out', 'siege', 'rally'];

const fromHome = (s: PlayerSnapshot, t: Point): number => Math.hypot(t.x - s.world.home.x, t.y - s.world.home.y);

/** The open land that costs least; `omitted` is the one that the player looks at and cannot take now. */
export function nearest(s: PlayerSnapshot, omitted = 0): Territory | undefined {
  const { alliance, territories = [] } = s.social;
  if (!alliance) return undefined;
  const goal = territories[omitted - 1];
  const busy = new Set(
    s.world.armies
      .filter(({ player, phase }) => player === s.player.id && ENGAGED.includes(phase))
      .map(({ sector }) => sector),
  );
  const steps = (t: Territory): number =>
    goal?.blockCode === 'border' ? Math.abs(t.x - goal.x) / SECTOR_WIDTH + Math.abs(t.y - goal.y) / SECTOR_HEIGHT : 0;
  // Nothing protects a first land that was somebody else’s.
  const isFirst = !territories.some(({ owner }) => owner === alliance.id);
  let best: Territory | undefined;
  let least = Infinity;
  for (const t of territories) {
    if (t.id === omitted || t.owner === alliance.id || !t.available || t.blocked || tooMany(s.world, t)) continue;
    const cost = steps(t) * STEP + fromHome(s, t) + (busy.has(t.id) ? BUSY : 0) + (isFirst && t.owner ? STEP : 0);
    if (cost < least) [best, least] = [t, cost];
  }
  return best;
}

/** Without an open land, the one that opens first. */
export const upcoming = (s: PlayerSnapshot, omitted = 0): Territory | undefined =>
  nearest(s, omitted) ??
  s.social.territories
    ?.filter(({ id, blockCode }) => id !== omitted && blockCode === 'delay')
    .sort((a, b) => a.until - b.until || fromHome(s, a) - fromHome(s, b))[0];

export const openTrail = (s: PlayerSnapshot, sector: number, clock = s.now) =>
  s.world.trails.find((trail) => trail.sector === sector && trail.until > clock);

/** Countdown of an own army's way to a land, the rest that it still needs included. */
export function routeTime(s: PlayerSnapshot, army: WorldArmy, t: Territory, clock: number): string {
  const from = marchPosition(army, s.world.home, center(army.sector), clock)!;
  const seconds = ownMarch(s, from, t, !!openTrail(s, t.id, clock));
  return remaining(Math.max(clock, army.restUntil ?? 0) + seconds * 1000, clock);
}
