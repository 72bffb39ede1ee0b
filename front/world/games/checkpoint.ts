/** The inputs of a run under way, kept on the device so that a closed game can go on. */

/** False when the device keeps nothing; the run then lasts as long as its window. */
export function keepRun(key: string, token: string, trace: number[]): boolean {
  try {
    localStorage.setItem(key, JSON.stringify({ token, trace }));
    return true;
  } catch {
    return false;
  }
}

/** The inputs kept for this run; nothing when there are none, or those of another. */
export function recallRun(key: string, token: string | undefined): unknown[] | null {
  try {
    const kept = JSON.parse(localStorage.getItem(key) ?? 'null') as { token?: unknown; trace?: unknown } | null;
    return token && kept?.token === token && Array.isArray(kept.trace) ? kept.trace : null;
  } catch {
    return null;
  }
}

/** The number that ends an encounter's id. */
export const slotOf = (id: string): string => id.slice(id.lastIndexOf('-') + 1);
