import { inTurn } from '../../../../shared/arithmetic.ts';
import { shelter } from '../../ground/lane-combat.ts';
import type { LaneBattle } from '../../battles/lane/rules.ts';
import type { Commander } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { tiers } from './tables.ts';
import type { ArenaFighter } from '../league/records.ts';

/** A hero's distinction: bronze, silver or gold. */
export interface Distinction {
  /** 1..3. */
  rank: number;
  /** True when the player prefers the plain portrait. */
  classic: boolean;
}

/** The distinguished hero that leads a lane battle, frozen at its launch. */
export interface Captain {
  id: string;
  rank: number;
  branch: string;
  dressed: boolean;
}

export type Heroes = EngineServices['heroes'];
type Honoured = Pick<Commander, 'laurels'>;

/** A guard captain adds this much to the barrier for each rank, up to the barrier's limit. */
const BARRIER = 8;

function distinction(p: Honoured, id: string): Distinction | undefined {
  return p.laurels && Object.hasOwn(p.laurels, id) ? p.laurels[id] : undefined;
}

export function rank(p: Honoured, id: string): number {
  return distinction(p, id)?.rank ?? 0;
}

/** True while the hero wears the ceremonial portrait. */
export function dressed(p: Honoured, id: string): boolean {
  const held = distinction(p, id);
  return held !== undefined && held.rank >= 2 && !held.classic;
}

/** Whether the hero is strong enough for the trial of a tier. */
export function eligible(p: Pick<Commander, 'heroes' | 'stars'>, id: string, tier: number): boolean {
  const needed = tiers[tier];
  return needed !== undefined && (p.heroes[id] ?? 0) >= needed.level && (p.stars[id] ?? 0) >= needed.stars;
}

/** The hero and the companions that his formation lends him for the trial. */
export function picks(p: Pick<Commander, 'formations'>, id: string, army: number, tier: number): string[] {
  const companions = (p.formations[army] ?? []).filter((other) => other !== id);
  return [id, ...companions].slice(0, tier + 1);
}

/** The hero's double and the double's companions. */
export function opponents(keys: readonly string[], id: string, tier: number): string[] {
  const n = keys.indexOf(id);
  return [id, inTurn(keys, n + 7), inTurn(keys, n + 17)].slice(0, tier + 1);
}

/** Gives the rivals of a trial what makes its tier hard. */
export function empower(team: ArenaFighter[], tier: number): ArenaFighter[] {
  const double = team[0]!;
  if (tier === 0) double.openShield = Math.ceil(0.12 * double.hp);
  if (tier === 1) for (const u of team) u.openEnergy = 45;
  if (tier === 2) {
    double.hp = Math.round(double.hp * 1.45);
    double.attack = Math.round(double.attack * 1.18);
    double.tempo -= 2;
  }
  return team;
}

/** Gives the rank of a won trial. The ceremonial portrait comes with silver; a later choice against it stays. */
export function award(p: Honoured, { id, tier }: { id: string; tier: number }): void {
  const held = distinction(p, id);
  if ((held?.rank ?? 0) !== tier) return;
  p.laurels = { ...p.laurels, [id]: { rank: tier + 1, classic: tier === 2 && held!.classic } };
}

/** Switches between the ceremonial and the plain portrait. */
export function order(p: Honoured, id: unknown, classic: unknown): boolean {
  const held = typeof id === 'string' ? distinction(p, id) : undefined;
  if (!held || held.rank < 2 || typeof classic !== 'boolean' || held.classic === classic) return false;
  held.classic = classic;
  return true;
}

/** Makes the formation's first hero the captain of a lane battle at its launch. */
export function lead(
  p: Pick<Commander, 'laurels' | 'formations'>,
  b: Pick<LaneBattle, 'army' | 'captain' | 'barrier'>,
  heroes: Heroes,
): void {
  const id = p.formations[b.army]?.[0];
  const held = id === undefined ? 0 : rank(p, id);
  if (id === undefined || held <= 0) return;
  const { branch } = heroes[id]!;
  b.captain = { id, rank: held, branch, dressed: dressed(p, id) };
  if (branch === 'guard') shelter(b, BARRIER * held);
}

/** The captain's bonus for what his branch strengthens, as a factor. */
export function factor(b: { captain?: Captain | null }, branch: string): number {
  return b.captain?.branch === branch ? 1 + 0.04 * b.captain.rank : 1;
}
