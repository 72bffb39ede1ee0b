import { botCycle } from '../../missions/duel/rules.ts';
import { recruitSpace, trainRival } from '../../progression/specialists/rules.ts';
import type { Branch } from '../../progression/specialists/tables.ts';
import { cap, free, idle } from '../../numbers/armies.ts';
import { income } from '../../numbers/economy/income.ts';
import { pay } from '../../numbers/economy/payment.ts';
import { buildCost, expandCost } from '../../numbers/economy/prices.ts';
import { faction, teamOf } from '../../ground/lookups.ts';
import { rand } from '../../../../shared/random-stream.ts';
import type { Commander, World } from '../../ground/records.ts';
import { ceiling, mode, style } from '../../numbers/rivals/pacing.ts';
import { RIVAL_BUILDINGS } from '../../numbers/rivals/tables.ts';

const FOOD_PER_RECRUIT = 3;
/** Where a rival's watchtower stands in its town. */
const WATCHTOWER = { x: 4, y: 4 };
/** A faction's leader trains the branch it is known for; everybody else infantry. */
const SPECIALTY: Record<string, Branch> = { ash: 'armor', frost: 'air' };

/**
 * One growth turn of a rival, worth 30 s of its economy. Between its visits it only earns, and completes what it had
 * begun. The draws are taken in this order and only where they are needed.
 */
export function grow(w: World, p: Commander): void {
  const earned = income(w, p);
  p.food += earned.food / 2;
  p.metal += earned.metal / 2;
  const { hq } = p.buildings;
  completeBuilding(w, p);
  if ((p.nextVisit ?? 0) > w.time) return;

  const { delay, miss } = style(p);
  p.nextVisit = w.time + (35 + 45 * rand(w)) * delay * mode(w).delay;
  if (rand(w) < miss) {
    p.nextVisit += 60 + 100 * rand(w);
    return;
  }
  botCycle(w, p);
  p.growth = (p.growth ?? 0) + 1;
  recruit(w, p, hq);
  if (hq >= 3 && rand(w) < 0.45) {
    const leads = !!p.alliance && faction(w, p.alliance)?.leader === p.id;
    const branch = (leads && SPECIALTY[p.alliance!]) || 'infantry';
    trainRival(p, branch, idle(w, p), free(w, p));
  }
  if ((p.nextBuild ?? 0) <= w.time) build(w, p, hq);
}

function completeBuilding(w: World, p: Commander): void {
  const id = p.buildingOrder;
  if (!id || (p.nextBuild ?? 0) > w.time) return;
  p.buildings[id]! += 1;
  p.buildingOrder = null;
  if (id === 'walltower') p.layout.walltower = { ...WATCHTOWER };
  if (id !== 'hq') return;
  p.heroes[teamOf(p, 0)[0]!]! += 1;
  if (p.alliance === 'ash' || p.buildings.hq % 2 === 0) p.research.tactics! += 1;
}

function recruit(w: World, p: Commander, hq: number): void {
  const wanted = 2 + Math.floor(rand(w) * (3 + hq));
  const room = cap(p) - p.troops - recruitSpace(p);
  const count = Math.max(0, Math.min(room, Math.floor(p.food / FOOD_PER_RECRUIT), wanted));
  p.food -= FOOD_PER_RECRUIT * count;
  p.troops += count;
}

/** Begins a construction, or buys the land that it needs first. */
function build(w: World, p: Commander, hq: number): void {
  const { buildings } = p;
  const options: string[] = RIVAL_BUILDINGS.filter((id) => buildings[id] < hq);
  const ready = hq < ceiling(w, p) && buildings.barracks >= hq - 1 && buildings.foundry >= hq - 1;
  if (ready) options.push('hq', 'hq');
  if (!options.length) return;
  const id = options[Math.floor(rand(w) * options.length)]!;
  const cost = buildCost(p, id);
  if (!cost) return;
  if ((cost.land ?? 1) > p.land) {
    const land = expandCost(p);
    const affordable = land && p.food >= land.food && p.metal >= land.metal && p.cores >= land.cores;
    if (affordable && hq >= land.hq && pay(w, p, land)) p.land += 1;
    return;
  }
  if (p.food < cost.food || p.metal < cost.metal || !pay(w, p, cost)) return;
  p.nextBuild = w.time + cost.seconds;
  p.buildingOrder = id;
}
