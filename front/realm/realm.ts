import type { ActionRequest } from '../snapshot.ts';
import { advance, isBehind, present } from './advance.ts';
import type { CityAnswer } from './city/city.ts';
import { record as note } from './desk/operations.ts';
import { type Env, setting } from './env.ts';
import { type Answer, isAnytime, obey, question as ask } from './orders.ts';
import type { Realm } from './record.ts';
import { snapshot as write, type Wants } from './snapshots.ts';
import type { Actor, QuestionName } from './subject.ts';

/**
 * What the host calls. Time, secrets and stored rows come in; changes and texts go out.
 *
 *     const { realm, aside } = openRealm(rows, env);          // or freshRealm(env)
 *     advance(realm, env, enough);                            // then store takeChanges(realm)
 *     order(realm, actor, request, env);                      // then store takeChanges(realm), or putBack them
 *     snapshot(realm, actor, env, { held, more });            // the answer's text
 */
export { advance, isBehind, present } from './advance.ts';
export { nameTaken } from './people/commanders.ts';
export type { Env } from './env.ts';
export { type Aside, ALONG, freshRealm, openRealm, restartRealm, type StoredRow } from './loading.ts';
export { type Answer, needsBackup } from './orders.ts';
export { type Change, game, putBack, type Realm, takeChanges } from './record.ts';
export { bringBack, obstacle, rival } from './returning.ts';
export type { Wants } from './snapshots.ts';
export type { Actor } from './subject.ts';

/** One order of an account: whole, or refused with nothing changed by it. It never throws, whatever was sent. */
export function order(realm: Realm, actor: Actor, request: ActionRequest, env: Env, city?: CityAnswer): Answer {
  if (!isBehind(realm, env.now)) advance(realm, env);
  else if (!isAnytime(request?.action)) {
    return { refused: 'Le monde rattrape le temps écoulé. Réessaie dans un instant.' };
  }
  return obey(realm, actor, request, env, present(realm, env.now), city);
}

/** What the lists of accounts, content and ranks ask for; "accounts" gets the accounts that the host has found. */
export const question = (
  realm: Realm,
  actor: Actor,
  env: Env,
  name: QuestionName,
  query: Readonly<Record<string, unknown>>,
): { refused: string } | { answer: object } => ask(realm, actor, env, present(realm, env.now), name, query);

/** Writes into the journal of operations what the host did for an administrator. */
export function record(realm: Realm, actor: Actor, env: Env, what: string): void {
  const time = present(realm, env.now);
  note({ ...setting(realm, env, time), actor, natural: env.natural }, what);
}

/** The whole answer as JSON text, as far as the worlds are; without an actor what a stranger may know. */
export const snapshot = (realm: Realm, actor: Actor | null, env: Env, wants?: Wants): string =>
  write(realm, actor, env, present(realm, env.now), wants);
