/** What the main thread, which holds sockets and store, and the threads that play the campaigns tell each other. */
import type { Delivery } from '../../front/realm/city/books.ts';
import type { CityWish, Lent } from '../../front/realm/city/city.ts';
import type { Report } from '../front/cities/hall.ts';

/** What a city inside the main front answers to a wish. */
export type Dealt =
  | { refused: string }
  /** Done, but not decided: the city stands still, and this copy of it is stored together with the order, or never. */
  | { lent?: Lent; report: Report; world: Uint8Array };

export type ToThread =
  /**
   * Its stored copies, newest first. Without any, a new campaign of that seed; `city` for one inside the main
   * front, `wentBack` when the newest ones were left out.
   */
  | { type: 'wake'; campaign: string; copies: Uint8Array[]; seed: number; city: boolean; wentBack: boolean }
  | { type: 'enter'; campaign: string; visitor: number; seat: string; name: string; paced: boolean }
  /** An order with an id counts once, however often it comes. Whoever is not paced asks with it. */
  | { type: 'order'; visitor: number; raw: unknown; id?: string; whole?: boolean }
  | { type: 'ask'; visitor: number; whole: boolean }
  | { type: 'rest'; visitor: number; on: boolean }
  | { type: 'leave'; visitor: number }
  /** To a city inside the main front: what comes home, what an order wants of it, and what became of that order. */
  | { type: 'receive'; visitor: number; delivery: Delivery }
  | { type: 'deal'; visitor: number; wish: CityWish; delivery: Delivery }
  | { type: 'decide'; visitor: number; done: boolean }
  /** Nobody is left: store the world and forget it. */
  | { type: 'sleep'; campaign: string }
  /** What became of the last copy. */
  | { type: 'stored'; campaign: string; ok: boolean };

export type FromThread =
  /** A sign of life. */
  | { type: 'beat' }
  /** `asked` is how often this connection had asked when the frame was written. */
  | { type: 'frame'; visitor: number; frame: string; asked: number }
  | { type: 'dealt'; visitor: number; dealt: Dealt }
  /** A copy to store. After the last one the campaign sleeps. */
  | {
      type: 'copy';
      campaign: string;
      world: Uint8Array;
      good: boolean;
      fault: string | null;
      last: boolean;
      report?: Report;
    }
  /** The newest copy did not load; the campaign goes on from the last good one. */
  | { type: 'faulty'; campaign: string; error: string }
  | { type: 'full'; visitor: number }
  /** The rules threw an error: the campaign is no longer awake, and its stored copy stays as it is. */
  | { type: 'fallen'; campaign: string; error: string; loading: boolean };
