import { isRecord } from '../../shared/input-checks.ts';
import type { Row } from './record.ts';

/** Tests of stored values. A row that fails one is set aside when the realm is loaded, and the rest goes on. */
export interface Test<T> {
  (value: unknown): value is T;
  /** What a row gets that was stored before there was this field, or how that follows from the row. */
  first?: First<T>;
  /** Whoever stood higher when the row was stored stands here now. */
  top?: number;
  /** The fields of a value that has some, each with its holder. */
  parts?: (value: unknown) => Part[];
}
type First<T> = T | ((row: Readonly<Record<string, unknown>>) => T);
interface Part {
  holder: Record<string, unknown>;
  field: string;
  test: Test<unknown>;
  /** Entries of lists and records have none that means anything. */
  name?: string;
}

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

/** What somebody has reached, from 0 to today's top. */
export const upTo = (top: number): Test<number> => Object.assign(between(0, top), { top });

export const among =
  <T extends string | number | boolean | null>(...values: readonly T[]): Test<T> =>
  (value): value is T =>
    values.includes(value as T);

/**
 * A field that came later: rows that were stored without it get its first value when they are loaded.
 *
 *     motto: since(text, ''),
 */
export const since = <T>(test: Test<T>, first: First<T>): Test<T> =>
  Object.assign((value: unknown): value is T => test(value), { ...test, first });

/** A field that rows may go without for good. For one that came later see `since`. */
export const optional = <T>(test: Test<T>): Test<T | undefined> =>
  Object.assign((value: unknown): value is T | undefined => value === undefined || test(value), { parts: test.parts });

export const nullable = <T>(test: Test<T>): Test<T | null> =>
  Object.assign((value: unknown): value is T | null => value === null || test(value), { parts: test.parts });

const entries = (value: unknown, test: Test<unknown>): Part[] =>
  typeof value === 'object' && value !== null
    ? Object.keys(value).map((field) => ({ holder: value as Part['holder'], field, test }))
    : [];

export const listOf = <T>(test: Test<T>): Test<T[]> =>
  Object.assign((value: unknown): value is T[] => Array.isArray(value) && value.every(test), {
    parts: (value: unknown) => entries(value, test),
  });

export const pairOf = <T>(test: Test<T>): Test<[T, T]> => {
  const list = listOf(test);
  return Object.assign((value: unknown): value is [T, T] => list(value) && value.length === 2, { parts: list.parts });
};

export const recordOf = <T>(test: Test<T>): Test<Record<string, T>> =>
  Object.assign((value: unknown): value is Record<string, T> => isRecord(value) && Object.values(value).every(test), {
    parts: (value: unknown) => entries(value, test),
  });

export const shape = <T extends object>(tests: { [K in keyof T]-?: Test<T[K]> }): Test<T> =>
  Object.assign((value: unknown): value is T => isRecord(value) && fault(value, tests) === undefined, {
    parts: (value: unknown) =>
      isRecord(value)
        ? Object.entries<Test<unknown>>(tests).map(([field, test]) => ({ holder: value, field, test, name: field }))
        : [],
  });

/** First field that fails. */
export function fault(value: Record<string, unknown>, tests: object): string | undefined {
  return Object.entries(tests as Record<string, Test<unknown>>).find(([field, test]) => !test(value[field]))?.[0];
}

/** Gives every field that came later its first value, also within fields, and lowers what stands above today's top. */
export function complete(value: unknown, { parts }: Test<unknown>): void {
  for (const { holder, field, test } of parts?.(value) ?? []) {
    const found = holder[field];
    if (test.top !== undefined && whole(found)) holder[field] = Math.min(found, test.top);
    else if (holder[field] === undefined && 'first' in test) {
      holder[field] = typeof test.first === 'function' ? test.first(holder) : structuredClone(test.first);
    } else complete(holder[field], test);
  }
}

/** The innermost field that fails, such as "settings.tag", and whether it is there at all. */
export function flaw(value: unknown, { parts }: Test<unknown>): { field: string; missing: boolean } | undefined {
  const part = parts?.(value).find(({ holder, field, test }) => !test(holder[field]));
  if (!part) return undefined;
  const { holder, field, test, name } = part;
  const inner = flaw(holder[field], test);
  return {
    field: [name, inner?.field].filter(Boolean).join('.'),
    missing: inner ? inner.missing : holder[field] === undefined,
  };
}
