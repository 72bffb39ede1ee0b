/*
 * Runs a real server on a temporary directory and sends it requests from two registered pages, one
 * of which is made an administrator straight in the database. The first test sends every order in
 * the table without the rights and compares the state before and after. The second sends most of
 * them with the rights and compares the journal with the orders that succeeded. Both share one
 * server and its data, so the second count holds only if the refused orders of the first left no
 * entry behind.
 */
import Database from 'better-sqlite3';
import type { FastifyInstance } from 'fastify';
import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, it } from 'vitest';
import { SUBJECTS } from '../../front/realm/subjects.ts';
import { startServer } from '../server.ts';
import { type Page, page, PASSWORD } from './fixture.ts';

let data: string;
let app: FastifyInstance;
let ada: Page;
let bob: Page;

beforeAll(async () => {
  data = mkdtempSync(join(tmpdir(), 'varrow-'));
  app = await startServer({
    port: 0,
    host: '127.0.0.1',
    data,
    threads: 1,
    log: 'silent',
    proxy: true,
    manualClock: true,
  });
  [ada, bob] = [page(app), page(app)];
  for (const [who, name] of [
    [ada, 'Ada'],
    [bob, 'Bob'],
  ] as const) {
    await who({ action: 'register', name, password: PASSWORD });
    await who({ action: 'join', world: 1 });
  }
  // A second connection to the server's own file sets the flag. It has to come after the loop
  // above, since the update would match no row before Ada has registered.
  const db = new Database(join(data, 'varrow.db'));
  db.exec(`UPDATE accounts SET admin = 1 WHERE name = 'Ada'`);
  db.close();
});
afterAll(async () => {
  await app.close();
  rmSync(data, { recursive: true });
});

/** Each with fields that would do for an administrator. */
const ORDERS: Record<string, object> = {
  adminFastTimers: { enabled: true },
  adminReset: { generation: 1, confirmation: 'RESET', confirmed: true },
  adminCancel: {},
  adminWorld: { name: 'Brumaire' },
  adminAdvance: { hours: 5 },
  adminInvite: {},
  adminRevokeInvites: {},
  adminInvites: { locked: true },
  adminBackup: {},
  adminAnnounce: { body: 'Ce soir' },
  adminBots: { world: 1, profile: 'casual', count: 3 },
  adminInfection: { world: 1, value: 90 },
  adminJump: { phase: 'vote' },
  adminAccess: { name: 'Ada', mode: 'block' },
  adminModerateDismiss: { id: 1 },
  adminModerateHide: { id: 1 },
  adminModerateMute: { id: 1 },
  adminConfig: { kind: 'economy', revision: 0, content: '{}' },
};

it('a player without rights can do nothing of it, by any request', async () => {
  // Collects the actions that the page's own tables mark as for administrators. The table above
  // may hold more than these, but a newly reserved action that is missing there fails the next
  // check.
  const reserved = SUBJECTS.flatMap(({ deskOrders = {} }) =>
    Object.entries(deskOrders).flatMap(([action, { admin }]) => (admin ? [action] : [])),
  );
  expect(Object.keys(ORDERS)).toEqual(expect.arrayContaining(reserved));
  const before = (await ada('/api/state')).body;
  for (const [action, fields] of Object.entries(ORDERS)) {
    // Bob is signed in and the fresh page is not, so both kinds of visitor are tried. The extra
    // `admin: true` shows that a claim in the request itself gives no rights.
    for (const who of [bob, page(app)]) {
      const { status, body } = await who({ action, ...fields, admin: true });
      expect([status >= 400, Object.keys(body)], action).toEqual([true, ['error']]);
    }
  }
  for (const address of ['/api/accounts?q=a', '/api/config?kind=war', '/api/config?kind=economy']) {
    expect((await bob(address)).body, address).toEqual({ error: 'Accès refusé' });
  }
  const { ops, reports, admin } = (await bob('/api/state')).body;
  expect([ops, reports, admin]).toEqual([undefined, undefined, false]);
  const after = (await ada('/api/state')).body;
  expect(after.ops.audit).toEqual(before.ops.audit);
  expect(after.worlds).toEqual(before.worlds);
  // The refusal of `adminBackup` has to come before any copying, so not even the directory may
  // exist.
  expect(readdirSync(data)).not.toContain('backups');
});

// Takes out four orders and puts only `adminAdvance` back, as the last key. `adminAccess` now aims
// at Bob, because an administrator's decision about their own account is refused. Of the 18 orders
// 15 are sent, and four of these must answer with an error, which leaves 11 that must succeed.
it('whatever an administrator does stands in the journal', async () => {
  // The clock moves last, since the worlds then catch up.
  const { adminReset, adminAdvance, adminCancel, adminJump, ...now } = ORDERS;
  const done: string[] = [];
  for (const [action, fields] of Object.entries({
    ...now,
    adminAccess: { name: 'Bob', mode: 'disconnect' },
    adminAdvance,
  })) {
    const { status, body } = await ada({ action, ...fields });
    // There is no message to judge, and no content in an empty text.
    if (/Moderate|Config/.test(action)) expect(body, action).toHaveProperty('error');
    else expect(status, action).toBe(200);
    if (status === 200) done.push(action);
  }
  const { ops, announcement } = (await ada('/api/state')).body;
  // One entry for each success: an order that recorded nothing, or recorded twice, would break the
  // equality.
  expect(ops.audit).toHaveLength(done.length);
  expect(announcement).toBe('Ce soir');
  // Bob's session was ended by the `disconnect` order, so his page is now answered as a
  // stranger's.
  expect((await bob('/api/state')).body).not.toHaveProperty('user');
});
