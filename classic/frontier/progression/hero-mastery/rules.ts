import { owns } from '../../ground/lookups.ts';
import { FOCUS_GAINS } from '../astrolabe/tables.ts';
import { RELIC_GAINS } from '../relic-forge/tables.ts';
import { BUILDING_GAINS } from '../../ground/gains.ts';
import type { Commander } from '../../ground/records.ts';
import * as astrolabe from '../astrolabe/rules.ts';
import * as eras from '../eras/rules.ts';
import { RESERVE } from '../factory/tables.ts';
import * as heirlooms from '../heirlooms/rules.ts';
import { relicGain } from '../relic-forge/rules.ts';
import * as research from '../research/rules.ts';
import * as residents from '../residents/rules.ts';
import {
  EXPERIENCE,
  MAX_EXPERIENCE,
  RANK_POWER,
  RATES,
  SHARD_EXPERIENCE,
  TALENT_GAINS as GAINS,
  TALENT_GATES,
  type TalentId,
  TALENTS,
} from './tables.ts';

/**
 * Most factors below read the acting formation: the commander's record with `squad` set to the heroes of that army.
 */
type Team = Pick<Commander, 'squad' | 'talents' | 'experience' | 'relics' | 'equippedRelics' | 'charters'>;

export const isTalent = (id: string): id is TalentId => Object.hasOwn(TALENTS, id);

/** Adds experience to each recruited hero of a list, once each. Rivals' heroes do not learn. */
export function awardExperience(p: Commander, heroes: readonly string[], amount: number): void {
  if (p.bot || !(amount > 0)) return;
  const everyHero =
    amount *
    (astrolabe.enabled(p, 'legacy') ? 1 + FOCUS_GAINS.legacy.experience / 100 : 1) *
    residents.factor(p, 'academyhall') *
    (1 + research.gain(p, 'mentors')) *
    research.policy(p, 'scholars');
  for (const id of new Set(heroes)) {
    if (!owns(p, id)) continue;
    const gain = Math.round(
      everyHero *
        (1 +
          eras.bonus(p, 'observatories') +
          (BUILDING_GAINS.academyhall / 100) * p.buildings.academyhall +
          (learned(p, id, 'pioneer') ? GAINS.pioneer.experience / 100 : 0)),
    );
    p.experience[id] = Math.min(MAX_EXPERIENCE, (p.experience[id] ?? 0) + gain);
  }
}

/** A hero's mastery rank, 0 to 12. */
export function mastery(p: Pick<Commander, 'experience'>, id: string): number {
  const experience = p.experience[id] ?? 0;
  let rank = 0;
  while (experience >= (EXPERIENCE[rank + 1] ?? Infinity)) rank++;
  return rank;
}

/** The highest mastery rank among the commander's heroes. */
export const bestMastery = (p: Pick<Commander, 'experience'>): number =>
  Math.max(0, ...Object.keys(p.experience).map((id) => mastery(p, id)));

/** Whether a hero may take a talent now: the rows before it are taken, its own is free and the gates are met. */
export function talentAvailable(
  p: Pick<Commander, 'heroes' | 'talents' | 'experience' | 'buildings'>,
  hero: string,
  id: string,
): boolean {
  if (!owns(p, hero) || !isTalent(id)) return false;
  const { row } = TALENTS[id];
  const gate = TALENT_GATES[row]!;
  return (
    (p.talents[hero]?.length ?? 0) === row && mastery(p, hero) >= gate.rank && p.buildings.academyhall >= gate.school
  );
}

/** Whether a hero holds a talent. */
export const learned = (p: Pick<Commander, 'talents'>, id: string, key: TalentId): boolean =>
  p.talents[id]?.includes(key) ?? false;

/** How many heroes of the acting formation hold a talent. */
function talent(p: Pick<Commander, 'squad' | 'talents'>, key: TalentId): number {
  let holders = 0;
  for (const id of p.squad) if (learned(p, id, key)) holders++;
  return holders;
}

/** Assault strength in lanes, expeditions and sieges. */
export function heroPower(p: Team): number {
  let ranks = 0;
  for (const id of p.squad) ranks += mastery(p, id);
  return (
    1 +
    eras.bonus(p, 'fleet') +
    relicGain(p, 'ember') +
    (GAINS.lead / 100) * talent(p, 'lead') +
    (GAINS.command / 100) * talent(p, 'command') +
    (GAINS.legend / 100) * talent(p, 'legend') +
    (RANK_POWER / 100) * ranks
  );
}

/** Protection against casualties. */
export const resilience = (p: Team): number =>
  1 +
  relicGain(p, 'aegis') +
  (GAINS.ward / 100) * talent(p, 'ward') +
  (GAINS.shelter / 100) * talent(p, 'shelter') +
  (GAINS.guardian.protection / 100) * talent(p, 'guardian');

/** Share of a battle's losses that returns, before the other terms and the cap of that share. */
export const recovery = (p: Team): number =>
  eras.bonus(p, 'hospices') +
  relicGain(p, 'balm') +
  (GAINS.recover / 100) * talent(p, 'recover') +
  (GAINS.guardian.recovery / 100) * talent(p, 'guardian');

/** What march speed gains, as a fraction. */
export const mobility = (p: Team): number =>
  relicGain(p, 'wings') + (GAINS.trail / 100) * talent(p, 'trail') + (GAINS.pioneer.ways / 100) * talent(p, 'pioneer');

/** What gathering yields gain, as a fraction. */
export const harvest = (p: Team): number =>
  eras.bonus(p, 'convoys') +
  relicGain(p, 'compass') +
  (GAINS.forage / 100) * talent(p, 'forage') +
  (GAINS.pioneer.ways / 100) * talent(p, 'pioneer');

/** What the food and metal of a first capture gain, as a fraction. */
export const salvage = (p: Pick<Commander, 'squad' | 'talents'>): number =>
  (GAINS.salvage / 100) * talent(p, 'salvage');

/** Strength of one hero's own ability. The prism counts for its wearer in and out of the acting formation. */
export const heroSkill = (
  p: astrolabe.Stargazer &
    research.Researcher &
    heirlooms.Owner &
    Pick<Commander, 'relics' | 'equippedRelics' | 'talents'>,
  id: string,
): number =>
  (astrolabe.enabled(p, 'legacy') ? 1 + FOCUS_GAINS.legacy.skill / 100 : 1) *
  heirlooms.skill(p, id) *
  research.policy(p, 'resonance') *
  (1 +
    (p.equippedRelics[id] === 'prism' ? (RELIC_GAINS.prism / 100) * (p.relics.prism ?? 0) : 0) +
    (learned(p, id, 'focus') ? GAINS.focus / 100 : 0) +
    (learned(p, id, 'legend') ? GAINS.legend / 100 : 0));

interface MentorQuote {
  /** Spare shards of all heroes together. */
  available: number;
  /** Shards that the lesson spends. */
  cost: number;
  /** The heroes who give them, with their shares. */
  used: [hero: string, shards: number][];
  xp: number;
}

/** Shards beyond those that a hero still needs for five stars: 50 in all, 5 × k for the step from k stars. */
const spareShards = (p: Pick<Commander, 'stars' | 'shards'>, id: string): number => {
  const stars = p.stars[id];
  return stars === undefined ? 0 : p.shards[id]! - 50 + (5 * stars * (stars - 1)) / 2;
};

/** What mentoring a hero with at most `limit` spare shards would spend and give, or null. */
export function mentorQuote(
  p: Pick<Commander, 'heroes' | 'stars' | 'shards' | 'experience'>,
  hero: string,
  limit = 25,
): MentorQuote | null {
  if (!owns(p, hero) || (limit !== 5 && limit !== 25)) return null;
  const remaining = MAX_EXPERIENCE - (p.experience[hero] ?? 0);
  const sources = Object.keys(p.shards)
    .map((id) => ({ id, spare: spareShards(p, id) }))
    .filter(({ spare }) => spare > 0)
    .sort((a, b) => b.spare - a.spare);
  const available = sources.reduce((sum, { spare }) => sum + spare, 0);
  const cost = Math.min(available, limit, Math.ceil(remaining / SHARD_EXPERIENCE));
  if (!cost) return null;

  const used: MentorQuote['used'] = [];
  let left = cost;
  for (const { id, spare } of sources) {
    if (!left) break;
    const shards = Math.min(left, spare);
    used.push([id, shards]);
    left -= shards;
  }
  return { available, cost, used, xp: Math.min(remaining, SHARD_EXPERIENCE * cost) };
}

interface ExchangeQuote {
  id: string;
  /** `minutes` of the workshop's reserve, heirloom `sparks` or the id of another hero. */
  target: string;
  count: number;
  /** Shards that the giving hero has. */
  stock: number;
  /** The largest count possible. */
  max: number;
  /** Shards spent. */
  cost: number;
  /** Seconds, sparks or shards gained. */
  gain: number;
}

/** Most units of one exchange. */
const EXCHANGE_LIMIT = 10;

/** Most seconds that the workshop's time reserve may hold. */
const RESERVE_LIMIT = 1e12;

/** A tavern exchange of shards that a five-star hero no longer needs, or null. */
export function exchangeQuote(
  p: Pick<Commander, 'buildings' | 'heroes' | 'stars' | 'shards'> & Partial<Pick<Commander, 'factory' | 'heirlooms'>>,
  id: string,
  target: string,
  count = 1,
): ExchangeQuote | null {
  if (!p.buildings.tavern || !owns(p, id) || p.stars[id] !== 5) return null;
  const stock = p.shards[id]!;
  if (!Number.isSafeInteger(stock) || !Number.isInteger(count) || count < 1 || count > EXCHANGE_LIMIT) return null;

  let rate = RATES.other;
  let unit = 1;
  let need = EXCHANGE_LIMIT;
  if (target === 'minutes') {
    unit = RESERVE;
    if (!p.buildings.workshop || !p.factory || p.factory.seconds + unit * count > RESERVE_LIMIT) return null;
  } else if (target === 'sparks') {
    if (!p.heirlooms || !Number.isSafeInteger(p.heirlooms.dust + count)) return null;
  } else {
    const stars = p.stars[target]!;
    if (!owns(p, target) || !(stars >= 1 && stars <= 4)) return null;
    rate = RATES.hero;
    need = 5 * stars - p.shards[target]!;
  }
  const max = Math.min(EXCHANGE_LIMIT, need, Math.floor(stock / rate));
  return count <= max ? { id, target, count, stock, max, cost: rate * count, gain: unit * count } : null;
}
