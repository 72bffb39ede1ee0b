/** Orders about town and land: build, study, train, fortify, take what is due. */
import { FAST_WAIT } from '../../../../shared/city-numbers.ts';
import type { Order } from '../commands.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { OrderContext, OrderRules } from './order-rule.ts';
import { canBuild, startProject } from '../../progression/construction-crews.ts';
import { isMonument } from '../../progression/plaza/rules.ts';
import * as studies from '../../progression/research/rules.ts';
import { away, busy } from '../../numbers/armies.ts';
import { advance, daily as dailyReward } from '../../numbers/daily-challenges.ts';
import { pay } from '../../numbers/economy/payment.ts';
import { buildCost, expandCost, fortifyCost, researchCost, trainCost } from '../../numbers/economy/prices.ts';
import { MAX_FORTIFICATION } from '../../numbers/economy/tables.ts';
import { DAY, day, pick } from '../../ground/lookups.ts';
import { tell } from '../../ground/messages.ts';
import { canPlace } from '../../numbers/town-plots.ts';
import { BUILDINGS, SPECS, TECH } from '../../ground/vocabulary.ts';

/** Marches against which a sector may still be fortified: they are only on their way. */
const ANNOUNCED = new Set(['invasion', 'cityWait', 'cityMarch']);

/**
 * The reward is worked out before anything is stored, because it depends on the streak and the
 * last day. Writing lastDaily is what makes a second claim on the same day fail.
 */
function daily(w: World, p: Commander): boolean {
  const reward = dailyReward(w, p);
  if (!reward.ready) return false;
  p.cores += reward.cores;
  p.tickets += reward.tickets;
  p.streak = reward.streak;
  p.lastDaily = day(w);
  return true;
}

function event(_w: World, p: Commander, { id }: Order<'event'>): boolean {
  const challenge = pick(p.events, id);
  // Reaching the goal exactly is enough. The claimed flag makes the payment happen once.
  if (!challenge || challenge.claimed || challenge.progress < challenge.goal) return false;
  p.cores += challenge.cores;
  p.tickets += challenge.tickets;
  challenge.claimed = true;
  return true;
}

function claim(_w: World, p: Commander, { id }: Order<'claim'>): boolean {
  const mission = pick(p.missions, id);
  if (!mission || mission.claimed || mission.progress < mission.goal) return false;
  p.cores += mission.reward;
  mission.claimed = true;
  return true;
}

function expand(w: World, p: Commander): boolean {
  if (!pay(w, p, expandCost(p))) return false;
  p.land += 1;
  return true;
}

function research(w: World, p: Commander, { id }: Order<'research'>): boolean {
  // One study runs at a time. Object.hasOwn keeps inherited names such as 'constructor' from
  // passing as a study.
  if (p.study || !Object.hasOwn(TECH, id)) return false;
  const cost = researchCost(p, id);
  if (cost && !studies.unlocked(p, id)) {
    return tell(w, p, 'Termine les recherches préalables.', 'Complete the prerequisite studies first.');
  }
  // pay is asked first, even without a cost. The test for !cost then refuses a null by itself and
  // lets cost.seconds be read below.
  if (!pay(w, p, cost) || !cost) return false;
  p.study = { id, start: w.time, end: w.time + cost.seconds };
  return true;
}

function specialize(w: World, p: Commander, { id }: Order<'specialize'>): boolean {
  if (!Object.hasOwn(SPECS, id) || id === p.specialty) return false;
  // The wait is measured on w.clock, while studies and training use w.time. It is over as soon as
  // the clock equals specialtyUntil, but troops that are away still block the change.
  if (p.specialtyUntil > w.clock || away(w, p.id)) return false;
  p.specialty = id;
  p.specialtyUntil = w.clock + (p.fastTimers ? FAST_WAIT : DAY);
  return true;
}

const isBuilding = (id: string): boolean => Object.hasOwn(BUILDINGS, id);

/** Pays the next level and puts a crew to work. */
function construct(w: World, p: Commander, id: string): boolean {
  // Asked before pay, so that no resources are taken for a project that cannot start.
  if (!canBuild(p, id)) return false;
  const cost = buildCost(p, id);
  if (!pay(w, p, cost) || !cost) return false;
  startProject(w, p, id, cost.seconds);
  return true;
}

/** Upgrades only: `place` lays the first foundation, and the planner builds what it has queued. */
function build(w: World, p: Commander, { id }: Order<'build'>): boolean {
  if (!isBuilding(id) || !p.buildings[id] || p.plan?.queue.some((entry) => entry.id === id)) return false;
  return construct(w, p, id);
}

/** A new building pays for its foundation; whatever stands already moves for free. */
function place(w: World, p: Commander, { id, x, y }: Order<'place'>): boolean {
  if (!canPlace(p, id, x, y)) return false;
  // A building that already has a plot skips the payment, and so does a monument. The plot is
  // written last, so a failed payment leaves no building on the map.
  if (!Object.hasOwn(p.layout, id) && !isMonument(id) && !construct(w, p, id)) return false;
  p.layout[id] = { x, y };
  return true;
}

function train(w: World, p: Commander): boolean {
  if (p.training) return false;
  const cost = trainCost(p);
  if (!pay(w, p, cost) || !cost) return false;
  // No troops are added here. The order records how many are in training and when they are done.
  p.training = { count: cost.count ?? 0, start: w.time, end: w.time + cost.seconds };
  return true;
}

function fortify(w: World, p: Commander, _command: Order<'fortify'>, { tile }: OrderContext): boolean {
  if (!tile || tile.owner !== p.id || tile.kind === 'base' || tile.level >= MAX_FORTIFICATION) return false;
  // One announced march on the sector is enough to skip the busy check below. Without one, a busy
  // sector is refused with a notice.
  const announced = w.marches.some((march) => march.tile === tile.id && ANNOUNCED.has(march.kind));
  if (!announced && busy(w, tile.id)) return tell(w, p, 'Secteur disputé', 'Contested sector');
  // The price is the same at each level, unlike the prices worked out from the commander. The
  // level rises and the 'guard' mission advances after it is paid.
  if (!pay(w, p, fortifyCost)) return false;
  tile.level += 1;
  advance(p, 'guard');
  return true;
}

/**
 * The key is the name of the command that each rule answers, so renaming a function here also
 * renames its order.
 */
export const cityOrders = {
  daily,
  event,
  claim,
  expand,
  research,
  specialize,
  build,
  place,
  train,
  fortify,
} satisfies Partial<OrderRules>;
