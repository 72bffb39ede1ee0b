export const clamp = (n: number, low: number, high: number): number => Math.max(low, Math.min(n, high));

export const sum = (numbers: readonly number[]): number => numbers.reduce((total, n) => total + n, 0);

/** Rounded to one place behind the point. */
export const tenth = (n: number): number => Math.round(10 * n) / 10;
