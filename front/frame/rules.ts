import { clientVersion } from './tables.ts';

/**
 * The offered application against this one: the difference of the first part that differs, 0 when they are the same,
 * null when the version cannot be read. Positive means that the server offers a newer one.
 */
export function compareVersion(version: unknown): number | null {
  if (typeof version !== 'string' || !/^\d+\.\d+\.\d+$/.test(version)) return null;
  const own = clientVersion.split('.').map(Number);
  const differences = version.split('.').map((part, i) => Number(part) - own[i]!);
  return differences.find((difference) => difference !== 0) ?? 0;
}
