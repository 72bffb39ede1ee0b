/** What the main thread, which holds sockets and store, and the threads that play the campaigns tell each other. */

export type ToThread =
  /** Its stored copies, newest first. Without any, a new campaign of that seed. */
  | { type: 'wake'; campaign: string; copies: Uint8Array[]; seed: number }
  | { type: 'enter'; campaign: string; visitor: number; seat: string; name: string; paced: boolean }
  | { type: 'order'; visitor: number; raw: unknown }
  | { type: 'ask'; visitor: number; whole: boolean }
  | { type: 'leave'; visitor: number }
  /** Nobody is left: store the world and forget it. */
  | { type: 'sleep'; campaign: string }
  /** What became of the last copy. */
  | { type: 'stored'; campaign: string; ok: boolean };

export type FromThread =
  | { type: 'frame'; visitor: number; frame: string }
  /** A copy to store. After the last one the campaign sleeps. */
  | { type: 'copy'; campaign: string; world: Uint8Array; good: boolean; fault: string | null; last: boolean }
  /** The newest copy did not load; the campaign goes on from the last good one. */
  | { type: 'faulty'; campaign: string; error: string }
  | { type: 'full'; visitor: number }
  /** The rules threw an error: the campaign is no longer awake, and its stored copy stays as it is. */
  | { type: 'fallen'; campaign: string; error: string; loading: boolean };
