import type { ActionRequest } from '../snapshot.ts';
import type { CityAnswer, CityWish } from './city.ts';
import type { World } from './record.ts';
import type { Realm } from './record.ts';
import type { Actor, HostTask } from './subject.ts';

export interface Env {
  /** The real clock, Unix milliseconds. */
  now: number;
  secret: () => string;
  /** The clock runs by itself: administrators cannot advance it. */
  natural: boolean;
}

export type Answer =
  /** Nothing changed; the text is for the player. */
  | { refused: string }
  /** Ask this commander's city, then call `order` again with its answer. Nothing has changed yet. */
  | { ask: CityWish; world: World; commander: number }
  /** Store the changes, then see to the tasks, then answer with the snapshot. */
  | { done: true; tasks: HostTask[] };

export function order(_realm: Realm, _actor: Actor, _request: ActionRequest, _env: Env, _city?: CityAnswer): Answer {
  return { refused: 'Le monde se prépare. Réessaie dans un instant.' };
}
