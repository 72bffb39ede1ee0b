import { inTurn } from '../../../../shared/arithmetic.ts';
import { cast, isDocked, route, value } from './rules.ts';
import { BEACONS, DOCKS, SIGNS, SITES, SPIRE } from './tables.ts';
import type { StormGroup, StormRound, StormSeat } from './records.ts';

/** Plans one piloted seat for the current second. Everything follows from the match: the same state gives the same plan. */
export function bot(r: StormRound, x: StormSeat): void {
  if (x.next > r.t) return;
  const learner = x.side === r.rookie;
  x.next = r.t + (learner ? 12 : 3) + ((x.index + r.id + r.t) % 3);
  for (const u of r.units.slice(2 * x.index, 2 * x.index + 2)) {
    if (u.hp <= 0 || u.to !== null) continue;
    if (SITES.includes(u.at) && (!learner || u.hp < 45) && enemies(r, x, u.at) > 0) {
      cast(r, x, u, u.hp < 58 ? 'restore' : u.k === 1 ? 'ward' : 'rally');
    }
    const patrols = learner && (r.t < 90 || u.k === (x.index + r.id) % 2);
    u.goal = patrols ? patrol(r, x, u) : destination(r, x, u);
  }
}

/** A learner's round: beacons or docks, and the spire. */
function patrol(r: StormRound, x: StormSeat, u: StormGroup): number {
  const near = BEACONS[x.side] + u.k;
  const far = BEACONS[1 - x.side]! + u.k;
  const stops = u.k === 0 ? [near, far, SPIRE, near] : [near, SPIRE, far, near];
  return inTurn(stops, Math.floor(r.t / 32) + (x.index % 2));
}

function enemies(r: StormRound, x: StormSeat, k: number): number {
  let n = 0;
  for (const v of r.units) if (v.side !== x.side && isDocked(v, k)) n += 1;
  return n;
}

/** The island that the pilot chooses for a group. A tie goes to the lower number. */
export function destination(r: StormRound, x: StormSeat, u: StormGroup): number {
  let best = SITES[0]!;
  let most = -Infinity;
  for (const k of SITES) {
    const points = score(r, x, u, k);
    if (points <= most) continue;
    best = k;
    most = points;
  }
  return best;
}

// The terms are added in this order, so that host and tests agree to the last digit.
function score(r: StormRound, x: StormSeat, u: StormGroup, k: number): number {
  const site = r.sites[k]!;
  const origin = u.to ?? u.at;
  const signal = r.pings[x.side];
  const owned = site.owner === x.side;
  const enemy = enemies(r, x, k);
  let friendly = 0;
  for (const v of r.units) if (v !== u && v.side === x.side && v.goal === k) friendly += 1;
  const lean = (x.index + u.k + r.id) % 2 === 1;

  let points = 2.3 * value(r, k);
  if (signal && signal.end > r.t && signal.tile === k) points += 4;
  if (owned && enemy > 0) points += 5;
  if (k === origin && !owned && site.charge * SIGNS[x.side] > 0) points += 4;
  if (owned && enemy === 0) points -= 6;
  if (friendly >= enemy + 1) points -= 3.1 * (friendly - enemy);
  points -= 1.5 * (route(origin, k).length - 1);
  if (k === origin && site.contested) points += 2;
  if (k === u.goal) points += 0.8;
  points -= 1.6 * Math.max(0, enemy - friendly - 1);
  if (lean === DOCKS.includes(k)) points += 0.48;
  return points + ((37 * r.id + 17 * k + 31 * x.index + 23 * u.k + Math.floor(r.t / 20)) % 11) / 19;
}
