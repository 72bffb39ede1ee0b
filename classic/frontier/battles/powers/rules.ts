import { teamOf } from '../../ground/lookups.ts';
import { isFoe, reinforce, shelter } from '../../ground/lane-combat.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { LaneBattle, LaneObject } from '../lane/rules.ts';
import type { LossCause } from '../road/rules.ts';
import { BUFF_SECONDS, descriptions, MANUAL, type PowerKind, powerOf, POWERS } from './tables.ts';
import * as journeys from '../../missions/journeys/rules.ts';
import * as road from '../road/rules.ts';

/** Damages an object of the battle; answers the damage dealt. */
export type Hit = (w: World, b: LaneBattle, o: LaneObject, damage: number) => number;

/** The last power cast in a battle. */
export interface LaneCast {
  hero: string;
  kind: PowerKind;
  fr: string;
  en: string;
  /** Damage, shield, troops or percent, by kind. */
  amount: number;
  at: number;
  /** Seconds of a fury or haste, else 0. */
  duration: number;
  x: number;
  y: number;
  /** The hero's journey style and its grade. */
  style?: string;
  rank?: number;
  /** Side effect of a solo shield or heal. */
  extra?: number;
  /** Percent that another hero's relay added. */
  bonus?: number;
}

/** A floating damage total over one column. */
export interface LaneImpact {
  at: number;
  x: number;
  y: number;
  /** When the struck object appeared; with `lane` it names the column. */
  spawn: number;
  lane: number;
  amount: number;
  dead: boolean;
}

/** One hero's power button. */
export interface LaneAbility {
  hero: string;
  kind: PowerKind;
  fr: string;
  en: string;
  cd: number;
  descFr: string;
  descEn: string;
  /** Battle time from which a tap can succeed. */
  ready: number;
  duration: number;
  style?: string;
  rank?: number;
  /** Percent that a live relay would add. */
  relay?: number;
}

export interface PowersView {
  abilities: LaneAbility[];
  cast: LaneCast | null;
  autoPowers: boolean;
  barrier: number;
  furyUntil: number;
  hasteUntil: number;
  impacts: LaneImpact[];
}

type Caster = Pick<Commander, 'id' | 'squad' | 'heroes' | 'skills' | 'stars'>;

const LOCK_SECONDS = 1.15;
const CHECK_SECONDS = 0.25;
const BUFF_PERCENT = 45;
export const MOST_IMPACTS = 14;
const IMPACT_SECONDS = 1;
/** Hits on one column within this time show as one number. */
const IMPACT_MERGE = 0.18;

/** Damage factor of a running fury. */
export function fury(b: LaneBattle): number {
  return b.t < (b.furyUntil ?? 0) ? 1 + (b.fury ?? 0) / 100 : 1;
}

/** Attack-speed factor of a running haste. */
export function haste(b: LaneBattle): number {
  return b.t < (b.hasteUntil ?? 0) ? 1 + (b.haste ?? 0) / 100 : 1;
}

/** How strong a hero casts, against a fresh hero's automatic cast of an ordinary power. */
export function intensity(p: Caster, hero: string, manual: boolean, relay: number): number {
  return (
    (1 + relay / 100) *
    powerOf(hero).scale *
    (manual ? 1 + MANUAL / 100 : 1) *
    (1 + 0.018 * (p.heroes[hero]! - 1) + 0.04 * (p.skills[hero] ?? 0) + 0.06 * ((p.stars[hero] ?? 1) - 1))
  );
}

/** Battle time from which the hero at this place of the formation may cast. */
export function ready(b: LaneBattle, hero: string, index: number): number {
  return Math.max(b.skillLock ?? 0, b.cooldowns?.[hero] ?? 1.2 + 0.4 * index);
}

/** Battle time from which a tap succeeds: a weaker buff also waits for the stronger one to end. */
export function manualReady(b: LaneBattle, p: Caster, hero: string, index: number): number {
  const from = ready(b, hero, index);
  const { kind } = powerOf(hero);
  if (kind !== 'fury' && kind !== 'haste') return from;
  const end = buffEnd(b, kind);
  if (end <= b.t) return from;
  const relay = journeys.relayBonus(b.signal, b.t, p.id, hero);
  const percent = Math.round(BUFF_PERCENT * intensity(p, hero, true, relay));
  return (b[kind] ?? 0) > percent ? Math.max(from, end) : from;
}

function buffEnd(b: LaneBattle, kind: 'fury' | 'haste'): number {
  return b[`${kind}Until`] ?? 0;
}

/** Live enemies, the guardian first, then the nearest to the column. */
function threats(b: LaneBattle): LaneObject[] {
  return b.objects.filter(isFoe).sort((a, z) => Number(z.kind === 'boss') - Number(a.kind === 'boss') || z.y - a.y);
}

/** A power about to be cast. */
interface Casting {
  kind: PowerKind;
  strength: number;
  /** Lane power times the hero's own skill factor. */
  base: number;
  /** Journey grade of a solo hero and the extra share that it gives; both 0 for others. */
  grade: number;
  solo: number;
}

/** What a cast achieved. */
interface Effect {
  amount: number;
  extra: number;
  duration: number;
  x: number;
  y: number;
}

/**
 * Casts a hero's power; `base` is the lane power times the hero's own skill factor. A refused cast leaves no trace; one
 * whose targets take no damage still counts as a use.
 */
export function cast(
  w: World,
  b: LaneBattle,
  p: Commander,
  hero: string,
  manual: boolean,
  base: number,
  hit: Hit,
): boolean {
  const index = p.squad.indexOf(hero);
  if (index < 0 || !Object.hasOwn(POWERS, hero) || b.t < ready(b, hero, index)) return false;
  const { kind, fr, en, cd } = powerOf(hero);
  const style = journeys.route(p, hero);
  const rank = journeys.grade(p, hero);
  const relay = journeys.relayBonus(b.signal, b.t, p.id, hero);
  const solo = style === 'solo' ? journeys.rankValue(rank, 0.25, 0.4) : 0;
  const casting = { kind, strength: intensity(p, hero, manual, relay), base, solo, grade: solo ? rank : 0 };

  const effect = apply(w, b, casting, hit);
  if (!effect) return false;

  (b.cooldowns ??= {})[hero] = b.t + cd;
  b.skillLock = b.t + LOCK_SECONDS;
  if (effect.amount > 0) {
    journeys.used(p, hero, manual);
    const casts = (b.journeyCasts ??= {});
    casts[hero] = Math.min(99, (casts[hero] ?? 0) + 1);
    if (relay > 0) delete b.signal;
    if (style === 'relay') b.signal = journeys.signal(p, hero, b.t);
  }
  const { extra, ...shown } = effect;
  road.skill(b, hero, kind, effect.amount, extra, manual);
  b.cast = {
    hero,
    kind,
    fr,
    en,
    at: b.t,
    ...shown,
    ...(style && { style, rank }),
    ...(extra > 0 && { extra }),
    ...(relay > 0 && { bonus: relay }),
  };
  return true;
}

/** Null when the power would achieve nothing. */
function apply(w: World, b: LaneBattle, casting: Casting, hit: Hit): Effect | null {
  switch (casting.kind) {
    case 'strike':
    case 'wave':
      return attack(w, b, casting, hit);
    case 'shield':
      return shield(b, casting);
    case 'heal':
      return heal(b, casting);
    default:
      return buff(b, casting, casting.kind);
  }
}

/** An effect on the column itself. */
const onColumn = (b: LaneBattle, amount: number, extra = 0, duration = 0): Effect => ({
  amount,
  extra,
  duration,
  x: b.x,
  y: 0.8,
});

function attack(w: World, b: LaneBattle, { kind, strength, base, solo }: Casting, hit: Hit): Effect | null {
  const foes = threats(b);
  if (foes.length === 0) return null;
  const { x, y } = foes[0]!;
  const damage = Math.ceil(base * strength * (kind === 'strike' ? 2.35 : 1.05));
  const targets = kind === 'wave' ? foes : foes.slice(0, solo > 0 ? 2 : 1);
  let amount = 0;
  targets.forEach((foe, i) => {
    amount += hit(w, b, foe, Math.ceil(damage * soloShare(kind, solo, i, targets.length)));
  });
  return { amount, extra: 0, duration: 0, x, y };
}

function shield(b: LaneBattle, { strength, solo }: Casting): Effect | null {
  const amount = shelter(b, Math.ceil((4 + 0.26 * b.count) * strength));
  return amount > 0 ? onColumn(b, amount, reinforce(b, Math.ceil(amount * solo))) : null;
}

function heal(b: LaneBattle, { strength, solo }: Casting): Effect | null {
  const amount = reinforce(b, Math.ceil((3 + 0.18 * b.initial) * strength));
  return amount > 0 ? onColumn(b, amount, shelter(b, Math.ceil(amount * solo))) : null;
}

/** A weaker buff never replaces a stronger one that still runs. */
function buff(b: LaneBattle, { strength, grade }: Casting, kind: 'fury' | 'haste'): Effect | null {
  const percent = Math.round(BUFF_PERCENT * strength);
  if (buffEnd(b, kind) > b.t && (b[kind] ?? 0) > percent) return null;
  const seconds = BUFF_SECONDS + grade;
  b[kind] = percent;
  b[`${kind}Until`] = b.t + seconds;
  return onColumn(b, percent, 0, seconds);
}

/** A solo wave hits its first foe harder; a solo strike also reaches a second one, or hits a lone foe harder. */
function soloShare(kind: PowerKind, solo: number, index: number, targets: number): number {
  if (solo === 0) return 1;
  if (kind === 'wave') return index === 0 ? 1 + solo : 1;
  if (targets === 1) return 1 + solo;
  return index === 0 ? 1 : 2 * solo;
}

/** Lets the squad cast by itself, at most one power a look. `base` gives each hero's base power. */
export function autoCast(w: World, b: LaneBattle, p: Commander, base: (hero: string) => number, hit: Hit): void {
  if (b.t < (b.nextCastCheck ?? 0) || b.t < (b.skillLock ?? 0)) return;
  b.nextCastCheck = b.t + CHECK_SECONDS;
  const closed = b.titan?.armored === true || b.expedition?.armored === true;
  const foe = b.objects.some(isFoe);
  for (let i = 0; i < p.squad.length; i += 1) {
    const hero = p.squad[i]!;
    if (!Object.hasOwn(POWERS, hero) || b.t < ready(b, hero, i)) continue;
    if (!worthCasting(b, powerOf(hero).kind, foe, closed)) continue;
    if (cast(w, b, p, hero, false, base(hero), hit)) return;
  }
}

function worthCasting(b: LaneBattle, kind: PowerKind, foe: boolean, closed: boolean): boolean {
  if (kind === 'shield') return (b.barrier ?? 0) <= 0.15 * b.count;
  if (kind === 'heal') return true;
  if (!foe || closed) return false;
  if (kind === 'fury' || kind === 'haste') return buffEnd(b, kind) <= b.t + 0.5;
  return true;
}

/** Books damage dealt: in the log, and as a floating number. */
export function impact(b: LaneBattle, o: LaneObject, amount: number): void {
  if (amount <= 0) return;
  road.log(b).damage += amount;
  const impacts = (b.impacts ??= []);
  const lane = o.origin ?? o.x;
  const dead = o.hp <= 0;
  const recent = impacts.find((i) => i.spawn === o.at && i.lane === lane && !i.dead && b.t - i.at < IMPACT_MERGE);
  if (recent) {
    recent.amount += amount;
    recent.dead = dead;
    return;
  }
  impacts.push({ at: b.t, x: o.x, y: o.y, spawn: o.at, lane, amount, dead });
  while (impacts.length > MOST_IMPACTS || b.t - impacts[0]!.at > IMPACT_SECONDS) impacts.shift();
}

/** Takes losses: the barrier first, then the column. */
export function absorb(b: LaneBattle, losses: number, cause: LossCause = 'column'): void {
  const barrier = b.barrier ?? 0;
  const blocked = Math.min(losses, barrier);
  const lost = Math.min(b.count, losses - blocked);
  const entry = road.log(b);
  entry.blocked += blocked;
  entry.loss[cause] += lost;
  b.barrier = barrier - blocked;
  b.count -= lost;
  b.loss += lost;
}

/** The powers of a battle as every seat sees them. */
export function laneView(b: LaneBattle, p: Commander): PowersView {
  return {
    abilities: teamOf(p, b.army)
      .filter((hero) => Object.hasOwn(POWERS, hero))
      .map((hero, index) => abilityView(b, p, hero, index)),
    cast: b.cast ?? null,
    autoPowers: b.autoPowers,
    barrier: b.barrier ?? 0,
    furyUntil: b.furyUntil ?? 0,
    hasteUntil: b.hasteUntil ?? 0,
    impacts: b.impacts ?? [],
  };
}

function abilityView(b: LaneBattle, p: Commander, hero: string, index: number): LaneAbility {
  const { kind, fr, en, cd } = powerOf(hero);
  const style = journeys.route(p, hero);
  const rank = journeys.grade(p, hero);
  const relay = journeys.relayBonus(b.signal, b.t, p.id, hero);
  const buff = kind === 'fury' || kind === 'haste';
  return {
    hero,
    kind,
    fr,
    en,
    cd,
    descFr: descriptions[kind].fr,
    descEn: descriptions[kind].en,
    ready: manualReady(b, p, hero, index),
    duration: buff ? BUFF_SECONDS + (style === 'solo' ? rank : 0) : 0,
    ...(style && { style, rank }),
    ...(relay > 0 && { relay }),
  };
}
