/** What the alliances' commands are read with: they arrive as anything at all. */

const TOKEN = /^[A-Za-z0-9_:.|-]{1,64}$/;

/** An id as commands may carry it. */
export function isToken(value: unknown): value is string {
  return typeof value === 'string' && TOKEN.test(value);
}

/** The fields of a command or a saved record; none for anything that is no plain record. */
export function fields(raw: unknown): Record<string, unknown> {
  return typeof raw === 'object' && raw !== null && !Array.isArray(raw) ? (raw as Record<string, unknown>) : {};
}

/** A finite number of at least 0, as every saved time is. */
export function isTime(value: unknown): value is number {
  return typeof value === 'number' && Number.isFinite(value) && value >= 0;
}

export function isInteger(value: unknown, low: number, high = Number.MAX_SAFE_INTEGER): value is number {
  return Number.isSafeInteger(value) && (value as number) >= low && (value as number) <= high;
}

/** True when no entry appears twice. */
export function distinct(values: readonly unknown[]): boolean {
  return new Set(values).size === values.length;
}
