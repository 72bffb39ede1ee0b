/*
 * Works out what each step of a commander's progress costs: construction, research, heroes, their
 * equipment, land and recruits. The functions read the commander's current levels and bonuses and
 * return a fresh `Cost` for the next step, or null when that step is not available. Nothing is
 * deducted here: `pay` in `payment.ts` refuses null, checks the requirements and takes food, metal
 * and crystals. Seconds, shards and the recruit count are only reported in the result.
 */
import { FAST_WAIT } from '../../../../shared/city-numbers.ts';
import { owns } from '../../ground/lookups.ts';
import { size as batchSize } from '../../progression/muster/rules.ts';
import { FOOD } from '../../progression/muster/tables.ts';
import { BUILDING_GAINS as GAINS, SPECIALTY_GAINS } from '../../ground/gains.ts';
import type { Commander, Cost } from '../../ground/records.ts';
import {
  FIRST_HEROES,
  foundations,
  headquartersPath,
  HERO_PRICES,
  MAX_BUILDING,
  MAX_GEAR,
  MAX_HERO,
  MAX_LAND,
  MAX_SKILL,
  MAX_STARS,
  MAX_TECH,
  type Support,
} from './tables.ts';
import * as eras from '../../progression/eras/rules.ts';
import * as outskirts from '../../progression/outskirts/rules.ts';
import { requirement } from '../../progression/paragons/rules.ts';
import { PARAGONS } from '../../progression/paragons/tables.ts';
import * as research from '../../progression/research/rules.ts';
import { ADVANCED } from '../../progression/research/tables.ts';
import * as residents from '../../progression/residents/rules.ts';
import { recruitSpace, trainingSpeed } from '../../progression/specialists/rules.ts';
import * as urban from '../../progression/urban/rules.ts';
import { cap, type Leader } from '../armies.ts';
import { HEROES, heroOf, unlock } from '../../ground/vocabulary.ts';

/**
 * `hq` defaults to 1, so a price that names no headquarters level asks only for the first one.
 */
const cost = (food: number, metal: number, cores = 0, seconds = 0, hq = 1): Cost => ({
  food,
  metal,
  cores,
  seconds,
  hq,
});

/** What all construction prices of a commander share. */
interface BuildRates {
  /**
   * Multiplies food and metal, so 1 leaves prices unchanged; construction time does not use it.
   */
  discount: number;
  /** Construction speed of the headquarters, and of any other building. */
  hq: number;
  other: number;
}

export function buildRates(p: Leader): BuildRates {
  const { power, bureau } = p.buildings;
  // The bureau's resident rate is added to that of the headquarters or power, not multiplied: 0.10
  // and 0.05 give a factor of 1.15.
  const staff = 1 + residents.rate(p, 'bureau');
  const speed =
    urban.rate(p, 'build') *
    outskirts.factor(p, 'build') *
    research.policy(p, 'planning') *
    (1 + eras.bonus(p, 'builders')) *
    (1 + research.gain(p, 'engineering') + (GAINS.power / 100) * power + (GAINS.bureau / 100) * bureau) *
    (p.specialty === 'builder' ? 1 + SPECIALTY_GAINS.builder.speed / 100 : 1);
  return {
    discount: 1 + research.gain(p, 'prefab'),
    hq: speed * (staff + residents.rate(p, 'hq')),
    other: speed * (staff + residents.rate(p, 'power')),
  };
}

/**
 * `have` is the level at the moment of pricing, which lets `pay` compare without a lookup. A cost
 * kept while buildings change goes stale.
 */
const needs = (p: Leader, support: readonly Support[]): Cost['requires'] =>
  support.map(([id, level]) => ({ id, level, have: p.buildings[id] }));

/** Next level of a building, or its first construction; null at the last level. */
export function buildCost(p: Leader, id: string, rates: BuildRates = buildRates(p)): Cost | null {
  const level = p.buildings[id];
  const weight = unlock[id] ?? 1;
  const speed = id === 'hq' ? rates.hq : rates.other;
  // Speed divides the base time, and fast timers replace the result with one fixed wait, whatever
  // the level.
  const seconds = (base: number) => (p.fastTimers ? FAST_WAIT : Math.ceil(base / speed));

  if (!level) {
    const foundation = foundations[id];
    // With weight 3, a discount factor of 1 and speed 1, this is 90 food, 120 metal and 36
    // seconds.
    const first = cost(
      Math.ceil(30 * weight * rates.discount),
      Math.ceil(40 * weight * rates.discount),
      0,
      seconds(12 * weight),
      foundation?.hq ?? weight,
    );
    first.requires = needs(p, foundation?.support ?? []);
    return first;
  }
  if (level >= MAX_BUILDING) return null;

  // Up to level 8 the factor is 1; after that each level adds 22 % on top of the power curve. From
  // level 10 it is 1.4884, so food is 15 × 100 × 1.4884, rounded up to 2233.
  const scale = 1.22 ** Math.max(0, level - 8);
  const food = Math.ceil(15 * level ** 2 * scale * rates.discount);
  const metal = Math.ceil((id === 'hq' ? 42 : 22) * level ** 1.75 * scale * rates.discount);
  const time = seconds((id === 'hq' ? 18 : 9) * level ** 1.6 * scale);
  // Other buildings need a headquarters at least as high as the level they are reaching. The
  // headquarters asks for its own current level, which it has by definition.
  const next = cost(food, metal, 0, time, id === 'hq' ? level : Math.max(weight, level + 1));
  // Land steps come every five levels: going from 4 to 5 needs land 1, from 5 to 6 needs land 2.
  next.land = id === 'hq' ? Math.ceil((level + 1) / 5) : 1;
  // Levels start at 1 and the list at 0. The check for the last level above keeps the index within
  // its 24 entries.
  if (id === 'hq') next.requires = needs(p, [[headquartersPath[level - 1]!, level]]);
  return next;
}

/** Study speed of the base technologies, and of the advanced ones. */
interface StudyRates {
  base: number;
  advanced: number;
}

export function studyRates(p: Leader): StudyRates {
  const speed =
    urban.rate(p, 'study') *
    outskirts.factor(p, 'lab') *
    (1 + eras.bonus(p, 'schools')) *
    (1 + (GAINS.academy / 100) * p.buildings.academy) *
    (p.specialty === 'builder' ? 1 + SPECIALTY_GAINS.builder.speed / 100 : 1);
  // Both kinds share the same speed and differ only in which residents help.
  return { base: speed * residents.factor(p, 'academy'), advanced: speed * residents.factor(p, 'lab') };
}

/** Growth of base technologies: 38 % a level up to 12, then slower. */
const studyScale = (level: number, late: number): number =>
  level < 12 ? 1.38 ** level : 1.38 ** 11 * late ** (level - 11);

export function researchCost(p: Leader, id: string, rates: StudyRates = studyRates(p)): Cost | null {
  // Advanced technologies have their own price rule and must branch off before the base formula
  // and its level limit.
  if (Object.hasOwn(ADVANCED, id)) return research.advancedCost(p, id, rates.advanced);
  const level = research.rank(p, id);
  if (level >= MAX_TECH) return null;
  const tier = level + 1;
  const seconds = p.fastTimers ? FAST_WAIT : Math.ceil((20 * tier * studyScale(level, 1.21)) / rates.base);
  // From level 2, metal is 30 × 3 × 1.9044, rounded up to 172, with 162 food and 2 crystals. `lab:
  // tier` keeps the laboratory level with the technology.
  return { ...cost(18 * tier ** 2, Math.ceil(30 * tier * studyScale(level, 1.22)), level, seconds), lab: tier };
}

const heroOrder: ReadonlyMap<string, number> = new Map(Object.keys(HEROES).map((id, i) => [id, i]));

/** Recruiting a hero or raising its level. A paragon joins for free once its task is done. */
export function heroCost(p: Commander, id: string): Cost | null {
  const level = p.heroes[id] ?? 0;
  if (!level && Object.hasOwn(PARAGONS, id)) {
    const task = requirement(p, id);
    // Null until the task is done, then a price of zero, which `pay` accepts.
    return task && task.progress >= task.goal ? cost(0, 0) : null;
  }
  if (level >= MAX_HERO) return null;
  if (level) {
    return cost(0, 8 * level, Math.ceil((3 + level) * (1 + research.gain(p, 'archives'))));
  }
  // The order of `HEROES` decides who gets an entry of `FIRST_HEROES`; later positions find none
  // and fall back to rarity.
  const [cores, hq] = FIRST_HEROES[heroOrder.get(id) ?? -1] ?? HERO_PRICES[heroOf(id).rarity];
  return cost(0, 0, cores, 0, hq);
}

/** The next step of land. */
export const expandCost = ({ land }: Pick<Commander, 'land'>): Cost | null =>
  land >= MAX_LAND ? null : cost(85 * land ** 2, 110 * land ** 2, 4 * land, 0, 1 + 4 * (land - 1));

const equipment = (p: Leader, metal: number): number =>
  Math.ceil(metal * (1 - (GAINS.workshop / 100) * p.buildings.workshop) * (1 + research.gain(p, 'artisan')));

/** The level an advancement starts from, or null when the hero is not here or has reached the last one. */
const open = (p: Leader, id: string, levels: Record<string, number>, max: number): number | null =>
  owns(p, id) && levels[id]! < max ? levels[id]! : null;

export function gearCost(p: Leader, id: string): Cost | null {
  const level = open(p, id, p.gear, MAX_GEAR);
  // Level 0 is a valid start, hence the test against null rather than for a falsy value. From
  // level 3 the metal is 400 before the workshop and research factors, plus 3 crystals.
  return level === null ? null : cost(0, equipment(p, 25 * (level + 1) ** 2), level);
}

export function armorCost(p: Leader, id: string): Cost | null {
  const level = open(p, id, p.armor, MAX_GEAR);
  if (level === null) return null;
  // Halving rounds down, so the first two steps need no crystals.
  return cost(10 * (level + 1), equipment(p, 18 * (level + 1) ** 2), Math.floor(level / 2));
}

export function scannerCost(p: Leader, id: string): Cost | null {
  const level = open(p, id, p.scanner, MAX_GEAR);
  return level === null ? null : cost(12 * (level + 1) ** 2, equipment(p, 8 * (level + 1)), 1 + level);
}

export function skillCost(p: Leader, id: string): Cost | null {
  const level = open(p, id, p.skills, MAX_SKILL);
  return level === null ? null : cost(0, 12 * (level + 1), 3 + 2 * level);
}

/** `shards` are taken by the caller. */
export function starCost(p: Leader, id: string): Cost | null {
  const stars = open(p, id, p.stars, MAX_STARS);
  // From one star: 2 crystals and 5 shards. `pay` does not look at `shards`.
  return stars === null ? null : { ...cost(0, 0, 2 * stars), shards: 5 * stars };
}

/** Training speed of recruits. */
export const recruitRate = (p: Leader): number =>
  urban.rate(p, 'train') * trainingSpeed(p) * outskirts.factor(p, 'train') * residents.factor(p, 'barracks');

/** Seconds to train a group of recruits. */
export const recruitTime = (p: Leader, n: number): number =>
  p.fastTimers ? FAST_WAIT : Math.ceil((6 + Math.ceil(n / 3)) / recruitRate(p));

/** One batch of recruits, as large as the barracks and the garrison's room allow. */
export function trainCost(p: Leader): Cost | null {
  // Room left is the cap minus troops and `recruitSpace`: with a cap of 100, 90 troops and 4 set
  // aside, a batch of 10 shrinks to 6. A full garrison gives zero or less, hence null below.
  const batch = Math.min(batchSize(p), cap(p) - p.troops - recruitSpace(p));
  return batch > 0 ? { ...cost(FOOD * batch, 0, 0, recruitTime(p, batch)), count: batch } : null;
}

export const fortifyCost: Cost = cost(15, 45);
