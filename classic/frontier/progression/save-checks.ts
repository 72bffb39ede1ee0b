/** The tests that save checks share. A save comes from outside: nothing in it has the type that it should have. */

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** A whole number from `low` to `high`, both included. */
export const isWhole = (value: unknown, low: number, high = Number.MAX_SAFE_INTEGER): value is number =>
  Number.isSafeInteger(value) && (value as number) >= low && (value as number) <= high;

/** A finite number from `low` to `high`, both included. */
export const isNumber = (value: unknown, low = -Infinity, high = Infinity): value is number =>
  Number.isFinite(value) && (value as number) >= low && (value as number) <= high;

/** A list of exactly `length` whole numbers from `low` to `high`. */
export const isRow = (value: unknown, length: number, low: number, high: number): value is number[] =>
  Array.isArray(value) && value.length === length && value.every((entry) => isWhole(entry, low, high));

export const isDistinct = (list: readonly unknown[]): boolean => new Set(list).size === list.length;
