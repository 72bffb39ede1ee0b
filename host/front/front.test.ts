/*
 * Runs the start page's server against a real SQLite file in a fresh temporary directory and
 * checks what a browser would see. Most tests send injected requests through page, which keeps a
 * cookie per device, while the crash test talks over the network to a server in a child process.
 * The directory outlives a stop and a new start within one test, so restarts find the same
 * accounts and worlds. A second connection to the same file lets a test inspect or alter what the
 * server stored. A test that starts a server twice must stop the first one in between.
 */
import Database from 'better-sqlite3';
import type { FastifyInstance } from 'fastify';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { SUBJECTS } from '../../front/realm/subjects.ts';
import { DAY } from '../../shared/milliseconds.ts';
import { startTestHost } from '../../tools/bench/host.ts';
import { startServer } from '../server.ts';
import { openAccounts } from './accounts.ts';
import { page, type Page, PASSWORD } from './fixture.ts';

let data: string;
let app: FastifyInstance | undefined;

beforeEach(() => {
  data = mkdtempSync(join(tmpdir(), 'varrow-'));
});
// The server closes before its directory goes, since it works on the database file inside. The
// crash test never sets app, and stop does nothing then.
afterEach(async () => {
  await stop();
  rmSync(data, { recursive: true });
});

/**
 * Puts the new server in app, the one place the cleanup looks. Starting again without stop would
 * lose the earlier server and leave it open.
 */
async function start(): Promise<FastifyInstance> {
  app = await startServer({
    port: 0,
    host: '127.0.0.1',
    data,
    threads: 1,
    log: 'silent',
    proxy: true,
    manualClock: false,
  });
  return app;
}
async function stop(): Promise<void> {
  await app?.close();
  app = undefined;
}

/**
 * Hands a short-lived connection to read and closes it even when read throws. The callback must
 * finish synchronously and return plain values: a promise or a prepared statement would outlive
 * the connection.
 */
const database = <T>(read: (db: Database.Database) => T): T => {
  const db = new Database(join(data, 'varrow.db'));
  try {
    return read(db);
  } finally {
    db.close();
  }
};

it('lets a stranger in, back in from another device, and in again without the password', async () => {
  const host = await start();
  const phone = page(host);
  expect((await phone('/api/state')).body).not.toHaveProperty('user');
  // The spaces around the name go and those within shrink to one, so ' Ann   Ségur ' becomes 'Ann
  // Ségur'.
  const first = await phone({ action: 'register', name: ' Ann   Ségur ', password: PASSWORD });
  expect(first.body).toMatchObject({ user: 'Ann Ségur', admin: false, profile: { avatar: 1 } });
  // The token has 43 characters, as many as 32 bytes take in base64url without padding. The
  // pattern ends at Max-Age, so over plain http there must be no Secure after it.
  expect(first.cookie).toMatch(/^varrow=[\w-]{43}; Path=\/api; HttpOnly; SameSite=Strict; Max-Age=\d+$/);
  expect((await phone({ action: 'join', world: '1' })).body.player).toMatchObject({ world: 1, name: 'Ann Ségur' });

  const computer = page(host);
  // The name in capitals must find the same account. The whole record, request id included, is
  // sent again after the recovery, when it must fail.
  const login = { action: 'login', name: 'ANN SÉGUR', password: PASSWORD, requestId: 'b' };
  const secure = await computer(login, { headers: { 'x-forwarded-proto': 'https' } });
  expect(secure.cookie).toMatch(/; Secure$/);
  // Ends the phone's session but not the one that asks: the computer goes on to order a recovery
  // code with the same cookie.
  await computer({ action: 'logoutOther' });
  expect((await phone('/api/state')).body).not.toHaveProperty('user');
  const { recoveryCode } = (await computer({ action: 'recoveryCode', password: PASSWORD })).body;
  // The code stands in the answer to its own order and must not come back with a later state.
  expect((await computer('/api/state')).body).not.toHaveProperty('recoveryCode');

  // Whoever learnt the old password is out once the account is recovered.
  const recovered = { action: 'recover', name: 'ann ségur', password: 'un autre mot' };
  expect((await phone({ ...recovered, code: 'K7QF-K7QF-K7QF-K7QF-K7QF' })).status).toBe(403);
  // People retype a code in small letters and with spaces for hyphens, and it must still fit. The
  // request id is what lets the repeats below be known as one request.
  const typed = { ...recovered, code: recoveryCode.toLowerCase().replaceAll('-', ' '), requestId: 'a' };
  const tablet = page(host);
  const { body } = await tablet(typed);
  expect(body.user).toBe('Ann Ségur');
  // The first answer was lost on its way, perhaps after its cookie, and the page asks again.
  for (const again of [await tablet(typed), await phone(typed, { headers: { cookie: '' } })])
    expect(again.body).toMatchObject({ user: 'Ann Ségur', recoveryCode: body.recoveryCode });
  // The computer came in with the old password, so the recovery has ended its session too.
  expect((await computer('/api/state')).body).not.toHaveProperty('user');
  // The id 'b' once belonged to a login that succeeded. Repeating it must not bring that success
  // back now that the password is another.
  expect((await computer(login)).body).toEqual({ error: 'Nom ou mot de passe incorrect.' });
  // In the meantime somebody else came in beside it.
  await tablet({ action: 'register', name: 'Bob', password: PASSWORD });
  // The tablet now carries Bob's cookie, yet the repeated recovery must answer as Ann, with the
  // code it gave the first time and not a newer one.
  expect((await tablet(typed)).body).toMatchObject({ user: 'Ann Ségur', recoveryCode: body.recoveryCode });

  await phone({ action: 'logout' });
  expect((await phone('/api/state')).body).not.toHaveProperty('user');
  const everything = database((db) =>
    JSON.stringify([db.prepare('SELECT * FROM accounts').all(), db.prepare('SELECT hex(digest) FROM sessions').all()]),
  );
  // 'varrow=' takes 7 characters and the token 43, so slice(7, 50) cuts out exactly the token.
  for (const secret of [PASSWORD, 'un autre mot', recoveryCode, first.cookie!.slice(7, 50)])
    expect(everything).not.toContain(secret);
});

it('refuses names and passwords that will not do, and guesses without end', async () => {
  const host = await start();
  // A commander who is in world 2 before anybody registers. The name is read from the database, so
  // the test holds whatever names the world was given.
  const simulated = database((db) =>
    db.prepare(`SELECT row ->> 'name' FROM world_rows WHERE list = 'commanders' AND place = 2`).pluck().get(),
  ) as string;
  // 'Straße' in capitals is 'STRASSE'. Lowering both gives 'straße' and 'strasse', so a comparison
  // by small letters alone would let the second one in.
  await page(host)({ action: 'register', name: 'Straße', password: PASSWORD });
  // Each case misses by one rule. The zero-width space and the NUL do not count, which leaves one
  // letter where two are needed; 25 is one above the limit; '12 34' is long enough but has no
  // letter. The object with length 20 would pass a check that looked at length alone, so the type
  // has to be checked as well.
  for (const [name, password, text] of [
    ['STRASSE', PASSWORD, 'déjà pris'],
    [simulated.toUpperCase(), PASSWORD, 'déjà pris'],
    ['\u200bA\u0000', PASSWORD, '2 à 24 caractères'],
    ['x'.repeat(25), PASSWORD, '2 à 24 caractères'],
    ['12 34', PASSWORD, 'au moins une lettre'],
    ['Bob', 'court', '10 à 128 caractères'],
    ['Bob', { length: 20 }, '10 à 128 caractères'],
  ] as const)
    expect([name, (await page(host)({ action: 'register', name, password })).body.error]).toEqual([
      name,
      expect.stringContaining(text),
    ]);

  const guess = { action: 'login', name: 'Straße', password: 'deviné deviné' };
  // Both addresses used below follow the same 1.1.1.1. A client can write the front of this header
  // itself, so a limit counted by that part would also refuse the login from 3.3.3.3.
  const from = (address: string) => ({ headers: { 'x-forwarded-for': `1.1.1.1, ${address}` } });
  // Fifteen guesses leave together and 5 are refused, so 10 get as far as the password. A count
  // raised only after a password had been checked would let more through, as all would have
  // started by then.
  const guesses = await Promise.all(Array.from({ length: 15 }, () => page(host)(guess, from('2.2.2.2'))));
  expect(guesses.filter(({ status }) => status === 429)).toHaveLength(5);
  // The right password still opens from elsewhere.
  expect((await page(host)({ ...guess, password: PASSWORD }, from('3.3.3.3'))).status).toBe(200);
});

it('lets whoever is signed in play on beside a crowd of strangers and a neighbour who asks without end', async () => {
  const host = await start();
  const headers = { 'x-forwarded-for': '2.2.2.2' };
  const [ann, eve] = [page(host), page(host)];
  for (const [who, name] of [
    [ann, 'Ann'],
    [eve, 'Eve'],
  ] as const)
    await who({ action: 'register', name, password: PASSWORD });
  // Asks 1500 times at once from the shared address and makes sure the limit was really reached.
  // Without a 429 here, Ann's answer at the end would prove nothing.
  const flood = async (who: Page) => {
    const answers = await Promise.all(Array.from({ length: 1500 }, () => who('/api/ranks', { headers })));
    expect(answers.map(({ status }) => status)).toContain(429);
  };
  // First somebody without an account uses up what strangers may ask, then a signed-in neighbour
  // does the same. Ann shares the address with both and must pay for neither.
  await flood(page(host));
  await flood(eve);
  expect((await ann('/api/state', { headers })).status).toBe(200);
});

it('refuses nobody who plays beside forty neighbours who ask all they may', async () => {
  const host = await start();
  // The 41 sessions are written straight into the file, without a request to the server. The first
  // token is the calm player's, the other forty are the greedy ones.
  const [calm = '', ...greedy] = database((db) => {
    const accounts = openAccounts(db);
    return Array.from({ length: 41 }, (_, i) => accounts.open(accounts.register(`Élève ${i}`, '#', null)!.id, 1));
  });
  const ask = (token: string, times: number) =>
    Array.from({ length: times }, () =>
      host.inject({
        method: 'POST',
        url: '/api/city',
        headers: { host: 'game', origin: 'http://game', cookie: `varrow=${token}`, 'x-forwarded-for': '2.2.2.2' },
        payload: {},
      }),
    );
  const refused = (answers: { statusCode: number }[]) => answers.filter(({ statusCode }) => statusCode === 429);
  // Forty accounts times 115 orders make 4600 at once from one address, of which more than 1000
  // must be refused.
  const flood = refused(await Promise.all(greedy.flatMap((token) => ask(token, 115))));
  expect(flood.length).toBeGreaterThan(1000);
  // A page takes that for a broken line, and sends its order again.
  expect(new Set(flood.map((answer) => 'payload' in answer && answer.payload))).toEqual(new Set(['']));
  // Fifty orders from the same address, right after the flood, and not one refusal: a signed-in
  // player's allowance cannot be shared with the neighbours.
  expect(refused(await Promise.all(ask(calm, 50)))).toEqual([]);
});

it('makes large answers dear however they are asked for, but not for whoever plays fast', async () => {
  // At midnight the worlds' cities change, and their list is large again for whoever held it.
  const { now } = Date;
  // Sets the clock back to the last midnight in UTC and lets it run on from there, so the day
  // cannot change during the test. The real now is taken out first, as the replacement would
  // otherwise call itself.
  const sinceMidnight = now() % DAY;
  vi.spyOn(Date, 'now').mockImplementation(() => now() - sinceMidnight);
  onTestFinished(() => void vi.restoreAllMocks());
  const host = await start();
  const enter = async (name: string) => {
    const player = page(host);
    await player({ action: 'register', name, password: PASSWORD });
    await player({ action: 'join', world: 1 });
    return player;
  };
  const ann = await enter('Ann');
  // Thirty orders and twelve states, one after another, stand for a player who clicks fast. All 42
  // must pass.
  const fast = [...Array(30).fill({ action: 'profile', avatar: 2 }), ...Array(12).fill('/api/state')];
  for (const what of fast) expect((await ann(what)).status).toBe(200);

  /** How the second of two crowds of questions is answered. */
  const answers = async (name: string, keys: (state: Record<string, string>) => (string | undefined)[]) => {
    // A new account for each call, so what Bob used up does not weigh on Eve.
    const player = await enter(name);
    // Reads the state once, then sends 70 questions together with whatever keys the caller picks
    // from it. The keys are read anew for each crowd, so changes made in between do not make Bob's
    // out of date.
    const crowd = async () => {
      const [map, battles, cities] = keys((await player('/api/state')).body);
      const headers = { 'x-varrow-map': map, 'x-varrow-battles': battles, 'x-varrow-cities': cities };
      return Promise.all(Array.from({ length: 70 }, () => player('/api/state', { headers })));
    };
    // The first crowd only uses up the allowance, and its answers are not looked at. What counts
    // is how the second one fares.
    await crowd();
    return new Set((await crowd()).map(({ status }) => status));
  };
  // Bob sends back the keys he was just given, and all 70 of his second crowd are answered. Eve's
  // made-up keys fit nothing, and all of hers are refused.
  expect(await answers('Bob', ({ mapKey, battlesKey, citiesKey }) => [mapKey, battlesKey, citiesKey])).toEqual(
    new Set([200]),
  );
  expect(await answers('Eve', () => ['1', '2', '3'])).toEqual(new Set([429]));
});

it('answers others before an account that has had too much', async () => {
  const host = await start();
  const enter = async (name: string) => {
    const player = page(host);
    const { cookie } = await player({ action: 'register', name, password: PASSWORD });
    await player({ action: 'join', world: 1 });
    return cookie!.split(';')[0]!;
  };
  const [ann, eve] = [await enter('Ann'), await enter('Eve')];
  const answered: string[] = [];
  const ask = async (cookie: string) => {
    await host.inject({ url: '/api/state', headers: { cookie, 'accept-encoding': 'br' } });
    answered.push(cookie);
  };
  // Twelve states in a row give Eve a past of heavy use before the race. The list is then emptied,
  // so that it holds only the order of the race.
  for (let i = 0; i < 12; i++) await ask(eve);
  answered.length = 0;
  // Ann asks last, behind twenty of Eve's questions. Answered in order of arrival she would stand
  // at index 20; below 10 means she overtook more than half of them.
  await Promise.all([...Array(20).fill(eve), ann].map(ask));
  expect(answered.indexOf(ann)).toBeLessThan(10);
});

it('answers somebody who plays before a crowd of neighbours who each ask for little', async () => {
  const host = await start();
  const cookies = database((db) => {
    const accounts = openAccounts(db);
    return Array.from({ length: 31 }, (_, i) => accounts.open(accounts.register(`Élève ${i}`, '#', null)!.id, 1));
  }).map((token) => `varrow=${token}`);
  const headers = { host: 'game', origin: 'http://game' };
  // Each account joins a world first, one at a time, so that every state asked for below is that
  // of somebody who plays.
  for (const cookie of cookies) {
    const payload = { action: 'join', world: 1 };
    await host.inject({ method: 'POST', url: '/api/action', headers: { ...headers, cookie }, payload });
  }
  const answered: string[] = [];
  const ask = async (cookie: string) => {
    await host.inject({
      url: '/api/state',
      headers: { cookie, 'accept-encoding': 'br', 'x-forwarded-for': '2.2.2.2' },
    });
    answered.push(cookie);
  };
  const [calm = '', ...crowd] = cookies;
  // Thirty neighbours ask four times each and the calm player once, which makes 121, with the calm
  // one last. In order of arrival that would be index 120; it has to be below 50.
  await Promise.all([...crowd, ...crowd, ...crowd, ...crowd, calm].map(ask));
  expect(answered).toHaveLength(121);
  expect(answered.indexOf(calm)).toBeLessThan(50);
});

it('asks for an invitation where one is needed, and takes each once', async () => {
  let host = await start();
  await page(host)({ action: 'register', name: 'Ann', password: PASSWORD });
  // The edit falls between two runs, so the next server starts with the invitation rule already in
  // its rows. Ann is the only account yet, so the update without a condition makes just her an
  // administrator.
  await stop();
  database((db) => {
    db.exec('UPDATE accounts SET admin = 1');
    db.exec(`UPDATE world_rows SET row = json_set(row, '$.inviteOnly', json('true')) WHERE list = 'game'`);
  });
  host = await start();
  const ann = page(host);
  await ann({ action: 'login', name: 'Ann', password: PASSWORD });
  const { invitation } = (await ann({ action: 'adminInvite' })).body;
  const bob = { action: 'register', name: 'Bob', password: PASSWORD };
  expect((await page(host)(bob)).status).toBe(403);
  // Both offer the same invitation at the same moment. One gets in and the other has a 409,
  // whichever comes first, so the statuses are sorted before they are compared.
  const tries = await Promise.all(['Bob', 'Eve'].map((name) => page(host)({ ...bob, name, invitation })));
  expect(tries.map(({ status }) => status).toSorted()).toEqual([200, 409]);

  // Who is suspended is out at once, and nobody but an administrator may decide that.
  const guest = page(host);
  // Which of the two got the account is not fixed, and the rest of the test needs the one that
  // exists.
  const name = tries[0]!.status === 200 ? 'Bob' : 'Eve';
  await guest({ ...bob, action: 'login', name });
  const block = { action: 'adminAccess', name, mode: 'block' };
  // The guest tries the very order that Ann may give, and it fails for want of the right, not for
  // its content.
  expect((await guest(block)).status).toBe(403);
  expect((await ann(block)).status).toBe(200);
  // The session opened before the suspension is worth nothing any more, without waiting for it to
  // run out.
  expect((await guest('/api/state')).body).not.toHaveProperty('user');
  expect((await guest({ ...bob, action: 'login', name })).body).toEqual({ error: 'Ce compte est suspendu.' });
});

it('begins anew for all when an administrator says so, after a copy of everything', async () => {
  const host = await start();
  const [ann, bob] = [page(host), page(host)];
  await ann({ action: 'register', name: 'Ann', password: PASSWORD });
  await bob({ action: 'register', name: 'Bob', password: PASSWORD });
  await bob({ action: 'join', world: 2 });
  const reset = { action: 'adminReset', generation: 1, confirmation: 'RESET', confirmed: true };
  expect((await ann(reset)).status).toBe(409);
  // The right is given in the file while the server runs, and it counts for Ann's next order
  // without a new login.
  database((db) => db.exec(`UPDATE accounts SET admin = 1 WHERE name = 'Ann'`));
  expect((await ann(reset)).body).toMatchObject({
    generation: 2,
    restarted: true,
    ops: { resetBackup: expect.stringContaining('vérifiée') },
  });
  // Bob keeps his account and his session through the reset. He is told of the restart once, and
  // the next state no longer mentions it.
  expect((await bob('/api/state')).body).toMatchObject({ generation: 2, restarted: true, user: 'Bob' });
  expect((await bob('/api/state')).body).not.toHaveProperty('restarted');
  // The order still names generation 1, as a page left open since before the reset would. It must
  // not act in the new game.
  expect((await bob({ action: 'join', world: 1, generation: 1 })).status).toBe(409);
});

it('acts once for a request that comes twice, and refuses what it cannot store', async () => {
  const host = await start();
  const ann = page(host);
  await ann({ action: 'register', name: 'Ann', password: PASSWORD });
  await ann({ action: 'join', world: 1, requestId: 'a' });
  await ann({ action: 'join', world: 2, requestId: 'b' });
  // Carried out again, the repeated 'a' would take Ann back to world 1. The answer is marked as
  // repeated and shows where she is now, world 2.
  const again = await ann({ action: 'join', world: 1, requestId: 'a' });
  expect(again.body).toMatchObject({ repeated: true, player: { world: 2 } });

  // The trigger makes any update of a world row fail, as a full disk would, while reading still
  // works.
  database((db) =>
    db.exec(`CREATE TRIGGER full BEFORE UPDATE ON world_rows BEGIN SELECT raise(ABORT, 'disk is full'); END`),
  );
  expect(await ann({ action: 'join', world: 1 })).toMatchObject({ status: 503, body: { error: /rien enregistrer/ } });
  // The refused move must not linger in the server's memory either: the state still says world 2.
  // Once the trigger is gone the same order works, without a restart.
  expect((await ann('/api/state')).body.player.world).toBe(2);
  database((db) => db.exec('DROP TRIGGER full'));
  expect((await ann({ action: 'join', world: 1 })).body.player.world).toBe(1);
});

it('signs nobody out when the machine starts in the wrong year, or comes back to the right one', async () => {
  const { cookie } = await page(await start())({ action: 'register', name: 'Ann', password: PASSWORD });
  await stop();
  const { now } = Date;
  const wrong = vi.spyOn(Date, 'now').mockImplementation(() => now() + 400 * DAY);
  // Starts a server of its own each time, so stop has to come before every further look. The
  // cookie is handed over by hand, since each page begins without one.
  const look = async () => (await page(await start())('/api/state', { headers: { cookie } })).body.user;
  expect(await look()).toBe('Ann');
  await stop();
  // The run in the wrong year had the sessions in its hands. Anything it dropped or dated by its
  // own clock would show now, back in the right year.
  wrong.mockRestore();
  expect(await look()).toBe('Ann');
});

it('sets damaged rows aside and goes on with the rest', async () => {
  const ann = page(await start());
  await ann({ action: 'register', name: 'Ann', password: PASSWORD });
  await ann({ action: 'join', world: 1 });
  await stop();
  // Nine characters of the row remain, which is no longer valid JSON. It is cut while no server
  // runs, so the next start has to cope with it.
  database((db) =>
    db.exec(`UPDATE world_rows SET row = substr(row, 1, 9) WHERE place = 2 AND list = 'commanders' AND id = 7`),
  );
  const back = page(await start());
  expect((await back({ action: 'login', name: 'Ann', password: PASSWORD })).body.player.world).toBe(1);
  // Only the commander was damaged. The purse with the same place and id is readable, but goes
  // aside with it because the row it belongs to is missing.
  expect(database((db) => db.prepare('SELECT place, list, id, why FROM damaged_rows').all())).toEqual([
    { place: 2, list: 'commanders', id: 7, why: 'unreadable text' },
    { place: 2, list: 'purses', id: 7, why: 'another row is missing' },
  ]);
});

it('has every confirmed action after a crash', async () => {
  /** Portraits and worlds change all the time; the last answer of each must stand. */
  const players = Array.from({ length: 4 }, (_, i) => ({ name: `Ann ${i}`, cookie: '', sent: 0, confirmed: 0 }));
  const ask = async (url: string, cookie: string, order?: Record<string, unknown>) => {
    const response = await fetch(`${url}/api/${order ? 'action' : 'state'}`, {
      method: order ? 'POST' : 'GET',
      headers: { cookie, ...(order && { origin: url, 'content-type': 'application/json' }) },
      body: order && JSON.stringify(order),
    });
    return { body: await response.json(), cookie: response.headers.get('set-cookie')?.split(';')[0] };
  };
  // Even numbers mean world 1 and odd ones world 2, so counting up by one is always a move to the
  // other world.
  const worldOf = (n: number) => 1 + (n % 2);

  for (let round = 0; round < 3; round++) {
    const { host: child, url } = await startTestHost(data);
    await Promise.all(
      players.map(async (player) => {
        // The first round only registers. The cookie is kept for the later rounds, whose servers
        // are new but read the same directory.
        if (!player.cookie) {
          const entered = await ask(url, '', { action: 'register', name: player.name, password: PASSWORD });
          player.cookie = entered.cookie!;
          return;
        }
        const { body } = await ask(url, player.cookie);
        expect([worldOf(player.confirmed), worldOf(player.sent)]).toContain(body.player.world);
        // Begins counting again from the world found: world 1 gives 0 and world 2 gives 1, which
        // worldOf turns back into the same world. The next order is then a real move.
        player.confirmed = player.sent = body.player.world - 1;
      }),
    );
    // Listens before anything can kill the child, as an exit that came earlier would be missed and
    // the wait below would never end.
    const exit = once(child, 'exit');
    const unanswered = new Set(players);
    await Promise.all(
      players.map(async (player) => {
        try {
          // Runs until the server dies. The last of the four players to get a first answer sets
          // the timer, so all are in the middle of their orders by then. The delay is 100, 237 and
          // 374 ms in the three rounds, which moves the crash to another moment each time.
          for (;;) {
            const { body } = await ask(url, player.cookie, { action: 'join', world: worldOf(++player.sent) });
            expect(body.player.world).toBe(worldOf(player.sent));
            player.confirmed = player.sent;
            // The crash comes in the middle of what they all do.
            if (unanswered.delete(player) && !unanswered.size)
              setTimeout(() => child.kill('SIGKILL'), 100 + 137 * round);
          }
        } catch (error) {
          // fetch reports a lost connection as a TypeError. A failed expectation is another kind
          // of error and has to go on up, or the test would pass in spite of it.
          if (!(error instanceof TypeError)) throw error; // The server is gone.
        }
      }),
    );
    // The next round opens the same directory, so the old process must be gone first.
    await exit;
  }
});

it('reads no long text of a stranger, and no deeply nested one of anybody', async () => {
  const host = await start();
  const ann = page(host);
  const name = 'Ann';
  expect((await ann({ action: 'register', name, password: PASSWORD, more: 'x'.repeat(5000) })).status).toBe(413);
  expect((await ann({ action: 'register', name, password: PASSWORD })).status).toBe(200);
  const nested = (depth: number) => JSON.parse('['.repeat(depth) + ']'.repeat(depth));
  // Once signed in, the same 5000 characters are accepted. The second text is full of quotes,
  // brackets and backslashes, which must not be counted as nesting because they are inside a
  // string. Real nesting passes at 20 levels and is refused at 40.
  for (const [more, status] of [
    ['x'.repeat(5000), 200],
    ['"[\\'.repeat(99), 200],
    [nested(20), 200],
    [nested(40), 400],
  ])
    expect((await ann({ action: 'profile', avatar: 2, more })).status).toBe(status);
});

/** More of them now and then: REQUESTS=100000. */
const REQUESTS = Number(process.env.REQUESTS || 4000);

it(`is unmoved by ${REQUESTS} malformed requests`, async () => {
  const host = await start();
  const ann = page(host);
  await ann({ action: 'register', name: 'Ann', password: PASSWORD });
  await ann({ action: 'join', world: 1 });
  const eve = page(host);
  const { cookie } = await eve({ action: 'register', name: 'Eve', password: PASSWORD });
  await eve({ action: 'join', world: 1 });
  // What no malformed request may change. The third entry carries its own WHERE, as it is put in
  // right after FROM.
  const books = () =>
    database((db) =>
      ['accounts', 'invitations', `world_rows WHERE list = 'seats'`].map((table) =>
        db.prepare(`SELECT * FROM ${table}`).all(),
      ),
    );
  const before = books();

  // join is left out because moving to another world is a proper change, and the books are
  // expected to stay the same.
  const names = SUBJECTS.flatMap(({ orders, deskOrders }) =>
    Object.keys({ ...orders, ...deskOrders }).filter((name) => name !== 'join'),
  );
  let seed = 7;
  // A fixed seed makes each run send the same requests, so a failure can be repeated. The shift
  // makes the number unsigned, as a negative remainder would be no index. From 7 the first number
  // is 1025555898, and its remainder by 7 is 3, a POST. One more call anywhere changes all that
  // follows.
  const roll = (n: number) => (seed = (Math.imul(seed, 1_664_525) + 1_013_904_223) >>> 0) % n;
  const deep = '['.repeat(5000) + ']'.repeat(5000);
  const junk = [
    null,
    -1,
    1e308,
    0.5,
    '',
    '\u0000',
    '__proto__',
    'x'.repeat(3000),
    [],
    {},
    [[1]],
    { length: 1e9 },
    true,
  ];
  // Functions, so that each request draws its own values. Among them are JSON cut short, bytes
  // that are not UTF-8, and names such as 'constructor' that every plain object inherits and a
  // careless lookup would find. The body with __proto__ is written as text, because in an object
  // literal that key would set the prototype and not be sent.
  const bodies: (() => string | Buffer)[] = [
    () => '{"action":',
    () => deep,
    () => Buffer.from([0, 255, 254, roll(256)]),
    () => `{"action":"join","__proto__":{"admin":true}}`,
    () => `{"action":"${['constructor', '__proto__', 'toString', 'world', ''][roll(5)]}"}`,
    () => JSON.stringify({ action: junk[roll(junk.length)], generation: junk[roll(junk.length)] }),
    () => {
      const fields = [
        'world',
        'id',
        'sector',
        'count',
        'name',
        'text',
        'kind',
        'squad',
        'plan',
        'ids',
        'expectedWorld',
      ];
      // Each field draws its junk on its own, under the name of an order that exists, so these
      // bodies get past the choice of action and reach the orders' own checks.
      const record = Object.fromEntries(fields.map((field) => [field, junk[roll(junk.length)]]));
      return JSON.stringify({ ...record, action: names[roll(names.length)], requestId: junk[roll(junk.length)] });
    },
  ];
  const statuses = new Map<number, number>();
  for (let i = 0; i < REQUESTS; i++) {
    // The sender's address is drawn anew each time, so that no limit by address swallows the run.
    // Eve's cookie goes with about half of every twentieth request, some 100 of 4000. roll stands
    // before the test of i, so it is drawn each time.
    const response = await host.inject({
      method: (['POST', 'POST', 'POST', 'POST', 'PUT', 'DELETE', 'GET'] as const)[roll(7)]!,
      url: ['/api/action', '/api/action', '/api/action', '/api/state?x=%ff', '/api/config?kind[]=1', '/api/%00'][
        roll(6)
      ]!,
      headers: {
        host: 'game',
        origin: roll(9) ? 'http://game' : 'null',
        'content-type': roll(9) ? 'application/json' : 'text/plain',
        'x-forwarded-for': `10.${roll(256)}.${roll(256)}.${roll(256)}`,
        'x-varrow-map': 'x'.repeat(roll(99)),
        // Half of them from somebody who plays; as often as a player may ask.
        cookie: roll(2) && i % 20 === 0 ? cookie : `varrow=${'=;'.repeat(roll(5))}${roll(9)}`,
      },
      payload: bodies[roll(bodies.length)]!(),
    });
    statuses.set(response.statusCode, (statuses.get(response.statusCode) ?? 0) + 1);
    // Comparing with an empty text makes a failure print the answer that caused it.
    if (response.statusCode >= 500 || response.payload.includes('a échoué')) expect(response.payload).toBe('');
  }
  // More than a tenth must be refused as malformed, which shows that the requests were read and
  // not all turned away earlier for another reason.
  expect(statuses.get(400)).toBeGreaterThan(REQUESTS / 10);
  expect(books()).toEqual(before);
  expect((await ann('/api/state')).body.player).toMatchObject({ name: 'Ann' });
});
