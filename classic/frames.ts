/**
 * The link between host and phone: each seat gets its snapshot once whole, then only what changed. A frame that does not
 * fit is dropped, a whole one is asked for, and until it comes the last good snapshot stays on the screen.
 */
import type { SeatPrivate, SeatView } from './frontier/engine/snapshots.ts';
import type { Tile } from './frontier/ground/records.ts';

type Fields = Record<string, unknown>;
/** Keys to set and keys to delete in one record. */
type Patch = [updates: Fields, removed?: string[]];

interface FrameHeader {
  /** 1 is a whole snapshot; n builds on frame n − 1. */
  seq: number;
  removed: string[];
  /** Keys of `me` to delete. */
  privateRemoved: string[];
  tiles?: [index: number, tile: Tile & { power: number }][];
  nested?: {
    world?: Record<string, Patch>;
    me?: Record<string, Patch>;
    /** One patch a lane battle, by position. */
    battles?: Patch[];
  };
}

/** A frame on the wire: the header, and the snapshot's fields that are sent whole. */
export interface Frame extends Fields {
  varrowFrame: FrameHeader;
}

/** What the phone shows: the seat's snapshot and the state of the link. Read-only, since snapshots share records. */
export interface PhoneSnapshot extends Omit<SeatView, 'me'> {
  /** Absent until the player has a seat. */
  me: SeatPrivate;
  campaign: string;
  paused?: boolean;
  /** The world is catching up the time in which it did not run. */
  recovering?: boolean;
  /** Signed in, but without a seat. */
  waiting?: boolean;
  saveError?: boolean;
  /** A message for every seat. */
  notice?: { fr: string; en: string };
  offline?: boolean;
  /** Only inside the main front. */
  claimRequired?: boolean;
  error?: string;
  strategicGold?: number;
  supplyCost?: number;
  supplyAmount?: number;
  hqMerit?: number;
}

/** Rebuilds the seat's snapshots. `resync` asks the host for a whole frame. */
export type Receive = (packet: unknown) => PhoneSnapshot | undefined;

type Snapshot = Fields & { me: Fields };

export function varrowReceiver(resync: () => void): Receive {
  let last: Snapshot | undefined;
  let seq = 0;
  let requested = false;

  const drop = () => {
    if (!requested) {
      requested = true;
      resync();
    }
    return last;
  };

  const receive = (packet: unknown) => {
    const header = (packet as Frame | null)?.varrowFrame;
    if (!header) {
      last = undefined;
      seq = 0;
      requested = false;
      return packet;
    }
    if (header.seq !== 1 && (!last || header.seq !== seq + 1 || requested)) return drop();
    try {
      last = merge(header.seq === 1 ? undefined : last, packet as Frame);
    } catch {
      return drop();
    }
    seq = header.seq;
    requested = false;
    return last;
  };
  return receive as Receive;
}

/** The next snapshot, from new records wherever something changed. Patches build on `base`, never on the frame's fields. */
function merge(base: Snapshot | undefined, { varrowFrame: header, ...fields }: Frame): Snapshot {
  const me: Fields = { ...base?.me, ...(fields.me as Fields | undefined) };
  const next: Snapshot = { ...base, ...fields, me };
  for (const key of header.removed) delete (next as Fields)[key];
  for (const key of header.privateRemoved) delete me[key];

  if (header.tiles) next.tiles = replaceTiles(base?.tiles, header.tiles);
  const { world = {}, me: own = {}, battles } = header.nested ?? {};
  for (const [key, change] of Object.entries(world)) next[key] = patch(base, key, change);
  for (const [key, change] of Object.entries(own)) me[key] = patch(base?.me, key, change);
  if (battles) next.battles = battles.map((change, i) => patch(base?.battles, i, change));
  return next;
}

function replaceTiles(base: unknown, changes: NonNullable<FrameHeader['tiles']>): unknown[] {
  if (!Array.isArray(base)) throw new Error('Missing field baseline');
  const tiles = [...base];
  for (const [index, tile] of changes) {
    if (!Number.isInteger(index) || index < 0 || index >= tiles.length || !tile) throw new Error('Invalid map change');
    tiles[index] = tile;
  }
  return tiles;
}

function patch(base: unknown, key: string | number, [updates, removed = []]: Patch): Fields {
  const before = typeof base === 'object' && base && Object.hasOwn(base, key) && (base as Fields)[key];
  if (!before) throw new Error('Missing field baseline');
  const next = { ...(before as Fields), ...updates };
  for (const gone of removed) delete next[gone];
  return next;
}
