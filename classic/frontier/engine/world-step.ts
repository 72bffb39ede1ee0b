import * as cityWar from '../alliance/city-war/rules.ts';
import * as closing from '../alliance/closing.ts';
import * as jointFront from '../alliance/joint-front/rules.ts';
import { fight } from '../battles/lane/rules.ts';
import { finish } from '../battles/lane/finish.ts';
import { arrive, type March } from '../battles/march/rules.ts';
import { advanceRallies } from '../battles/rally/rules.ts';
import * as titan from '../battles/titan/rules.ts';
import * as league from '../events/league/league.ts';
import * as breach from '../events/breach/waves.ts';
import * as freight from '../events/freight/rules.ts';
import * as isles from '../events/isles/turn.ts';
import * as spire from '../events/spire/rules.ts';
import * as duel from '../missions/duel/rules.ts';
import * as dig from '../missions/dig/rules.ts';
import * as journal from '../missions/journal/rules.ts';
import * as aid from '../progression/aid/rules.ts';
import * as chronicle from '../territory/chronicle/rules.ts';
import { network } from '../territory/network/rules.ts';
import * as provinces from '../territory/provinces/rules.ts';
import { sectorPoints } from '../territory/season/rules.ts';
import { PULSE } from '../territory/season/tables.ts';
import * as season from '../territory/season/tick.ts';
import { refreshEvents } from '../numbers/daily-challenges.ts';
import { landYields } from '../numbers/economy/income.ts';
import { score } from '../numbers/economy/payment.ts';
import * as enlist from './enlist/rules.ts';
import { invade, invasionRest } from './invasions.ts';
import { player } from '../ground/lookups.ts';
import { report } from '../ground/messages.ts';
import { produce } from './production.ts';
import type { World } from '../ground/records.ts';
import { council } from './rivals/council.ts';
import { rollover } from './rollover.ts';
import { services } from './services.ts';

const EPSILON = 1e-8;
/** The season's clock sinks by many small slices, so its end is met with a wider tolerance. */
const SEASON_EPSILON = 1e-6;
const FAST_SLICE = 0.05;
const SLOW_SLICE = 1;
const CRYSTAL_PULSE = 60;
const CRYSTALS = 3;

/** Marches that their own feature moves. */
const GUIDED = new Set(['convoy', 'freight', 'intercept']);

/** Advances the world by real seconds, in slices short enough for whatever is moving. */
export function tick(w: World, dt: number): void {
  if (!Number.isFinite(dt) || dt <= 0) return;
  if (!w.chronicle?.length) chronicle.record(w);
  for (let rest = dt; rest > 1e-9;) {
    const length = w.battles.length || w.marches.length ? FAST_SLICE : SLOW_SLICE;
    // A held season keeps its rest, however small, and must not cut the slices down to it.
    const slice = Math.min(rest, length, w.holdCycle ? Infinity : w.left);
    step(w, slice);
    rest -= slice;
  }
}

/** One slice. The order is a rule of the game: later parts see what earlier ones changed, and the draws follow it. */
function step(w: World, dt: number): void {
  const yields = landYields(w);
  for (const p of w.players) produce(w, p, w.time, w.time + dt, yields.get(p.id));
  w.time += dt;
  const { left } = w;
  if (!w.holdCycle) w.left -= dt;
  closing.announce(w, left);
  w.clock += dt;
  for (const p of w.players) refreshEvents(w, p);

  aid.tick(w, services);
  dig.tick(w, services);
  isles.tick(w, services);
  freight.tick(w, services);
  league.tick(w);
  spire.tick(w);
  duel.tick(w);
  journal.tick(w);
  season.tick(w, services);
  breach.tick(w, dt, services);

  // Both passes walk a copy: what they add waits for the next slice.
  for (const battle of w.battles.slice()) fight(w, battle, dt);
  titan.tick(w, { finish, report, score });
  for (const march of w.marches.slice()) if (isDue(w, march)) arrive(w, march);
  cityWar.tick(w, services);
  advanceRallies(w);

  if (w.players.length && w.time >= w.nextCouncil) council(w);
  if (w.time + EPSILON >= w.nextScore) scoreTerritory(w);
  if (w.time + EPSILON >= w.nextAI) {
    if (!w.individualCity) invade(w);
    w.nextAI += invasionRest(w);
  }
  jointFront.tick(w, services);
  enlist.tick(w, services);
  if (w.left <= SEASON_EPSILON) rollover(w);
  chronicle.record(w);
}

function isDue(w: World, m: March): boolean {
  return m.end <= w.time + EPSILON && !m.rallyId && !m.cityId && !GUIDED.has(m.kind);
}

/** Points, and the capital's crystals, for the sectors that are linked to their owner's headquarters. */
function scoreTerritory(w: World): void {
  const net = network(w);
  provinces.pulse(w, services, net);
  w.nextScore += PULSE;
  const crystals = w.time + EPSILON >= w.nextCrystal;
  for (const tile of w.tiles) {
    if (tile.owner === null || tile.owner === 'ai' || tile.kind === 'base' || !net.linked.has(tile.id)) continue;
    const owner = player(w, tile.owner);
    if (!owner) continue;
    score(w, owner, sectorPoints(w, tile), 'networkPoints');
    if (tile.kind === 'core' && crystals) owner.cores += CRYSTALS;
  }
  if (crystals) w.nextCrystal += CRYSTAL_PULSE;
}
