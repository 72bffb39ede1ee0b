import { onDeparture } from '../../alliance/command-post/orders.ts';
import * as closing from '../../alliance/closing.ts';
import { maySwitch, membershipChanged } from '../../alliance/embassy/rules.ts';
import { leaveRoom } from '../../alliance/room/rules.ts';
import type { LaneBattle } from '../../battles/lane/rules.ts';
import type { March } from '../../battles/march/rules.ts';
import { sendHome } from '../../battles/rally/columns.ts';
import { realignTerritory } from '../../territory/season/crown.ts';
import { tally } from '../../numbers/economy/payment.ts';
import { pick, tileOf } from '../../ground/lookups.ts';
import { report, tell } from '../../ground/messages.ts';
import type { Alliance, Commander, World } from '../../ground/records.ts';
import { personality } from '../../numbers/rivals/pacing.ts';
import type { Personality } from '../../numbers/rivals/tables.ts';
import type { EngineServices } from '../services.ts';

/** Recruits and pending invitations together, per alliance. */
export const limit = 3;

/** An alliance's offer to a settler. It reserves nothing. */
export interface AIInvitation {
  /** The settler. */
  id: string;
  /** The alliance. */
  side: string;
  /** Play times: the answer, and the latest answer of a busy settler. */
  due: number;
  end: number;
  serial: number;
}

export type EnlistLock = '' | 'war' | 'treaty' | 'busy';

/** The seat's recruitment view. */
export interface EnlistView {
  /** The seat leads its alliance. */
  chief: boolean;
  /** The alliance was founded by players. */
  custom: boolean;
  offers: AIInvitation[];
  limit: number;
  list: { id: string; serial: number; delay: number; lock: EnlistLock }[];
}

export interface EnlistCommand {
  type: 'inviteAI' | 'cancelAI' | 'releaseAI';
  id: string;
  side: string;
  serial: number;
}

/** Play seconds that a settler takes to answer, and that a busy one has beyond them. */
const REPLY: Record<Personality, number> = { rookie: 8, regular: 12, skilled: 18 };
const WINDOW = 120;
const MOST_INVITATIONS = 24;
/** Rounding that a saved time may carry. */
const TOLERANCE = 0.01;

const replyDelay = (q: Commander): number => REPLY[personality(q)];

const recruits = (w: World, side: string | null): Commander[] =>
  side ? w.bots.filter(({ independent, alliance }) => independent && alliance === side) : [];

const offersOf = (w: World, side: string | null): AIInvitation[] =>
  (w.invitationsAI ?? []).filter((offer) => offer.side === side);

const settler = (w: World, id: unknown): Commander | undefined =>
  w.bots.find((bot) => bot.independent && bot.id === id);

/** What a member may be doing when its alliance lets it go: it is on its way home or guards somebody. */
const RELEASABLE = new Set(['return', 'guard', 'reinforce']);

/** Whether an operation on somebody's land keeps him on his side. */
export type Holds = (operation: Pick<March, 'id' | 'ordered' | 'cityId'>) => boolean;
const always: Holds = () => true;

/** Whether a settler is in an operation, or under attack. The columns of rallies are marches, too. */
function busy(w: World, q: Commander, holds = always): boolean {
  if (w.tarrowen.joint?.active.some(({ lead }) => lead.id === q.id)) return true;
  const concerns = (entry: March | LaneBattle) =>
    entry.id === q.id || (tileOf(w, entry.tile).owner === q.id && holds(entry));
  return (
    w.battles.some(concerns) ||
    w.marches.some((march) => !(q.alliance && RELEASABLE.has(march.kind)) && concerns(march))
  );
}

/** Why a settler cannot join the alliance now or, as a member, be released. */
function lockOf(w: World, q: Commander, side: string): EnlistLock {
  if (pick(w.alliances, side)?.war) return 'war';
  if (!q.alliance && !maySwitch(w, q, { type: 'join', id: side })) return 'treaty';
  return busy(w, q) ? 'busy' : '';
}

/** Tells every human of the alliance something about a settler. */
function notify(w: World, side: string, q: Commander, fr: string, en: string): void {
  for (const p of w.players) if (p.alliance === side) report(w, p, q.name + fr, q.name + en);
}

/** Handles `inviteAI`, `cancelAI` and `releaseAI` of an alliance's leader. Only the season's end is a reason to tell. */
export function order(w: World, p: Commander, command: EnlistCommand, services: EngineServices): boolean {
  const alliance = pick(w.alliances, p.alliance);
  const q = settler(w, command.id);
  if (!alliance || alliance.leader !== p.id || command.side !== alliance.id || !q) return false;
  if (command.type !== 'cancelAI' && closing.closed(w)) return tell(w, p, ...closing.reason(w));
  const offers = (w.invitationsAI ??= []);
  const prior = offers.find(({ id, side }) => id === q.id && side === alliance.id);
  switch (command.type) {
    case 'inviteAI':
      return !prior && invite(w, alliance, q, offers);
    case 'cancelAI':
      if (prior?.serial !== command.serial) return false;
      offers.splice(offers.indexOf(prior), 1);
      return true;
    case 'releaseAI':
      if (q.alliance !== alliance.id || q.enlistedSerial !== command.serial) return false;
      if (lockOf(w, q, alliance.id)) return false;
      release(w, q, services);
      tally(w);
      realignTerritory(w);
      notify(w, alliance.id, q, ' quitte notre alliance.', ' has left our alliance.');
      return true;
    default:
      return false;
  }
}

/** A busy settler may be invited: it answers when it is free. */
function invite(w: World, { id: side, war }: Alliance, q: Commander, offers: AIInvitation[]): boolean {
  if (q.alliance || war || lockOf(w, q, side) === 'treaty') return false;
  if (recruits(w, side).length + offersOf(w, side).length >= limit) return false;
  w.serial += 1;
  const due = w.time + replyDelay(q);
  offers.push({ id: q.id, side, due, end: due + WINDOW, serial: w.serial });
  return true;
}

function release(w: World, q: Commander, services: EngineServices): void {
  const side = q.alliance!;
  const support = ({ id, tile, kind }: { id: string; tile: number; kind: string }) =>
    (kind === 'guard' || kind === 'reinforce') && (id === q.id || tile === q.home);
  for (const march of w.marches.filter(support)) sendHome(w, march);
  q.alliance = null;
  onDeparture(w, q, side, false, services);
  leaveRoom(w, q, side);
  membershipChanged(w, q, services);
}

/** Settlers answer the invitations that are due. */
export function tick(w: World, services: EngineServices): void {
  if (!w.invitationsAI?.length) return;
  for (const offer of w.invitationsAI) {
    if (answer(w, offer, services)) w.invitationsAI = w.invitationsAI.filter((other) => other !== offer);
  }
  // Whoever was quicker has won the settler for good.
  w.invitationsAI = w.invitationsAI.filter((offer) => {
    const q = settler(w, offer.id);
    if (q && !q.alliance) return true;
    lose(w, offer);
    return false;
  });
}

/** True when the invitation is settled. */
function answer(w: World, offer: AIInvitation, services: EngineServices): boolean {
  const { side, due, end, serial } = offer;
  const alliance = pick(w.alliances, side);
  const q = settler(w, offer.id);
  if (!alliance || !q || q.alliance) {
    lose(w, offer);
    return true;
  }
  if (w.time < due) return false;
  const late = closing.closed(w);
  const lock = lockOf(w, q, side);
  if (lock === 'busy' && w.time < end && !late) return false;
  if (lock || late || recruits(w, side).length >= limit) {
    const fr = ' est indisponible. Tu pourras renouveler l’invitation.';
    notify(w, side, q, fr, ' is unavailable. You can invite them again later.');
    return true;
  }
  q.alliance = side;
  q.enlistedSerial = serial;
  membershipChanged(w, q, services);
  tally(w);
  realignTerritory(w);
  const fr = ' rejoint notre alliance. Tu peux lui demander des renforts.';
  notify(w, side, q, fr, ' joined our alliance. You can now request guards.');
  return true;
}

function lose(w: World, { id, side }: AIInvitation): void {
  const q = settler(w, id);
  if (q && pick(w.alliances, side)) notify(w, side, q, ' a choisi une autre alliance.', ' chose another alliance.');
}

export function view(w: World, p: Commander): EnlistView {
  const alliance = pick(w.alliances, p.alliance);
  const side = alliance?.id ?? null;
  const known = w.bots.filter((q) => q.independent && (!q.alliance || q.alliance === p.alliance));
  return {
    chief: alliance?.leader === p.id,
    custom: !!alliance,
    offers: side ? offersOf(w, side) : [],
    limit,
    list: known.map((q) => ({
      id: q.id,
      serial: side && q.alliance === side ? (q.enlistedSerial ?? 0) : 0,
      delay: replyDelay(q),
      lock: lockOf(w, q, side ?? ''),
    })),
  };
}

/** False while the last human of an alliance would leave busy recruits behind. */
export function mayDisband(w: World, p: Commander, holds = always): boolean {
  const others = w.players.some((q) => q !== p && !!p.alliance && q.alliance === p.alliance);
  return others || !recruits(w, p.alliance).some((q) => busy(w, q, holds));
}

/** Ends the invitations and releases the recruits of an alliance that dissolves. */
export function disband(w: World, side: string, services: EngineServices): void {
  w.invitationsAI = w.invitationsAI?.filter((offer) => offer.side !== side);
  const { joint } = w.tarrowen;
  if (joint) {
    joint.active = joint.active.filter((entry) => entry.side !== side);
    joint.history = joint.history.filter((entry) => entry.side !== side);
    delete joint.next[side];
  }
  for (const q of recruits(w, side)) release(w, q, services);
}

/** Load check. Throws "Invalid AI recruitment". */
export function check(w: World): void {
  const offers = w.invitationsAI ?? [];
  const serial = (n: unknown) => Number.isSafeInteger(n) && (n as number) >= 1 && (n as number) <= w.serial;
  const sound =
    Array.isArray(offers) &&
    offers.length <= MOST_INVITATIONS &&
    w.bots.every(
      (q) =>
        (q.enlistedSerial === undefined || serial(q.enlistedSerial)) &&
        (!q.independent || !q.alliance || (!!pick(w.alliances, q.alliance) && serial(q.enlistedSerial))),
    ) &&
    w.alliances.every(({ id }) => recruits(w, id).length + offersOf(w, id).length <= limit) &&
    offers.every((offer, i) => {
      const q = settler(w, offer?.id);
      return (
        !!q &&
        !q.alliance &&
        !!pick(w.alliances, offer.side) &&
        serial(offer.serial) &&
        offers.findIndex(({ id, side }) => id === offer.id && side === offer.side) === i &&
        Number.isFinite(offer.due) &&
        offer.due >= 0 &&
        offer.due <= w.time + replyDelay(q) + TOLERANCE &&
        offer.end === offer.due + WINDOW &&
        offer.end >= w.time - TOLERANCE
      );
    });
  if (!sound) throw new Error('Invalid AI recruitment');
}
