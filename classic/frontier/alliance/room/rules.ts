import { MAX_SECTORS, sectorName } from '../../engine/geography.ts';
import { faction, player } from '../../engine/lookups.ts';
import type { Alliance, Commander, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { advice } from '../../territory/network/advice.ts';
import { network } from '../../territory/network/rules.ts';
import { objectiveTile } from '../../territory/season/rules.ts';
import { actingDeputy } from '../command-post/rules.ts';
import { distinct, fields, isInteger, isTime, isToken } from '../wire.ts';
import {
  MEMBERS,
  MUTE,
  NOTE_LIMIT,
  PAGE_SIZE,
  PLEDGE_PAUSE,
  POST_LIFE,
  POST_PAUSE,
  QUEUE,
  RAW_NOTE_LIMIT,
  RETRY,
  ROOMS,
  ROOM_LIMIT,
  SUBSCRIPTION,
  THINK,
  actions,
  calls,
  kinds,
  plans,
  replies,
} from './tables.ts';

export type PostKind = (typeof kinds)[number];
export type ReplyCode = (typeof replies)[number];

/** The last answer of a computer member to a call. */
export interface RoomReply {
  id: string;
  name: string;
  code: ReplyCode;
  /** The author may ask again. */
  retry: boolean;
  /** Troops committed. */
  count: number;
}

/** A note, a call or a plan; times in play seconds. */
export interface RoomPost {
  id: string;
  author: string;
  name: string;
  kind: PostKind;
  /** Absent only on notes. */
  tile: number | null;
  coord: string;
  text: string;
  /** What a call points at: offensive, rally or help request. */
  ref: string;
  season: number;
  at: number;
  until: number;
  /** Human members when it was posted: nobody else ever reads it, unless it is pinned. */
  audience: string[];
  volunteers: string[];
  closed: boolean;
  reply: RoomReply | null;
  /** Computer members leave the post alone before this time. */
  think: number;
  lastActor: string;
  /** The room's counter at the last change. */
  seq: number;
  /** The tile of an advance plan became the alliance's. */
  done?: boolean;
}

export interface AllianceRoom {
  /** The alliance. */
  id: string;
  /** Counts changes. */
  seq: number;
  pin: string | null;
  /** Newest first. */
  posts: RoomPost[];
  mutes: { id: string; until: number }[];
  /** The human who moderates a computer alliance's room. */
  moderator?: string | null;
}

/** How far a member has read, and what he may do next. */
export interface RoomReadState {
  id: string;
  seen: number;
  /** End of the subscription; 0 when closed. */
  until: number;
  /** Earliest next post or pledge. */
  next: number;
  page: number;
  /** The last accepted post. */
  postId: string | null;
}

export interface RoomMarker {
  id: string;
  tile: number;
  kind: PostKind;
  author: string;
  until: number;
  ready: string[];
  text: string;
  bot: ReplyCode | '';
}

export type PostStatus = '' | 'old' | 'done' | 'closed' | 'ended' | 'expired' | 'open';

export interface RoomRow {
  id: string;
  author: string;
  name: string;
  kind: PostKind;
  season: number;
  at: number;
  tile: number | null;
  coord: string;
  text: string;
  ref: string;
  retryAt: number;
  state: PostStatus;
  until: number;
  volunteers: { id: string; name: string }[];
  reply: RoomReply | null;
  /** End of the author's mute, or 0. */
  muted: number;
  /** The author still belongs to the alliance. */
  member: boolean;
}

export interface RoomPrivateView {
  moderator: string | null;
  muted: number;
  seq: number;
  unread: number;
  total: number;
  pin: string | null;
  postId: string | null;
  next: number;
  markers: RoomMarker[];
  /** Only while the member keeps the room open. */
  page?: number;
  rows?: RoomRow[];
  silenced?: { id: string; until: number; name: string }[];
  until?: number;
}

export type RoomCommand =
  | { type: 'roomRead'; alliance: string; seen: number; open: boolean; page: number }
  | { type: 'roomAction'; alliance: string; id: string; action: (typeof actions)[number] }
  | {
      type: 'roomPost';
      alliance: string;
      season: number;
      kind: PostKind;
      tile: number | null;
      ref: string;
      text: string;
    };

/** Glyph and colour of a marker on the map. */
export function markerStyle(kind: string): [glyph: string, colour: string] {
  if (kind === 'hold' || kind === 'guard') return ['■', '#65e4ff'];
  if (kind === 'advance' || kind === 'capture') return ['▲', '#ff9a72'];
  return ['◆', '#dbacff'];
}

const isPlan = (kind: PostKind) => (plans as readonly string[]).includes(kind);

/** A text safe to keep. Composed once more at the end, since what was removed may have kept two characters apart. */
function cleanNote(text: string): string {
  return text
    .normalize('NFC')
    .replace(/[<>\p{C}]/gu, '')
    .replace(/\s+/g, ' ')
    .trim()
    .normalize('NFC');
}

/** Reads a room command from the wire. */
export function roomCommand(raw: unknown): RoomCommand | null {
  const { type, alliance, id, action, seen, open, page } = fields(raw);
  if (!isToken(alliance)) return null;
  if (type === 'roomRead') {
    const legal = isInteger(seen, 0) && typeof open === 'boolean' && isInteger(page, 0, ROOM_LIMIT / PAGE_SIZE - 1);
    return legal ? { type, alliance, seen, open, page } : null;
  }
  if (type === 'roomAction') {
    const known = actions.find((name) => name === action);
    return known && isToken(id) ? { type, alliance, id, action: known } : null;
  }
  return type === 'roomPost' ? readPost(alliance, fields(raw)) : null;
}

function readPost(alliance: string, raw: Record<string, unknown>): RoomCommand | null {
  const { season, tile, ref, text } = raw;
  const kind = kinds.find((name) => name === raw.kind);
  if (!kind || !isInteger(season, 0) || (tile !== null && !isInteger(tile, 0, MAX_SECTORS - 1))) return null;
  if ((ref !== '' && !isToken(ref)) || typeof text !== 'string' || text.length > RAW_NOTE_LIMIT) return null;
  if (isPlan(kind) && (tile === null || ref !== '')) return null;
  const note = cleanNote(text);
  if (Array.from(note).length > NOTE_LIMIT || (kind === 'note' && tile === null && !note)) return null;
  return { type: 'roomPost', alliance, season, kind, tile, ref, text: note };
}

function humans(w: World, alliance: string): Commander[] {
  return w.players.filter((p) => p.alliance === alliance);
}

function roomOf(w: World, alliance: string): AllianceRoom | undefined {
  return w.rooms.find(({ id }) => id === alliance);
}

/** Who pins, mutes and removes. A computer leader leaves that to a human member. */
function moderator(w: World, alliance: Alliance): string | null {
  if (!alliance.bot) return actingDeputy(w, alliance) ?? alliance.leader;
  const members = humans(w, alliance.id);
  const stored = roomOf(w, alliance.id)?.moderator;
  return (members.find(({ id }) => id === stored) ?? members[0])?.id ?? null;
}

/** End of the member's mute, or 0. */
function mutedUntil(w: World, room: AllianceRoom, id: string): number {
  return room.mutes.find((mute) => mute.id === id && mute.until > w.time)?.until ?? 0;
}

/** A post belongs to whoever was there when it was written; the pin is for everybody. */
function visible(room: AllianceRoom, post: RoomPost, id: string): boolean {
  return room.pin === post.id || post.audience.includes(id);
}

function touch(room: AllianceRoom, post: RoomPost, actor: string): void {
  post.lastActor = actor;
  post.seq = ++room.seq;
}

function status(w: World, alliance: string, post: RoomPost, s: EngineServices): PostStatus {
  const { kind, tile, ref } = post;
  if (post.season !== w.season) return 'old';
  if (kind === 'note') return '';
  if (post.done) return 'done';
  const author = player(w, post.author);
  if (post.closed || author?.alliance !== alliance) return 'closed';
  if ((kind === 'capture' || kind === 'advance') && ours(w, alliance, tile)) return 'done';
  if (kind === 'rally' && !forming(w, alliance, ref)) return 'ended';
  if (kind === 'city' && !offensive(w, alliance, ref)) return 'ended';
  if (kind === 'aid' && !s.aidView(w, author, s).own.some((task) => task.id === ref && task.received < task.limit)) {
    return 'ended';
  }
  return w.time >= post.until ? 'expired' : 'open';
}

function ours(w: World, alliance: string, tile: number | null): boolean {
  const owner = tile === null ? null : w.tiles[tile]?.owner;
  return Boolean(owner) && player(w, owner)?.alliance === alliance;
}

function forming(w: World, alliance: string, id: string) {
  return w.rallies.find(
    (rally) => rally.id === id && rally.alliance === alliance && rally.phase === 'forming' && rally.end > w.time,
  );
}

function offensive(w: World, alliance: string, id: string) {
  return w.cityFront.wars.find((war) => war.id === id && (war.attack === alliance || war.defense === alliance));
}

export function roomOrder(w: World, p: Commander, raw: unknown, s: EngineServices): boolean {
  const command = roomCommand(raw);
  const alliance = command?.alliance === p.alliance ? faction(w, p.alliance) : undefined;
  if (!command || !alliance) return false;
  let room = roomOf(w, alliance.id);
  if (!room) {
    room = { id: alliance.id, seq: 0, pin: null, posts: [], mutes: [], moderator: moderator(w, alliance) };
    w.rooms.push(room);
  }
  if (p.roomState?.id !== room.id) p.roomState = { id: room.id, seen: 0, until: 0, next: 0, page: 0, postId: null };
  const state = p.roomState;
  if (command.type === 'roomPost') return publish(w, p, room, state, command, s);
  if (command.type === 'roomAction') return moderate(w, p, alliance, room, state, command, s);

  const latest = newest(room.posts.filter((post) => visible(room, post, p.id)));
  if (command.seen > Math.max(latest, room.seq)) return false;
  state.seen = Math.max(state.seen, Math.min(command.seen, latest));
  state.until = command.open ? w.time + SUBSCRIPTION : 0;
  state.page = command.page;
  return true;
}

function newest(posts: readonly RoomPost[]): number {
  return posts.reduce((seq, post) => Math.max(seq, post.seq), 0);
}

type PostCommand = Extract<RoomCommand, { type: 'roomPost' }>;

function publish(
  w: World,
  p: Commander,
  room: AllianceRoom,
  state: RoomReadState,
  command: PostCommand,
  s: EngineServices,
): boolean {
  const { kind, tile, text } = command;
  if (mutedUntil(w, room, p.id) || state.next > w.time || command.season !== w.season) return false;
  if (tile !== null && !w.tiles[tile]) return false;
  const ref = reference(w, p, command, s);
  if (ref === null) return false;
  const open = (post: RoomPost) => post.author === p.id && post.kind === kind && status(w, room.id, post, s) === 'open';
  if (kind !== 'note' && room.posts.some((post) => post.tile === tile && post.ref === ref && open(post))) return false;
  // A plan that moves starts a fresh commitment.
  if (isPlan(kind)) for (const post of room.posts) if (open(post)) post.closed = true;

  const post: RoomPost = {
    id: `msg${++w.serial}`,
    author: p.id,
    name: p.name,
    kind,
    tile,
    coord: tile === null ? '' : sectorName(tile, w.w),
    text,
    ref,
    season: w.season,
    at: w.time,
    until: w.time + POST_LIFE,
    audience: humans(w, room.id).map(({ id }) => id),
    volunteers: [],
    closed: false,
    reply: null,
    think: w.time + THINK,
    lastActor: p.id,
    seq: 0,
  };
  touch(room, post, p.id);
  room.posts.unshift(post);
  if (room.posts.length > ROOM_LIMIT) {
    const oldest = room.posts.length - 1;
    room.posts.splice(room.posts[oldest].id === room.pin ? oldest - 1 : oldest, 1);
  }
  Object.assign(state, { next: w.time + POST_PAUSE, postId: post.id, page: 0 });
  return true;
}

/** What a new post points at, '' for nothing; null when it may not be posted. */
function reference(w: World, p: Commander, { kind, tile, ref }: PostCommand, s: EngineServices): string | null {
  const alliance = p.alliance!;
  switch (kind) {
    case 'advance':
      return ours(w, alliance, tile) ? null : '';
    case 'guard':
      return tile === p.home ? '' : null;
    case 'capture':
      return tile !== null && w.tiles[tile].kind !== 'base' && s.targets(w, p).includes(tile) ? '' : null;
    case 'city':
      return offensive(w, alliance, ref)?.tile === tile ? ref : null;
    case 'rally': {
      const rally = forming(w, alliance, ref);
      return rally?.group && rally.tile === tile ? ref : null;
    }
    case 'aid':
      return tile === p.home ? helpRequest(w, p, ref, s) : null;
    default:
      return '';
  }
}

/** The request id of the commander's own task; asks the alliance first when he has not done so yet. */
function helpRequest(w: World, p: Commander, key: string, s: EngineServices): string | null {
  const find = () => s.aidView(w, p, s).own.find((task) => task.key === key);
  const task = find();
  if (!task || task.received >= task.limit) return null;
  if (task.id !== null) return task.id;
  return s.orders(w, p, { type: 'askAid', id: key }) ? (find()?.id ?? null) : null;
}

function moderate(
  w: World,
  p: Commander,
  alliance: Alliance,
  room: AllianceRoom,
  state: RoomReadState,
  { id, action }: Extract<RoomCommand, { type: 'roomAction' }>,
  s: EngineServices,
): boolean {
  const presides = moderator(w, alliance) === p.id;
  if (action === 'unmute') {
    if (!presides || !mutedUntil(w, room, id)) return false;
    room.mutes = room.mutes.filter((mute) => mute.id !== id);
    return true;
  }
  const post = room.posts.find((entry) => entry.id === id);
  if (!post || !visible(room, post, p.id)) return false;
  const own = post.author === p.id;
  if (action === 'remove') {
    if (!presides && !own) return false;
    if (room.pin === post.id) room.pin = null;
    room.posts = room.posts.filter((entry) => entry !== post);
    return true;
  }
  const done =
    action === 'pin'
      ? presides && pin(room, post)
      : action === 'mute'
        ? presides && !own && mute(w, alliance, room, post.author)
        : status(w, room.id, post, s) === 'open' && respond(w, p, room, state, post, action, presides);
  if (done) touch(room, post, p.id);
  return done;
}

/** Pins the post, or unpins it. Whoever saw the former pin only because it was pinned takes his pledge along. */
function pin(room: AllianceRoom, post: RoomPost): true {
  const former = room.posts.find(({ id }) => id === room.pin);
  if (former) former.volunteers = former.volunteers.filter((id) => former.audience.includes(id));
  room.pin = former === post ? null : post.id;
  return true;
}

/** Mutes a member, or lifts his mute. */
function mute(w: World, alliance: Alliance, room: AllianceRoom, id: string): boolean {
  if (id === alliance.leader || player(w, id)?.alliance !== alliance.id) return false;
  const muted = mutedUntil(w, room, id) > 0;
  room.mutes = room.mutes.filter((entry) => entry.id !== id && entry.until > w.time);
  if (!muted) room.mutes.push({ id, until: w.time + MUTE });
  return true;
}

/** Closes an open call, pledges to it, or asks the computers again. */
function respond(
  w: World,
  p: Commander,
  room: AllianceRoom,
  state: RoomReadState,
  post: RoomPost,
  action: 'close' | 'join' | 'retry',
  presides: boolean,
): boolean {
  const own = post.author === p.id;
  const muted = mutedUntil(w, room, p.id) > 0;
  if (action === 'close') {
    if (!own && !presides) return false;
    post.closed = true;
    return true;
  }
  if (action === 'join') {
    const pledged = post.volunteers.includes(p.id);
    if (own || (muted && !pledged) || state.next > w.time) return false;
    state.next = w.time + PLEDGE_PAUSE;
    post.volunteers = pledged ? post.volunteers.filter((id) => id !== p.id) : [...post.volunteers, p.id];
    return true;
  }
  if (!own || muted || !post.reply?.retry || w.time < post.think) return false;
  post.reply = null;
  post.think = w.time + THINK;
  return true;
}

/** Computer members answer the open calls. */
export function roomTick(w: World, s: EngineServices): void {
  for (const room of w.rooms) {
    const helpers = w.bots.filter(({ alliance }) => alliance === room.id);
    for (const post of room.posts) {
      if (post.kind === 'advance') {
        const running = !post.done && !post.closed && w.time < post.until;
        if (running && status(w, room.id, post, s) === 'done') post.done = true;
        continue;
      }
      if (!helpers.length || w.time < post.think || !(calls as readonly string[]).includes(post.kind)) continue;
      if (post.reply && post.reply.code !== 'queued') continue;
      if (mutedUntil(w, room, post.author) || status(w, room.id, post, s) !== 'open') continue;
      answer(w, room, post, helpers, s);
    }
  }
}

type Reply = (w: World, member: Commander, code: ReplyCode, more?: { retry?: boolean; count?: number }) => void;

function answer(w: World, room: AllianceRoom, post: RoomPost, helpers: readonly Commander[], s: EngineServices): void {
  const author = player(w, post.author)!;
  const reply: Reply = (_w, { id, name }, code, { retry = false, count = 0 } = {}) => {
    post.reply = { id, name, code, retry, count };
    post.think = w.time + RETRY;
    touch(room, post, id);
  };
  switch (post.kind) {
    case 'city': {
      const column = w.marches.find(({ cityId, id }) => cityId === post.ref && helpers.some((q) => q.id === id));
      const member = helpers.find(({ id }) => id === column?.id);
      if (column && member) reply(w, member, 'city', { count: column.count });
      return;
    }
    case 'aid': {
      const given = s.aidView(w, author, s).own.find(({ id }) => id === post.ref)?.helpers ?? [];
      const member = helpers.find(({ id }) => given.includes(id));
      if (member) reply(w, member, 'helped');
      return;
    }
    case 'capture':
      capture(w, room.id, post, helpers, reply, s);
      return;
    default:
      support(w, author, post, helpers, reply, s);
  }
}

/** The first computer member that guards the author's headquarters or joins his rally. */
function support(
  w: World,
  author: Commander,
  post: RoomPost,
  helpers: readonly Commander[],
  reply: Reply,
  s: EngineServices,
): void {
  const code = post.kind === 'guard' ? 'guard' : 'rally';
  for (const member of helpers) {
    const sent = () =>
      w.marches.find(
        (m) =>
          m.id === member.id &&
          (code === 'rally'
            ? m.rallyId === post.ref
            : m.tile === author.home && (m.kind === 'guard' || m.kind === 'reinforce')),
      );
    const request =
      code === 'guard'
        ? { type: 'requestGuard', id: member.id }
        : { type: 'inviteRally', id: post.ref, bot: member.id };
    const column = sent() ?? (s.orders(w, author, request) ? sent() : undefined);
    if (!column) continue;
    reply(w, member, code, { count: column.count });
    return;
  }
  reply(w, helpers[0], 'busy', { retry: true });
}

/** A computer member spends its expansion turn on the sector, but never attacks a human for a call. */
function capture(
  w: World,
  side: string,
  post: RoomPost,
  helpers: readonly Commander[],
  reply: Reply,
  s: EngineServices,
): void {
  const alliance = faction(w, side)!;
  const tile = w.tiles[post.tile!];
  const owner = tile.owner === null ? undefined : player(w, tile.owner);
  if (owner && !owner.bot) {
    reply(w, helpers[0], 'human');
    return;
  }
  const net = network(w);
  const team = net.teams.get(side);
  const front = w.tarrowen.wars.find(({ sides }) => sides.some(({ id }) => id === side))?.front;
  const primary = advice(w, net, side, front ?? alliance.objective)?.path[1];
  const wanted =
    tile.id === primary ||
    objectiveTile(tile) ||
    (alliance.war !== null && owner !== undefined && owner.alliance === alliance.war.id);
  const lead = team?.capital ? 50 : (team?.cities ?? 0) >= 2 ? 20 : 0;

  let later = false;
  for (const member of helpers) {
    if (!wanted && (team?.land ?? 0) >= 8 + 3 * member.buildings.hq) continue;
    if ((member.nextExpansion ?? 0) > w.time) {
      later = true;
      continue;
    }
    const free = s.free(w, member);
    if (free < 12 || w.rallies.some((rally) => rally.tile === member.home)) continue;
    const count = Math.max(5, Math.floor(0.63 * free));
    if (!s.orders(w, member, { type: 'attack', tile: tile.id, army: 1, count })) continue;
    member.nextExpansion = w.time + (alliance.war ? 109 : 157) + lead;
    reply(w, member, 'capture', { count });
    return;
  }
  if (!later) {
    reply(w, helpers[0], 'busy', { retry: true });
    return;
  }
  if (!post.reply) reply(w, helpers[0], 'queued');
  post.think = w.time + QUEUE;
}

export function roomView(w: World, p: Commander, s: EngineServices): RoomPrivateView | null {
  const alliance = faction(w, p.alliance);
  if (!alliance) return null;
  const room = roomOf(w, alliance.id);
  const state = p.roomState?.id === alliance.id ? p.roomState : undefined;
  const posts = room ? room.posts.filter((post) => visible(room, post, p.id)) : [];
  const seen = state?.seen ?? 0;
  const presiding = moderator(w, alliance);
  const view: RoomPrivateView = {
    moderator: presiding,
    muted: room ? mutedUntil(w, room, p.id) : 0,
    seq: newest(posts),
    unread: posts.filter((post) => post.seq > seen && post.lastActor !== p.id).length,
    total: posts.length,
    pin: room?.pin ?? null,
    postId: state?.postId ?? null,
    next: state?.next ?? 0,
    markers: posts
      .filter(({ kind, tile, until }) => tile !== null && kind !== 'aid' && kind !== 'note' && until > w.time)
      .filter((post) => status(w, alliance.id, post, s) === 'open')
      .map(({ id, tile, kind, author, until, volunteers, text, reply }) => ({
        id,
        tile: tile!,
        kind,
        author,
        until,
        ready: [...volunteers],
        text,
        bot: reply?.code ?? '',
      })),
  };
  if (!room || !state || state.until <= w.time) return view;

  const page = Math.min(Math.max(0, Math.ceil(posts.length / PAGE_SIZE) - 1), state.page);
  const shown = posts.slice(page * PAGE_SIZE, (page + 1) * PAGE_SIZE);
  const pinned = posts.find(({ id }) => id === room.pin);
  if (pinned && !shown.includes(pinned)) shown.unshift(pinned);
  const named = (id: string) => player(w, id)?.name ?? '—';
  return {
    ...view,
    page,
    rows: shown.map((post) => row(w, room, post, named, s)),
    silenced:
      presiding === p.id
        ? room.mutes.filter(({ until }) => until > w.time).map(({ id, until }) => ({ id, until, name: named(id) }))
        : [],
    until: state.until,
  };
}

function row(w: World, room: AllianceRoom, post: RoomPost, named: (id: string) => string, s: EngineServices): RoomRow {
  const { id, author, name, kind, season, at, tile, coord, text, ref, until, reply } = post;
  return {
    id,
    author,
    name,
    kind,
    season,
    at,
    tile,
    coord,
    text,
    ref,
    retryAt: post.think,
    state: status(w, room.id, post, s),
    until,
    volunteers: post.volunteers.map((volunteer) => ({ id: volunteer, name: named(volunteer) })),
    reply,
    muted: mutedUntil(w, room, author),
    member: player(w, author)?.alliance === room.id,
  };
}

/** Forgets a member after he left. The room goes with the alliance, or with its last human unless a mute still runs. */
export function leaveRoom(w: World, p: Commander, allianceId: string): void {
  delete p.roomState;
  const room = roomOf(w, allianceId);
  if (!room) return;
  const alliance = faction(w, allianceId);
  room.moderator = alliance ? moderator(w, alliance) : null;
  const deserted = !humans(w, allianceId).length && !room.mutes.some(({ until }) => until > w.time);
  if (!alliance || deserted) {
    w.rooms = w.rooms.filter((other) => other !== room);
    return;
  }
  for (const post of room.posts) {
    post.audience = post.audience.filter((id) => id !== p.id);
    post.volunteers = post.volunteers.filter((id) => id !== p.id);
    if (post.author === p.id) post.closed = true;
  }
}

/** The rooms' load check. Ends every subscription: a phone opens its room again after it reconnected. */
export function validateRooms(w: World): void {
  w.rooms ??= [];
  if (!sound(w)) throw new Error('Invalid Varrow alliance room');
  for (const { roomState } of w.players) if (roomState) roomState.until = 0;
}

const isName = (value: unknown) => typeof value === 'string' && value.length <= 100;

function sound(w: World): boolean {
  const { rooms } = w;
  return (
    Array.isArray(rooms) &&
    rooms.length <= ROOMS &&
    distinct(rooms.map(({ id }) => id)) &&
    rooms.every((room) => soundRoom(w, room)) &&
    w.players.every(({ alliance, roomState }) => {
      if (!roomState) return true;
      const { id, seen, page, next, until } = roomState;
      return (
        id === alliance &&
        rooms.some((room) => room.id === id) &&
        isInteger(seen, 0) &&
        isInteger(page, 0) &&
        isTime(next) &&
        isTime(until)
      );
    })
  );
}

function soundRoom(w: World, room: AllianceRoom): boolean {
  const { id, seq, pin: pinned, posts, mutes } = room;
  return (
    isToken(id) &&
    faction(w, id) !== undefined &&
    isInteger(seq, 0) &&
    Array.isArray(mutes) &&
    mutes.length <= MEMBERS &&
    mutes.every((entry) => isName(entry.id) && isTime(entry.until)) &&
    Array.isArray(posts) &&
    posts.length <= ROOM_LIMIT &&
    distinct(posts.map((post) => post.id)) &&
    posts.every((post) => soundPost(w, room, post)) &&
    (pinned === null || posts.some((post) => post.id === pinned))
  );
}

function soundPost(w: World, room: AllianceRoom, post: RoomPost): boolean {
  const members = humans(w, room.id).map(({ id }) => id);
  const people = (ids: unknown) =>
    Array.isArray(ids) && ids.length <= MEMBERS && distinct(ids) && ids.every((id) => members.includes(id));
  const { season, kind, tile, ref, text, reply } = post;
  const read = roomCommand({ type: 'roomPost', alliance: room.id, season, kind, tile, ref, text });
  return (
    isToken(post.id) &&
    [post.author, post.name, post.coord].every(isName) &&
    isInteger(post.seq, 0, room.seq) &&
    [post.at, post.until, post.think].every(isTime) &&
    typeof post.closed === 'boolean' &&
    isInteger(season, 1, w.season) &&
    read?.type === 'roomPost' &&
    read.text === text &&
    // A past season's board may have been larger.
    (tile === null ? kind === 'note' : season < w.season || w.tiles[tile] !== undefined) &&
    (post.done === undefined || typeof post.done === 'boolean') &&
    people(post.audience) &&
    people(post.volunteers) &&
    (reply === null ||
      (replies.includes(reply.code) &&
        isName(reply.name) &&
        isInteger(reply.count, 0) &&
        typeof reply.retry === 'boolean'))
  );
}
