/**
 * Soldiers that pass between a city and the strategic world around it, with everything that can go wrong between any two
 * steps: the process ends, the disk refuses a write, another device orders at the same time. The threads' messages wait
 * in two queues here, so that a step is one message.
 */
import Database from 'better-sqlite3';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { World } from '../../../classic/frontier/ground/records.ts';
import { enter } from '../../../front/realm/alliance/alliances.ts';
import { freeSoldiers, type Parcel } from '../../../front/realm/city/city.ts';
import { landsOf } from '../../../front/realm/map/territories.ts';
import { edit, type Realm } from '../../../front/realm/record.ts';
import { playCampaigns } from '../../campaigns/campaigns.ts';
import { type Player, startKeeper } from '../../campaigns/keeper.ts';
import type { FromThread, ToThread } from '../../campaigns/thread-messages.ts';
import { unpack } from '../../store/packing.ts';
import { openAccounts } from '../accounts.ts';
import type { Visitor } from '../entrance.ts';
import { openGame } from '../game.ts';
import { openRows } from '../rows.ts';
import { openCities } from './cities.ts';
import { openCopies } from './copies.ts';

/** More of them now and then: TIMES=20000. */
const TIMES = Number(process.env.TIMES) || 1000;

/**
 * Plays the disk: it stays open through all launches of a test, so a new life finds only what was
 * stored here.
 */
let db: Database.Database;
beforeEach(() => {
  // setImmediate is not in this list and stays real; settle needs it to let promises run while the
  // faked clock stands still.
  vi.useFakeTimers({
    toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date', 'performance'],
    now: Date.UTC(2026, 4, 4, 9, 30),
  });
  db = new Database(':memory:');
});
afterEach(() => {
  vi.clearAllTimers();
  vi.useRealTimers();
  db.close();
});

const quiet = Object.fromEntries(
  ['debug', 'info', 'warn', 'error', 'fatal'].map((level) => [level, () => {}]),
) as never;

/** One life of the process, on what the last one stored. */
function launch() {
  // Messages wait here until a step delivers them. Each launch makes new queues, so whatever was
  // under way is lost with the old life.
  const down: ToThread[] = [];
  const up: FromThread[] = [];
  let hearMain: (message: FromThread) => void = () => {};
  const thread = playCampaigns(
    (message) => void up.push(structuredClone(message)),
    () => performance.now(),
  );
  // Takes the place of a worker. Cloning each message, as a real thread boundary does, keeps the
  // two sides from sharing an object.
  const player: Player = {
    postMessage: (message) => void down.push(structuredClone(message)),
    on(event, listener) {
      if (event === 'message') hearMain = listener as typeof hearMain;
    },
    terminate() {},
  };
  const copies = openCopies(db);
  const none = { copies: () => [], save() {}, setAside() {}, setFault() {} };
  const keeper = startKeeper(none, 1, quiet, () => player);
  let realm!: () => Realm;
  const game = openGame({
    rows: openRows(db),
    accounts: openAccounts(db),
    now: Date.now,
    natural: true,
    backup: async () => {},
    report: () => undefined,
    log: quiet,
    // realm gets its value only here, so openGame must have called this before anybody asks for
    // the realm.
    cities(surroundings) {
      ({ realm } = surroundings);
      return openCities(keeper, copies, surroundings);
    },
  });
  return {
    game,
    realm: () => realm(),
    /** One message from one side to the other, or a turn of the city. */
    step(way: number) {
      // An empty queue passes the step on: with 0.3 and nothing on its way down, a message goes
      // up, and with both queues empty the city takes a turn.
      if (way < 0.45 && down.length) thread.hear(down.shift()!);
      else if (way < 0.9 && up.length) hearMain(up.shift()!);
      else thread.takeTurn();
    },
    async finish() {
      // Three rounds of 1.1 seconds each fire the timers that are due, and each round empties both
      // queues before the city's turn.
      for (let quietSteps = 0; quietSteps < 3; quietSteps++) {
        vi.advanceTimersByTime(1100);
        while (down.length || up.length) {
          while (down.length) thread.hear(down.shift()!);
          while (up.length) hearMain(up.shift()!);
          // An answer may be sent only after a promise has run, so the queues are looked at again
          // after this.
          await settle();
        }
        thread.takeTurn();
      }
    },
  };
}

/** What follows from a step runs before the next one. */
const settle = () => new Promise((resolve) => setImmediate(resolve));

const soldiers = (rows: { soldiers?: { count: number } }[]) =>
  rows.reduce((sum, row) => sum + (row.soldiers?.count ?? 0), 0);

/** Counts everybody on both sides, as a process would that starts now; each stored copy must do. */
function count(): string[] {
  const table = (name: string) =>
    db
      .prepare<[string], string>('SELECT row FROM world_rows WHERE place = 1 AND list = ? ORDER BY id')
      .pluck()
      .all(name)
      .map((row) => JSON.parse(row));
  const me = table('commanders').find(({ account }) => account)?.id;
  // Soldiers out with an army are counted from the strategic side's rows, not from what the city
  // believes.
  const away = table('armies')
    .filter(({ player }) => player === me)
    .reduce((sum, { lent }) => sum + lent.count, 0);
  const parcels = table('parcels') as Parcel[];
  const copies = db.prepare('SELECT latest, good FROM city_worlds').get() as Record<string, Buffer | null> | undefined;
  return Object.values(copies ?? {}).flatMap((copy) => {
    if (!copy) return [];
    const p = (JSON.parse(unpack(copy)) as World).players[0]!;
    // Parcels up to the copy's number are already among its troops; counting them here would
    // double their soldiers.
    const coming = soldiers(parcels.filter(({ id }) => id > p.courier!.parcel));
    // With 10 of 28 soldiers marching, a copy holds 18 troops and 10 away: 18 + 0 + 10 = 28, and
    // 10 - 0 - 10 = 0 unknown. Once they travel home in a parcel, the same 10 move from away to
    // coming.
    return [`${p.troops + coming + away} soldiers, ${(p.worldAway ?? 0) - coming - away} unknown`];
  });
}

it(`keeps every soldier through ${TIMES} mishaps`, async () => {
  let seed = Number(process.env.SEED) || 7;
  // The same seed gives the same sequence of numbers from 0 up to but not including 1, so a
  // failing run can be repeated with SEED. Request ids draw from it too, so an extra call shifts
  // all that follows.
  const roll = () => (seed = (Math.imul(seed, 1664525) + 1013904223) >>> 0) / 2 ** 32;
  openAccounts(db).register('Ann', '-', null);
  const account = { ...openAccounts(db).find('Ann')!, generation: 1 };
  const visitor: Visitor = { account, token: '', address: '' };

  let life = launch();
  // Reads through life at each call, because a restart replaces the realm.
  const player = () => life.realm().common.seats[1]!.commanders[1]!;
  const stream = (n: number) => String(n).repeat(32);
  // Nobody waits for the answer, so orders overlap with later steps. A refusal is swallowed as a
  // normal outcome, and only successes are counted.
  const order = (fields: Record<string, unknown>) =>
    void life.game.order(visitor, { requestId: String(roll()), ...fields }).then(
      () => done.set(fields.action as string, (done.get(fields.action as string) ?? 0) + 1),
      () => {},
    );
  const look = (device: number, command?: object) =>
    void life.game
      .city(visitor, {
        player: player(),
        generation: 1,
        stream: stream(device),
        frame: 0,
        ...(command && { command, requestId: String(roll()) }),
      })
      .catch(() => {});
  const done = new Map<string, number>();

  order({ action: 'join', world: 1 });
  await life.finish();
  look(1);
  await life.finish();
  enter(life.realm().worlds[1]!, player(), 1, 1);
  edit(life.realm().common, 'seats', 1).fast = true;
  await life.finish();
  // A single line also means that only one copy of the city is stored at this point.
  expect(count()).toEqual(['28 soldiers, 0 unknown']);
  const land = landsOf(life.realm().worlds[1]!, 1)[0]!.id;

  const armies = () => Object.values(life.realm().worlds[1]!.armies).filter(({ player: id }) => id === player());
  /** What the strategic side shows, also while a copy of the city waits for its check. */
  const shown = () => {
    const world = life.realm().worlds[1]!;
    return armies().reduce((sum, { lent }) => sum + lent.count, freeSoldiers(world, world.commanders[player()]!));
  };
  const plan = ['balance', 'balance', 'balance'];
  // SQLite's running total of changed rows tells whether a step stored something, so the costly
  // count runs only then.
  const written = () => db.prepare('SELECT total_changes()').pluck().get() as number;
  let seen = 0;
  let mishaps = 0;
  // The loop ends by mishaps, not by steps; ordinary orders, deliveries and turns do not count
  // towards TIMES.
  for (let steps = 0; mishaps < TIMES; steps++) {
    const chance = roll();
    // A disk that refuses to write takes it again after a few steps.
    if (roll() < 0.1) db.pragma('query_only = 0');
    if (chance < 0.06) {
      const army = Math.floor(roll() * 4);
      // Army 3 has no entry, so one march in four or so goes out without heroes.
      const ids = ['nova bram', 'rex', 'mei'][army]?.split(' ');
      order({
        action: 'world.march',
        sector: land,
        count: 5 + Math.floor(roll() * 6),
        plan,
        squad: ids ? { army, ids } : null,
      });
    } else if (chance < 0.13) {
      const [army] = armies().filter(({ phase }) => phase !== 'return');
      if (army) order({ action: 'world.recall', id: army.id });
    } else if (chance < 0.16) look(1 + Math.floor(roll() * 2), { type: 'formation', army: Math.floor(roll() * 3) });
    else if (chance < 0.2) {
      look(1 + Math.floor(roll() * 2));
      mishaps++;
    } else if (chance < 0.24) {
      // SQLite refuses writes on this connection from now on, until a later step or a restart
      // lifts it.
      db.pragma('query_only = 1');
      mishaps++;
    } else if (chance < 0.27) {
      // The process ends; what it was about to do never happens.
      const now = Date.now();
      vi.clearAllTimers();
      // Clearing the timers must not move the clock, so the moment read before is set again and
      // the next life does not start in the past.
      vi.setSystemTime(now);
      db.pragma('query_only = 0');
      life = launch();
      mishaps++;
    } else if (chance < 0.4) vi.advanceTimersByTime(Math.floor(roll() * 3000));
    // Long enough for the city to fall asleep.
    else if (chance < 0.404) vi.advanceTimersByTime(400_000);
    else life.step(roll());
    await settle();
    expect(shown(), `step ${steps}`).toBe(28);
    const present = written();
    // Both stored copies may differ in age, yet each must give the same sum with the rows beside
    // it, since a restart may load either.
    if (present !== seen) expect([...new Set(count())], `step ${steps}`).toEqual(['28 soldiers, 0 unknown']);
    seen = present;
  }

  db.pragma('query_only = 0');
  await life.finish();
  // Armies already on their way back need no order; the rounds below give the others time to
  // arrive.
  for (const { id, phase } of armies()) if (phase !== 'return') order({ action: 'world.recall', id });
  for (let i = 0; i < 20; i++) {
    look(1);
    await life.finish();
  }
  expect(armies()).toEqual([]);
  // The city's own note must agree in the end, not just the sum on the strategic side.
  expect(life.realm().worlds[1]!.cities[player()]!.note.free).toBe(28);
  // Guards against a run that passes because hardly any soldiers left: 1000 mishaps need more than
  // 50 successful marches.
  expect(done.get('world.march')).toBeGreaterThan(TIMES / 20);
});
