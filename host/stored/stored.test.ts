/**
 * A week of play that an earlier version stored must open in this one, with everything that people had built. When this
 * fails, players would lose it: mend the code, not the files beside this one.
 */
import type { FastifyInstance } from 'fastify';
import { createHash } from 'node:crypto';
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { testPhone } from '../fixture.ts';
import { page, PASSWORD } from '../front/fixture.ts';
import { DATABASE } from '../store/backup.ts';
import { database, found, startOn, unpackWeek } from './fixture.ts';
import { inventory } from './inventory.ts';

let data: string;
let app: FastifyInstance;
beforeAll(async () => {
  data = unpackWeek();
  app = await startOn(data);
});
afterAll(async () => {
  await app?.close();
  rmSync(data, { recursive: true });
});

/** Works that were under way are done by now. */
function expectTown(me: { buildings: Record<string, number>; heroes: Record<string, number> }, recorded: string): void {
  const levels: Record<string, number> = { ...me.buildings, ...me.heroes };
  const lost = recorded.split(', ').filter((entry) => {
    const [id, level] = entry.split(' ') as [string, string];
    return !(levels[id]! >= Number(level));
  });
  expect(lost).toEqual([]);
}

it('keeps commanders, purses, lands and armies', async () => {
  expect(inventory(join(data, DATABASE))).toEqual(found);
  expect((await app.inject('/healthz')).json()).toMatchObject({ status: 'ok' });
});

it('lets everybody back into their city', async () => {
  for (const [name, { gold, city }] of Object.entries(found.players)) {
    const ask = page(app);
    const { player } = (await ask({ action: 'login', name, password: PASSWORD })).body;
    expect(player).toMatchObject({ name, gold });
    const payload = { player: player.id, generation: 1, stream: 'a'.repeat(32), frame: 0 };
    const { body } = await ask({ action: '' }, { url: '/api/city', payload });
    expectTown(body.me, city);
  }
});

it('plays the campaign on, in the middle of its season', async () => {
  const { port } = app.server.address() as { port: number };
  const key = createHash('sha256').update('recorded 0').digest('hex');
  const phone = testPhone(port, { name: 'Élodie', key, create: false });
  const { me, season } = await phone.until((shown) => shown.me);
  phone.socket.close();
  expect(season).toBe(4);
  expectTown(me, found.campaign['Élodie']);
  expect((await app.inject('/healthz')).json()).toMatchObject({ status: 'ok' });
});

it('shows the prices and the season that an administrator has written', async () => {
  const ada = page(app);
  await ada({ action: 'login', name: 'Ada', password: PASSWORD });
  const written = async (kind: string) => JSON.parse((await ada(`/api/config?kind=${kind}`)).body.content);
  const { stock, chests, goods } = await written('economy');
  const whistle = stock.find(({ id }: { id: string }) => id === 'build');
  expect([whistle.price, chests.rare.tickets, goods[0].amount]).toEqual([33, 2, 120]);
  expect((await written('war')).chapters[0].title).toBe('La saison des veilleurs');

  // All other prices follow the game's own from now on.
  const changes = database(data, (db) =>
    db.prepare(`SELECT row ->> 'changes' FROM world_rows WHERE list = 'balances'`).pluck().get(),
  );
  expect(JSON.parse(String(changes))).toEqual({
    'chests.rare.tickets': 2,
    'stock.build.price': 33,
    'goods.food.amount': 120,
  });
});
