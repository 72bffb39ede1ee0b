/**
 * Lets the people whose days were recorded last play on with this version, and keeps what it stores for the versions to
 * come. To be run once before a release that stores much that is new:
 *
 *     node --import tsx tools/record-days.ts 2027-06
 */
import { writeFileSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { brotliCompressSync, constants } from 'node:zlib';
import { setPresence } from '../classic/frontier/alliance/command-post/presence.ts';
import { migrate } from '../classic/frontier/engine/migrate.ts';
import { tick } from '../classic/frontier/engine/world-step.ts';
import type { World } from '../classic/frontier/ground/records.ts';
import { page, PASSWORD, type Page } from '../host/front/fixture.ts';
import { DATABASE } from '../host/store/backup.ts';
import { unpack } from '../host/store/packing.ts';
import { database, foundIn, recorded, SHELF, startOn, unpackDays } from '../host/stored/fixture.ts';
import { inventory } from '../host/stored/inventory.ts';
import { connected, play, supply } from './play/board.ts';
import { type Page as Shown, randomOrder } from './play/commander.ts';
import { dice } from './play/dice.ts';

const DAYS = 3;
const VISITS = 3;
const ORDERS = 15;
/** A whole answer counts as four requests, of which the server takes five each second from a player. */
const PAUSE = 800;
/** What would change who must be found there. */
const LEFT_OUT = /^join$|^social\.(leave|kick)$|^admin/;

const name = process.argv[2];
if (!name || recorded.includes(name))
  throw new Error('Under which new name? node --import tsx tools/record-days.ts 2027-06');

const data = unpackDays();
const app = await startOn(data);
const d = dice(Date.now());
const people = await Promise.all(
  Object.keys(foundIn(recorded.at(-1)!).players).map(async (player) => {
    const ask = page(app);
    await ask({ action: 'login', name: player, password: PASSWORD });
    return ask;
  }),
);

async function visit(ask: Page): Promise<void> {
  let shown = (await ask('/api/state')).body as Shown;
  for (let n = 0; n < ORDERS; n++) {
    const request = randomOrder(shown, d);
    if (LEFT_OUT.test(request.action)) continue;
    const { status, body } = await ask({ ...request });
    if (status === 200) shown = body;
    await sleep(PAUSE);
  }
}

for (let n = 0; n < DAYS * VISITS; n++) {
  await Promise.all(people.map(visit));
  await people[0]!({ action: 'adminAdvance', hours: 24 / VISITS });
  while ((await app.inject('/healthz')).json().worlds.behind) await sleep(50);
}
await app.close();

/** Longer than a side holds the crown before it reigns, play seconds. */
const REIGN = 300;
const MINUTES = 6;

/** The campaign's people end their season under a crown, and begin the next one: much is stored only then. */
function playOn(text: string): string {
  const w = migrate(JSON.parse(text) as World);
  setPresence(w, connected(w));
  w.left = REIGN;
  for (let season = 0; season < 2; season++) {
    for (const tile of w.tiles) if (tile.kind !== 'base') tile.owner = w.players[0]!.id;
    tick(w, REIGN);
  }
  for (let minute = 0; minute < MINUTES; minute++) {
    w.players.forEach(supply);
    play(w, d, 60);
  }
  return JSON.stringify(w);
}

const pack = (bytes: Buffer): Buffer =>
  brotliCompressSync(bytes, {
    params: { [constants.BROTLI_PARAM_LGWIN]: 24, [constants.BROTLI_PARAM_SIZE_HINT]: bytes.length },
  });

database(data, (db) => {
  db.pragma('journal_mode = DELETE');
  db.exec('DELETE FROM sessions; DELETE FROM answered_requests; DELETE FROM signals');
  for (const table of ['campaigns', 'city_worlds']) {
    const copies = db.prepare<[], { id: string; copy: Buffer }>(
      `SELECT id, coalesce(latest, good) AS copy FROM ${table}`,
    );
    const put = db.prepare(`UPDATE ${table} SET good = ?, latest = NULL WHERE id = ?`);
    for (const { id, copy } of copies.all()) {
      const text = unpack(copy);
      put.run(pack(Buffer.from(table === 'campaigns' ? playOn(text) : text)), id);
    }
  }
  db.exec('VACUUM');
});
const path = join(data, DATABASE);
writeFileSync(`${SHELF}${name}.json`, `${JSON.stringify(inventory(path), null, 2)}\n`);
writeFileSync(`${SHELF}${name}.db.br`, pack(readFileSync(path)));
rmSync(data, { recursive: true });
process.exit();
