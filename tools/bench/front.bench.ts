/*
 * Measures how the start page's server copes with a full world, first inside this process and then
 * over HTTP. A temporary folder is filled with accounts and a world, and the same realm stays in
 * memory, where the size and cost of its snapshots are taken without any server. Two hosts then
 * run on that folder one after the other, the first under steady load, the second freshly started
 * for marches. The order matters: the store is closed before a host opens it, and a host has
 * exited before the next one starts or the folder is removed.
 */
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { Agent } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { brotliCompressSync, constants } from 'node:zlib';
import { tendCities } from '../../front/realm/city/in-memory.ts';
import { populate } from '../../front/realm/people/population.ts';
import {
  type Actor,
  advance,
  type Env,
  freshRealm,
  order,
  type Realm,
  snapshot,
  takeChanges,
} from '../../front/realm/realm.ts';
import { edit } from '../../front/realm/record.ts';
import type { StateSnapshot } from '../../front/snapshot.ts';
import { openAccounts } from '../../host/front/accounts.ts';
import { openRows } from '../../host/front/rows.ts';
import { openStore } from '../../host/store/store.ts';
import { type Figure, processorTime, quantile } from './figure.ts';
import { heldBy, send, startHost } from './host.ts';
import { usage } from './usage.ts';

const PLAYERS = Number(process.env.PLAYERS || 1000);
/** Places in a world. */
const FULL = 2000;
const POLL = 6000;
/** Cities whose pages are open, and how often each asks. */
const CITIES = Number(process.env.CITIES || 100);
/**
 * With the defaults, players send about 1000 / 6 = 167 requests a second and cities add 100 / 1.5
 * = 67, as long as the host keeps pace.
 */
const CITY_POLL = 1500;
/** Armies that leave a sleeping city. */
const MARCHES = 20;
/** One request in ten is an action, so everybody acts once a minute. */
const ACTS = 10;
const DURATION = 30_000;
/**
 * Longer than POLL, the largest random delay at the start, so every loop is under way before
 * measuring begins.
 */
const WARM_UP = 8000;

/**
 * The actor serves snapshots taken in this process, the cookie stands for the same account in
 * requests to a host.
 */
interface Player {
  actor: Actor;
  /** Number in the world. */
  commander: number;
  cookie: string;
}

/** The start page's server: a full world, and everybody's polls and actions. */
export async function* figures(): AsyncGenerator<Figure> {
  const data = mkdtempSync(join(tmpdir(), 'varrow-front-'));
  try {
    const { realm, env, players } = fillStore(data);
    yield* answers(realm, env, players[0]!.actor);
    yield* load(data, players);
    yield* sleepingCities(data, players.slice(0, MARCHES));
  } finally {
    rmSync(data, { recursive: true });
  }
}

export function fillStore(folder: string): { realm: Realm; env: Env; players: Player[] } {
  const store = openStore(folder);
  const accounts = openAccounts(store.database);
  const env: Env = { now: Date.now(), secret: () => 'f'.repeat(64), natural: true, nameTaken: () => false };
  const realm = freshRealm(env);
  // The transaction call returns a function, which the empty call at the end runs; its result is
  // the list of players.
  const players = store.database.transaction(() =>
    Array.from({ length: PLAYERS }, (_, i): Player => {
      const { id, name, admin, profile } = accounts.register(`Joueur ${i}`, '', null)!;
      const actor = { account: id, name, admin, profile };
      order(realm, actor, { action: 'join', world: 1 }, env);
      // Read after the join, because the number belongs to the seat in world 1. City requests send
      // it as their player.
      const commander = realm.common.seats[id]!.commanders[1]!;
      return { actor, commander, cookie: `varrow=${accounts.open(id, 1)}` };
    }),
  )();
  const world = realm.worlds[1]!;
  const scene = { realm, time: env.now, secret: env.secret, nameTaken: env.nameTaken, subjects: [], world };
  // Players who have joined count towards FULL: with 1,000 of them, 2000 - 1000 = 1000 places are
  // left to fill.
  populate(scene, FULL - Object.keys(world.commanders).length, 'mixed');
  // These are the same first players that sleepingCities later sends marching.
  for (const { commander } of players.slice(0, MARCHES)) edit(world, 'commanders', commander).alliance = 1;
  tendCities(realm, env.now);
  advance(realm, env);
  openRows(store.database).replace(takeChanges(realm));
  store.close();
  return { realm, env, players };
}

/**
 * Compressed size: 81,920 bytes after Brotli come to 80 KB, just the limit of the first answer.
 */
const kilobytes = (text: string): number =>
  brotliCompressSync(text, { params: { [constants.BROTLI_PARAM_QUALITY]: 4 } }).length / 1024;

function* answers(realm: Realm, env: Env, actor: Actor): Generator<Figure> {
  const whole = snapshot(realm, actor, env);
  const held = heldBy(JSON.parse(whole));
  yield { name: 'first answer of a full world', value: kilobytes(whole), unit: 'KB', most: 80 };
  yield {
    name: 'poll with current parts',
    value: kilobytes(snapshot(realm, actor, env, { held })),
    unit: 'KB',
    most: 20,
  };
  // Runs 50 unmeasured rounds and then 200 measured ones. Compression is not part of this time.
  const time = processorTime(() => snapshot(realm, actor, env, { held }), 200);
  yield { name: 'poll with current parts, processor', value: time, unit: 'ms', most: 3 };
}

/** After a restart every city sleeps, and each march needs its own. */
async function* sleepingCities(data: string, players: Player[]): AsyncGenerator<Figure> {
  const { host, port } = await startHost(data);
  try {
    const agent = new Agent({ keepAlive: true });
    const times: number[] = [];
    for (const { cookie } of players) {
      const ask = (path: string, body?: object) => send({ port, agent, cookie, path, body, held: {} });
      // Asked before the clock starts, so that only the march itself is timed.
      const { social } = JSON.parse((await ask('/api/state')).text()) as StateSnapshot;
      const { id: sector } = social!.territories!.find(({ available }) => available)!;
      const start = performance.now();
      const march = { action: 'world.march', sector, count: 10, plan: 'balance/balance/balance' };
      const { status, text } = await ask('/api/action', march);
      // A refused march ends the whole run with the server's answer as its message, since its time
      // would say nothing.
      if (status !== 200) throw new Error(text());
      times.push(performance.now() - start);
    }
    agent.destroy();
    yield { name: 'march out of a sleeping city, median', value: quantile(times, 0.5), unit: 'ms', most: 150 };
  } finally {
    // The exit must be awaited, because the caller removes the folder next.
    host.kill('SIGKILL');
    await once(host, 'exit');
  }
}

async function* load(data: string, players: Player[]): AsyncGenerator<Figure> {
  const { host, port } = await startHost(data);
  try {
    // Each loop has at most one request under way, so one socket for each loop means that none
    // queues inside the agent and adds to the times.
    const agent = new Agent({ keepAlive: true, maxSockets: players.length + CITIES });
    const polls: number[] = [];
    const acts: number[] = [];
    const towns: number[] = [];
    let refused = 0;
    let measured = false;
    const end = performance.now() + WARM_UP + DURATION;

    /** Asks again and again, in one rhythm, until the end. */
    const keepAsking = async (
      pause: number,
      question: (i: number) => Promise<number>,
      times: (i: number) => number[],
    ) => {
      // Spreads the loops over one pause, so that they do not all ask at the same moment.
      await sleep(Math.random() * pause);
      // The random first number spreads the actions too; otherwise everybody would act in the
      // first round.
      for (let i = Math.floor(Math.random() * ACTS); performance.now() < end; i++) {
        const start = performance.now();
        if ((await question(i)) !== 200) refused++;
        // The flag is read when the answer is there, so a request begun in the warm-up but
        // answered later counts in full. Refusals count from the very start.
        if (measured) times(i).push(performance.now() - start);
        // An answer after 40 ms of a 6000 ms pause leaves 5960 ms to sleep. One that takes longer
        // than the pause is followed at once by the next question, and lost rounds are not made
        // up.
        await sleep(Math.max(0, start + pause - performance.now()));
      }
    };
    const ask = (cookie: string, path: string, body?: object, held: object = {}) =>
      send({ port, agent, cookie, path, body, held });

    const play = ({ cookie }: Player) => {
      let held: object | undefined;
      const question = async (i: number) => {
        if (i % ACTS === 0)
          return (
            await ask(cookie, '/api/action', { action: 'world.pin', sector: 1 + Math.floor(500 * Math.random()) })
          ).status;
        const { status, text } = await ask(cookie, '/api/state', undefined, held);
        // Only the first poll is unpacked and parsed; later ones send its keys again and spare
        // this process the work.
        held ??= heldBy(JSON.parse(text()));
        return status;
      };
      // Must split by the same rule as the question: round 20 goes to acts, rounds 21 to 29 to
      // polls.
      return keepAsking(POLL, question, (i) => (i % ACTS ? polls : acts));
    };
    const visitCity = ({ cookie, commander }: Player, i: number) => {
      // Gives each city a stream of its own, 32 hexadecimal digits long: city 26 ends in 1a after
      // thirty zeros.
      const stream = i.toString(16).padStart(32, '0');
      let frame = 0;
      const question = async () => {
        const { status, text } = await ask(cookie, '/api/city', { player: commander, generation: 1, stream, frame });
        // The next question names the last frame received; an answer without a number sets it back
        // to 0.
        frame = Number(/"seq":(\d+)/.exec(text())?.[1] ?? 0);
        return status;
      };
      return keepAsking(CITY_POLL, question, () => towns);
    };
    const playing = Promise.all([...players.map(play), ...players.slice(0, CITIES).map(visitCity)]);
    await sleep(WARM_UP);
    measured = true;
    const before = usage(host.pid!);
    const own = process.cpuUsage();
    const start = performance.now();
    await playing;
    // Taken from the clock rather than from DURATION, because loops still finish their last answer
    // and pause after the end.
    const seconds = (performance.now() - start) / 1000;
    const after = usage(host.pid!);
    const { user, system } = process.cpuUsage(own);
    agent.destroy();

    const name = `${players.length} players, ${CITIES} cities:`;
    yield { name: `${name} requests refused`, value: refused, unit: '', most: 0 };
    yield { name: `${name} requests a second`, value: (polls.length + acts.length + towns.length) / seconds, unit: '' };
    yield { name: `${name} poll, median`, value: quantile(polls, 0.5), unit: 'ms' };
    yield { name: `${name} poll, 95th percentile`, value: quantile(polls, 0.95), unit: 'ms', most: 100 };
    yield { name: `${name} action, 95th percentile`, value: quantile(acts, 0.95), unit: 'ms', most: 100 };
    yield { name: `${name} city, 95th percentile`, value: quantile(towns, 0.95), unit: 'ms', most: 100 };
    // Microseconds of processor time become cores: 15 s of work within 30 s is 0.5.
    yield { name: `${name} this page’s own processor`, value: (user + system) / 1e6 / seconds, unit: 'cores' };
    // Without both readings of the host, its processor and memory are left out of the report.
    if (!before || !after) return;
    yield { name: `${name} processor`, value: (after.seconds - before.seconds) / seconds, unit: 'cores', most: 3 };
    yield { name: `${name} memory`, value: after.megabytes, unit: 'MB' };
  } finally {
    host.kill('SIGTERM');
    await once(host, 'exit');
  }
}
