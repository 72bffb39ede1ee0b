import type { ActionRequest, StateSnapshot } from '../snapshot.ts';
import { grantWish, tendCities } from './city/in-memory.ts';
import { advance, type Answer, type Env, freshRealm, order, present, type Realm, snapshot } from './realm.ts';
import type { Actor } from './subject.ts';

/** Monday, 4 May 2026, 09:30 UTC. */
export const BEGINNING = Date.UTC(2026, 4, 4, 9, 30);

/** A test world: two worlds with sixty simulated commanders each, and one person, Maud, in the first. */
export interface Play {
  realm: Realm;
  env: Env;
  maud: Actor;
  /** Sends an order, Maud's if nobody else is named; cities in memory answer. */
  send: (request: ActionRequest, actor?: Actor) => Answer;
  see: (actor?: Actor | null) => StateSnapshot;
  /** Lets time pass. */
  pass: (duration: number) => void;
}

export const person = (account: number, name: string, admin = false): Actor => ({
  account,
  name,
  admin,
  profile: { avatar: 1, preferences: { language: 'fr', alerts: false, quietStart: '', quietEnd: '' } },
});

/** Every row of the record as the store should hold it, by place, table and number. */
export function dump({ common, worlds }: Realm): Map<string, string> {
  const store = new Map<string, string>();
  for (const place of [common, ...Object.values(worlds)]) {
    for (const [table, rows] of Object.entries(place)) {
      if (typeof rows !== 'object') continue;
      for (const [id, row] of Object.entries(rows as object)) {
        store.set(`${place.id}/${table}/${id}`, JSON.stringify(row));
      }
    }
  }
  return store;
}

/** Secrets that are the same in every run. */
export function openSecrets(seed = 1): () => string {
  let state = seed;
  const word = (): string => {
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0;
    return state.toString(16).padStart(8, '0');
  };
  return () => Array.from({ length: 8 }, word).join('');
}

export function testEnv(): Env {
  return {
    now: BEGINNING,
    secret: openSecrets(),
    natural: false,
    nameTaken: () => false,
    fault(error, where) {
      throw new Error(`Fault in ${where}`, { cause: error });
    },
  };
}

/** Joins rules and cities as the host does. */
export function playOn(realm: Realm, env: Env, maud: Actor): Play {
  const send: Play['send'] = (request, actor = maud) => {
    let answer = order(realm, actor, request, env);
    if ('ask' in answer) {
      const { note } = realm.worlds[answer.world]!.cities[answer.commander]!;
      const city = grantWish(note, answer.ask);
      answer = 'refused' in city ? city : order(realm, actor, request, env, city);
    }
    tendCities(realm, present(realm, env.now));
    return answer;
  };
  return {
    realm,
    env,
    maud,
    send,
    see: (actor = maud) => JSON.parse(snapshot(realm, actor, env)) as StateSnapshot,
    pass(duration) {
      env.now += duration;
      advance(realm, env);
      tendCities(realm, present(realm, env.now));
    },
  };
}

export function testRealm(): Play {
  const env = testEnv();
  const play = playOn(freshRealm(env), env, person(1, 'Maud'));
  play.send({ action: 'join', world: 1 });
  return play;
}
