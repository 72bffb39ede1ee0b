/**
 * Measures the server with more and more players, each time a new process and a new folder, and writes the figures of the
 * load report. Before each part it waits until the machine has nothing else to do.
 *
 *     node --import tsx tools/load-report.ts              everything, in some minutes
 *     node --import tsx tools/load-report.ts 100 2000     only these numbers of accounts; 0 is the campaigns alone
 */
import Database from 'better-sqlite3';
import { fork } from 'node:child_process';
import { once } from 'node:events';
import { mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { Agent } from 'node:http';
import { cpus, tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { DAY, MINUTE } from '../front/realm/clock.ts';
import {
  type Actor,
  advance,
  type Env,
  freshRealm,
  game,
  openRealm,
  order,
  type Realm,
  takeChanges,
} from '../front/realm/realm.ts';
import { type LoadReport, operations, type OperationName, type Tier, TIERS } from '../front/reports/tables.ts';
import type { StateSnapshot } from '../front/snapshot.ts';
import { testPhone } from '../host/fixture.ts';
import { openAccounts } from '../host/front/accounts.ts';
import { openRows } from '../host/front/rows.ts';
import { DATABASE, makeBackup } from '../host/store/backup.ts';
import { openStore } from '../host/store/store.ts';
import { quantile } from './bench/figure.ts';
import { type Answer, heldBy, send, startHost } from './bench/host.ts';
import { answersTo, fillStore } from './bench/load.bench.ts';
import type { Played } from './bench/phones.ts';
import { machine, usage } from './bench/usage.ts';

/** Requests that are under way at the same time. */
const IN_FLIGHT = 50;
/** A world has 2,000 places, some of which its simulated commanders have. */
const PLAYERS_OF_A_WORLD = 1900;
/** Each open city is a whole campaign in memory; more of them than this are measured by these. */
const CITIES = 200;
/** Rounds that are not counted. */
const WARM_UP = 10;
const MEBIBYTE = 2 ** 20;

interface Player {
  number: number;
  cookie: string;
  /** Their own connection, as each page has one. */
  agent: Agent;
  state?: StateSnapshot;
  frame: number;
}

const mebibytes = (path: string): number => statSync(path).size / MEBIBYTE;
const say = (text: string): void => console.error(text);

async function timed<T>(work: () => T | Promise<T>): Promise<[result: T, ms: number]> {
  const start = performance.now();
  const result = await work();
  return [result, performance.now() - start];
}

const env = (now = Date.now()): Env => ({ now, secret: () => 'f'.repeat(64), natural: true, nameTaken: () => false });

/** Writes the accounts and their commanders as if they had just registered. */
function settle(folder: string, count: number): Player[] {
  const store = openStore(folder);
  const accounts = openAccounts(store.database);
  const realm = freshRealm(env());
  const places = Math.max(2, Math.ceil(count / PLAYERS_OF_A_WORLD));
  const people = store.database.transaction(() =>
    Array.from({ length: count }, (_, i) => {
      const { id, name, profile } = accounts.register(`Joueur ${i}`, '', null)!;
      const actor: Actor = { account: id, name, admin: !i, profile };
      for (let n = 3; !i && n <= places; n++) order(realm, actor, { action: 'adminWorld', name: `Monde ${n}` }, env());
      order(realm, actor, { action: 'join', world: 1 + (i % places) }, env());
      return { cookie: `varrow=${accounts.open(id, 1)}` };
    }),
  )();
  openRows(store.database).replace(takeChanges(realm));
  store.close();
  return people.map(({ cookie }, number) => ({
    number,
    cookie,
    agent: new Agent({ keepAlive: true, maxSockets: 1 }),
    frame: 0,
  }));
}

/** Lets everybody do something once, so many at a time. */
async function measure(
  pid: number,
  people: readonly Player[],
  act: (player: Player) => Promise<Answer>,
): Promise<number[]> {
  const times: number[] = [];
  let bytes = 0;
  let next = 0;
  const before = usage(pid);
  const work = async (): Promise<void> => {
    while (next < people.length) {
      const player = people[next++]!;
      const [answer, ms] = await timed(() => act(player));
      if (answer.status !== 200) throw new Error(`${answer.status} ${answer.text()}`);
      times.push(ms);
      bytes += answer.bytes;
    }
  };
  const inFlight = Math.min(IN_FLIGHT, people.length);
  const [, ms] = await timed(() => Promise.all(Array.from({ length: inFlight }, work)));
  const seconds = ms / 1000;
  const cores = before ? (usage(pid)!.seconds - before.seconds) / seconds : NaN;
  const [p50, p95, p99] = [0.5, 0.95, 0.99].map((share) => quantile(times, share));
  return [
    people.length,
    inFlight,
    people.length / seconds,
    p50!,
    p95!,
    p99!,
    cores,
    bytes / people.length,
    (8 * bytes) / seconds / 1e6,
  ];
}

/** The most memory that a process ever had. */
const peak = (pid: number): number =>
  Number(/VmHWM:\s+(\d+)/.exec(readFileSync(`/proc/${pid}/status`, 'utf8'))?.[1] ?? NaN) / 1024;

async function tier(accounts: number): Promise<Omit<Tier, 'others'>> {
  const folder = mkdtempSync(join(tmpdir(), 'varrow-report-'));
  const people = settle(folder, accounts);
  const residents = people.slice(0, CITIES);
  let { host, port } = await startHost(folder);
  try {
    const pid = host.pid!;
    const ask = ({ cookie, agent }: Player, path: string, body?: object, held: object = {}) =>
      // The server has closed a connection that rested too long: like a page, ask again.
      send({ port, agent, cookie, path, body, held }).catch(() => send({ port, agent, cookie, path, body, held }));
    const city = async (player: Player, page: string, more: object = {}): Promise<Answer> => {
      const stream = `${page}${player.number.toString(16).padStart(31, '0')}`;
      const { id } = player.state!.player!;
      const question = { player: id, generation: 1, stream, frame: player.frame, ...more };
      let answer = await ask(player, '/api/city', question);
      // A city that takes too long to wake is asked again, as its page does.
      while (answer.status === 503) answer = await ask(player, '/api/city', question);
      player.frame = Number(/"seq":(\d+)/.exec(answer.text())?.[1] ?? 0);
      return answer;
    };
    const reconnect = async (player: Player): Promise<Answer> => {
      const answer = await ask(player, '/api/state');
      player.state = JSON.parse(answer.text()) as StateSnapshot;
      return answer;
    };

    const measured = {} as Record<OperationName, number[]>;
    const note = async (name: OperationName, who: readonly Player[], act: (player: Player) => Promise<Answer>) => {
      measured[name] = await measure(pid, who, act);
      say(`${accounts} · ${name}: ${measured[name].map((n) => n.toFixed(1)).join(' ')}`);
    };
    // The first requests of a process are slow: its code is compiled while they run.
    for (let round = 0; round < WARM_UP; round++) await measure(pid, people.slice(0, IN_FLIGHT), reconnect);
    await note('Reconnexion', people, reconnect);
    await note('Stratégie différentielle', people, (player) =>
      ask(player, '/api/state', undefined, heldBy(player.state as unknown as Record<string, string>)),
    );
    const taskOf = ({ state }: Player) => state!.war?.actions.find(({ data }) => data.kind === 'event');
    // A world that was opened for the last ones waits for its first war.
    const fighters = people.filter(taskOf);
    await note('Guerre', fighters, (player) => {
      const { action, data } = taskOf(player)!;
      return ask(player, '/api/action', { action, ...data });
    });
    const sockets = people.reduce(
      (sum, { agent }) => sum + Object.keys(agent.freeSockets).length + Object.keys(agent.sockets).length,
      0,
    );
    await note('Chat', people, (player) =>
      ask(player, '/api/action', { action: 'social.chat', channel: 'world', text: `Bonjour de ${player.number}` }),
    );
    await note('Ouverture des cités', residents, (player) => city(player, 'a'));
    await note('Cité différentielle', residents, (player) => city(player, 'a'));
    await note('Ravitaillement', residents, (player) =>
      city(player, 'a', { command: { type: 'supply' }, requestId: `supply-${player.number}` }),
    );
    for (const player of residents) player.frame = 0;
    await note('Cité initiale', residents, (player) => city(player, 'b'));

    const most = peak(pid);
    const [copy, copying] = await timed(() => makeBackup(folder));
    const [realm, reading] = await timed(() => read(copy));
    const stop = async (): Promise<void> => {
      for (const { agent } of people) agent.destroy();
      host.kill('SIGTERM');
      await once(host, 'exit');
    };
    const [, stopping] = await timed(stop);
    const stored = mebibytes(join(folder, DATABASE));
    const began = performance.now();
    ({ host, port } = await startHost(folder));
    const restarting = performance.now() - began;
    await reconnect({ ...people[0]!, agent: new Agent() });
    const back = performance.now() - began;
    host.kill('SIGKILL');
    await once(host, 'exit');

    const [, , rate, , p95] = measured.Guerre;
    return {
      accounts,
      war: [fighters.length, sockets, Math.min(IN_FLIGHT, fighters.length), rate!, p95!, await closing(realm), most],
      storage: [stored, mebibytes(copy), copying, reading, stopping, restarting, back],
      operations: operations.map((name) => measured[name]),
    };
  } finally {
    host.kill('SIGKILL');
    rmSync(folder, { recursive: true });
  }
}

/** Reads and checks all worlds of a copy. */
function read(copy: string): Realm {
  const db = new Database(copy);
  const { realm } = openRealm([...openRows(db).all()], env());
  db.close();
  return realm;
}

/** How long the end of the war takes, on the night to Sunday: scores, results and rewards, ms. */
async function closing(realm: Realm): Promise<number> {
  const { start, offset } = game(realm);
  const end = start + 6 * DAY - offset;
  advance(realm, env(end - MINUTE));
  const [, ms] = await timed(() => advance(realm, env(end + MINUTE)));
  return ms;
}

/** Phones live in processes of their own, so that the host is the first to be at its limit. */
const HOMES = 4;
const PLAYED = 30_000;

/** Campaigns without the strategic world around them: every phone keeps a connection of its own. */
async function campaigns(): Promise<number[]> {
  const folder = mkdtempSync(join(tmpdir(), 'varrow-report-'));
  const codes = fillStore(folder);
  let { host, port } = await startHost(folder);
  const phones = new URL('bench/phones.ts', import.meta.url);
  const homes = Array.from({ length: HOMES }, () => fork(phones, { execArgv: ['--import', 'tsx'] }));
  const tell = (message: (home: number) => object) =>
    Promise.all(
      homes.map(async (home, i) => {
        home.send(message(i));
        return (await once(home, 'message'))[0];
      }),
    );
  const enter = () => tell((home) => ({ port, codes: codes.filter((_, n) => n % HOMES === home) }));
  try {
    const [, entering] = await timed(enter);
    const played = (await tell(() => ({ play: PLAYED }))) as Played[];
    const times = answersTo(played.flatMap((part) => part.orders));
    const most = peak(host.pid!);
    host.kill('SIGTERM');
    await once(host, 'exit');
    const began = performance.now();
    ({ host, port } = await startHost(folder));
    const phone = testPhone(port, { name: 'Load', key: codes[0], create: false });
    await phone.until((v) => v.me);
    const back = performance.now() - began;
    const rate = times.length / (PLAYED / 1000);
    return [codes.length, codes.length, rate, quantile(times, 0.95), most, (1000 * codes.length) / entering, back];
  } finally {
    for (const home of homes) home.kill();
    host.kill('SIGKILL');
    rmSync(folder, { recursive: true });
  }
}

/** How much of the machine other work may use, and how long to wait for that, ms. */
const QUIET = 0.2;
const PATIENCE = 5 * MINUTE;

/** Answers how much of the machine other work uses, as soon as that is little. */
async function quiet(): Promise<number> {
  const last = performance.now() + PATIENCE;
  for (;;) {
    const busy = machine();
    await sleep(4000);
    const others = busy();
    if (others < QUIET || performance.now() > last) return others;
  }
}

const REPORT = new URL('../front/reports/load.json', import.meta.url);
const report = JSON.parse(readFileSync(REPORT, 'utf8')) as LoadReport;
const chosen = process.argv.slice(2).map(Number);

const write = (): void => writeFileSync(REPORT, `${JSON.stringify(report, null, 1)}\n`);

report.at = new Date().toISOString().slice(0, 10);
report.machine = `${cpus()[0]!.model.trim()}, ${cpus().length} cœurs`;
for (const accounts of chosen.length ? chosen : [...TIERS, 0]) {
  const others = await quiet();
  if (accounts) {
    const measured = { ...(await tier(accounts)), others };
    report.tiers = [...report.tiers.filter((known) => known.accounts !== accounts), measured];
    report.tiers.sort((a, b) => a.accounts - b.accounts);
  } else report.campaigns = await campaigns();
  write();
}
process.exit();
