import { player } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import { activeUnits, combatEvent } from '../../ground/siege-combat.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import * as journeys from '../../missions/journeys/rules.ts';
import { heroSkill } from '../../progression/hero-mastery/rules.ts';
import { opposite, powerPlan } from '../tactics/rules.ts';
import type { PowerPlan } from '../tactics/rules.ts';
import type { PowerKind, SiegeCombat, SiegeFighter, SiegeSide } from './rules.ts';
import { POOL_FACTOR, SIEGE_SKILLS, SIEGE_TIME } from './tables.ts';

/** A burst takes at most this share of the enemy's maximum. */
const BURST_CAP = 0.24;
/** An ability that a volley sets off, beside one cast by hand. */
const AUTOMATIC = 0.42;

/** What a situational bonus looks at. Shares are of the pools' maxima, 0 to 1. */
interface Situation {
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

/** What the moment adds to an ability's rate. Heroes without an entry are always the same. */
const SITUATIONS: Record<string, (s: Situation) => number> = {
  sylva: (s) => (s.friends.length > 1 ? 0.45 : 0),
  copper: (s) => (s.side === 'defense' ? 0.4 : 0),
  neve: (s) => (s.own < 0.5 ? 0.5 : 0),
  prism: (s) => (s.foes.length > 1 ? 0.5 : 0),
  cinder: (s) => (0.55 * s.t) / SIEGE_TIME,
  helios: (s) => (s.outmatched ? 0.45 : 0),
  mako: (s) => Math.min(0.6, 0.15 * (s.friends.length - 1)),
  patch: (s) => 0.65 * (1 - s.own),
  spark: (s) => (s.t < 5 ? 0.5 : 0),
  rook: (s) => (s.side === 'defense' ? 0.5 : 0),
  saffron: (s) => Math.min(0.6, 0.07 * heroes(s.friends)),
  nimbus: (s) => 0.65 * (1 - s.enemy),
  volt: (s) => Math.min(0.6, 0.2 * (s.foes.length - 1)),
  nyx: (s) => (s.t < 5 ? 0.5 : 0),
  atlas: (s) => (s.side === 'attack' ? 0.35 : 0),
  rex: (s) => 0.6 * (1 - s.own),
  mei: (s) => (s.friends.length > 1 ? 0.5 : 0),
  orion: (s) => 0.65 * (1 - s.enemy),
  sol: (s) => (s.own < 0.5 ? 0.55 : 0),
  echo: (s) => Math.min(0.65, 0.08 * heroes(s.friends)),
  flint: (s) => (s.foes.length > 1 ? 0.55 : 0),
  jade: (s) => (s.friends.length > 1 ? 0.45 : 0),
  odin: (s) => (s.side === 'defense' ? 0.45 : 0),
  sky: (s) => (s.outmatched ? 0.45 : 0),
  axel: (s) => (0.55 * s.t) / SIEGE_TIME,
  luna: (s) => Math.min(0.6, 0.07 * heroes(s.friends)),
  titan: (s) => (troops(s.foes) > 30 ? 0.4 : 0),
};

/** The pool of a camp and the most it can hold. */
export const poolOf = (combat: SiegeCombat, side: SiegeSide): { value: number; max: number } => ({
  value: combat[side],
  max: combat[`${side}Max`],
});

export function abilityRate(combat: SiegeCombat, side: SiegeSide, hero: string): number {
  const { rate } = SIEGE_SKILLS[hero];
  const situation = SITUATIONS[hero];
  if (!situation) return rate;
  const own = poolOf(combat, side);
  const enemy = poolOf(combat, opposite(side));
  const bonus = situation({
    side,
    t: combat.t,
    friends: activeUnits(combat, side),
    foes: activeUnits(combat, opposite(side)),
    own: own.value / own.max,
    enemy: enemy.value / enemy.max,
    outmatched: enemy.max > own.max,
  });
  return rate * (1 + bonus);
}

/** Training of the hero itself, 1 to 1.8. */
const quality = (p: Commander, hero: string): number =>
  1 +
  Math.min(
    0.8,
    0.018 * (p.heroes[hero] - 1) + 0.04 * p.skills[hero] + 0.035 * (p.stars[hero] - 1) + 0.012 * p.gear[hero],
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
  const { kind } = SIEGE_SKILLS[hero];
  const style = combat.tactics ? journeys.route(p, hero) : '';
  const rank = journeys.grade(p, hero);
  const signal = combat.signals?.[side];
  const relay = journeys.relayBonus(signal, combat.t, p.id, hero);
  const boost = style === 'solo' ? journeys.soloSiege(rank, manual) : 0;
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

  const consumed = effective && relay > 0 ? relay : 0;
  const { fr, en } = caption(hero, kind, plan, consumed);
  const event = combatEvent(combat, side, unit, hero, kind, plan.amount, fr, en);
  event.manual = manual;
  if (plan.link) event.link = plan.link;
  if (plan.jam) event.jam = plan.jam;
  if (!effective) return;

  journeys.used(p, hero, manual);
  if (consumed && signal) {
    event.relay = { ...signal };
    delete combat.signals?.[side];
  }
  if (!style) return;
  event.style = style;
  event.rank = rank;
  if (style === 'relay') (combat.signals ??= {})[side] = journeys.signal(p, hero, combat.t);
}

function effectCap(combat: SiegeCombat, side: SiegeSide, kind: PowerKind): number {
  if (kind === 'shield') return Infinity;
  if (kind === 'heal') {
    const own = poolOf(combat, side);
    return own.max - own.value;
  }
  const enemy = poolOf(combat, opposite(side));
  return Math.min(enemy.value, Math.ceil(enemy.max * BURST_CAP));
}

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
  const skill = SIEGE_SKILLS[hero];
  const who = `${link ? `${HEROES[link.hero].fr} + ` : ''}${HEROES[hero].fr} · `;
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
