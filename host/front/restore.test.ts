/*
 * Damages one row of a recorded game, starts the server without it and then calls `restore` twice,
 * first while the row is still unreadable and again once it is mended. Server and `restore` work
 * in turn on one unpacked folder, so the app is closed before each `restore`. The inventory of the
 * recording is the measure: it must be whole again after the return and unchanged by a further
 * start.
 */
import { rmSync } from 'node:fs';
import { join } from 'node:path';
import { expect, it } from 'vitest';
import { DATABASE } from '../store/backup.ts';
import { database, foundIn, recorded, startOn, unpackDays } from '../stored/fixture.ts';
import { inventory } from '../stored/inventory.ts';
import { page, PASSWORD } from './fixture.ts';
import { restore } from './restore.ts';

it('sets a damaged commander aside with everything of theirs, and brings all of it back once it can be read', async () => {
  const found = foundIn(recorded[0]!);
  const data = unpackDays(recorded[0]);
  const inStore = (sql: string) => database(data, (db) => db.prepare(sql).run());
  const said: string[] = [];
  // Questions and spoken lines go into the same list, so their order can be checked: the question,
  // then the backup, then the return.
  const come = (former: boolean) =>
    restore(
      data,
      async (...rows) => {
        said.push(rows.join(' or '));
        return former;
      },
      (line) => said.push(line),
    );
  // Ada leads an alliance and has armies in the world.
  inStore(`UPDATE world_rows SET row = '?' || row WHERE place = 1 AND list = 'commanders' AND id = 61`);
  let app = await startOn(data);
  expect((await app.inject('/healthz')).json()).toMatchObject({ status: 'troubled', faulty: 1 });
  const { Ada: _ada, ...others } = found.players;
  expect(Object.keys(inventory(join(data, DATABASE)).players)).toEqual(Object.keys(others));
  const ada = page(app);
  await ada({ action: 'login', name: 'Ada', password: PASSWORD });
  const anew = (await ada({ action: 'join', world: 1 })).body.player;
  expect(anew.gold).toBeLessThan(found.players.Ada.gold);
  await app.close();

  await come(true);
  expect(said.at(-1)).toMatch('commanders 61 of world 1 still cannot be read (unreadable text)');
  // The start has moved the row to `damaged_rows`, so it is mended there. SQL counts characters
  // from 1, and `substr(row, 2)` drops just the added '?'.
  inStore(`UPDATE damaged_rows SET row = substr(row, 2) WHERE why = 'unreadable text'`);
  await come(true);
  expect(said.slice(-3)).toEqual([
    expect.stringMatching(`"id":61,.* or .*"id":${anew.id},`),
    expect.stringContaining('backups'),
    'commanders 61 of world 1 is back.',
  ]);
  expect(inventory(join(data, DATABASE))).toEqual(found);

  app = await startOn(data);
  expect(inventory(join(data, DATABASE))).toEqual(found);
  expect((await app.inject('/healthz')).json()).toMatchObject({ status: 'ok' });
  await app.close();
  rmSync(data, { recursive: true });
});
