/** What the main thread, which holds sockets and store, and the threads that play the campaigns tell each other. */

export type ToThread =
  /** Without a stored copy, a new campaign of that seed. */
  | { type: 'wake'; campaign: string; stored: Uint8Array | null; seed: number }
  | { type: 'enter'; campaign: string; visitor: number; seat: string; name: string }
  | { type: 'order'; visitor: number; raw: unknown }
  | { type: 'resync'; visitor: number }
  | { type: 'leave'; visitor: number }
  /** Nobody is left: store the world and forget it. */
  | { type: 'sleep'; campaign: string }
  /** What became of the last copy. */
  | { type: 'stored'; campaign: string; ok: boolean };

export type FromThread =
  | { type: 'frame'; visitor: number; frame: string }
  /** A copy to store. One with a fault is kept beside the good one. The last one ends the campaign's day. */
  | { type: 'copy'; campaign: string; world: Uint8Array; fault: string | null; last: boolean }
  | { type: 'full'; visitor: number }
  /** The rules threw an error: the campaign is no longer awake, and its stored copy stays as it is. */
  | { type: 'fallen'; campaign: string; error: string; loading: boolean };
