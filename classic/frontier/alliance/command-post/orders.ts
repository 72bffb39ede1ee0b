/*
 * Turns raw council orders into changes to an alliance's front, leadership and roles. An order is
 * first parsed into a typed shape, then matched against the sender's current alliance, leader and
 * season, and only then passed to the handler for its kind. Handlers check permission and state
 * before they change anything, and false means the order was refused. Commander departures come in
 * separately through onDeparture, but share takeCommand with an accepted handover, so both routes
 * to a new leader reset the council alike.
 */
import { faction, player } from '../../ground/lookups.ts';
import type { Alliance, Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { reportAlliance } from '../../territory/season/rules.ts';
import { membershipChanged } from '../embassy/rules.ts';
import { fields, isToken } from '../../../../shared/input-checks.ts';
import { abandon, assign, begin, leaveFront, release } from './fronts.ts';
import { boardOf, type CommandBoard, directs, ensure, note } from './rules.ts';
import { TRANSFER } from './tables.ts';

/** Orders that name an offer, a front or a member, and nothing else. */
const PLAIN = ['deputy', 'officer', 'remove', 'handover', 'accept', 'decline', 'withdraw', 'close', 'release'] as const;

/** An order is prepared under the leader and in the season that it names. */
interface Order<Op extends string> {
  type: 'allianceOrder';
  alliance: string;
  leader: string;
  season: number;
  op: Op;
}
type BeginOrder = Order<'begin'> & { tile: number; posts: [number, number] };
type StaffOrder = Order<'staff'> & { id: string; tile: number };
type PermitOrder = Order<'permit'> & { id: string; enabled: boolean };
/**
 * What id names depends on op: the front for close and release, the offer for accept, decline and
 * withdraw, and the member for handover, remove, deputy and officer.
 */
type PlainOrder = Order<(typeof PLAIN)[number]> & { id: string };
type AllianceOrder = BeginOrder | StaffOrder | PermitOrder | PlainOrder;

/** An offer of the leadership needs time to be read. */
const SEASON_END = 3;
/** Log texts of a role change. */
const changes = {
  officer: { fr: 'officier', en: 'officer' },
  deputy: { fr: 'second', en: 'deputy' },
  remove: { fr: 'membre', en: 'member' },
  granted: { fr: 'déclaration de guerre autorisée', en: 'may declare war' },
  revoked: { fr: 'mandat de guerre retiré', en: 'war mandate revoked' },
} as const;

/** Reads a council order from the wire. */
export function command(raw: unknown): AllianceOrder | null {
  const { type, alliance, leader, season, op, id, tile, posts, enabled } = fields(raw);
  if (type !== 'allianceOrder' || !isToken(alliance) || !isToken(leader)) return null;
  if (!Number.isInteger(season) || (season as number) < 1) return null;
  const order = { type, alliance, leader, season: season as number } as const;
  // Handled before the id check because a front that is yet to open has no id to name. Whether the
  // two posts differ and border the objective is left to begin in fronts.ts.
  if (op === 'begin') {
    if (!Number.isInteger(tile) || !Array.isArray(posts) || posts.length !== 2 || !posts.every(Number.isInteger)) {
      return null;
    }
    return { ...order, op, tile: tile as number, posts: [posts[0], posts[1]] };
  }
  if (!isToken(id)) return null;
  if (op === 'staff') return Number.isInteger(tile) ? { ...order, op, id, tile: tile as number } : null;
  if (op === 'permit') return typeof enabled === 'boolean' ? { ...order, op, id, enabled } : null;
  // Looking the name up in PLAIN rejects unknown ops and also narrows the type to one of the
  // listed literals.
  const plain = PLAIN.find((name) => name === op);
  return plain ? { ...order, op: plain, id } : null;
}

/**
 * Returns false for malformed, outdated or forbidden orders alike. The board is fetched only after
 * the order matches the sender's alliance, so an order addressed to another alliance goes no
 * further.
 */
export function order(w: World, p: Commander, raw: unknown, s: EngineServices): boolean {
  const order = command(raw);
  const alliance = faction(w, p.alliance);
  if (!order || !alliance || order.season !== w.season) return false;
  // Orders prepared under a former leader are void.
  if (order.alliance !== alliance.id || order.leader !== alliance.leader) return false;
  const board = ensure(w, alliance.id);
  switch (order.op) {
    case 'begin':
      return begin(w, p, order.tile, order.posts, s);
    case 'staff':
    case 'release':
    case 'close':
      return frontOrder(w, p, alliance, board, order, s);
    default:
      // Front orders have returned by now. Computer alliances take those from their members, but
      // no handovers or role changes.
      if (alliance.bot) return false;
  }
  switch (order.op) {
    case 'accept':
    case 'decline':
    case 'withdraw':
      return handoverOrder(w, p, alliance, board, order, s);
    default:
      return memberOrder(w, p, alliance, board, order, s);
  }
}

function frontOrder(
  w: World,
  p: Commander,
  alliance: Alliance,
  board: CommandBoard,
  order: StaffOrder | PlainOrder,
  s: EngineServices,
): boolean {
  const { front } = board;
  // The id ties the order to one particular front, so a late press cannot act on a successor. A
  // front whose end equals the current time already counts as over.
  if (!front || front.id !== order.id || front.end <= w.time) return false;
  if (order.op === 'staff') return assign(w, board, p, order.tile, s);
  if (order.op === 'release') return release(w, board, p);
  // In a computer alliance, the organizer and the invited human partner may close the front even
  // without directs.
  const organizer = alliance.bot && (front.by === p.id || front.partner === p.id);
  if (!organizer && !directs(w, p)) return false;
  abandon(w, board);
  return true;
}

function handoverOrder(
  w: World,
  p: Commander,
  alliance: Alliance,
  board: CommandBoard,
  order: PlainOrder,
  s: EngineServices,
): boolean {
  const offer = board.handover;
  if (!offer || offer.id !== order.id || offer.end <= w.time) return false;
  if (p.id !== (order.op === 'withdraw' ? alliance.leader : offer.to)) return false;
  board.handover = null;
  if (order.op !== 'accept') return true;
  // From here on, orders still naming the former leader fail the leader check in order.
  alliance.leader = p.id;
  membershipChanged(w, p, s);
  takeCommand(w, board, p, s);
  return true;
}

/** A new leader starts without delegations, and nobody may silence him. */
function takeCommand(w: World, board: CommandBoard, leader: Commander, s: EngineServices): void {
  // Needed for departures: an offer made by the leader who left may still be open, whereas an
  // accepted one is already cleared.
  board.handover = null;
  board.roles = [];
  const room = w.rooms.find(({ id }) => id === board.id);
  if (room) {
    room.moderator = leader.id;
    room.mutes = room.mutes.filter(({ id }) => id !== leader.id);
  }
  const { fr, en } = note(
    w,
    board,
    `${leader.name} prend le commandement. Délégations annulées.`,
    `${leader.name} takes command. Delegations cleared.`,
  );
  reportAlliance(w, board.id, fr, en, s);
}

/** The leader's orders about one member; a role holder may resign. */
function memberOrder(
  w: World,
  p: Commander,
  alliance: Alliance,
  board: CommandBoard,
  order: PermitOrder | PlainOrder,
  s: EngineServices,
): boolean {
  const target = w.players.find(({ id }) => id === order.id);
  if (!target || target.alliance !== alliance.id || target.id === alliance.leader) return false;
  const role = board.roles.find(({ id }) => id === target.id);
  // Anyone but the leader may only remove himself, which is how a role holder resigns.
  if (p.id !== alliance.leader && (order.op !== 'remove' || target !== p)) return false;
  let change: { fr: string; en: string };
  switch (order.op) {
    case 'handover':
      return offerCommand(w, p, board, target, s);
    case 'permit':
      if (!role || role.war === order.enabled) return false;
      role.war = order.enabled;
      change = order.enabled ? changes.granted : changes.revoked;
      break;
    case 'remove':
      if (!role) return false;
      board.roles = board.roles.filter((holder) => holder !== role);
      change = changes.remove;
      break;
    case 'deputy':
    case 'officer':
      if (role?.role === order.op) return false;
      if (order.op === 'deputy' && board.roles.some((holder) => holder.role === 'deputy')) return false;
      board.roles = board.roles.filter((holder) => holder !== role);
      // The war mandate survives a change of rank: an officer with war true who becomes deputy
      // keeps it, while a member without a role starts with false. Since a second deputy is
      // refused, the current one must first be removed or made officer.
      board.roles.push({ id: target.id, role: order.op, war: role?.war ?? false });
      change = changes[order.op];
      break;
    default:
      return false;
  }
  const { fr, en } = note(w, board, `${target.name} · ${change.fr}`, `${target.name} · ${change.en}`);
  s.report(w, target, fr, en);
  return true;
}

function offerCommand(w: World, p: Commander, board: CommandBoard, target: Commander, s: EngineServices): boolean {
  // An expired offer may stay on the board until the next tick, so its end is compared instead of
  // its mere presence. The new offer never outlasts the season: with 5 left, it ends at most 5
  // from now.
  if ((board.handover && board.handover.end > w.time) || w.left < SEASON_END) return false;
  board.handover = { id: `succ${++w.serial}`, to: target.id, end: w.time + Math.min(TRANSFER, w.left) };
  s.report(
    w,
    target,
    `${p.name} te propose le commandement. Ouvre le conseil.`,
    `${p.name} offers you command. Open the council.`,
  );
  return true;
}

/** Settles council and outposts after a commander left the alliance; the engine has already named a new leader. */
export function onDeparture(w: World, p: Commander, allianceId: string, wasLeader: boolean, s: EngineServices): void {
  const alliance = faction(w, allianceId);
  // Without a board there is nothing to settle, unless a surviving alliance lost its leader: then
  // one is created so that the successor takes command properly.
  if (!boardOf(w, allianceId) && (!alliance || !wasLeader)) return;
  const board = ensure(w, allianceId);
  if (!alliance) {
    // The alliance is gone, so deposits must be refunded before the board that records them is
    // dropped.
    abandon(w, board);
    w.commandPosts = w.commandPosts.filter((other) => other !== board);
    return;
  }
  // Runs before the leader branch returns, so a departing leader also gets his deposit back. It
  // counts the remaining members, so the departure must already be recorded.
  leaveFront(w, board, p);
  if (wasLeader) {
    const leader = player(w, alliance.leader);
    if (leader) takeCommand(w, board, leader, s);
    return;
  }
  board.roles = board.roles.filter(({ id }) => id !== p.id);
  if (board.handover?.to === p.id) board.handover = null;
}
