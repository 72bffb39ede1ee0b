import { SOLO } from '../../ground/sides.ts';
import type { Pact } from './rules.ts';

/** What a pact is looked up in: the world itself or a phone's snapshot. */
export interface PactSource {
  time: number;
  tarrowen?: { embassy?: { pacts: readonly Pact[] } | null } | null;
}

/**
 * The pact side that binds a side, or null. Whoever leaves an alliance during its pact stays bound as a solo side.
 */
export function pactSide(pact: Pact, side: string): string | null {
  if (side === pact.a || side === pact.b) return side;
  if (!side.startsWith(SOLO)) return null;
  const id = side.slice(SOLO.length);
  if (pact.left.includes(id)) return pact.a;
  return pact.right.includes(id) ? pact.b : null;
}

/** The first running pact that binds the side. */
export function treaty(w: PactSource, side: string): Pact | undefined {
  return w.tarrowen?.embassy?.pacts.find((pact) => pact.end > w.time && pactSide(pact, side) !== null);
}

/** True while a pact forbids every hostile act between two sides. Asked for every tile of a border, so it leaves early. */
export function protectedPair(w: PactSource, a: string | null | undefined, b: string | null | undefined): boolean {
  const pacts = w.tarrowen?.embassy?.pacts;
  if (!pacts?.length || !a || !b || a === b) return false;
  for (const pact of pacts) {
    if (pact.end <= w.time) continue;
    const bound = pactSide(pact, a);
    if (bound === null) continue;
    const other = pactSide(pact, b);
    if (other !== null && other !== bound) return true;
  }
  return false;
}
