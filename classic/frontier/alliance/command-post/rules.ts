import { everyone, faction } from '../../ground/lookups.ts';
import type { Alliance, Commander, World } from '../../ground/records.ts';
import type { OutpostFront } from './fronts.ts';
import { presence } from './presence.ts';
import { GRACE, LOG_LIMIT } from './tables.ts';

export interface CouncilRole {
  /** A human member who does not lead. */
  id: string;
  role: 'deputy' | 'officer';
  /** May declare war. */
  war: boolean;
}

/** An open offer of the leadership. */
export interface Handover {
  id: string;
  to: string;
  /** Play time of its expiry. */
  end: number;
}

interface CityBoost {
  /** The objective at which the alliance's formations are stronger. */
  tile: number;
  end: number;
  /** The human with whom a computer alliance won it. */
  partner?: string;
}

interface CouncilEntry {
  at: number;
  fr: string;
  en: string;
}

/** An alliance's council. */
export interface CommandBoard {
  /** The alliance. */
  id: string;
  roles: CouncilRole[];
  handover: Handover | null;
  front: OutpostFront | null;
  boost: CityBoost | null;
  /** Play time before which no new front may open; 0 when free. */
  ready: number;
  /** Decisions, newest first. */
  log: CouncilEntry[];
}

/** A commander was rewarded for outposts at this objective this season. */
export interface OutpostAward {
  tile: number;
  id: string;
}

/** The council as one of its members sees it. */
export interface CommandPrivateView {
  leader: string;
  bot: boolean;
  roles: CouncilRole[];
  /** Member who acts for an absent leader. */
  acting: string | null;
  /** Play time from which a member may act for the absent leader. */
  after: number | null;
  /** Members who are computers or connected; null while the host never reported. */
  online: string[] | null;
  /** The viewer's rights: to direct, to declare war, to open an outpost front. */
  directs: boolean;
  declares: boolean;
  plan: boolean;
  /** Shown to its target and to the leader. */
  handover: Handover | null;
  front: OutpostFront | null;
  boost: CityBoost | null;
  ready: number;
  log: CouncilEntry[];
  /** Cities for which the viewer already received the outpost award this season. */
  paid: number[];
}

/** The alliance's council, if it ever met. */
export function boardOf(w: Pick<World, 'commandPosts'>, alliance: string | null | undefined): CommandBoard | undefined {
  return alliance ? w.commandPosts.find(({ id }) => id === alliance) : undefined;
}

/** The alliance's council, called together when it never met. */
export function ensure(w: World, alliance: string): CommandBoard {
  const board = boardOf(w, alliance);
  if (board) return board;
  const fresh = blankBoard(alliance);
  w.commandPosts.push(fresh);
  return fresh;
}

function blankBoard(id: string): CommandBoard {
  return { id, roles: [], handover: null, front: null, boost: null, ready: 0, log: [] };
}

/** Adds a decision to the council's log. */
export function note(w: World, board: CommandBoard, fr: string, en: string): CouncilEntry {
  const entry = { at: w.time, fr, en };
  board.log.unshift(entry);
  board.log.length = Math.min(board.log.length, LOG_LIMIT);
  return entry;
}

/** Who acts for an alliance's absent leader, and from when; both null while he is there. */
function interim(w: World, alliance: Alliance): { acting: string | null; after: number | null } {
  const report = presence(w);
  const absent = alliance.bot ? undefined : report?.missing.get(alliance.leader);
  if (!report || absent === undefined) return { acting: null, after: null };
  const after = absent + GRACE;
  if (w.time < after) return { acting: null, after };

  const roles = boardOf(w, alliance.id)?.roles ?? [];
  const mutes = w.rooms.find(({ id }) => id === alliance.id)?.mutes ?? [];
  const rank = (id: string) => {
    const role = roles.find((holder) => holder.id === id)?.role;
    return role === 'deputy' ? 0 : role ? 1 : 2;
  };
  let acting: string | null = null;
  for (const { id, alliance: member } of everyone(w)) {
    if (member !== alliance.id || !report.online.has(id)) continue;
    if (mutes.some((mute) => mute.id === id && mute.until > w.time)) continue;
    if (acting === null || rank(id) < rank(acting)) acting = id;
  }
  return { acting, after };
}

/** Whether the commander may direct his alliance: outposts, objective and war operation. */
export function directs(w: World, p: Commander): boolean {
  const alliance = faction(w, p.alliance);
  if (!alliance) return false;
  if (alliance.leader === p.id) return true;
  if (boardOf(w, alliance.id)?.roles.some(({ id }) => id === p.id)) return true;
  return interim(w, alliance).acting === p.id;
}

/** Whether the commander may declare a war for his alliance. Acting for the leader is not enough. */
export function declares(w: World, p: Commander): boolean {
  const alliance = faction(w, p.alliance);
  if (!alliance) return false;
  if (alliance.leader === p.id) return true;
  return boardOf(w, alliance.id)?.roles.some(({ id, war }) => id === p.id && war) === true;
}

/** Whether the commander may open an outpost front: any member may in a computer alliance. */
export function mayPlan(w: World, p: Commander): boolean {
  return faction(w, p.alliance)?.bot === true || directs(w, p);
}

/** The deputy's id while he acts for the absent leader. */
export function actingDeputy(w: World, alliance: Alliance): string | null {
  const deputy = boardOf(w, alliance.id)?.roles.find(({ role }) => role === 'deputy');
  return deputy && interim(w, alliance).acting === deputy.id ? deputy.id : null;
}

/** Who leads after the leader left: the deputy, else the first human member in seat order. */
export function succeeds(w: World, alliance: Alliance): Commander | undefined {
  const deputy = boardOf(w, alliance.id)?.roles.find(({ role }) => role === 'deputy')?.id;
  const members = w.players.filter((p) => p.alliance === alliance.id);
  return members.find(({ id }) => id === deputy) ?? members[0];
}

/** Puts a member's decision into the council's log. */
export function recordOrder(w: World, p: Commander, fr: string, en: string): void {
  if (!p.alliance || p.bot) return;
  note(w, ensure(w, p.alliance), `${p.name} · ${fr}`, `${p.name} · ${en}`);
}

export function view(w: World, p: Commander): CommandPrivateView | null {
  const alliance = faction(w, p.alliance);
  if (!alliance) return null;
  const { roles, handover, front, boost, ready, log } = boardOf(w, alliance.id) ?? blankBoard(alliance.id);
  const online = presence(w)?.online;
  const offered = handover && handover.end > w.time && (handover.to === p.id || alliance.leader === p.id);
  return {
    leader: alliance.leader,
    bot: alliance.bot === true,
    roles,
    ...interim(w, alliance),
    online: online
      ? everyone(w)
          .filter((member) => member.alliance === alliance.id && (member.bot || online.has(member.id)))
          .map(({ id }) => id)
      : null,
    directs: directs(w, p),
    declares: declares(w, p),
    plan: mayPlan(w, p),
    handover: offered ? handover : null,
    front,
    boost,
    ready,
    log,
    paid: w.commandAwards.filter(({ id }) => id === p.id).map(({ tile }) => tile),
  };
}
