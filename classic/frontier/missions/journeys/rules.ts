import type { Commander } from '../../engine/records.ts';
import type { TrialBattle } from './trials.ts';

export type Style = 'solo' | 'relay';

/** How far a hero has come on its own journey; counters stop at the largest target that reads them. */
export interface HeroPath {
  /** Chapters completed, 0 to 4. */
  chapter: number;
  /** Power style, from chapter 2 on. */
  style: '' | Style;
  /** Won battles that met the hero's trial. */
  feat: number;
  /** Won battles; those with the hero in the first slot. */
  wins: number;
  lead: number;
  /** Casts that had an effect; those ordered by the player. */
  casts: number;
  hand: number;
  /** Companions met in won battles, at most 4. */
  team: string[];
}

/** A relay left for the next cast of another hero. */
export interface RelaySignal {
  /** Who cast: commander and hero. */
  id: string;
  hero: string;
  /** Battle time. */
  until: number;
  /** Percent. */
  bonus: number;
}

export type JourneyTask = readonly [key: string, value: number, target: number];

/** What a journey reads of its commander; the seat's own record serves as well. */
export type Traveller = Pick<Commander, 'heroes' | 'stars'> & Partial<Pick<Commander, 'paths' | 'experience'>>;

export type Calling = 'lead' | 'team' | 'hand' | 'wins';

const CALLINGS: Readonly<Record<Calling, readonly string[]>> = {
  lead: ['nova', 'rex', 'atlas', 'odin', 'titan', 'rook', 'helios', 'cinder'],
  team: ['iris', 'mei', 'jade', 'sol', 'patch', 'sylva', 'mako', 'saffron'],
  hand: ['volt', 'echo', 'axel', 'luna', 'prism', 'spark', 'nimbus'],
  wins: ['bram', 'nyx', 'orion', 'flint', 'sky', 'copper', 'neve'],
};

/** The calling of every hero, by hero id. */
export const calling: Readonly<Record<string, Calling>> = Object.fromEntries(
  (Object.keys(CALLINGS) as Calling[]).flatMap((key) => CALLINGS[key].map((id) => [id, key] as const)),
);

const fresh = (): HeroPath => ({ chapter: 0, style: '', feat: 0, wins: 0, lead: 0, casts: 0, hand: 0, team: [] });

export function path(_p: Traveller, _id: string): HeroPath {
  return fresh(); // stand-in: journeys
}

export function grade(_p: Traveller, _id: string): number {
  return 0; // stand-in: journeys
}

export function route(_p: Traveller, _id: string): '' | Style {
  return ''; // stand-in: journeys
}

export function gift(index: number): number {
  return 5 * (index + 1);
}

export function victory(_p: Commander, _ids: readonly string[], _battle: TrialBattle | null = null): void {
  // stand-in: journeys
}

export function used(_p: Commander, _id: string, _manual: boolean): void {
  // stand-in: journeys
}

export function milestones(_p: Traveller, _id: string): JourneyTask[][] {
  return [[], [], [], []]; // stand-in: journeys
}

export function complete(tasks: readonly JourneyTask[]): boolean {
  return tasks.every(([, value, target]) => value >= target);
}

export function ready(_p: Traveller, _id: string): boolean {
  return false; // stand-in: journeys
}

export function journeyOrder(_p: Commander, _command: { type: string }, _locked: boolean): boolean {
  return false; // stand-in: journeys
}

export function restorePaths(p: Commander): void {
  p.paths ??= {}; // stand-in: journeys
}

export const rankValue = (rank: number, base: number, elite: number): number => (rank === 2 ? elite : base);

export const relayPercent = (rank: number): number => rankValue(rank, 25, 35);

export const soloSiege = (rank: number, manual: boolean): number =>
  manual ? rankValue(rank, 22, 32) : rankValue(rank, 8, 12);

export function signal(p: Traveller & { id: string }, hero: string, t: number): RelaySignal {
  return { id: p.id, hero, until: t + 5, bonus: relayPercent(grade(p, hero)) };
}

export function relayBonus(_signal: RelaySignal | null | undefined, _t: number, _id: string, _hero: string): number {
  return 0; // stand-in: journeys
}

export function validateSignal(_signal: unknown, _t: number): void {
  // stand-in: journeys
}
