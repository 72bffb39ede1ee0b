import { faction, player } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { memberOf, sideEntity, sideName, sideOf } from '../../ground/sides.ts';
import { fields, isToken } from '../../../../shared/input-checks.ts';
import { type PactSource, pactSide, treaty } from './pacts.ts';
import {
  FIRST_TURN,
  LIFE,
  LOG_LIMIT,
  LOTS,
  OFFER_MARGIN,
  type Outcome,
  outcomes,
  PEACE_MARGIN,
  RECEIVED_LIMIT,
  REFUSED_REST,
  REST,
  REST_LIMIT,
  SENT_LIMIT,
  TERMS,
  TRADE_REST,
} from './tables.ts';

export type Good = 'food' | 'metal';

/** What an offer is about. */
export type Terms =
  | { kind: 'peace'; duration: number }
  | {
      kind: 'trade';
      /** The good that the proposer hands over; the recipient pays the other one. */
      give: Good;
      /** Amount already taken from the proposer. */
      send: number;
      ask: number;
    };

/** An offer between the leaders of two sides; times in play seconds. */
export type EnvoyOffer = Terms & {
  id: string;
  /** Proposing and target side. */
  a: string;
  b: string;
  /** The leaders of the two sides when the offer was made. */
  from: string;
  to: string;
  nameA: string;
  nameB: string;
  start: number;
  end: number;
};

export type FinishedOffer = EnvoyOffer & { result: Outcome; at: number };

/** A non-aggression pact between two sides; times in play seconds. */
export interface Pact {
  a: string;
  b: string;
  nameA: string;
  nameB: string;
  /** Every commander bound to side a, leavers included. */
  left: string[];
  /** The same for side b. */
  right: string[];
  start: number;
  end: number;
}

/** After a finished offer its two parties wait before they deal again. */
export interface EmbassyRest {
  a: string;
  b: string;
  from?: string;
  to?: string;
  kind: EnvoyOffer['kind'];
  /** True for a signed pact, whose rest binds its parties against everybody. */
  full: boolean;
  end: number;
  /** Everybody bound by the signed pact. */
  signed?: string[];
}

/** The season's embassy. */
export interface Embassy {
  pacts: Pact[];
  offers: EnvoyOffer[];
  rest: EmbassyRest[];
  /** Finished offers, newest first. */
  log: FinishedOffer[];
  /** Play time of the computer envoys' next proposal. */
  next: number;
  /** Proposal turns so far. */
  turn: number;
}

/** Why two sides cannot deal now; empty when they can. */
export type Obstacle = '' | 'war' | 'rest' | 'pending' | 'pact' | 'combat' | 'late' | 'mixed';

type EnvoyCommand =
  | ({ type: 'envoy'; season: number; side: string; target: string; recipient: string } & Terms)
  | { type: 'envoyReply'; id: string; answer: 'accept' | 'decline' | 'withdraw' };

/** The season's last moment, with the tolerance of the world's clock. */
const SEASON_END = 1e-7;

const isLot = (amount: unknown): amount is number => LOTS.includes(amount as never);

/** No trade moves more than twice as much one way as the other. */
export const isFair = (send: number, ask: number): boolean => Math.max(send, ask) <= 2 * Math.min(send, ask);

/** Legal terms of an offer, or null. */
export function terms(raw: unknown): Terms | null {
  const { kind, duration, give, send, ask } = fields(raw);
  if (kind === 'peace') {
    return TERMS.includes(duration as never) ? { kind, duration: duration as number } : null;
  }
  if (kind !== 'trade' || (give !== 'food' && give !== 'metal')) return null;
  if (!isLot(send) || !isLot(ask)) return null;
  return isFair(send, ask) ? { kind, give, send, ask } : null;
}

/** Reads an embassy command from the wire. */
export function command(raw: unknown): EnvoyCommand | null {
  const { type, id, answer, season, side, target, recipient } = fields(raw);
  if (type === 'envoyReply') {
    if (!isToken(id) || (answer !== 'accept' && answer !== 'decline' && answer !== 'withdraw')) return null;
    return { type, id, answer };
  }
  if (type !== 'envoy' || !Number.isInteger(season)) return null;
  if (!isToken(side) || !isToken(target) || !isToken(recipient)) return null;
  const deal = terms(raw);
  return deal && { type, season: season as number, side, target, recipient, ...deal };
}

export function order(w: World, p: Commander, raw: unknown, s: EngineServices): boolean {
  const sent = command(raw);
  if (!sent) return false;
  prune(w, s);
  if (sent.type === 'envoy') return propose(w, p, sent, s);
  const offer = w.tarrowen.embassy.offers.find(({ id }) => id === sent.id);
  return offer !== undefined && answerOffer(w, p, offer, sent.answer, s);
}

/** Opens the season's empty embassy. */
export function fresh(w: World): void {
  w.tarrowen.embassy = { pacts: [], offers: [], rest: [], log: [], next: w.time + FIRST_TURN, turn: 0 };
}

/** The only negotiator of a side. */
export function chief(w: World, side: string): Commander | undefined {
  const entity = sideEntity(w, side);
  return entity && 'leader' in entity ? player(w, entity.leader) : entity;
}

export function atWar(w: World, a: string, b: string): boolean {
  return faction(w, a)?.war?.id === b || faction(w, b)?.war?.id === a;
}

/** The pairs of sides between which a hostile operation runs now. */
export function conflicts(w: World): [string, string][] {
  const pairs: [string, string][] = [];
  const side = (id: string | null | undefined) => (id ? sideOf(player(w, id)) : undefined);
  const add = (a: string | undefined, b: string | undefined) => {
    if (a && b && a !== b) pairs.push([a, b]);
  };
  const owner = (tile: number) => side(w.tiles[tile]?.owner);
  for (const m of w.marches) {
    if (m.kind === 'intercept') add(side(m.id), side(m.carrier));
    else if (m.kind === 'attack') add(side(m.id), owner(m.tile));
  }
  for (const rally of w.rallies) add(side(rally.leader), owner(rally.tile));
  // An older save gets its city front only after the embassy's check.
  for (const war of w.cityFront?.wars ?? []) add(war.attack, war.defense);
  for (const battle of w.battles) {
    if (!battle.titan && !battle.expedition) add(side(battle.id), owner(battle.tile));
  }
  return pairs;
}

/** The rest that keeps two sides from dealing: the applying one that ends last. */
export function cooling(w: World, a: string, b: string, kind: EnvoyOffer['kind']): EmbassyRest | undefined {
  const { rest } = w.tarrowen.embassy;
  if (!rest.length) return undefined;
  const from = chief(w, a)?.id ?? '';
  const to = chief(w, b)?.id ?? '';
  let longest: EmbassyRest | undefined;
  for (const row of rest) {
    if (row.kind !== kind || row.end <= w.time || row.end <= (longest?.end ?? 0)) continue;
    const applies = row.full
      ? [row.a, row.b].some((side) => side === a || side === b) ||
        row.signed?.some((id) => id === from || id === to) === true
      : samePair(row.a, row.b, a, b) || samePair(row.from, row.to, from, to);
    if (applies) longest = row;
  }
  return longest;
}

function samePair(a: string | undefined, b: string | undefined, c: string, d: string): boolean {
  return (a === c && b === d) || (a === d && b === c);
}

/**
 * Why sides `a` and `b` cannot come to terms now, whoever asked.
 * `fights` saves the search for conflicts to callers that ask for many sides.
 */
export function obstacle(
  w: World,
  a: string,
  b: string,
  kind: EnvoyOffer['kind'],
  fights?: readonly [string, string][],
): Obstacle {
  if (atWar(w, a, b)) return 'war';
  if (cooling(w, a, b, kind)) return 'rest';
  if (kind === 'trade') return '';
  if (treaty(w, a) || treaty(w, b)) return 'pact';
  if ((fights ?? conflicts(w)).some(([x, y]) => samePair(x, y, a, b))) return 'combat';
  if (w.left < PEACE_MARGIN) return 'late';
  return mixed(w, a) || mixed(w, b) ? 'mixed' : '';
}

/** Why side `a` cannot make side `b` a new offer: open offers count too, after war and rest. */
export function blocked(
  w: World,
  a: string,
  b: string,
  kind: EnvoyOffer['kind'],
  fights?: readonly [string, string][],
): Obstacle {
  const reason = obstacle(w, a, b, kind, fights);
  return reason !== 'war' && reason !== 'rest' && crowded(w, a, b) ? 'pending' : reason;
}

function crowded(w: World, a: string, b: string): boolean {
  let sent = 0;
  let received = 0;
  for (const offer of w.tarrowen.embassy.offers) {
    if (samePair(offer.a, offer.b, a, b)) return true;
    if (offer.a === a) sent++;
    if (offer.b === b) received++;
  }
  return sent >= SENT_LIMIT || received >= RECEIVED_LIMIT;
}

/** A computer leader signs no pact over the heads of his human members. */
function mixed(w: World, side: string): boolean {
  return chief(w, side)?.bot === true && w.players.some((p) => sideOf(p) === side);
}

/** Makes an offer; a trade's amount is taken at once. */
export function propose(
  w: World,
  p: Commander,
  command: Extract<EnvoyCommand, { type: 'envoy' }>,
  s: EngineServices,
): boolean {
  const { side, target } = command;
  if (side !== sideOf(p) || command.season !== w.season || side === target) return false;
  // Computer envoys skip the reader of commands, but no save may hold a side that it would refuse.
  if (!isToken(side) || !isToken(target)) return false;
  const recipient = chief(w, target);
  if (!recipient || recipient.id !== command.recipient || chief(w, side) !== p) return false;
  const deal = terms(command);
  if (!deal || w.left < OFFER_MARGIN || blocked(w, side, target, deal.kind)) return false;
  if (deal.kind === 'peace' ? w.left < deal.duration : p[deal.give] < deal.send) return false;

  if (deal.kind === 'trade') p[deal.give] -= deal.send;
  const nameA = sideName(w, side);
  w.tarrowen.embassy.offers.push({
    id: `env${++w.serial}`,
    a: side,
    b: target,
    from: p.id,
    to: recipient.id,
    nameA,
    nameB: sideName(w, target),
    ...deal,
    start: w.time,
    end: w.time + Math.min(LIFE, w.left),
  });
  if (!recipient.bot) s.report(w, recipient, `Ambassade · offre de ${nameA}`, `Embassy · offer from ${nameA}`);
  return true;
}

/** Answers an open offer. A reply carries no terms: what was offered is what is delivered. */
export function answerOffer(
  w: World,
  p: Commander,
  offer: EnvoyOffer,
  answer: 'accept' | 'decline' | 'withdraw',
  s: EngineServices,
): boolean {
  if (p.id !== (answer === 'withdraw' ? offer.from : offer.to)) return false;
  if (answer !== 'accept') {
    finish(w, offer, answer === 'withdraw' ? 'withdrawn' : 'declined', s);
    return true;
  }
  if (obstacle(w, offer.a, offer.b, offer.kind)) return false;
  if (offer.kind === 'peace' ? w.left < offer.duration : p[otherGood(offer.give)] < offer.ask) return false;
  finish(w, offer, offer.kind, s);
  prune(w, s);
  return true;
}

export function otherGood(good: Good): Good {
  return good === 'food' ? 'metal' : 'food';
}

/** Closes an open offer: delivers it or returns the deposit, and makes its parties rest. */
export function finish(w: World, offer: EnvoyOffer, result: Outcome, s: EngineServices): void {
  const { embassy } = w.tarrowen;
  if (!embassy.offers.includes(offer)) return;
  embassy.offers = embassy.offers.filter((open) => open !== offer);
  if (offer.kind === 'trade') settleTrade(w, offer, result === 'trade');
  const pact = result === 'peace' && offer.kind === 'peace' ? sign(w, offer) : null;

  const pause = pact ? pact.end - pact.start + REST : result === 'trade' ? TRADE_REST : REFUSED_REST;
  const { a, b, from, to, kind } = offer;
  const signed = pact ? [...pact.left, ...pact.right] : [];
  embassy.rest = [
    ...embassy.rest.filter(({ end }) => end > w.time),
    { a, b, from, to, kind, full: pact !== null, end: w.time + pause, signed },
  ].slice(-REST_LIMIT);
  embassy.log.unshift({ ...offer, result, at: w.time });
  embassy.log.length = Math.min(embassy.log.length, LOG_LIMIT);

  const { fr, en } = outcomes[result];
  const names = `${offer.nameA} / ${offer.nameB}`;
  for (const p of w.players) {
    if (p.id !== from && p.id !== to && !signed.includes(p.id)) continue;
    const refund = offer.kind === 'trade' && result !== 'trade' && p.id === from;
    s.report(
      w,
      p,
      `${fr} · ${names}${refund ? ' · dépôt rendu' : ''}`,
      `${en} · ${names}${refund ? ' · deposit returned' : ''}`,
    );
  }
}

function settleTrade(w: World, offer: EnvoyOffer & { kind: 'trade' }, delivered: boolean): void {
  const from = player(w, offer.from);
  const to = player(w, offer.to);
  if (!delivered || !to) {
    if (from) from[offer.give] += offer.send;
    return;
  }
  const price = otherGood(offer.give);
  to[price] -= offer.ask;
  to[offer.give] += offer.send;
  if (from) from[price] += offer.ask;
}

function sign(w: World, offer: EnvoyOffer & { kind: 'peace' }): Pact {
  const members = (side: string) => memberOf(w, side).map(({ id }) => id);
  const { a, b, nameA, nameB } = offer;
  const pact = {
    a,
    b,
    nameA,
    nameB,
    left: members(a),
    right: members(b),
    start: w.time,
    end: w.time + offer.duration,
  };
  w.tarrowen.embassy.pacts.push(pact);
  return pact;
}

/** Drops what has run out and closes every offer that can no longer stand. */
export function prune(w: World, s: EngineServices): void {
  dropExpired(w);
  for (const offer of w.tarrowen.embassy.offers) {
    const result = lapse(w, offer);
    if (result) finish(w, offer, result, s);
  }
}

function dropExpired(w: World): void {
  const { embassy } = w.tarrowen;
  const over = ({ end }: { end: number }) => end <= w.time;
  if (embassy.pacts.some(over)) embassy.pacts = embassy.pacts.filter((pact) => !over(pact));
  if (embassy.rest.some(over)) embassy.rest = embassy.rest.filter((row) => !over(row));
}

function lapse(w: World, offer: EnvoyOffer): Outcome | null {
  if (w.left <= SEASON_END) return 'season';
  if (offer.end <= w.time) return 'expired';
  if (chief(w, offer.a)?.id !== offer.from || chief(w, offer.b)?.id !== offer.to) return 'leader';
  if (atWar(w, offer.a, offer.b)) return 'war';
  if (offer.kind === 'trade') return null;
  return treaty(w, offer.a) || treaty(w, offer.b) || w.left < offer.duration ? 'busy' : null;
}

/** Whether pacts allow the commander this change of alliance: he may leave, or come back to the side he is bound to. */
export function maySwitch(
  w: PactSource,
  p: Pick<Commander, 'id' | 'alliance'>,
  command: { type: string; id?: unknown },
): boolean {
  if (command.type === 'leave') return true;
  const side = sideOf(p)!;
  const pact = treaty(w, side);
  return !pact || (command.type === 'join' && command.id === pactSide(pact, side));
}

/** To be called after a commander joined or left an alliance, or took its lead: a new member is bound at once. */
export function membershipChanged(w: World, p: Commander, s: EngineServices): void {
  const pact = p.alliance ? treaty(w, p.alliance) : undefined;
  if (pact) {
    const members = p.alliance === pact.a ? pact.left : pact.right;
    if (!members.includes(p.id)) members.push(p.id);
    const rest = w.tarrowen.embassy.rest.find(
      (row) => row.full && row.end > pact.end && samePair(row.a, row.b, pact.a, pact.b),
    );
    if (rest) rest.signed = [...pact.left, ...pact.right];
  }
  prune(w, s);
}

/** Closes the open offers between two sides for a war, or all of them for the season's end. */
export function cancelDiplomacy(w: World, s: EngineServices, a?: string, b?: string): void {
  // A war may follow at once, and no save may hold it beside a pact, not even one that has just run out.
  dropExpired(w);
  for (const offer of w.tarrowen.embassy.offers) {
    if (!a || !b) finish(w, offer, 'season', s);
    else if (samePair(offer.a, offer.b, a, b)) finish(w, offer, 'war', s);
  }
}
