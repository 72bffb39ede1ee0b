/*
 * Runs the alliance rooms: takes members' orders, lets computer members answer calls, and builds
 * what each member may see. `order` parses the raw order with `command`, creates the room and the
 * member's read state when needed, and passes on to `publish` or `moderate`, or records the
 * reading itself. Rooms live in `w.rooms` and read states on the players; the two meet in the
 * room's `seq`, against which `seen` is measured. `tick` works on the stored posts, while `view`
 * only derives a snapshot. `leaveRoom` must follow a departure, and `check` belongs to loading.
 */
import { sectorName } from '../../ground/geography.ts';
import { faction, player, tileOf } from '../../ground/lookups.ts';
import type { Alliance, Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { fields, isToken, isWhole } from '../../../../shared/input-checks.ts';
import { answer } from './answers.ts';
import { soundRooms } from './check.ts';
import {
  forming,
  humans,
  moderator,
  mutedUntil,
  offensive,
  ours,
  readPost,
  roomOf,
  status,
  touch,
  visible,
} from './posts.ts';
import {
  actions,
  calls,
  isPlan,
  type kinds,
  MUTE,
  PAGE_SIZE,
  PLEDGE_PAUSE,
  POST_LIFE,
  POST_PAUSE,
  type replies,
  ROOM_LIMIT,
  SUBSCRIPTION,
  THINK,
} from './tables.ts';

/**
 * Derived from the table that `readPost` searches, so type and run-time check cannot drift apart.
 */
export type PostKind = (typeof kinds)[number];
export type ReplyCode = (typeof replies)[number];

/** The last answer of a computer member to a call. */
interface RoomReply {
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
  /**
   * Worked out once when the post is written; empty without a tile.
   */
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
  /**
   * Set when the call is closed by hand, when its author moves the plan elsewhere, and when he
   * leaves.
   */
  closed: boolean;
  /**
   * Null until a computer member answers, and again after a retry.
   */
  reply: RoomReply | null;
  /** Computer members leave the post alone before this time. */
  think: number;
  /**
   * `view` does not count the post as unread for this person.
   */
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
  /**
   * Removing the pinned post clears this, and the trimming in `publish` spares that post.
   */
  pin: string | null;
  /** Newest first. */
  posts: RoomPost[];
  /**
   * Expired entries may stay until the next mute or unmute rebuilds the list; `mutedUntil` ignores
   * them.
   */
  mutes: { id: string; until: number }[];
  /** The human who moderates a computer alliance's room. */
  moderator?: string | null;
}

/** How far a member has read, and what he may do next. */
export interface RoomReadState {
  /**
   * The alliance this state was made for. After a change of alliance `view` ignores it and `order`
   * replaces it.
   */
  id: string;
  /**
   * Highest counter value read; it only rises while the state lasts.
   */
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

/**
 * The empty string is for notes, which have no outcome. Closing, pledging and retrying need
 * 'open'.
 */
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
  /**
   * The post's `think` time: before it a retry is refused.
   */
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
  /**
   * Highest counter among the posts this member can see, so it may lie below the room's own.
   */
  seq: number;
  unread: number;
  total: number;
  pin: string | null;
  /**
   * The phone compares this with the value from before it sent, to learn that its post was
   * accepted.
   */
  postId: string | null;
  next: number;
  markers: RoomMarker[];
  /** Only while the member keeps the room open. */
  page?: number;
  rows?: RoomRow[];
  /**
   * Filled for the moderator only; other members get an empty list.
   */
  silenced?: { id: string; until: number; name: string }[];
  until?: number;
}

export interface PostCommand {
  type: 'roomPost';
  alliance: string;
  season: number;
  kind: PostKind;
  tile: number | null;
  ref: string;
  text: string;
}

/**
 * In a `roomAction` the id names a post, except for 'unmute', where it names a member.
 */
type RoomCommand =
  | { type: 'roomRead'; alliance: string; seen: number; open: boolean; page: number }
  | { type: 'roomAction'; alliance: string; id: string; action: (typeof actions)[number] }
  | PostCommand;

/** Glyph and colour of a marker on the map. */
export function markerStyle(kind: string): [glyph: string, color: string] {
  if (kind === 'hold' || kind === 'guard') return ['■', '#65e4ff'];
  if (kind === 'advance' || kind === 'capture') return ['▲', '#ff9a72'];
  return ['◆', '#dbacff'];
}

/** Reads a room command from the wire. */
export function command(raw: unknown): RoomCommand | null {
  const { type, alliance, id, action, seen, open, page } = fields(raw);
  if (!isToken(alliance)) return null;
  if (type === 'roomRead') {
    // A page that could not exist even in a full room is refused here; one that is merely past the
    // present end is pulled back in `view`.
    const legal = isWhole(seen, 0) && typeof open === 'boolean' && isWhole(page, 0, ROOM_LIMIT / PAGE_SIZE - 1);
    return legal ? { type, alliance, seen, open, page } : null;
  }
  if (type === 'roomAction') {
    const known = actions.find((name) => name === action);
    return known && isToken(id) ? { type, alliance, id, action: known } : null;
  }
  return type === 'roomPost' ? readPost(alliance, fields(raw)) : null;
}

export function order(w: World, p: Commander, raw: unknown, s: EngineServices): boolean {
  const post = command(raw);
  // The order must name the sender's present alliance, so one that arrives after he changed sides
  // is refused.
  const alliance = post?.alliance === p.alliance ? faction(w, p.alliance) : undefined;
  if (!post || !alliance) return false;
  let room = roomOf(w, alliance.id);
  // The room starts with the first well-formed order of a member, even if that only reads or is
  // then refused.
  if (!room) {
    room = { id: alliance.id, seq: 0, pin: null, posts: [], mutes: [], moderator: moderator(w, alliance) };
    w.rooms.push(room);
  }
  if (p.roomState?.id !== room.id) p.roomState = { id: room.id, seen: 0, until: 0, next: 0, page: 0, postId: null };
  const state = p.roomState;
  if (post.type === 'roomPost') return publish(w, p, room, state, post, s);
  if (post.type === 'roomAction') return moderate(w, p, alliance, room, state, post, s);

  const latest = newest(room.posts.filter((post) => visible(room, post, p.id)));
  // The limit is the room's counter and not just `latest`: removing or unpinning a post can lower
  // `latest` below a number the phone was rightly given.
  if (post.seen > Math.max(latest, room.seq)) return false;
  // The claim is capped at what he can see, and an order that arrives late cannot turn read posts
  // unread again.
  state.seen = Math.max(state.seen, Math.min(post.seen, latest));
  state.until = post.open ? w.time + SUBSCRIPTION : 0;
  state.page = post.page;
  return true;
}

function newest(posts: readonly RoomPost[]): number {
  return posts.reduce((seq, post) => Math.max(seq, post.seq), 0);
}

function publish(
  w: World,
  p: Commander,
  room: AllianceRoom,
  state: RoomReadState,
  command: PostCommand,
  s: EngineServices,
): boolean {
  const { kind, tile, text } = command;
  // `next` is shared with pledges, so a fresh pledge delays a post as well.
  if (mutedUntil(w, room, p.id) || state.next > w.time || command.season !== w.season) return false;
  // `readPost` knows only the general upper bound; this asks whether this world has the tile.
  if (tile !== null && !w.tiles[tile]) return false;
  // May send out a request for help, so it comes after the cheaper refusals.
  const ref = reference(w, p, command, s);
  if (ref === null) return false;
  const open = (post: RoomPost) => post.author === p.id && post.kind === kind && status(w, room.id, post, s) === 'open';
  // Needs the resolved `ref`: an aid call arrives with a task key but is stored under a request
  // id, and comparing the raw key would miss the duplicate. Notes may repeat.
  if (kind !== 'note' && room.posts.some((post) => post.tile === tile && post.ref === ref && open(post))) return false;
  // A plan that moves starts a fresh commitment.
  if (isPlan(kind)) for (const post of room.posts) if (open(post)) post.closed = true;

  // The audience is fixed here, so later members do not get to read it. `seq` is 0 only until
  // `touch` numbers the post.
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
  // Posts come one at a time, so taking out one is enough. With the pin in last place the one
  // before it goes instead.
  if (room.posts.length > ROOM_LIMIT) {
    const oldest = room.posts.length - 1;
    room.posts.splice(room.posts[oldest]!.id === room.pin ? oldest - 1 : oldest, 1);
  }
  // Going back to page 0 brings the new post into the author's view.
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
      // Bases are left out even if they are among the targets.
      return tile !== null && tileOf(w, tile).kind !== 'base' && s.targets(w, p).includes(tile) ? '' : null;
    case 'city':
      // An unknown offensive gives undefined, which never equals a tile or null, so the post is
      // refused.
      return offensive(w, alliance, ref)?.tile === tile ? ref : null;
    case 'rally': {
      const rally = forming(w, alliance, ref);
      return rally?.group && rally.tile === tile ? ref : null;
    }
    case 'aid':
      return tile === p.home ? helpRequest(w, p, ref, s) : null;
    // The remaining kinds point at nothing, and whatever `ref` was sent is dropped.
    default:
      return '';
  }
}

/** The request id of the commander's own task; asks the alliance first when he has not done so yet. */
function helpRequest(w: World, p: Commander, key: string, s: EngineServices): string | null {
  // Looked up afresh each time, because the request id may exist only after `askAid` has gone
  // through.
  const find = () => s.aidView(w, p, s).own.find((task) => task.key === key);
  const task = find();
  // There must be a running task that can still take help.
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
  // Handled before the posts are searched, because here the id is a member's and would match none.
  if (action === 'unmute') {
    if (!presides || !mutedUntil(w, room, id)) return false;
    room.mutes = room.mutes.filter((mute) => mute.id !== id);
    return true;
  }
  const post = room.posts.find((entry) => entry.id === id);
  // A hidden post is refused just like one that does not exist.
  if (!post || !visible(room, post, p.id)) return false;
  const own = post.author === p.id;
  // Returns before `touch`, as no post is left to number. It works in any state of the post, not
  // only on open calls.
  if (action === 'remove') {
    if (!presides && !own) return false;
    if (room.pin === post.id) room.pin = null;
    room.posts = room.posts.filter((entry) => entry !== post);
    return true;
  }
  // Pinning and muting work on old or ended posts too; closing, pledging and retrying need an open
  // one.
  const done =
    action === 'pin'
      ? presides && pin(room, post)
      : action === 'mute'
        ? presides && !own && mute(w, alliance, room, post.author)
        : status(w, room.id, post, s) === 'open' && respond(w, p, room, state, post, action, presides);
  // Each successful action renumbers the post, so even a pledge makes it unread for the others.
  if (done) touch(room, post, p.id);
  return done;
}

/** Pins the post, or unpins it. Whoever saw the former pin only because it was pinned takes his pledge along. */
function pin(room: AllianceRoom, post: RoomPost): true {
  const former = room.posts.find(({ id }) => id === room.pin);
  if (former) former.volunteers = former.volunteers.filter((id) => former.audience.includes(id));
  // One pin per room: a new one replaces the former, and pinning the same post again clears it.
  room.pin = former === post ? null : post.id;
  return true;
}

/** Mutes a member, or lifts his mute. */
function mute(w: World, alliance: Alliance, room: AllianceRoom, id: string): boolean {
  // The leader is exempt even when his deputy presides, and an author who has left cannot be
  // muted.
  if (id === alliance.leader || player(w, id)?.alliance !== alliance.id) return false;
  const muted = mutedUntil(w, room, id) > 0;
  // Drops this member's entry and clears out expired ones; a mute that was running is thereby
  // lifted, as nothing is pushed afterwards.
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
    // Withdrawing is allowed while muted, but the pause holds for both directions, so a pledge
    // cannot be flipped rapidly.
    if (own || (muted && !pledged) || state.next > w.time) return false;
    state.next = w.time + PLEDGE_PAUSE;
    post.volunteers = pledged ? post.volunteers.filter((id) => id !== p.id) : [...post.volunteers, p.id];
    return true;
  }
  if (!own || muted || !post.reply?.retry || w.time < post.think) return false;
  // Without a reply `tick` takes the call up again, once the new thinking time is over.
  post.reply = null;
  post.think = w.time + THINK;
  return true;
}

/** Computer members answer the open calls. */
export function tick(w: World, s: EngineServices): void {
  for (const room of w.rooms) {
    const helpers = w.bots.filter(({ alliance }) => alliance === room.id);
    for (const post of room.posts) {
      // Done is stored because `status` looks at the present owner: without the flag a plan that
      // succeeded would stop being done when the tile is lost again. This needs no computer
      // members.
      if (post.kind === 'advance') {
        const running = !post.done && !post.closed && w.time < post.until;
        if (running && status(w, room.id, post, s) === 'done') post.done = true;
        continue;
      }
      if (!helpers.length || w.time < post.think || !(calls as readonly string[]).includes(post.kind)) continue;
      // A queued answer is tried again at each tick; any other stands until the author asks for a
      // retry.
      if (post.reply && post.reply.code !== 'queued') continue;
      // Computer members pass over the calls of a muted author until his mute ends.
      if (mutedUntil(w, room, post.author) || status(w, room.id, post, s) !== 'open') continue;
      answer(w, room, post, helpers, s);
    }
  }
}

export function view(w: World, p: Commander, s: EngineServices): RoomPrivateView | null {
  const alliance = faction(w, p.alliance);
  if (!alliance) return null;
  const room = roomOf(w, alliance.id);
  // A state left from another alliance counts as none, so everything visible is unread.
  const state = p.roomState?.id === alliance.id ? p.roomState : undefined;
  const posts = room ? room.posts.filter((post) => visible(room, post, p.id)) : [];
  const seen = state?.seen ?? 0;
  const presiding = moderator(w, alliance);
  // This part goes out whether or not the room is open; it feeds the unread count and the markers
  // on the map.
  const desk: RoomPrivateView = {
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
  // Without a live subscription the snapshot carries no rows, and the phone takes their absence as
  // a sign to ask.
  if (!room || !state || state.until <= w.time) return desk;

  // With no posts the last page would be -1, so it is raised to 0. A page that vanished through
  // removals falls back to the last one there is.
  const page = Math.min(Math.max(0, Math.ceil(posts.length / PAGE_SIZE) - 1), state.page);
  const shown = posts.slice(page * PAGE_SIZE, (page + 1) * PAGE_SIZE);
  const pinned = posts.find(({ id }) => id === room.pin);
  // The pin shows on every page, so a page can hold one row more than `PAGE_SIZE`.
  if (pinned && !shown.includes(pinned)) shown.unshift(pinned);
  const named = (id: string) => player(w, id)?.name ?? '—';
  return {
    ...desk,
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
  // The author's name is the stored one; volunteers are looked up now and show a dash if the
  // player is gone.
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
  // The caller has to clear the player's alliance first, or he would still count among the humans
  // below.
  delete p.roomState;
  const room = roomOf(w, allianceId);
  if (!room) return;
  const alliance = faction(w, allianceId);
  // Chosen anew after the departure, since the one who left may have been the moderator.
  room.moderator = alliance ? moderator(w, alliance) : null;
  // A running mute keeps an empty room alive, so leaving and coming back does not shake it off.
  const deserted = !humans(w, allianceId).length && !room.mutes.some(({ until }) => until > w.time);
  if (!alliance || deserted) {
    w.rooms = w.rooms.filter((other) => other !== room);
    return;
  }
  for (const post of room.posts) {
    post.audience = post.audience.filter((id) => id !== p.id);
    post.volunteers = post.volunteers.filter((id) => id !== p.id);
    // His posts stay readable for the others, but his calls no longer take pledges.
    if (post.author === p.id) post.closed = true;
  }
}

/** The rooms' load check. Ends every subscription: a phone opens its room again after it reconnected. */
export function check(w: World): void {
  // A world saved without rooms gets an empty list before the check reads it.
  w.rooms ??= [];
  if (!soundRooms(w)) throw new Error('Invalid Varrow alliance room');
  for (const { roomState } of w.players) if (roomState) roomState.until = 0;
}
