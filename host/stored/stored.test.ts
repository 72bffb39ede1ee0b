/**
 * What earlier versions stored must open in this one, with everything that people had built. When this fails, players would
 * lose it: mend the code, not the files beside this one.
 */
import type { FastifyInstance } from 'fastify';
import { createHash } from 'node:crypto';
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, describe, expect, it } from 'vitest';
import { migrate } from '../../classic/frontier/engine/migrate.ts';
import type { World } from '../../classic/frontier/ground/records.ts';
import { testPhone } from '../fixture.ts';
import { page, PASSWORD } from '../front/fixture.ts';
import { DATABASE } from '../store/backup.ts';
import { unpack } from '../store/packing.ts';
import { database, foundIn, recorded, startOn, unpackDays } from './fixture.ts';
import { inventory } from './inventory.ts';

/**
 * Checks that today's game may fail on what was stored, with the reason: only what players have built under other tables. A
 * field that entries lack is no reason; its feature gives it to them (the handbook tells how).
 */
const EXCUSED: Readonly<Record<string, string>> = {};

/** Works that were under way are done by now. */
function expectTown(me: { buildings: Record<string, number>; heroes: Record<string, number> }, built: string): void {
  // Buildings and heroes are merged just as the inventory does it, so the same ids meet.
  const levels: Record<string, number> = { ...me.buildings, ...me.heroes };
  const lost = built.split(', ').filter((entry) => {
    const [id, level] = entry.split(' ') as [string, string];
    // Written as a negation for the sake of what is missing: undefined compared with a number is
    // false either way, so a plain "less than" would let a lost building pass. A stored "wall 3"
    // is kept by level 3 or 4 and lost by 2 or none.
    return !(levels[id]! >= Number(level));
  });
  expect(lost).toEqual([]);
}

// The tests of one recording share a server and a folder and run in this order.
describe.each(recorded)('the days of %s', (name) => {
  const found = foundIn(name);
  let data: string;
  let app: FastifyInstance;
  beforeAll(async () => {
    // The folder is known before the server starts, so it can be removed even when the start
    // fails.
    data = unpackDays(name);
    app = await startOn(data);
  });
  afterAll(async () => {
    await app?.close();
    rmSync(data, { recursive: true });
  });

  it('keep commanders, purses, lands and armies', async () => {
    // Must come before anybody logs in, because it asks for exact equality, where the later tests
    // accept higher levels. The server has already opened the folder by now, so this also shows
    // that opening changed nothing.
    expect(inventory(join(data, DATABASE))).toEqual(found);
    expect((await app.inject('/healthz')).json()).toMatchObject({ status: 'ok' });
  });

  it('pass every check of today’s rules', () => {
    const copies = database(data, (db) =>
      ['city_worlds', 'campaigns'].flatMap(
        (table) => db.prepare(`SELECT coalesce(latest, good) FROM ${table}`).pluck().all() as Buffer[],
      ),
    );
    const failed = copies.flatMap((copy) => migrate(JSON.parse(unpack(copy)) as World).excused ?? []);
    // Only checks without an entry in the table of excuses count; while that is empty, each failed
    // one does.
    expect(failed.filter((check) => !Object.hasOwn(EXCUSED, check))).toEqual([]);
  });

  it('let everybody back into their city', async () => {
    for (const [player, { gold, city }] of Object.entries(found.players)) {
      const ask = page(app);
      const { body } = await ask({ action: 'login', name: player, password: PASSWORD });
      expect(body.player).toMatchObject({ name: player, gold });
      const payload = { player: body.player.id, generation: 1, stream: 'a'.repeat(32), frame: 0 };
      // The login before it gave both the session and the player's id that this request needs.
      expectTown((await ask({ action: '' }, { url: '/api/city', payload })).body.me, city);
    }
  });

  it('let the campaign go on in the middle of its season', async () => {
    const { port } = app.server.address() as { port: number };
    // The same text always gives the same key, so the phone comes back to a seat that was taken
    // when the days were recorded; with create off it cannot be given a new one.
    const key = createHash('sha256').update('recorded 0').digest('hex');
    const [[player, built]] = Object.entries(found.campaign) as [[string, string]];
    const phone = testPhone(port, { name: player, key, create: false });
    const { me } = await phone.until((shown) => shown.me);
    // Closed before the check, so that a failure leaves no open socket behind.
    phone.socket.close();
    expectTown(me, built);
    expect((await app.inject('/healthz')).json()).toMatchObject({ status: 'ok' });
  });

  it('keep the prices and the season that an administrator has written, and no other price', async () => {
    const ada = page(app);
    await ada({ action: 'login', name: 'Ada', password: PASSWORD });
    // The content is JSON text within a JSON answer, so it is parsed a second time.
    const written = async (kind: string) => JSON.parse((await ada(`/api/config?kind=${kind}`)).body.content);
    expect((await written('economy')).chests.rare.tickets).toBe(2);
    expect((await written('war')).chapters[0].title).toBe('La saison des veilleurs');
    // The highest id comes first and get takes one row, so this is the newest balance.
    const changes = database(data, (db) =>
      db.prepare(`SELECT row ->> 'changes' FROM world_rows WHERE list = 'balances' ORDER BY id DESC`).pluck().get(),
    );
    // Compares the whole object, so one more changed price would fail as surely as a missing one.
    expect(JSON.parse(String(changes))).toEqual({
      'chests.rare.tickets': 2,
      'stock.build.price': 33,
      'goods.food.amount': 120,
    });
  });
});
