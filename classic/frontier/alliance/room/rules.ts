import type { Commander, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { actions, kinds, replies } from './tables.ts';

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

/** Reads a room command from the wire. */
export function roomCommand(_raw: unknown): RoomCommand | null {
  return null; // stand-in: alliance room
}

export function roomOrder(_w: World, _p: Commander, _raw: unknown, _s: EngineServices): boolean {
  return false; // stand-in: alliance room
}

export function roomView(_w: World, _p: Commander, _s: EngineServices): RoomPrivateView | null {
  return null; // stand-in: alliance room
}

/** Computer members answer the open calls. */
export function roomTick(_w: World, _s: EngineServices): void {
  // stand-in: alliance room
}

/** Forgets a member after he left. */
export function leaveRoom(_w: World, _p: Commander, _allianceId: string): void {
  // stand-in: alliance room
}

export function validateRooms(w: World): void {
  w.rooms ??= []; // stand-in: alliance room
}
