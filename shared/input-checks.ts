/** The tests that commands and saves share. Both come from outside: nothing in them has the type that it should have. */

const TOKEN = /^[\w:.|-]{1,64}$/;

/** A plain record, as JSON writes it. */
export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** The fields of a record; none for anything that is no record. */
export const fields = (value: unknown): Record<string, unknown> => (isRecord(value) ? value : {});

/** A whole number from `low` to `high`, both included. */
export const isWhole = (value: unknown, low: number, high = Number.MAX_SAFE_INTEGER): value is number =>
  Number.isSafeInteger(value) && (value as number) >= low && (value as number) <= high;

/** A finite number from `low` to `high`, both included. */
export const isNumber = (value: unknown, low = -Infinity, high = Infinity): value is number =>
  Number.isFinite(value) && (value as number) >= low && (value as number) <= high;

/** A saved time. */
export const isTime = (value: unknown): value is number => isNumber(value, 0);

/** An id as commands may carry it. */
export const isToken = (value: unknown): value is string => typeof value === 'string' && TOKEN.test(value);

/** A list no longer than its bound. */
export const isList = (value: unknown, most: number): value is unknown[] =>
  Array.isArray(value) && value.length <= most;

/** A list of exactly `length` whole numbers from `low` to `high`. */
export const isRow = (value: unknown, length: number, low: number, high: number): value is number[] =>
  Array.isArray(value) && value.length === length && value.every((entry) => isWhole(entry, low, high));

export const isDistinct = (list: readonly unknown[]): boolean => new Set(list).size === list.length;
