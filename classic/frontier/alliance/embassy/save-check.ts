/*
 * Validates the embassy part of a loaded world: offers, pacts, rest rows and the log must be well
 * formed and agree with the commanders, leaders and wars that the world holds. Small predicates
 * share one index of commanders, and a single long conjunction applies them. Any broken rule makes
 * that conjunction false, which leads to one failure call that does not say which rule broke.
 */
import { everyone } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import { sideOf } from '../../ground/sides.ts';
import { isDistinct, isNumber, isToken, isWhole } from '../../../../shared/input-checks.ts';
import { protectedPair } from './pacts.ts';
import { atWar, chief, conflicts, type EmbassyRest, type EnvoyOffer, fresh, type Pact, terms } from './rules.ts';
import { LIFE, LOG_LIMIT, OFFER_LIMIT, REST_LIMIT, TERMS, outcomes } from './tables.ts';

/** Rounding that saved times may carry. */
const TOLERANCE = 0.001;

/** The embassy's part of the load check. Creates a missing embassy, calls `fail` for a broken rule. */
export function check(w: World, fail: () => void): void {
  // This has to come first, because sound destructures the embassy at once and would throw on
  // undefined.
  if (!w.tarrowen.embassy) fresh(w);
  if (!sound(w)) fail();
}

function sound(w: World): boolean {
  const { next, turn, rest, log, offers, pacts } = w.tarrowen.embassy;
  const commanders = new Map(everyone(w).map((p) => [p.id, p]));
  const known = (id: unknown): id is string => typeof id === 'string' && commanders.has(id);
  // A list longer than the number of commanders must hold a repeat or a stranger, so it fails
  // before any lookup. Repeats in a shorter list pass here, which is why distinctness is tested
  // separately.
  const people = (ids: unknown): ids is string[] =>
    Array.isArray(ids) && ids.length <= commanders.size && ids.every(known);
  const parties = (a: unknown, b: unknown) => isToken(a) && isToken(b) && a !== b;
  const leaders = (from: unknown, to: unknown) => known(from) && known(to) && from !== to;
  const past = (time: unknown) => isNumber(time, 0) && time <= w.time;

  const soundRest = (row: EmbassyRest) =>
    parties(row.a, row.b) &&
    (row.kind === 'trade' || row.kind === 'peace') &&
    typeof row.full === 'boolean' &&
    isNumber(row.end, 0) &&
    ((row.from === undefined && row.to === undefined) || leaders(row.from, row.to)) &&
    (row.signed === undefined || (people(row.signed) && isDistinct(row.signed)));

  const soundOffer = (offer: EnvoyOffer) =>
    isToken(offer.id) &&
    parties(offer.a, offer.b) &&
    leaders(offer.from, offer.to) &&
    terms(offer) !== null &&
    typeof offer.nameA === 'string' &&
    typeof offer.nameB === 'string' &&
    past(offer.start) &&
    isNumber(offer.end, 0) &&
    offer.end >= offer.start &&
    offer.end <= offer.start + LIFE + TOLERANCE;

  // Logged offers are held only to soundOffer, since leaders and wars may have changed after they
  // closed. A pending one must still join the two present chiefs.
  const open = (offer: EnvoyOffer) =>
    soundOffer(offer) &&
    chief(w, offer.a)?.id === offer.from &&
    chief(w, offer.b)?.id === offer.to &&
    !atWar(w, offer.a, offer.b);

  const soundPact = (pact: Pact) =>
    parties(pact.a, pact.b) &&
    typeof pact.nameA === 'string' &&
    typeof pact.nameB === 'string' &&
    past(pact.start) &&
    isNumber(pact.end, 0) &&
    TERMS.some((term) => Math.abs(pact.end - pact.start - term) <= TOLERANCE) &&
    !atWar(w, pact.a, pact.b) &&
    [pact.left, pact.right].every((list) => people(list) && list.length > 0);

  // A member stands on his own side's list, and whoever is listed is in that alliance or in none.
  const bound = (pact: Pact, p: Commander) => {
    // A commander whose side is pact.a but who is absent from the left list fails. One who left
    // and has no alliance may stay listed, while one listed on the left who now belongs to a third
    // alliance fails.
    const side = sideOf(p);
    const left = pact.left.includes(p.id);
    const right = pact.right.includes(p.id);
    if ((side === pact.a && !left) || (side === pact.b && !right)) return false;
    return !p.alliance || (!left && !right) || p.alliance === (left ? pact.a : pact.b);
  };

  // Evaluation stops at the first false clause, so the list-wide clauses read only rows that
  // already passed their own check. Sorting a and b gives offers x to y and y to x the same key,
  // so two sides can share one pending offer at most.
  return (
    isNumber(next, 0) &&
    isWhole(turn, 0) &&
    Array.isArray(rest) &&
    rest.length <= REST_LIMIT &&
    rest.every(soundRest) &&
    Array.isArray(log) &&
    log.length <= LOG_LIMIT &&
    log.every((offer) => soundOffer(offer) && Object.hasOwn(outcomes, offer.result) && isNumber(offer.at, 0)) &&
    Array.isArray(offers) &&
    offers.length <= OFFER_LIMIT &&
    offers.every(open) &&
    isDistinct(offers.map(({ id }) => id)) &&
    isDistinct(offers.map(({ a, b }) => [a, b].sort().join(' '))) &&
    Array.isArray(pacts) &&
    pacts.length <= commanders.size &&
    pacts.every(soundPact) &&
    isDistinct(pacts.flatMap(({ left, right }) => [...left, ...right])) &&
    isDistinct(pacts.flatMap(({ a, b }) => [a, b])) &&
    (!pacts.length || !conflicts(w).some(([a, b]) => protectedPair(w, a, b))) &&
    pacts.every((pact) => everyone(w).every((p) => bound(pact, p)))
  );
}
