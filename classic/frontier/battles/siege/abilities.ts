/*
 * Works out one hero ability in a siege and applies it to the two camps' pools, which live in the
 * shared combat record. Its strength is the unit's power times the hero's rate, which the
 * situation may raise, times training and mastery. `powerPlan` turns that, under a cap, into the
 * final amount with a possible partner or jamming. The pools change first, then an event with
 * French and English captions is logged. An ability whose amount is 0 stops there, so it neither
 * counts as used nor spends the relay signal waiting for its camp.
 */
import { player } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import { activeUnits, combatEvent } from '../../ground/siege-combat.ts';
import { heroOf } from '../../ground/vocabulary.ts';
import * as journeys from '../../missions/journeys/rules.ts';
import { heroSkill } from '../../progression/hero-mastery/rules.ts';
import { opposite, type PowerPlan, powerPlan } from '../tactics/rules.ts';
import type { PowerKind, SiegeCombat, SiegeFighter, SiegeSide } from './rules.ts';
import {
  AUTOMATIC,
  BURST_CAP,
  LARGE_GARRISON,
  type Occasion,
  OPENING_TIME,
  POOL_FACTOR,
  SIEGE_SKILLS,
  SIEGE_TIME,
  SITUATIONS,
  TRAINING,
  WEAKENED,
} from './tables.ts';

/** What a situational bonus looks at. Shares are of the pools' maxima, 0 to 1. */
interface Moment {
  side: SiegeSide;
  t: number;
  friends: SiegeFighter[];
  foes: SiegeFighter[];
  own: number;
  enemy: number;
  /** The enemy's maximum is the greater one. */
  outmatched: boolean;
}

const heroes = (units: SiegeFighter[]): number => units.reduce((sum, unit) => sum + unit.heroes.length, 0);
const troops = (units: SiegeFighter[]): number => units.reduce((sum, unit) => sum + unit.count, 0);
const when = (fits: boolean, gain: number): number => (fits ? gain : 0);

/** How much of its gain an occasion brings now. */
const OCCASIONS: Record<Occasion, (m: Moment, gain: number) => number> = {
  attacking: (m, gain) => when(m.side === 'attack', gain),
  defending: (m, gain) => when(m.side === 'defense', gain),
  grouped: (m, gain) => when(m.friends.length > 1, gain),
  severalFoes: (m, gain) => when(m.foes.length > 1, gain),
  manyFoes: (m, gain) => when(troops(m.foes) > LARGE_GARRISON, gain),
  outmatched: (m, gain) => when(m.outmatched, gain),
  weakened: (m, gain) => when(m.own < WEAKENED, gain),
  early: (m, gain) => when(m.t < OPENING_TIME, gain),
  // Grows evenly from nothing at the start to the full gain at `SIEGE_TIME`, so halfway through it
  // brings half.
  late: (m, gain) => (gain * m.t) / SIEGE_TIME,
  // Follows the share already lost: a pool at 0.75 of its maximum brings a quarter of the gain.
  ownLosses: (m, gain) => gain * (1 - m.own),
  enemyLosses: (m, gain) => gain * (1 - m.enemy),
  // One unit is taken off the count, so three active friends bring twice the gain and a lone one
  // brings nothing.
  perAlly: (m, gain) => gain * (m.friends.length - 1),
  perFoe: (m, gain) => gain * (m.foes.length - 1),
  perHero: (m, gain) => gain * heroes(m.friends),
};

/** The pool of a camp and the most it can hold. */
export const poolOf = (combat: SiegeCombat, side: SiegeSide): { value: number; max: number } => ({
  value: combat[side],
  max: combat[`${side}Max`],
});

/**
 * A hero without an entry in `SITUATIONS` keeps its plain rate. The test for an own key stops
 * names that every object inherits from passing as entries.
 */
function abilityRate(combat: SiegeCombat, side: SiegeSide, hero: string): number {
  const { rate } = SIEGE_SKILLS[hero]!;
  if (!Object.hasOwn(SITUATIONS, hero)) return rate;
  const { occasion, gain, most = Infinity } = SITUATIONS[hero]!;
  const own = poolOf(combat, side);
  const enemy = poolOf(combat, opposite(side));
  const moment: Moment = {
    side,
    t: combat.t,
    friends: activeUnits(combat, side),
    foes: activeUnits(combat, opposite(side)),
    own: own.value / own.max,
    enemy: enemy.value / enemy.max,
    outmatched: enemy.max > own.max,
  };
  // `most` limits the bonus, not the rate. With a rate of 2, a gain of 0.1 per foe and four foes,
  // the result is 2 × 1.3; a `most` of 0.2 would make it 2 × 1.2.
  return rate * (1 + Math.min(most, OCCASIONS[occasion](moment, gain)));
}

/** Training of the hero itself, 1 to 1.8. */
const quality = (p: Commander, hero: string): number =>
  1 +
  Math.min(
    TRAINING.most,
    TRAINING.level * (p.heroes[hero]! - 1) +
      TRAINING.skill * p.skills[hero]! +
      TRAINING.star * (p.stars[hero]! - 1) +
      TRAINING.gear * p.gear[hero]!,
  );

/** One hero ability, cast by hand or set off by a volley. Logged even when it changes nothing. */
export function ability(
  w: World,
  combat: SiegeCombat,
  side: SiegeSide,
  unit: SiegeFighter,
  hero: string,
  manual: boolean,
): void {
  const p = player(w, unit.id);
  if (!p) return;
  const { kind } = SIEGE_SKILLS[hero]!;
  const style = combat.tactics ? journeys.route(p, hero) : '';
  const rank = journeys.grade(p, hero);
  const signal = combat.signals?.[side];
  const relay = journeys.relayBonus(signal, combat.t, p.id, hero);
  const boost = style === 'solo' ? journeys.soloSiege(rank, manual) : 0;
  // Relay and solo bonuses are percentages that are added before they multiply the rest: 10 and 5
  // make a factor of 1.15.
  const raw =
    unit.power *
    POOL_FACTOR *
    abilityRate(combat, side, hero) *
    quality(p, hero) *
    heroSkill(p, hero) *
    (manual ? 1 : AUTOMATIC) *
    (1 + (relay + boost) / 100);
  const plan = powerPlan(combat, side, unit, kind, Math.max(1, Math.round(raw)), effectCap(combat, side, kind));
  const effective = plan.amount > 0;
  applyPower(combat, side, kind, plan.amount);

  // A signal is spent only by an ability that has an effect. Otherwise it stays in place and the
  // caption doesn't mention it.
  const consumed = effective && relay > 0 ? relay : 0;
  const { fr, en } = caption(hero, kind, plan, consumed);
  const event = combatEvent(combat, side, unit, hero, kind, plan.amount, fr, en);
  event.manual = manual;
  if (plan.link) event.link = plan.link;
  if (plan.jam) event.jam = plan.jam;
  if (!effective) return;

  journeys.used(p, hero, manual);
  if (consumed && signal) {
    // The event gets its own copy, and the camp's entry goes before a relay hero may leave a new
    // one below. Deleting it later would wipe out that new signal.
    event.relay = { ...signal };
    delete combat.signals?.[side];
  }
  if (!style) return;
  event.style = style;
  event.rank = rank;
  if (style === 'relay') (combat.signals ??= {})[side] = journeys.signal(p, hero, combat.t);
}

/**
 * A heal can at most fill what is missing, so its cap is 0 on a full pool. A burst is held by two
 * bounds, what the enemy has left and a share of its maximum, and the smaller one counts.
 */
function effectCap(combat: SiegeCombat, side: SiegeSide, kind: PowerKind): number {
  if (kind === 'shield') return Infinity;
  if (kind === 'heal') {
    const own = poolOf(combat, side);
    return own.max - own.value;
  }
  const enemy = poolOf(combat, opposite(side));
  return Math.min(enemy.value, Math.ceil(enemy.max * BURST_CAP));
}

/**
 * A shield lifts pool and maximum together: 100 turns 300 of 600 into 400 of 700, where a heal
 * gives 400 of 600. Nothing is clamped here, so the amount must already respect `effectCap`.
 */
function applyPower(combat: SiegeCombat, side: SiegeSide, kind: PowerKind, amount: number): void {
  if (kind === 'burst') {
    combat[opposite(side)] -= amount;
    return;
  }
  combat[side] += amount;
  if (kind === 'shield') combat[`${side}Max`] += amount;
}

/** Who did what with whose help, and what stood in the way. */
function caption(hero: string, kind: PowerKind, plan: PowerPlan, relay: number): { fr: string; en: string } {
  const { link, jam, amount } = plan;
  const skill = SIEGE_SKILLS[hero]!;
  const who = `${link ? `${heroOf(link.hero).fr} + ` : ''}${heroOf(hero).fr} · `;
  const effect = `${kind === 'burst' ? ' −' : ' +'}${amount}`;
  let fr = who + skill.fr + effect;
  let en = who + skill.en + effect;
  if (relay) {
    fr += ` · relais +${relay} %`;
    en += ` · relay +${relay} %`;
  }
  if (link) {
    fr += ` · duo +${link.extra}`;
    en += ` · combo +${link.extra}`;
  }
  if (jam) {
    fr += ` · brouillage −${jam.blocked}`;
    en += ` · disrupted −${jam.blocked}`;
  }
  return { fr, en };
}
