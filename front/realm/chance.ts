import { about, edit, type World } from './record.ts';

/** The world's own stream, from 0 up to 1. Only for what players may foresee; the rest comes from `secret`. */
export function roll(world: World): number {
  const row = edit(world, 'about', about(world).id);
  row.chance = (row.chance * 1_664_525 + 1_013_904_223) % 2 ** 32;
  return row.chance / 2 ** 32;
}

/** A whole number from 0 to n − 1. */
export const rollWhole = (world: World, n: number): number => Math.floor(roll(world) * n);

export const pick = <T>(world: World, from: readonly T[]): T => from[rollWhole(world, from.length)]!;

/** A whole number below 2^48 out of a secret, as seed of a run. */
export const secretSeed = (secret: () => string): number => Number.parseInt(secret().slice(0, 12), 16);

export const secretToken = (secret: () => string): string => secret().slice(0, 32);
