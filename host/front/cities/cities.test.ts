/** The cities inside the main front, with the real server. */
import Database from 'better-sqlite3';
import type { FastifyInstance } from 'fastify';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import type { World } from '../../../classic/frontier/ground/records.ts';
import { startTestHost } from '../../../tools/bench/host.ts';
import { dice } from '../../../tools/play/dice.ts';
import { profile, testPhone } from '../../fixture.ts';
import { startServer } from '../../server.ts';
import { unpack } from '../../store/packing.ts';
import { page, PASSWORD, type Page } from '../fixture.ts';

let data: string;
let app: FastifyInstance | undefined;
beforeEach(() => {
  data = mkdtempSync(join(tmpdir(), 'varrow-'));
});
// The server has to be closed before its folder goes. The crash test closes it early and clears
// `app`, so nothing is closed twice here.
afterEach(async () => {
  await app?.close();
  app = undefined;
  rmSync(data, { recursive: true });
});

async function start(classicCities = false): Promise<FastifyInstance> {
  const settings = { port: 0, host: '127.0.0.1', data, threads: 1, log: 'silent', proxy: false, manualClock: false };
  app = await startServer({ ...settings, classicCities });
  return app;
}

/**
 * The work must be synchronous, because the connection closes as soon as it returns, also when it
 * throws.
 */
const database = <T>(work: (db: Database.Database) => T): T => {
  const db = new Database(join(data, 'varrow.db'));
  try {
    return work(db);
  } finally {
    db.close();
  }
};

/** A page of the city: it asks and orders as a frame does. */
function cityPage(ask: Page, player: number, stream = 'a') {
  // Number of the last frame this page got, sent along with the next request. An answer without a
  // frame, such as a refusal, sets it back to 0, which tells the city that the page needs a whole
  // frame again if it has shown any.
  let frame = 0;
  return async (more: object = {}) => {
    // A stream must be 32 hexadecimal digits, so `stream` has to be a single one. `more` comes
    // last and can replace any field, as the test with another generation does.
    const payload = { player, generation: 1, stream: stream.repeat(32), frame, ...more };
    const answer = await ask({ action: '' }, { url: '/api/city', payload });
    frame = answer.body.varrowFrame?.seq ?? 0;
    return answer;
  };
}

async function settle(host: FastifyInstance, name: string): Promise<{ ask: Page; player: number }> {
  const ask = page(host);
  await ask({ action: 'register', name, password: PASSWORD });
  const { body } = await ask({ action: 'join', world: 1 });
  return { ask, player: body.player.id };
}

it('plays a city over plain requests: its first one makes it, an order that comes twice counts once', async () => {
  const host = await start();
  const { ask, player } = await settle(host, 'Ann');
  const city = cityPage(ask, player);
  const first = (await city()).body;
  expect(first.varrowFrame.seq).toBe(1);
  expect(first).toMatchObject({ strategicGold: 100, me: { name: 'Ann', troops: 28, buildings: { hq: 1 } } });
  expect(first.me).not.toHaveProperty('courier');
  expect((await city()).body.varrowFrame.seq).toBe(2);

  // What it brings is known once the world has heard of the city.
  let amount = 0;
  await expect.poll(async () => (amount = (await city()).body.supplyAmount)).toBeGreaterThan(100);
  // Whoever collects twice by mistake gets the surplus once; food is bought once.
  const order = { command: { type: 'supply' }, requestId: 'b'.repeat(32) };
  // Both rounds carry the same `requestId`. The first pays 20 of the 100 gold; the second is known
  // as answered and buys nothing, but still gets a frame, so both show 80.
  for (let time = 0; time < 2; time++) expect((await city(order)).body.strategicGold).toBe(80);
  const { me } = (await cityPage(ask, player, 'c')()).body;
  // Rounding down leaves room for what else came in meanwhile. With an amount of 150, a gain of
  // 160 gives 1, while a surplus credited twice would give at least 2.
  for (const kind of ['food', 'metal']) expect(Math.floor((me[kind] - first.me[kind]) / amount)).toBe(1);

  const other = await settle(host, 'Bo');
  // Bo is logged in but names Ann's commander; the city is looked up by account, and the two must
  // match.
  expect((await cityPage(other.ask, player)()).body).toEqual({ error: expect.stringContaining('n’est pas la tienne') });
  expect((await city({ generation: 2 })).status).toBe(409);
  expect((await cityPage(page(host), player)()).status).toBe(401);
  // Every plain object inherits a property of this name, so a lookup of commands by type must not
  // mistake it for one.
  expect((await city({ command: { type: 'constructor' }, requestId: 'd' })).status).toBe(200);
  // Deeper than a message to a thread can be.
  const deep = '['.repeat(50_000) + ']'.repeat(50_000);
  const payload = `{"player":${player},"generation":1,"stream":"${'a'.repeat(32)}","command":${deep}}`;
  const headers = { 'content-type': 'application/json' };
  expect((await ask({}, { url: '/api/city', payload, headers })).status).toBe(400);
  const purchase = async (requestId: string) => (await city({ command: { type: 'supply' }, requestId })).body;
  // Each new id is a new purchase: four times 20 use up the 80 gold that are left, so the fifth
  // lacks all of its 20.
  for (const id of ['f', 'g', 'h', 'i']) await purchase(id);
  expect(await purchase('j')).toEqual({ error: 'Il te manque 20 or.' });
  expect((await ask('/api/state')).body.world).toMatchObject({ available: 28 });
});

it('lets a classic city come along once, by its private code', async () => {
  const host = await start(true);
  const { port } = host.server.address() as { port: number };
  const phone = testPhone(port, profile('Zoé', 'e'));
  const before = (await phone.until(({ me }) => me)).me;
  // Leaves soldiers in training while the city moves, so that the sum below can tell whether they
  // were lost on the way.
  phone.send({ type: 'train' });
  await phone.until(({ me }) => me.training);
  phone.socket.close();
  // The code counts as soon as the campaign is stored.
  await expect.poll(() => database((db) => db.prepare('SELECT good FROM campaigns').pluck().get())).toBeTruthy();

  const { ask, player } = await settle(host, 'Zoé');
  const city = cityPage(ask, player);
  expect((await city()).body).toEqual({ claimRequired: true });
  // This code has the right form but belongs to no seat, so it is the lookup that refuses it.
  expect((await city({ claim: 'f'.repeat(64) })).status).toBe(403);
  const { me } = (await city({ claim: 'e'.repeat(64) })).body;
  expect(me).toMatchObject({ id: before.id, name: 'Zoé' });
  // The soldiers in training come along, or are through with it by now.
  expect(me.troops + (me.training?.count ?? 0)).toBeGreaterThan(before.troops);

  const second = await settle(host, 'Bo');
  const other = cityPage(second.ask, second.player);
  // Ann's neighbour cannot use the code either: the claim above ended the classic seat in the same
  // transaction that stored the city here.
  expect((await other({ claim: 'e'.repeat(64) })).status).toBe(403);
  expect((await other({ start: true })).body.me.troops).toBe(28);
  // A new city closes the way to a claim.
  expect((await other({ claim: 'e'.repeat(64) })).body).not.toHaveProperty('claimRequired');
});

/** More of them now and then: CRASHES=100. A failure names its SEED. */
const CRASHES = Number(process.env.CRASHES) || 6;
/**
 * Zero counts as unset here, as it does for CRASHES.
 */
const SEED = Number(process.env.SEED) || Date.now() % 1e6;
/** The server falls before it has got this many requests. */
const LAST_REQUEST = 100;

it(`has the same soldiers on both sides after ${CRASHES} crashes at any moment`, async () => {
  const host = await start();
  const { ask, player } = await settle(host, 'Ann');
  await cityPage(ask, player)();
  const cookie = (await ask({ action: 'login', name: 'Ann', password: PASSWORD })).cookie!.split(';')[0]!;
  await app!.close();
  // From here on other processes serve the same folder; `afterEach` must not close this server
  // again.
  app = undefined;
  // A member of an alliance with lands, whose ways take two seconds.
  const land = database((db) => {
    // `json()` makes a JSON value of the text, so '1' is stored as a number and 'true' as a
    // boolean instead of strings.
    const set = db.prepare(
      'UPDATE world_rows SET row = json_set(row, ?, json(?)) WHERE place = ? AND list = ? AND id = ?',
    );
    set.run('$.alliance', '1', 1, 'commanders', player);
    set.run('$.fast', 'true', 0, 'seats', 1);
    return db
      .prepare(`SELECT id FROM world_rows WHERE place = 1 AND list = 'lands' AND row ->> 'owner' = 1`)
      .pluck()
      .get() as number;
  });

  const d = dice(SEED);
  let marches = 0;
  for (let crash = 0; crash < CRASHES; crash++) {
    const { host: child, url } = await startTestHost(data);
    // Listens before anything can kill the process, since `once` would miss an exit that has
    // already happened.
    const exit = once(child, 'exit');
    let ended = false;
    void exit.then(() => (ended = true));
    // Starts at 2 because request 1 is the `look` awaited on its own below, where a broken
    // connection would fail the test.
    const moment = { request: d.whole(2, LAST_REQUEST), ms: d.whole(0, 9) };
    let requests = 0;
    const send = async (path: string, body: object) => {
      // The delay runs from just before the request is sent, so the kill may strike before, while
      // or after the server handles it.
      if (++requests === moment.request) setTimeout(() => child.kill('SIGKILL'), moment.ms);
      const headers = { cookie, origin: url, 'content-type': 'application/json' };
      const response = await fetch(url + path, { method: 'POST', headers, body: JSON.stringify(body) });
      return response.json() as Promise<any>;
    };
    const order = (fields: object) => send('/api/action', { requestId: crypto.randomUUID(), ...fields });
    // Without a `requestId` the city gives each of these orders a fresh one, so none is taken for
    // a repetition.
    const look = () =>
      send('/api/city', { player, generation: 1, stream: 'a'.repeat(32), frame: 0, command: { type: 'train' } });
    const plan = ['balance', 'balance', 'balance'];
    // Sends soldiers out and calls them back without pause, so that a crash can catch them in
    // either direction. Only orders answered with a world count as marches.
    const roam = async () => {
      while (!ended) {
        const { world } = await order({ action: 'world.march', sector: land, count: 5, plan, squad: null });
        if (world) marches++;
        for (const { id, player: owner, phase } of world?.armies ?? [])
          if (owner === player && phase !== 'return') await order({ action: 'world.recall', id });
      }
    };
    const visit = async () => {
      while (!ended) await look();
    };
    await look();
    // Both loops usually end with a request that fails as the server dies, which is expected here
    // and must not fail the test.
    await Promise.allSettled([roam(), visit()]);
    // The copies are compared only once the process is gone and can write no more.
    await exit;
    const when = `SEED=${SEED}, crash ${crash + 1}, ${moment.ms} ms after request ${moment.request}`;
    expect(count(player), when).toEqual([]);
  }
  // Guards against a run that proves nothing because hardly anyone marched: 6 crashes need at
  // least 4 marches.
  expect(marches).toBeGreaterThan(CRASHES / 2);
});

/** Stored copies of the city that do not agree with the strategic side about who is away. */
function count(player: number): string[] {
  return database((db) => {
    const table = (name: string) =>
      db
        .prepare<[string], string>('SELECT row FROM world_rows WHERE place = 1 AND list = ?')
        .pluck()
        .all(name)
        .map((row) => JSON.parse(row));
    const sum = (numbers: number[]) => numbers.reduce((total, n) => total + n, 0);
    const away = sum(table('armies').flatMap((army) => (army.player === player ? army.lent.count : [])));
    // Both copies must agree with the strategic side, since a city may be loaded from either. The
    // test has one city, so the first row is the right one.
    const copies = db.prepare('SELECT latest, good FROM city_worlds').get() as Record<string, Buffer | null>;
    return Object.entries(copies).flatMap(([name, copy]) => {
      if (!copy) return [];
      const p = (JSON.parse(unpack(copy)) as World).players[0]!;
      // A copy still counts soldiers as lent while they are in a parcel it has not heard of. Say
      // 10 are lent and 5 come home in parcel 7: a copy that knows parcels up to 6 has 10, which
      // is 5 away and 5 coming; one that knows 7 has 5 and none coming.
      const coming = sum(
        table('parcels').flatMap(({ id, soldiers }) => (id > p.courier!.parcel ? (soldiers?.count ?? 0) : [])),
      );
      return (p.worldAway ?? 0) === away + coming
        ? []
        : [`${name}: ${p.worldAway} lent, ${away} away, ${coming} on the way`];
    });
  });
}
