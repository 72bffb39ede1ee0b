/** Orders of armies: marches, hunts and rallies, the live battle on the road, expeditions. */
import type { Order } from '../commands.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { OrderContext, OrderRule, OrderRules } from './order-rule.ts';
import type { LaneBattle } from '../../battles/lane/rules.ts';
import { type March, march } from '../../battles/march/rules.ts';
import { recallCity } from '../../alliance/city-war/rules.ts';
import { finishMarch, joinMarch } from '../../alliance/joint-front/rules.ts';
import { configure } from '../../battles/elite/rules.ts';
import { claimChest, nextStage, sweep as patrol } from '../../battles/expedition/progress.ts';
import { frontBattle, level } from '../../battles/expedition/rules.ts';
import { SEASON_SECONDS_NEEDED } from '../../battles/expedition/tables.ts';
import { finish } from '../../battles/lane/finish.ts';
import { hit } from '../../battles/lane/hit.ts';
import { launchTrail } from '../../battles/lane/launch.ts';
import { lanePower } from '../../battles/lane/power.ts';
import { burst as fireBurst } from '../../battles/lane/steering.ts';
import { MANUAL_SECONDS } from '../../battles/lane/tables.ts';
import { cast } from '../../battles/powers/rules.ts';
import { depart, sendHome, withdraw } from '../../battles/rally/columns.ts';
import { syncDefense } from '../../battles/siege/rules.ts';
import { issue, sideOf } from '../../battles/tactics/rules.ts';
import { scale } from '../../battles/titan/rules.ts';
import { leaveDefense } from '../../events/breach/rules.ts';
import * as freight from '../../events/freight/rules.ts';
import { awardExperience, heroSkill } from '../../progression/hero-mastery/rules.ts';
import * as outskirts from '../../progression/outskirts/rules.ts';
import { SITES } from '../../progression/outskirts/tables.ts';
import { MIN_TROOPS } from '../../progression/sorties/tables.ts';
import { size } from '../../progression/sorties/rules.ts';
import { recallConvoy } from '../../territory/convoy/rules.ts';
import { tarrowenTargets } from '../../territory/network/rules.ts';
import * as withdrawals from '../../territory/withdrawals.ts';
import { canSend, free, keyOf, rosterFor, squadFor } from '../../numbers/armies.ts';
import { gatherTargets } from '../../numbers/economy/income.ts';
import { pick, teamOf } from '../../ground/lookups.ts';
import { tell } from '../../ground/messages.ts';

/** A hunt needs this long before the titan leaves, and before the season ends. */
const HUNT_SECONDS = 36;

/**
 * Checks the type first because a command's values are not known to be numbers. Strings, fractions
 * and NaN all fail, and both bounds count as allowed.
 */
const between = (n: unknown, min: number, max: number): n is number =>
  typeof n === 'number' && Number.isInteger(n) && n >= min && n <= max;

/** Whether that many troops can leave with the army. */
const ready = (w: World, p: Commander, army: number, count: unknown): count is number =>
  canSend(w, p, army) && between(count, MIN_TROOPS, free(w, p));

/**
 * Builds the rules for both commands, which differ in their list of targets and in joinMarch. Each
 * refusal comes before march, so a refused order leaves nothing behind except a notice.
 */
const expedition =
  <K extends 'attack' | 'gather'>(kind: K): OrderRule<K> =>
  (w, p, command, { tile, army }) => {
    // Without a count, all free troops go. The number still passes through ready, so fewer than
    // MIN_TROOPS free troops refuse the order.
    const count = command.count ?? free(w, p);
    if (!tile || !ready(w, p, army, count)) return false;
    const targets = kind === 'attack' ? tarrowenTargets(w, p) : gatherTargets(w, p);
    if (!targets.includes(tile.id)) return false;
    const early = withdrawals.left(withdrawals.view(w, p), w.time, tile.id);
    if (early) return tell(w, p, ...withdrawals.reason(early));
    march(w, p, p.home, tile.id, kind, army, count);
    if (kind === 'attack') joinMarch(w, p, tile.id, army);
    return true;
  };

/**
 * The command's id must match the present titan, so an order meant for an earlier one fails.
 */
function hunt(w: World, p: Commander, { id, count }: Order<'hunt'>, { army }: OrderContext): boolean {
  const { titan } = w;
  if (!titan?.active || titan.id !== id || titan.end - w.time < HUNT_SECONDS || w.left < HUNT_SECONDS) return false;
  if (!ready(w, p, army, count)) return false;
  // Scaling waits until the last refusal is past, or a failed order would leave the titan marked
  // as scaled.
  scale(w);
  titan.scaled = true;
  march(w, p, p.home, titan.tile, 'hunt', army, count);
  // march appends the new unit, so the last entry is the one just sent. Adding another march
  // between these two lines would tag the wrong army.
  w.marches.at(-1)!.hunt = titan.id;
  return true;
}

/** Turns a march round on the spot: it needs as long to come back as it has travelled. */
function turnBack(w: World, unit: March): boolean {
  // The old route and times are copied first, because the lines below overwrite them while still
  // needing them.
  const { start, end, from, tile } = unit;
  unit.kind = 'return';
  unit.from = tile;
  unit.tile = from;
  // The start is set in the past so that the unit keeps its place on the road. With start 0, end
  // 30 and time 12, 18 seconds were left, so the new start is -6 and the new end 24. The whole
  // trip still lasts 30.
  unit.start = w.time - (end - w.time);
  unit.end = w.time + (w.time - start);
  return true;
}

/** Breaks off a harvest: the troops come home with the share they have gathered. */
function leaveHarvest(w: World, p: Commander, unit: March): boolean {
  // The clamp keeps the share between nothing and the full cargo. Halfway through, 41 food becomes
  // 20, since parts of a unit are rounded down.
  const done = Math.min(1, Math.max(0, (w.time - unit.start) / (unit.end - unit.start)));
  const { food = 0, metal = 0 } = unit.cargo ?? {};
  const cargo = { food: Math.floor(food * done), metal: Math.floor(metal * done) };
  // The harvest is removed before the return march is created, so the same troops are not on the
  // board twice.
  w.marches = w.marches.filter((other) => other !== unit);
  return march(w, p, unit.tile, p.home, 'return', unit.army, unit.regular, cargo, unit.roster);
}

/** Marches that keep everybody else from their sector. */
const CLAIMS: ReadonlySet<March['kind']> = new Set(['attack', 'gather', 'harvest']);

/**
 * Finds the one march of this army by its key and picks the way home by its kind. Kinds with their
 * own bookkeeping are handed to their modules, and what remains at the end simply turns round.
 */
function recall(w: World, p: Commander, _command: Order<'recall'>, { army, services }: OrderContext): boolean {
  const key = keyOf(p.id, army);
  const unit = w.marches.find((entry) => entry.key === key);
  if (!unit) return false;
  switch (unit.kind) {
    case 'return':
    case 'assault':
      return false;
    case 'breach':
    case 'bastion':
      return leaveDefense(w, unit, services);
    case 'survey':
      sendHome(w, unit);
      return true;
    case 'signal':
      delete unit.signal;
      return turnBack(w, unit);
    case 'freight':
    case 'intercept':
      return freight.recall(w, unit, services);
    case 'convoy':
      return recallConvoy(w, unit, services);
  }
  // These two tests look at fields, not at the kind, and have to precede the general path.
  // Otherwise the unit would turn back without recallCity or withdraw being called.
  if (unit.cityId) return recallCity(w, unit, services);
  if (unit.rallyId) return withdraw(w, unit);
  if (unit.kind === 'guard') {
    sendHome(w, unit);
    return true;
  }
  // The sector is noted while unit.tile still names it. After turnBack the same field holds the
  // place the march came from.
  if (CLAIMS.has(unit.kind)) withdrawals.note(w, p, unit.tile, true);
  if (unit.kind === 'harvest') return leaveHarvest(w, p, unit);
  // Undoes the joinMarch of an attack, also before turnBack changes the kind and the target.
  if (unit.kind === 'attack') finishMarch(w, unit, null);
  return turnBack(w, unit);
}

/** Rules that steer the army's live lane battle. */
const steering =
  <K extends 'move' | 'auto' | 'autoPowers' | 'laneSkill' | 'burst' | 'retreat'>(
    rule: (b: LaneBattle, command: Order<K>, w: World, p: Commander) => boolean,
  ): OrderRule<K> =>
  (w, p, command, { battle }) =>
    !!battle && rule(battle, command, w, p);

/**
 * Clamps the aim, so x = 0 becomes 0.08 and x = 1 becomes 0.92. Each move renews the manual
 * period, which is counted from b.t and not from w.time.
 */
const move = steering<'move'>((b, { x }) => {
  b.aim = Math.min(0.92, Math.max(0.08, x));
  b.manualUntil = b.t + MANUAL_SECONDS;
  return true;
});

/**
 * Switching auto off gives one manual period of the same length as a move does, not a lasting one.
 */
const auto = steering<'auto'>((b, { enabled }) => {
  b.manualUntil = enabled ? 0 : b.t + MANUAL_SECONDS;
  return true;
});

/**
 * Stores the choice on the commander and on all his running battles, not just the one addressed.
 * Like the other steering orders, it is refused without a battle.
 */
const autoPowers = steering<'autoPowers'>((_b, { enabled }, w, p) => {
  p.autoPowers = enabled;
  for (const battle of w.battles) if (battle.id === p.id) battle.autoPowers = enabled;
  return true;
});

/**
 * The squad comes from the battle's own army, not from the active preset. The hero's skill factor
 * multiplies the lane power, and the answer of cast is the answer of the order.
 */
const laneSkill = steering<'laneSkill'>((b, { hero }, w, p) => {
  const team = squadFor(p, b.army);
  if (!team.squad.includes(hero)) return false;
  return cast(w, b, team, hero, true, lanePower(b, team) * heroSkill(p, hero), hit);
});

const burst = steering<'burst'>((b, _command, w, p) => fireBurst(w, b, squadFor(p, b.army)));

const retreat = steering<'retreat'>((b, _command, w) => {
  finish(w, b, false, true);
  return true;
});

function launchRally(w: World, p: Commander, { id }: Order<'launchRally'>): boolean {
  const rally = pick(w.rallies, id);
  // A missing rally fails here too, since undefined does not equal the commander's id.
  if (rally?.leader !== p.id || rally.phase !== 'forming') return false;
  depart(w, rally);
  return true;
}

function siegeOrder(w: World, p: Commander, { id, order }: Order<'siegeOrder'>): boolean {
  const rally = pick(w.rallies, id);
  if (!rally?.combat?.tactics) return false;
  // Runs before sideOf and issue, so that both work on the combat as it stands after the update.
  syncDefense(w, rally);
  return issue(rally.combat, p, sideOf(rally.combat, p.id), order);
}

function replay(_w: World, p: Commander, { id }: Order<'replay'>): boolean {
  // A falsy id skips this check and is stored as null, which clears the selection.
  if (id && !p.replayIds.includes(id)) return false;
  p.selectedReplay = id || null;
  return true;
}

/** Troops that an army takes to a solo battle; 0 when it cannot leave now. Only one such battle runs at a time. */
function sortie(w: World, p: Commander, army: number): number {
  if (w.left < SEASON_SECONDS_NEEDED || !canSend(w, p, army)) return 0;
  // Compares the commander, not the army, so a second army is refused as well while the first is
  // fighting.
  if (w.battles.some((battle) => battle.id === p.id && battle.expedition)) return 0;
  return size(p, army, free(w, p)).count;
}

/**
 * Only builds the battle. The callers adapt it with rescue or configure and then start it with
 * launchTrail.
 */
const prepare = (w: World, p: Commander, army: number, count: number, stage: number): LaneBattle =>
  frontBattle(w, p, army, keyOf(p.id, army), count, rosterFor(w, p, army, count), stage);

function freeSite(w: World, p: Commander, { site }: Order<'freeSite'>, { army }: OrderContext): boolean {
  // The range check comes first because the later tests use the site as an index. Sites count from
  // 0, and a level above 0 means the site is already free.
  if (!between(site, 0, SITES.length - 1) || !outskirts.access(p, site) || p.outskirts.levels[site]) return false;
  const count = sortie(w, p, army);
  if (!count) return false;
  launchTrail(w, p, outskirts.rescue(prepare(w, p, army, count, SITES[site]!.stage), site));
  return true;
}

const front =
  (elite: boolean): OrderRule<'expedition' | 'eliteStage'> =>
  (w, p, { stage }, { army }) => {
    // The range has to be checked before level(stage) is read. The highest stage allowed is the
    // one nextStage gives, so later stages cannot be skipped to.
    if (!between(stage, 1, nextStage(p.front)) || p.buildings.hq < level(stage).minimum) return false;
    // Stages count from 1 but the stars from index 0. Elite stage 1 needs a star in stars[0].
    if (elite && !p.front.stars[stage - 1]) return false;
    const count = sortie(w, p, army);
    if (!count) return false;
    launchTrail(w, p, configure(prepare(w, p, army, count, stage), elite));
    return true;
  };

function sweep(w: World, p: Commander, { stage }: Order<'sweep'>, { army }: OrderContext): boolean {
  if (!between(stage, 1, 60) || !canSend(w, p, army) || free(w, p) < MIN_TROOPS) return false;
  // A refusal here ends the order before any experience is given.
  if (!patrol(w, p, stage)) return false;
  // Stage 1 gives 4 + 1 = 5 experience, stage 10 gives 4 + 4 = 8 and stage 60 gives 4 + 20 = 24.
  awardExperience(p, teamOf(p, army), 4 + Math.ceil(stage / 3));
  tell(w, p, 'Patrouille terminée · butin et expérience reçus', 'Patrol completed · loot and experience received');
  return true;
}

function routeChest(w: World, p: Commander, { id }: Order<'routeChest'>): boolean {
  if (!claimChest(p, id)) return false;
  tell(w, p, 'Coffre régional reçu', 'Region chest collected');
  return true;
}

/**
 * The keys are the command names. The satisfies clause checks each rule against its own command
 * and keeps the exact set of keys.
 */
export const armyOrders = {
  attack: expedition('attack'),
  gather: expedition('gather'),
  hunt,
  recall,
  move,
  auto,
  autoPowers,
  laneSkill,
  burst,
  retreat,
  launchRally,
  siegeOrder,
  replay,
  freeSite,
  expedition: front(false),
  eliteStage: front(true),
  sweep,
  routeChest,
} satisfies Partial<OrderRules>;
