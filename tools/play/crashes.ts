/**
 * Kills the game's server again and again while both fronts are played at random. After each start it must be well, and
 * whatever it had answered to a player must still be there: an order of the strategic world at once, a city's or a
 * campaign's after a second.
 */
import Database from 'better-sqlite3';
import { once } from 'node:events';
import { cpSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import type { World } from '../../classic/frontier/ground/records.ts';
import { HOUR } from '../../front/realm/clock.ts';
import { testEnv } from '../../front/realm/fixture.ts';
import { openRealm, takeChanges } from '../../front/realm/realm.ts';
import type { ActionRequest } from '../../front/snapshot.ts';
import { profile, testPhone } from '../../host/fixture.ts';
import { openRows } from '../../host/front/rows.ts';
import { openDatabase } from '../../host/store/database.ts';
import { unpack } from '../../host/store/packing.ts';
import { startTestHost } from '../bench/host.ts';
import { type Page, randomOrder } from './commander.ts';
import { type Dice, dice } from './dice.ts';
import { flaws } from './season.ts';

interface Crashes {
  /** Orders answered on the strategic side, in cities and in campaigns. */
  answered: [number, number, number];
  faults: string[];
}

const PASSWORD = 'un mot de passe';
/** A city's orders are stored within this time, ms. */
const STORED = 1000;
/** Nobody is waited for longer than this, ms. */
const ENTRY = 60_000;
const PULSE = 50;
/** Where a headquarters can stand; its place says which order was the last. */
const SPOTS = [4, 22];

/** What only ever grows about a commander. */
const standOf = ({ player, economy, brief, world }: Page): Record<string, number> => ({
  merit: player.merit,
  sorties: economy.total,
  experience: economy.commandXP,
  inventory: economy.supplies!.revision,
  spent: economy.spent,
  briefing: Number(brief.revision),
  explored: world.field.explored.length,
});

/** A city's moves of its headquarters, with the moment of each answer. */
interface Moves {
  /** Answered ones, the newest last. */
  done: { x: number; at: number }[];
  /** Sent since then, but not answered: each may have happened or not. */
  open: number[];
  /** What was answered a second before this had to outlast the crash; a server may fall again before it is asked. */
  crash: number | null;
}
const moves = (done: Moves['done'] = []): Moves => ({ done, open: [], crash: null });

function answered(own: Moves, x: number): void {
  own.done.push({ x, at: Date.now() });
  own.open = [];
}

/** What is wrong with the headquarters' place after a crash; nothing when only the last second is lost. */
function lost({ done, open, crash }: Moves, x: number | undefined): string {
  if (!crash) return '';
  const last = done.findLastIndex(({ at }) => at < crash - STORED);
  if (last < 0 || open.includes(x!) || done.slice(last).some((move) => move.x === x)) return '';
  const told = done.slice(last).map((move) => `${move.x} for ${crash - move.at} ms`);
  return `the city stands at ${x}, not at ${told.join(', ')}`;
}

interface Person {
  name: string;
  cookie: string;
  /** By city: whoever goes to another world is another commander there. */
  stands: Map<string, Record<string, number>>;
  /** The order that was not answered before the crash. */
  open: (ActionRequest & { requestId: string }) | null;
  cities: Map<string, Moves>;
}

const cityOf = ({ player: { id, world } }: Page): string => `${world}.${id}`;

function movesIn({ cities }: Person, page: Page): Moves {
  const city = cityOf(page);
  if (!cities.has(city)) cities.set(city, moves());
  return cities.get(city)!;
}

export async function playCrashes(times = 30, seed = 1, people = 12, tell?: (line: string) => void): Promise<Crashes> {
  const d = dice(seed * 99_991);
  const data = mkdtempSync(join(tmpdir(), 'crashes-'));
  const result: Crashes = { answered: [0, 0, 0], faults: [] };
  const fault = (text: string): void => {
    result.faults.push(text);
    tell?.(`FAULT ${text}`);
  };
  const persons = Array.from({ length: people }, (_, i): Person => {
    return {
      name: `Maud ${'abcdefghijklmnopqrstuvwxyz'[i]}`,
      cookie: '',
      stands: new Map(),
      open: null,
      cities: new Map(),
    };
  });
  const phones = Array.from({ length: 8 }, (_, i) => ({ code: i.toString(16), moves: moves() }));
  /** Who is in since the last start. */
  let inside = 0;
  /** How late timers were in this life, ms: a busy machine lets the server wait as long. */
  let late = 0;
  let beat = 0;
  const pulse = setInterval(() => {
    const now = performance.now();
    late = Math.max(late, now - beat - PULSE);
    beat = now;
  }, PULSE);

  try {
    for (let crash = 0; crash <= times; crash++) {
      const { host, port } = await startTestHost(data);
      const url = `http://127.0.0.1:${port}`;
      const exit = once(host, 'exit');
      let over = false;
      let killed = false;
      inside = 0;
      late = 0;
      beat = performance.now();
      void exit.then(() => (over = true));

      const ask = async (person: Person, path: string, body?: object): Promise<any> => {
        const headers = { cookie: person.cookie, origin: url, 'content-type': 'application/json' };
        const answer = await fetch(url + path, body && { method: 'POST', headers, body: JSON.stringify(body) }).catch(
          () => null,
        );
        return answer;
      };
      const get = async (person: Person): Promise<Page> =>
        (await fetch(`${url}/api/state`, { headers: { cookie: person.cookie } })).json() as Promise<Page>;

      const health = (await (await fetch(`${url}/healthz`)).json()) as { status: string };
      if (health.status !== 'ok') fault(`start ${crash}: ${JSON.stringify(health)}`);

      /** Sends an order; null when the server fell before its answer. */
      async function order(person: Person, fields: ActionRequest & { requestId: string }): Promise<Page | null> {
        person.open = fields;
        const answer = await ask(person, '/api/action', fields);
        const text = answer && (await answer.text().catch(() => null));
        if (text === null) return null;
        person.open = null;
        person.cookie = answer.headers.get('set-cookie')?.split(';')[0] ?? person.cookie;
        const page = JSON.parse(text) as Page;
        if (answer.status >= 500) fault(`${fields.action}: ${answer.status} ${text.slice(0, 200)}`);
        if (answer.status !== 200) return null;
        result.answered[0]++;
        if (page.player) person.stands.set(cityOf(page), standOf(page));
        return page;
      }

      async function city(person: Person, player: number, generation: number, command?: object): Promise<any> {
        const stream = (person.name.charCodeAt(5) % 16).toString(16).repeat(32);
        const body = { player, generation, stream, frame: 0, start: true, command, requestId: crypto.randomUUID() };
        const answer = await ask(person, '/api/city', body);
        const text = answer && (await answer.text().catch(() => null));
        return answer?.status === 200 && text ? JSON.parse(text) : null;
      }

      /** What the server told before the crash must still be so, and what it had not answered happens once at most. */
      async function compare(person: Person): Promise<void> {
        let page = await get(person);
        if (!page.player) return fault(`${person.name} is signed out: ${JSON.stringify(page).slice(0, 200)}`);
        const now = standOf(page);
        for (const [name, value] of Object.entries(person.stands.get(cityOf(page)) ?? {}))
          if (now[name]! < value) fault(`crash ${crash}, ${person.name}: ${name} ${value} became ${now[name]}`);
        if (person.open) {
          const { action } = person.open;
          const stands = new Map(person.stands);
          await order(person, person.open);
          // The order may have led to another world.
          page = await get(person);
          const after = standOf(page);
          const before = stands.get(cityOf(page)) ?? after;
          for (const name of ['sorties', 'inventory', 'explored', 'briefing'])
            if (after[name]! > before[name]! + 1) fault(`crash ${crash}, ${person.name}: ${action} happened twice`);
        }
        const home = await city(person, page.player.id, page.generation);
        const x = home?.me.layout.hq?.x;
        const flaw = home && lost(movesIn(person, page), x);
        if (flaw) fault(`crash ${crash}, ${person.name}: ${flaw}`);
        if (home) person.cities.set(cityOf(page), moves([{ x, at: 0 }]));
      }

      async function play(person: Person, own: Dice): Promise<void> {
        if (!person.cookie) {
          await order(person, { action: 'register', name: person.name, password: PASSWORD, requestId: '' });
          await order(person, { action: 'join', world: 1 + own.whole(0, 1), requestId: '' });
        } else await compare(person);
        inside++;
        let page = over ? null : await get(person).catch(() => null);
        while (!over && page?.player) {
          const { player, generation } = page;
          if (own.chance(0.3)) {
            const x = own.pick(SPOTS);
            const town = movesIn(person, page);
            town.open.push(x);
            const home = await city(person, player.id, generation, { type: 'place', id: 'hq', x, y: 4 });
            // The server fell, or has no time for an answer.
            if (home?.me.layout.hq?.x !== x) continue;
            answered(town, x);
            result.answered[1]++;
            await city(person, player.id, generation, { type: own.pick(['train', 'daily', 'supply']) });
          }
          page = (await order(person, { ...randomOrder(page, own), requestId: crypto.randomUUID() })) ?? page;
          await sleep(own.whole(20, 200));
        }
      }

      async function march(phone: (typeof phones)[number], own: Dice): Promise<void> {
        const link = testPhone(port, profile(`Ann ${phone.code}`, phone.code));
        const { me } = await Promise.race([link.until((v) => v.me), exit.then(() => ({ me: null }))]);
        if (!me) return;
        const at = me.layout.hq?.x;
        const flaw = lost(phone.moves, at);
        if (flaw) fault(`crash ${crash}, phone ${phone.code}: ${flaw}`);
        phone.moves = moves(at === undefined ? [] : [{ x: at, at: 0 }]);
        inside++;
        while (!over) {
          const x = SPOTS.find((spot) => spot !== phone.moves.done.at(-1)?.x)!;
          phone.moves.open.push(x);
          link.send({ type: 'place', id: 'hq', x, y: 4 });
          const shown = await Promise.race([
            link.until((v) => v.me.layout.hq?.x === x),
            exit.then(() => null),
            sleep(5000).then(() => null),
          ]);
          if (!shown) continue;
          answered(phone.moves, x);
          result.answered[2]++;
          await sleep(own.whole(50, 800));
        }
        link.socket.terminate();
      }

      const all = [
        ...persons.map((person, i) => play(person, dice(seed * 1e6 + crash * 100 + i + 1))),
        ...phones.map((phone, i) => march(phone, dice(seed * 1e6 + crash * 100 + 50 + i))),
      ];
      const everybody = Promise.all(
        // Whoever waited for an answer when the server was killed breaks off, and that is no fault.
        all.map((one) => one.catch((error: Error) => void (killed || fault(`crash ${crash}: ${error.stack}`)))),
      );
      // Now and then it falls while everybody still comes in.
      const hurried = crash > 0 && d.chance(0.2);
      for (let waited = 0; !hurried && inside < all.length && waited < ENTRY; waited += 100) await sleep(100);
      await sleep(d.whole(200, 5000));
      for (const own of [
        ...persons.flatMap(({ cities }) => [...cities.values()]),
        ...phones.map((phone) => phone.moves),
      ])
        own.crash ??= Date.now() - late;
      if (over) fault(`crash ${crash}: the server fell by itself`);
      killed = true;
      host.kill('SIGKILL');
      await exit;
      await everybody;
      for (const flaw of inspect(data)) fault(`crash ${crash}: ${flaw}`);
      if (d.chance(0.2)) sleepLong(data, d.whole(1, 48));
      tell?.(`crash ${crash + 1}: ${result.answered.join(', ')} orders answered, ${result.faults.length} faults`);
    }
  } finally {
    clearInterval(pulse);
    if (!result.faults.length) rmSync(data, { recursive: true });
    else tell?.(`The store is kept in ${data}.`);
  }
  return result;
}

interface Stored {
  player: number;
  commander: number;
  lent: { count: number };
  soldiers?: { count: number };
  id: number;
}

/** Soldiers that a city and the strategic world do not count alike, and whatever was set aside. */
function count(db: Database.Database): string[] {
  const rows = (place: number, list: string): Stored[] =>
    db
      .prepare<[number, string], string>('SELECT row FROM world_rows WHERE place = ? AND list = ?')
      .pluck()
      .all(place, list)
      .map((row) => JSON.parse(row) as Stored);
  const found = db
    .prepare<[], { why: string; list: string }>('SELECT why, list FROM damaged_rows')
    .all()
    .map(({ why, list }) => `a damaged row of ${list}: ${why}`);
  for (const table of ['faulty_cities', 'faulty_copies'])
    for (const { fault } of db.prepare<[], { fault: string }>(`SELECT fault FROM ${table}`).all())
      found.push(`${table}: ${fault}`);
  const copies = db.prepare<[], { id: string; good: Buffer | null; latest: Buffer | null }>(
    'SELECT id, good, latest FROM city_worlds',
  );
  for (const { id, good, latest } of copies.all()) {
    const [, place, player] = id.split('.').map(Number) as [number, number, number];
    const sum = (numbers: number[]): number => numbers.reduce((total, n) => total + n, 0);
    const away = sum(
      [...rows(place, 'armies'), ...rows(place, 'reserves')].flatMap((row) =>
        row.player === player ? row.lent.count : [],
      ),
    );
    for (const copy of [good, latest]) {
      if (!copy) continue;
      const [p] = (JSON.parse(unpack(copy)) as World).players;
      const coming = sum(
        rows(place, 'parcels').flatMap((row) =>
          row.commander === player && row.id > (p!.courier?.parcel ?? 0) ? (row.soldiers?.count ?? 0) : [],
        ),
      );
      if ((p!.worldAway ?? 0) !== away + coming)
        found.push(`city ${id}: ${p!.worldAway} lent, ${away} away, ${coming} on the way`);
    }
  }
  return found;
}

/** Opens the strategic worlds as the next start will: they must be whole and sound. */
function open(db: Database.Database): string[] {
  const { realm, aside } = openRealm(openRows(db).all(), testEnv());
  return [
    ...aside.map(({ table, id, why }) => `${table} ${id} would be set aside: ${why}`),
    ...takeChanges(realm).map(({ table, id, row }) => `${table} ${id} had to be mended: ${row}`),
    ...flaws(realm),
  ];
}

/** Looks at a copy of the store, so that the next server finds it as the last one left it. */
function inspect(data: string): string[] {
  const copy = mkdtempSync(join(tmpdir(), 'crashed-'));
  cpSync(data, copy, { recursive: true });
  const db = new Database(join(copy, 'varrow.db'));
  try {
    return [...count(db), ...open(db)];
  } finally {
    db.close();
    rmSync(copy, { recursive: true });
  }
}

/** The server was off for some hours: the next one has to make up for them, and may fall while it does. */
function sleepLong(data: string, hours: number): void {
  const { db, close } = openDatabase(data);
  db.prepare(
    `UPDATE world_rows SET row = json_set(row, '$.offset', (row ->> 'offset') + ?) WHERE place = 0 AND list = 'game'`,
  ).run(hours * HOUR);
  close();
}
