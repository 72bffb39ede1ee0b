import { everyone } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import { sideName, sideOf } from '../../ground/sides.ts';
import { isDistinct, isNumber, isToken, isWhole } from '../../ground/input-checks.ts';
import { protectedPair } from './pacts.ts';
import { atWar, blocked, chief, conflicts, cooling, initDiplomacy, obstacle, terms } from './rules.ts';
import type { EmbassyRest, EnvoyOffer, FinishedOffer, Obstacle, Pact } from './rules.ts';
import { LIFE, LOG_LIMIT, LOG_SHOWN, OFFER_LIMIT, REST_LIMIT, TERMS, outcomes } from './tables.ts';

/** Rounding that saved times may carry. */
const TOLERANCE = 0.001;

export interface EmbassyPublicView {
  pacts: Pact[];
}

/** Another side that the viewer could deal with. */
export interface EmbassyPeer {
  id: string;
  name: string;
  /** Its leader. */
  recipient: string;
  chief: string;
  bot: boolean;
  /** Why the viewer cannot make an offer of that kind now; empty when he can, or when he does not lead. */
  reasons: Record<EnvoyOffer['kind'], Obstacle>;
  /** Play time at which the rest for that kind ends, or 0. */
  waits: Record<EnvoyOffer['kind'], number>;
}

export interface EmbassyPrivateView {
  /** The viewer leads his side. */
  chief: boolean;
  peers: EmbassyPeer[];
  /** Offers that name the viewer, each with what stands against accepting it. */
  offers: (EnvoyOffer & { reason: Obstacle })[];
  log: FinishedOffer[];
}

export function publicDiplomacy(w: World): EmbassyPublicView {
  return { pacts: w.tarrowen.embassy.pacts.filter(({ end }) => end > w.time) };
}

export function privateDiplomacy(w: World, p: Commander): EmbassyPrivateView {
  const { offers, log } = w.tarrowen.embassy;
  const side = sideOf(p)!;
  const leads = chief(w, side) === p;
  const own = offers.filter(({ from, to }) => from === p.id || to === p.id);
  const fights = leads || own.length ? conflicts(w) : [];
  const peers: EmbassyPeer[] = [];
  for (const id of new Set(everyone(w).map((other) => sideOf(other)!))) {
    const leader = id === side ? undefined : chief(w, id);
    if (!leader) continue;
    const reason = (kind: EnvoyOffer['kind']) => (leads ? blocked(w, side, id, kind, fights) : '');
    const wait = (kind: EnvoyOffer['kind']) => (leads && cooling(w, side, id, kind)?.end) || 0;
    peers.push({
      id,
      name: sideName(w, id),
      recipient: leader.id,
      chief: leader.name,
      bot: leader.bot === true,
      reasons: { trade: reason('trade'), peace: reason('peace') },
      waits: { trade: wait('trade'), peace: wait('peace') },
    });
  }
  return {
    chief: leads,
    peers,
    offers: own.map((offer) => ({ ...offer, reason: obstacle(w, offer.a, offer.b, offer.kind, fights) })),
    log: log.filter(({ from, to }) => from === p.id || to === p.id).slice(0, LOG_SHOWN),
  };
}

/** The embassy's part of the load check. Creates a missing embassy, calls `fail` for a broken rule. */
export function checkDiplomacy(w: World, fail: () => void): void {
  if (!w.tarrowen.embassy) initDiplomacy(w);
  if (!sound(w)) fail();
}

function sound(w: World): boolean {
  const { next, turn, rest, log, offers, pacts } = w.tarrowen.embassy;
  const commanders = new Map(everyone(w).map((p) => [p.id, p]));
  const known = (id: unknown): id is string => typeof id === 'string' && commanders.has(id);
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
    const side = sideOf(p);
    const left = pact.left.includes(p.id);
    const right = pact.right.includes(p.id);
    if ((side === pact.a && !left) || (side === pact.b && !right)) return false;
    return !p.alliance || (!left && !right) || p.alliance === (left ? pact.a : pact.b);
  };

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
