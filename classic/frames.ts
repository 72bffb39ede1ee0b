/**
 * The link between host and phone: each seat gets its snapshot once whole, then only what changed. A frame that does not
 * fit is dropped, a whole one is asked for, and until it comes the last good snapshot stays on the screen.
 */
import type { SeatPrivate, SeatView } from './frontier/engine/snapshots.ts';
import type { Tile } from './frontier/engine/records.ts';

type Fields = Record<string, unknown>;
/** Keys to set and keys to delete in one record. */
export type Patch = [updates: Fields, removed?: string[]];

export interface FrameHeader {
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
