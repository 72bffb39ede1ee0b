import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { Agent, request } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { brotliCompressSync, brotliDecompressSync, constants } from 'node:zlib';
import { populate } from '../../front/realm/population.ts';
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
import { tendCities } from '../../front/realm/city-in-memory.ts';
import { openAccounts } from '../../host/front/accounts.ts';
import { openRows } from '../../host/front/rows.ts';
import { openStore } from '../../host/store.ts';
import { ROOT } from '../install.mjs';
import { type Figure, processorTime, quantile } from './figure.ts';
import { usage } from './usage.ts';

const PLAYERS = Number(process.env.PLAYERS || 1000);
/** Places in a world. */
const FULL = 2000;
const POLL = 6000;
/** One request in ten is an action, so everybody acts once a minute. */
const ACTS = 10;
const DURATION = 30_000;
const WARM_UP = 8000;

interface Player {
  actor: Actor;
  cookie: string;
}

/** The start page's server: a full world, and everybody's polls and actions. */
export async function* figures(): AsyncGenerator<Figure> {
  const data = mkdtempSync(join(tmpdir(), 'varrow-front-'));
  try {
    const { realm, env, players } = fillStore(data);
    yield* answers(realm, env, players[0]!.actor);
    yield* load(data, players);
  } finally {
    rmSync(data, { recursive: true });
  }
}

function fillStore(folder: string): { realm: Realm; env: Env; players: Player[] } {
  const store = openStore(folder);
  const accounts = openAccounts(store.database);
  const env: Env = { now: Date.now(), secret: () => 'f'.repeat(64), natural: true, nameTaken: () => false };
  const realm = freshRealm(env);
  const players = store.database.transaction(() =>
    Array.from({ length: PLAYERS }, (_, i): Player => {
      const { id, name, admin, profile } = accounts.register(`Joueur ${i}`, '', null)!;
      const actor = { account: id, name, admin, profile };
      order(realm, actor, { action: 'join', world: 1 }, env);
      return { actor, cookie: `varrow=${accounts.open(id, 1)}` };
    }),
  )();
  const world = realm.worlds[1]!;
  const scene = { realm, time: env.now, secret: env.secret, nameTaken: env.nameTaken, subjects: [], world };
  populate(scene, FULL - Object.keys(world.commanders).length, 'mixed');
  tendCities(realm, env.now);
  advance(realm, env);
  openRows(store.database).replace(takeChanges(realm));
  store.close();
  return { realm, env, players };
}

const kilobytes = (text: string): number =>
  brotliCompressSync(text, { params: { [constants.BROTLI_PARAM_QUALITY]: 4 } }).length / 1024;

const heldBy = ({ battlesKey, mapKey, citiesKey }: Record<string, string>) => ({
  battles: battlesKey,
  map: mapKey,
  cities: citiesKey,
});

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
  const time = processorTime(() => snapshot(realm, actor, env, { held }), 200);
  yield { name: 'poll with current parts, processor', value: time, unit: 'ms', most: 3 };
}

async function* load(data: string, players: Player[]): AsyncGenerator<Figure> {
  const host = spawn(process.execPath, ['--import', 'tsx', 'host/main.ts'], {
    cwd: ROOT,
    stdio: ['ignore', 'pipe', 'inherit'],
    env: { ...process.env, PORT: '0', HOST: '127.0.0.1', DATA_DIR: data },
  });
  try {
    const [line] = await once(host.stdout, 'data');
    const port = Number(/localhost:(\d+)/.exec(String(line))![1]);
    const agent = new Agent({ keepAlive: true, maxSockets: players.length });
    const polls: number[] = [];
    const acts: number[] = [];
    let refused = 0;
    let measured = false;
    const end = performance.now() + WARM_UP + DURATION;

    const play = async ({ cookie }: Player) => {
      await sleep(Math.random() * POLL);
      let held: Record<string, string> = {};
      for (let i = Math.floor(Math.random() * ACTS); performance.now() < end; i++) {
        const start = performance.now();
        const acting = i % ACTS === 0;
        const { status, body } = await ask(port, agent, cookie, acting, held);
        if (measured) (acting ? acts : polls).push(performance.now() - start);
        if (status !== 200) refused++;
        else if (!held.map) held = heldBy(JSON.parse(String(brotliDecompressSync(body)))) as Record<string, string>;
        await sleep(Math.max(0, start + POLL - performance.now()));
      }
    };
    const playing = Promise.all(players.map(play));
    await sleep(WARM_UP);
    measured = true;
    const before = usage(host.pid!);
    const own = process.cpuUsage();
    const start = performance.now();
    await playing;
    const seconds = (performance.now() - start) / 1000;
    const after = usage(host.pid!);
    const { user, system } = process.cpuUsage(own);
    agent.destroy();

    const name = `${players.length} players:`;
    yield { name: `${name} requests refused`, value: refused, unit: '', most: 0 };
    yield { name: `${name} requests a second`, value: (polls.length + acts.length) / seconds, unit: '' };
    yield { name: `${name} poll, median`, value: quantile(polls, 0.5), unit: 'ms' };
    yield { name: `${name} poll, 95th percentile`, value: quantile(polls, 0.95), unit: 'ms', most: 100 };
    yield { name: `${name} action, 95th percentile`, value: quantile(acts, 0.95), unit: 'ms', most: 100 };
    yield { name: `${name} this page’s own processor`, value: (user + system) / 1e6 / seconds, unit: 'cores' };
    if (!before || !after) return;
    yield { name: `${name} processor`, value: (after.seconds - before.seconds) / seconds, unit: 'cores', most: 3 };
    yield { name: `${name} memory`, value: after.megabytes, unit: 'MB' };
  } finally {
    host.kill('SIGKILL');
    await once(host, 'exit');
  }
}

const sleep = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

function ask(
  port: number,
  agent: Agent,
  cookie: string,
  acting: boolean,
  held: Record<string, string>,
): Promise<{ status: number; body: Buffer }> {
  return new Promise((resolve, reject) => {
    const headers = {
      cookie,
      'accept-encoding': 'br',
      ...(acting
        ? { 'content-type': 'application/json', origin: `http://127.0.0.1:${port}` }
        : Object.fromEntries(Object.entries(held).map(([name, key]) => [`x-varrow-${name}`, key]))),
    };
    const path = acting ? '/api/action' : '/api/state';
    const sent = request(
      { host: '127.0.0.1', port, agent, headers, path, method: acting ? 'POST' : 'GET' },
      (answer) => {
        const parts: Buffer[] = [];
        answer.on('data', (part: Buffer) => parts.push(part));
        answer.on('end', () => resolve({ status: answer.statusCode!, body: Buffer.concat(parts) }));
      },
    );
    sent.on('error', reject);
    sent.end(acting ? JSON.stringify({ action: 'join', world: 1 }) : undefined);
  });
}
