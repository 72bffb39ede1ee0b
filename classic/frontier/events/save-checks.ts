/** A plain record, as JSON writes it. */
export function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** A whole number between two bounds, both included. */
export function isWithin(value: unknown, least: number, most: number): value is number {
  return Number.isInteger(value) && (value as number) >= least && (value as number) <= most;
}

/** A whole number from 0 that a save holds exactly. */
export const isCount = (value: unknown): value is number => isWithin(value, 0, Number.MAX_SAFE_INTEGER);

/** A list no longer than its bound. */
export const isList = (value: unknown, most: number): value is unknown[] =>
  Array.isArray(value) && value.length <= most;
