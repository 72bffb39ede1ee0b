export const clamp = (n: number, low: number, high: number): number => Math.max(low, Math.min(n, high));

export const sum = (numbers: readonly number[]): number => numbers.reduce((total, n) => total + n, 0);

/** The entry whose turn it is: after the last comes the first again. The list has at least one. */
export const inTurn = <T>(list: readonly T[], turn: number): T => list[turn % list.length]!;

/** Rounded to one place behind the point. */
export const tenth = (n: number): number => Math.round(10 * n) / 10;

/** Repeatable noise from 0 to 1. It makes every choice of decoration, so that the map looks the same at each visit. */
export function noise(n: number): number {
  const wave = Math.sin(127.1 * n + 37.3) * 43758.545;
  return wave - Math.floor(wave);
}
