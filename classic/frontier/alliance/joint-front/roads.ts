import { player, tileOf } from '../../ground/lookups.ts';
import type { World } from '../../ground/records.ts';
import { follow, holder, roads, routeTo, type SupplyNetwork } from '../../territory/network/rules.ts';
import { objectiveTile, regionOf } from '../../ground/geography.ts';
import type { JointPlan } from './rules.ts';
import { SAFE_HEADQUARTERS } from './tables.ts';

/** Computers take no sector from a human who rests, recovers from a raid or is still small. */
export function safe(w: World, tile: number): boolean {
  const { owner } = tileOf(w, tile);
  const p = owner === null ? undefined : player(w, owner);
  return !p || p.bot === true || (!p.resting && p.raidsAfter <= w.time && p.buildings.hq >= SAFE_HEADQUARTERS);
}

export function distance(w: World, a: number, b: number): number {
  return Math.abs(tileOf(w, a).x - tileOf(w, b).x) + Math.abs(tileOf(w, a).y - tileOf(w, b).y);
}

type Search = (goal: number) => number[];

/**
 * Finds the sectors still to capture on the road to any goal. `first` limits where the road may leave the side's land.
 * One search serves all goals.
 */
export function captures(w: World, net: SupplyNetwork, side: string, first: readonly number[]): Search {
  if (!first.length) return () => [];
  const found = roads(w, net, side, new Set(first));
  return (goal) => follow(found, goal).filter((tile) => holder(net, w.tiles[tile]) !== side);
}

/** How many sectors are missing on the road, or null without a road. */
export function missing(w: World, net: SupplyNetwork, side: string, goal: number): number | null {
  const route = routeTo(w, net, side, goal);
  return route.length ? route.filter((tile) => holder(net, w.tiles[tile]) !== side).length : null;
}

/** Two more sectors around a disputed city that the alliance already holds. */
export function regionalPlan(
  w: World,
  candidates: readonly number[],
  goal: number,
  taken: readonly number[],
): JointPlan | null {
  const region = regionOf(w, tileOf(w, goal));
  const [tile, target] = candidates.filter(
    (id) =>
      !objectiveTile(tileOf(w, id)) && regionOf(w, tileOf(w, id)) === region && !taken.includes(id) && safe(w, id),
  );
  return tile === undefined || target === undefined ? null : { tile, goal, target, parallel: true, regional: true };
}

/** The first two sectors of the shortest road to an objective, or two ways towards it side by side. */
export function roadPlan(
  w: World,
  net: SupplyNetwork,
  side: string,
  candidates: readonly number[],
  preferred: number | null,
): JointPlan | null {
  const search = captures(w, net, side, candidates);
  const found = net.sites
    .filter((goal) => preferred === null || goal === preferred)
    .flatMap((goal) => {
      const road = search(goal);
      const [tile, next] = road;
      return tile === undefined || next === undefined ? [] : [{ goal, road, tile, next }];
    })
    .filter(({ tile, next }) => safe(w, tile) && safe(w, next))
    .sort((a, b) => a.road.length - b.road.length)
    .find(({ tile }) => !objectiveTile(tileOf(w, tile)));
  if (!found) return null;
  const { goal, road, tile, next } = found;
  const flank = candidates.filter((id) => id !== tile && distance(w, id, tile) <= 2 && safe(w, id));
  const other = captures(w, net, side, flank)(goal);
  const parallel = other.length > 0 && other.length <= road.length + 1 && !other.includes(tile);
  return { tile, goal, target: parallel ? other[0]! : next, parallel, before: missing(w, net, side, goal) };
}
