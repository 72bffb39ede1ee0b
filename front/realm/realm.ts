import type { HeldKeys, StateSnapshot } from '../snapshot.ts';
import type { Change, Realm } from './record.ts';
import type { Actor } from './subject.ts';
import type { Env } from './orders.ts';

/**
 * What the host calls. Everything here is pure: time, secrets and stored rows come in, changes and texts go out.
 *
 *     const { realm, aside } = openRealm(rows);      // or freshRealm(env)
 *     advance(realm, env, enough);                   // then store takeChanges(realm)
 *     order(realm, actor, request, env, cityAnswer); // then store takeChanges(realm), or putBack it
 *     snapshot(realm, actor, { now, held, more });   // the answer's text
 */
export { order, type Answer, type Env } from './orders.ts';
export { putBack, takeChanges, type Change, type Realm } from './record.ts';
export type { Actor, HostTask } from './subject.ts';

/** A row as it comes from the store. */
export type StoredRow = Pick<Change, 'place' | 'table' | 'id'> & { row: string };

/** A stored row that cannot be used, and why. The host moves it out of the way and logs it. */
export interface Aside extends StoredRow {
  why: string;
}

export declare function openRealm(rows: Iterable<StoredRow>): { realm: Realm; aside: Aside[] };

/** Two worlds with some sixty simulated commanders each. `taken` tells names of accounts. */
export declare function freshRealm(env: Env, generation?: number, taken?: (name: string) => boolean): Realm;

/** Brings the worlds to the present; false when `enough` said to stop before. */
export declare function advance(realm: Realm, env: Env, enough?: () => boolean): boolean;

export declare function nameTaken(realm: Realm, name: string): boolean;

export interface Wants {
  now: number;
  held?: HeldKeys;
  /** Fields that only the host knows; sections such as `ops` are joined. */
  more?: Partial<StateSnapshot>;
}

/** The whole answer as JSON text; without an actor what a stranger may know. */
export declare function snapshot(realm: Realm, actor: Actor | null, wants: Wants): string;
