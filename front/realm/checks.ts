import { isRecord } from '../../shared/input-checks.ts';
import type { Row } from './record.ts';

/** Tests of stored values. A row that fails one is set aside when the realm is loaded, and the rest goes on. */
export type Test<T> = (value: unknown) => value is T;

/** One test for every field of every row; a field that gets none does not compile. */
export type Checks<S> = { [T in keyof S]: RowCheck<S[T]> };
export type RowCheck<R> = { [K in Exclude<keyof R, keyof Row>]-?: Test<R[K]> };

export const text = (value: unknown): value is string => typeof value === 'string';
export const flag = (value: unknown): value is boolean => typeof value === 'boolean';
export const number = (value: unknown): value is number => Number.isFinite(value);
/** A whole number, 0 or more: counts, ids, times. */
export const whole = (value: unknown): value is number => Number.isSafeInteger(value) && (value as number) >= 0;

export const between =
  (min: number, max: number): Test<number> =>
  (value): value is number =>
    Number.isSafeInteger(value) && (value as number) >= min && (value as number) <= max;

export const among =
  <T extends string | number | boolean | null>(...values: readonly T[]): Test<T> =>
  (value): value is T =>
    values.includes(value as T);

/** Fields added to rows of a game that is already played are optional, for the old rows lack them. */
export const optional =
  <T>(test: Test<T>): Test<T | undefined> =>
  (value): value is T | undefined =>
    value === undefined || test(value);

export const nullable =
  <T>(test: Test<T>): Test<T | null> =>
  (value): value is T | null =>
    value === null || test(value);

export const listOf =
  <T>(test: Test<T>): Test<T[]> =>
  (value): value is T[] =>
    Array.isArray(value) && value.every(test);

export const recordOf =
  <T>(test: Test<T>): Test<Record<string, T>> =>
  (value): value is Record<string, T> =>
    isRecord(value) && Object.values(value).every(test);

export const shape =
  <T extends object>(tests: { [K in keyof T]-?: Test<T[K]> }): Test<T> =>
  (value): value is T =>
    isRecord(value) && fault(value, tests) === undefined;

/** First field that fails. */
export function fault(value: Record<string, unknown>, tests: object): string | undefined {
  return Object.entries(tests as Record<string, Test<unknown>>).find(([field, test]) => !test(value[field]))?.[0];
}
