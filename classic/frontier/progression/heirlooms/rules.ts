import { owns } from '../../ground/lookups.ts';
import type { Order } from '../../engine/commands.ts';
import type { Commander } from '../../ground/records.ts';
import { isRecord, isWhole } from '../../../../shared/input-checks.ts';
import { type HeirloomMode, HERO_LEVELS, MAX_RANK, MODES, NAMES, RANK_SKILL, RANKS_PER_GEM } from './tables.ts';

/** One hero's heirloom from rank 1 on. */
export interface Heirloom {
  /** 1 to 12. */
  rank: number;
  /** Empty below rank 4. */
  mode: HeirloomMode | '';
}

export interface HeirloomRecord {
  /** Heirloom sparks held. */
  dust: number;
  /** By hero id; a hero without an entry has rank 0. */
  items: Record<string, Heirloom>;
}

/** A commander; rivals may have no heirlooms. */
export type Owner = Partial<Pick<Commander, 'heirlooms'>>;

/** The thirty heroes in bond order. */
export const heroes: readonly string[] = Object.keys(NAMES);

export const modes: readonly HeirloomMode[] = MODES;

/** The heirloom's name; nothing for an id outside the thirty. */
export const name = (id: string): { fr?: string; en?: string } => (Object.hasOwn(NAMES, id) ? NAMES[id]! : {});

export const fresh = (p: Owner): HeirloomRecord => (p.heirlooms ??= { dust: 0, items: {} });

export const rank = (p: Owner, id: string): number => p.heirlooms?.items[id]?.rank ?? 0;

export const mode = (p: Owner, id: string): HeirloomMode | '' => p.heirlooms?.items[id]?.mode ?? '';

/** What the step from a rank to the next asks for: the sparks are spent, the rest are thresholds. */
export const price = (from: number): { dust: number; hero: number; stars: number } | null =>
  from < MAX_RANK
    ? { dust: 1 + Math.floor(from / 2), hero: HERO_LEVELS[from]!, stars: 1 + Math.floor(from / 3) }
    : null;

/** Gems set into a hero's heirloom, 0 to 3. */
export const gems = (p: Owner, id: string): number => Math.floor(rank(p, id) / RANKS_PER_GEM);

/** Strength that the heirloom gives to the hero's own ability. */
export const skill = (p: Owner, id: string): number =>
  1 + RANK_SKILL * rank(p, id) + (mode(p, id) === 'pulse' ? 0.08 * gems(p, id) : 0);

/** The gems that act in a mode. */
export const stat = (p: Owner, id: string, key: HeirloomMode): number => (mode(p, id) === key ? gems(p, id) : 0);

/** What the squad's heirlooms give to its attack (`force`) or protection (`ward`). */
export function field(p: Owner & Pick<Commander, 'squad'>, key: HeirloomMode): number {
  let sum = 0;
  for (const id of p.squad) sum += stat(p, id, key);
  return 1 + 0.015 * sum;
}

/** Applies `heirLevel` or `heirMode`. `locked` tells that the hero is in the field or defending. */
export function order(p: Commander, command: Order<'heirLevel' | 'heirMode'>, locked: boolean): boolean {
  const { id } = command;
  if (!heroes.includes(id) || !p.heroes[id] || locked) return false;
  const record = fresh(p);
  const from = rank(p, id);
  if (command.type === 'heirMode') return switchMode(record.items[id], command.mode);
  if (command.type !== 'heirLevel') return false;

  const cost = price(from);
  // The command repeats the rank that the player saw, so that a second tap cannot pay again.
  if (!cost || command.level !== from) return false;
  if (p.heroes[id] < cost.hero || p.stars[id]! < cost.stars || record.dust < cost.dust) return false;
  record.dust -= cost.dust;
  record.items[id] = { rank: from + 1, mode: from + 1 === RANKS_PER_GEM ? 'force' : mode(p, id) };
  return true;
}

function switchMode(heirloom: Heirloom | undefined, to: string): boolean {
  const next = MODES.find((entry) => entry === to);
  if (!heirloom || heirloom.rank < RANKS_PER_GEM || !next || heirloom.mode === next) return false;
  heirloom.mode = next;
  return true;
}

/** Refuses a save with a bad record; creates an absent one. */
export function check(p: Commander): void {
  const { dust, items } = fresh(p);
  const sound =
    isWhole(dust, 0) &&
    isRecord(items) &&
    Object.entries(items).every(([id, item]) => heroes.includes(id) && owns(p, id) && isHeirloom(item));
  if (!sound) throw new Error('Invalid hero heirloom');
}

const isHeirloom = (item: Heirloom | null): boolean =>
  !!item &&
  isWhole(item.rank, 1, MAX_RANK) &&
  (item.rank < RANKS_PER_GEM ? item.mode === '' : MODES.includes(item.mode as HeirloomMode));
