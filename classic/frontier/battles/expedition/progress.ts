import type { Commander, World } from '../../ground/records.ts';
import type { LaneBattle } from '../lane/rules.ts';
import { day } from '../../ground/lookups.ts';
import { rate } from './rules.ts';
import { DAILY_SWEEPS, STAGES, chests } from './tables.ts';

/** A commander's way through the solo fronts. */
export interface FrontProgress {
  /** Best stars of each cleared stage, 1 to 3; stage s stands at index s − 1. */
  stars: number[];
  /** Claimed region chests as "region:chest". */
  chests: string[];
  /** Calendar day of the last patrol, and the patrols made on it. */
  day: number;
  used: number;
  /** Stage of the last ordinary run, won or lost; 0 before any. */
  last: number;
  /** For each hero two words of 30 bits; the bit of a stage is set once the hero has won it. */
  practice?: Record<string, [number, number]>;
}

/** Resources paid; a missing one counts 0. */
export interface Loot {
  food?: number;
  metal?: number;
  cores?: number;
  tickets?: number;
}

export const WORD_BITS = 30;
export const CHEST_ID = /^[0-5]:[0-2]$/;
const RESOURCES = ['food', 'metal', 'cores', 'tickets'] as const;

export function fresh(p: Commander): void {
  p.front ??= { stars: [], chests: [], day: -1, used: 0, last: 0 };
  p.laneReports ??= [];
}

/** Adds a reward to the commander's stocks. */
export function credit(p: Commander, loot: Loot): void {
  for (const key of RESOURCES) p[key] += loot[key] ?? 0;
}

export function nextStage(front: FrontProgress): number {
  return Math.min(STAGES, front.stars.length + 1);
}

export function regionStars(front: FrontProgress, region: number): number {
  let stars = 0;
  for (let i = 10 * region; i < 10 * region + 10; i += 1) stars += front.stars[i] ?? 0;
  return stars;
}

export function firstLoot(stage: number): Required<Loot> {
  return {
    food: 38 + 6 * stage,
    metal: 34 + 6 * stage,
    cores: 3 + Math.ceil(stage / 4),
    tickets: stage % 5 === 0 ? 2 : 0,
  };
}

export function chestLoot(region: number, chest: number): Required<Loot> {
  const scale = (region + 1) * (chest + 1);
  return { food: 120 * scale, metal: 110 * scale, cores: 12 * scale, tickets: chest + 1 };
}

export function sweepLoot(stage: number): Loot {
  return { food: 18 + 3 * stage, metal: 15 + 3 * stage, cores: 1 + Math.floor(stage / 10) };
}

/** Patrols are counted by calendar day. */
export const sweepDay = day;

export function sweepsLeft(w: Pick<World, 'clock'>, front: FrontProgress): number {
  return front.day === sweepDay(w) ? DAILY_SWEEPS - front.used : DAILY_SWEEPS;
}

/** Experience of a hero that wins a cleared stage for the first time: half the first clear's. */
export function practiceXP(stage: number): number {
  return Math.ceil((12 + stage) / 2);
}

/** True while the hero has not been in a squad that won the stage. */
export function unfamiliar(p: Pick<Commander, 'front'>, hero: string, stage: number): boolean {
  const practice = p.front.practice;
  if (!practice || !Object.hasOwn(practice, hero)) return true;
  const i = stage - 1;
  return (practice[hero]![Math.floor(i / WORD_BITS)]! & (1 << (i % WORD_BITS))) === 0;
}

/** The highest cleared stage that the hero has not won yet. */
export function practiceStage(p: Pick<Commander, 'front'>, hero: string): number | null {
  for (let stage = p.front.stars.length; stage > 0; stage -= 1) {
    if (unfamiliar(p, hero, stage)) return stage;
  }
  return null;
}

/** Marks the stage as won by the squad; answers the heroes for whom it was new. */
export function logRoute(p: Commander, squad: readonly string[], stage: number): string[] {
  const fresh = squad.filter((hero) => unfamiliar(p, hero, stage));
  const practice = (p.front.practice ??= {});
  const i = stage - 1;
  for (const hero of fresh) {
    practice[hero] ??= [0, 0];
    practice[hero][Math.floor(i / WORD_BITS)]! |= 1 << (i % WORD_BITS);
  }
  return fresh;
}

/** Ends an ordinary run: stores better stars and pays for them. */
export function settle(p: Commander, b: LaneBattle, won: boolean): { loot: Loot; xp: number; first: boolean } {
  const run = b.expedition!;
  const { stage } = run;
  const old = p.front.stars[stage - 1] ?? 0;
  const first = won && old === 0;
  run.stars = won ? rate(b) : 0;
  p.front.last = stage;
  const loot: Loot = first ? firstLoot(stage) : {};
  if (run.stars > old) {
    p.front.stars[stage - 1] = run.stars;
    loot.cores = (loot.cores ?? 0) + 2 * (run.stars - old);
    credit(p, loot);
  }
  return { loot, xp: first ? 12 + stage : 0, first };
}

export function claimChest(p: Commander, id: unknown): boolean {
  if (typeof id !== 'string' || !CHEST_ID.test(id) || p.front.chests.includes(id)) return false;
  const region = Number(id[0]);
  const chest = Number(id[2]);
  if (regionStars(p.front, region) < chests[chest]!) return false;
  p.front.chests.push(id);
  credit(p, chestLoot(region, chest));
  return true;
}

/** Patrols a stage with three stars: its loot without a battle. */
export function sweep(w: World, p: Commander, stage: number): boolean {
  const { front } = p;
  if (front.stars[stage - 1] !== 3 || sweepsLeft(w, front) <= 0) return false;
  const today = sweepDay(w);
  if (front.day !== today) {
    front.day = today;
    front.used = 0;
  }
  front.used += 1;
  credit(p, sweepLoot(stage));
  return true;
}
