import { owns } from '../../ground/lookups.ts';
import type { Commander } from '../../ground/records.ts';
import { isNumber, isRecord } from '../../../../shared/input-checks.ts';
import { type TrialBattle, trials } from './trials.ts';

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

/** Chapters of a journey; the last one awakens the hero. */
const CHAPTERS = 4;

/** Seconds of battle time that a relay waits for another hero. */
export const RELAY_SECONDS = 5;

/** Where each counter stops: the largest target that reads it. */
export const CAPS = { chapter: CHAPTERS, wins: 15, lead: 4, casts: 25, hand: 5 } as const;
export const TEAM = 4;

const fresh = (): HeroPath => ({ chapter: 0, style: '', feat: 0, wins: 0, lead: 0, casts: 0, hand: 0, team: [] });

export const hasCalling = (id: unknown): id is string => typeof id === 'string' && Object.hasOwn(calling, id);
export const trialOf = (id: string) => (Object.hasOwn(trials, id) ? trials[id] : undefined);

const stored = (p: Traveller, id: string): HeroPath | undefined =>
  p.paths && Object.hasOwn(p.paths, id) ? p.paths[id] : undefined;

/** The hero's journey; a fresh one, which is not kept, before it has begun. */
export const path = (p: Traveller, id: string): HeroPath => stored(p, id) ?? fresh();

/** The journey to count on; null when nothing counts for this hero. */
function begun(p: Commander, id: string): HeroPath | null {
  if (p.bot || !p.paths || !hasCalling(id) || !owns(p, id)) return null;
  return stored(p, id) ?? (p.paths[id] = fresh());
}

/** The hero's power style. */
export const route = (p: Traveller, id: string): '' | Style => stored(p, id)?.style ?? '';

/** Grade of the style: 0 without one, 2 once the hero has awakened. */
export function grade(p: Traveller, id: string): number {
  const journey = stored(p, id);
  if (!journey?.style) return 0;
  return journey.chapter === CHAPTERS ? 2 : 1;
}

/** Shards for completing a chapter, by index: together the fifty that lead to five stars. */
export const gift = (index: number): number => 5 * (index + 1);

/** Counts a won battle for its squad, given in slot order; `battle` is the lane battle, if it was one. */
export function victory(p: Commander, ids: readonly string[], battle: TrialBattle | null = null): void {
  for (const id of new Set(ids)) {
    const journey = begun(p, id);
    if (!journey) continue;
    const trial = trialOf(id);
    if (trial?.check(id, ids, battle)) journey.feat = Math.min(trial.goal, journey.feat + 1);
    journey.wins = Math.min(CAPS.wins, journey.wins + 1);
    if (ids[0] === id) journey.lead = Math.min(CAPS.lead, journey.lead + 1);
    for (const friend of ids) {
      if (journey.team.length >= TEAM) break;
      if (friend !== id && owns(p, friend) && !journey.team.includes(friend)) journey.team.push(friend);
    }
  }
}

/** Counts a cast that had an effect. */
export function used(p: Commander, id: string, manual: boolean): void {
  const journey = begun(p, id);
  if (!journey) return;
  journey.casts = Math.min(CAPS.casts, journey.casts + 1);
  if (manual) journey.hand = Math.min(CAPS.hand, journey.hand + 1);
}

/** What the third chapter asks of each calling. */
function task(id: string, journey: HeroPath): JourneyTask {
  switch (calling[id]) {
    case 'lead':
      return ['lead', journey.lead, 4];
    case 'team':
      return ['team', journey.team.length, 4];
    case 'hand':
      return ['hand', journey.hand, 5];
    default:
      return ['wins', journey.wins, 8];
  }
}

/** The tasks of the four chapters, in the order they are shown. */
export function milestones(p: Traveller, id: string): JourneyTask[][] {
  const journey = path(p, id);
  const xp = p.experience?.[id] ?? 0;
  const trial = trialOf(id);
  return [
    [['wins', journey.wins, 1]],
    [
      ['casts', journey.casts, 4],
      ['xp', xp, 55],
    ],
    [task(id, journey), ...(trial ? [['feat', journey.feat, trial.goal] as const] : []), ['star', p.stars[id]!, 2]],
    [
      ['wins', journey.wins, 15],
      ['casts', journey.casts, 25],
      ['xp', xp, 390],
      ['style', journey.style ? 1 : 0, 1],
    ],
  ];
}

export const complete = (tasks: readonly JourneyTask[]): boolean => tasks.every(([, value, target]) => value >= target);

/** Whether the hero's next chapter can be completed. */
export function ready(p: Traveller, id: string): boolean {
  const { chapter } = path(p, id);
  return owns(p, id) && chapter < CHAPTERS && complete(milestones(p, id)[chapter]!);
}

/** Handles `heroChapter` and `heroStyle`. `locked` tells that the hero is in the field or defending. */
export function order(
  p: Commander,
  { type, id, chapter, style }: { type: string; id?: unknown; chapter?: unknown; style?: unknown },
  locked: boolean,
): boolean {
  if (!hasCalling(id) || !owns(p, id)) return false;
  const journey = path(p, id);
  if (type === 'heroChapter') {
    const awakening = journey.chapter === CHAPTERS - 1;
    if (chapter !== journey.chapter + 1 || !ready(p, id) || (awakening && locked)) return false;
    p.shards[id]! += gift(journey.chapter);
    journey.chapter += 1;
  } else {
    if (type !== 'heroStyle' || locked || journey.chapter < 2 || journey.style === style) return false;
    if (style !== 'solo' && style !== 'relay') return false;
    journey.style = style;
  }
  p.paths[id] = journey;
  return true;
}

/** The value of a style's grade: `elite` at grade 2. */
export const rankValue = (rank: number, base: number, elite: number): number => (rank === 2 ? elite : base);

/** Percent that a relay brings. */
export const relayPercent = (rank: number): number => rankValue(rank, 25, 35);

/** Percent that the solo style adds to a power in a siege. */
export const soloSiege = (rank: number, manual: boolean): number =>
  manual ? rankValue(rank, 22, 32) : rankValue(rank, 8, 12);

/** The relay that a cast at battle time t leaves behind. */
export const signal = (p: Traveller & { id: string }, hero: string, t: number): RelaySignal => ({
  id: p.id,
  hero,
  until: t + RELAY_SECONDS,
  bonus: relayPercent(grade(p, hero)),
});

/** Percent that a pending relay gives a cast; its author never profits from it. */
export function relayBonus(pending: RelaySignal | null | undefined, t: number, id: string, hero: string): number {
  if (!pending || t >= pending.until || (pending.id === id && pending.hero === hero)) return 0;
  return pending.bonus;
}

/** Load check of a battle's pending relay at battle time t. */
export function checkSignal(pending: unknown, t: number): void {
  if (pending === undefined || pending === null) return;
  const sound =
    isRecord(pending) &&
    isNumber(pending.until, -Infinity, t + RELAY_SECONDS + 0.001) &&
    typeof pending.id === 'string' &&
    hasCalling(pending.hero) &&
    (pending.bonus === 25 || pending.bonus === 35);
  if (!sound) throw new Error('Invalid hero relay');
}
