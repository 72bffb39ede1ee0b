/*
 * Plays against real hosts through simulated phones, raw sockets and the database file. Most tests
 * start a host in this process by `host()`; the crash test needs a child process that it can kill.
 * Several stop the host or let the campaign fall asleep, change the stored copies, and look at
 * what the next visit finds. Each test has a folder of its own, which is deleted only after the
 * hosts in this process have closed.
 */
import Database from 'better-sqlite3';
import type { FastifyInstance } from 'fastify';
import { once } from 'node:events';
import { mkdtempSync, readdirSync, rmSync } from 'node:fs';
import { connect } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, it } from 'vitest';
import WebSocket from 'ws';
import { startHost } from '../tools/bench/host.ts';
import { lastSaved, profile, testPhone } from './fixture.ts';
import { startServer } from './server.ts';
import type { Settings } from './settings.ts';
import { pack, unpack } from './store/packing.ts';

let data: string;
let running: FastifyInstance[] = [];

beforeEach(() => {
  data = mkdtempSync(join(tmpdir(), 'varrow-'));
});
afterEach(async () => {
  await Promise.all(running.map((app) => app.close()));
  running = [];
  rmSync(data, { recursive: true });
});

/**
 * A function, because `data` is another folder for each test. Port 0 lets the system choose a free
 * one, so two hosts never collide.
 */
const settings = (): Settings => ({
  port: 0,
  host: '127.0.0.1',
  data,
  threads: 2,
  log: 'silent',
  proxy: false,
  manualClock: false,
});

async function host(): Promise<{ port: number; close(): Promise<void> }> {
  const app = await startServer(settings());
  running.push(app);
  const { port } = app.server.address() as { port: number };
  return {
    port,
    // Taken off the list first, so that `afterEach` does not close the same app again.
    async close() {
      running = running.filter((other) => other !== app);
      await app.close();
    },
  };
}

const health = async (port: number) => (await fetch(`http://127.0.0.1:${port}/healthz`)).json();

/** A new city can place its first buildings anywhere free. */
const MOVE = { type: 'place', id: 'hq', x: 4, y: 4 };
/**
 * A city without an `hq` gives undefined, which counts as not moved.
 */
const moved = ({ me }: { me: { layout: Record<string, { x: number }> } }) => me.layout.hq?.x === MOVE.x;

it('seats players in one campaign, shows each his own city at once, and finds it again by its code', async () => {
  const first = await host();
  const ann = testPhone(first.port, profile('Ann', 'a'));
  const { campaign, me } = await ann.until((v) => v.me);
  const bob = testPhone(first.port, profile('Bob', 'b'));
  const other = await bob.until((v) => v.me);
  expect(other.campaign).toBe(campaign);
  expect(other.me.id).not.toBe(me.id);
  expect(me.id).toMatch(/^[\w-]{1,59}$/);
  expect(other.players.filter(({ bot }) => !bot).map(({ name }) => name)).toEqual(['Ann', 'Bob']);

  // A second page of the same city; an order of one shows on both, and never touches another seat.
  const again = testPhone(first.port, profile('Anna', 'a', false));
  // The same key under another name leads to the same city, and the new name reaches the other
  // players too. The `false` means that no city may be created: an unknown key is turned away, as
  // Eve's is further down.
  await again.until((v) => v.me);
  ann.send(MOVE);
  await Promise.all([ann.until(moved), again.until(moved)]);
  expect(moved(await bob.until((v) => v.players.some(({ name }) => name === 'Anna')))).toBe(false);

  await first.close();
  // 1008 is WebSocket's code for a violated policy. A host that merely stops must end its
  // connections with something else.
  expect(await ann.ended).not.toBe(1008);
  const second = await host();
  const back = await testPhone(second.port, profile('Ann', 'a', false)).until((v) => v.me);
  expect(back.campaign).toBe(campaign);
  expect(back.me.id).toBe(me.id);
  expect(moved(back)).toBe(true);
});

it('lets a campaign sleep when its last player leaves, and credits the absence', async () => {
  const { port } = await host();
  const ann = testPhone(port, profile('Ann', 'a'));
  const { time, me } = await ann.until((v) => v.me);
  ann.socket.close();
  // The stored copy is changed only once no campaign is awake, so that the next visit loads the
  // change.
  await expect.poll(() => health(port)).toMatchObject({ status: 'ok', campaigns: 0, connections: 0, saveError: false });
  // An hour goes by.
  const db = new Database(join(data, 'varrow.db'));
  const asleep = unpack(db.prepare('SELECT good FROM campaigns').pluck().get() as Buffer);
  // Moves the first `savedAt` back by 3,600,000 ms, which is the hour that the player is credited
  // with below.
  const earlier = asleep.replace(/"savedAt":(\d+)/, (_, at) => `"savedAt":${Number(at) - 3_600_000}`);
  db.prepare('UPDATE campaigns SET good = ?').run(pack(earlier));
  db.close();
  const back = await testPhone(port, profile('Ann', 'a')).until((v) => v.me);
  // The campaign's own time has hardly moved: the hour appears in `offline` and was not played
  // through.
  expect(back.time - time).toBeLessThan(1000);
  expect(back.me.offline!.seconds).toBeGreaterThanOrEqual(3600);
  expect(back.me.id).toBe(me.id);
});

it('ends a connection that misbehaves, never the host and never for good', async () => {
  const { port } = await host();
  const ann = testPhone(port, profile('Ann', 'a'));
  await ann.until((v) => v.me);
  const misdeeds: [string, (send: (data: string | Buffer) => void) => void][] = [
    ['broken JSON', (send) => send('{"type":')],
    ['bytes', (send) => send(Buffer.from([1, 2, 3]))],
    ['too long', (send) => send(`"${'x'.repeat(20_000)}"`)],
    ['a flood', (send) => Array.from({ length: 2000 }, () => send('{"type":"resync"}'))],
    ['too deep', (send) => send('['.repeat(8000) + ']'.repeat(8000))],
  ];
  for (const [name, misbehave] of misdeeds) {
    // Eve returns with the same key in every round, so each round also shows that the end before
    // did not shut her out.
    const eve = testPhone(port, profile('Eve', 'e'));
    await eve.until((v) => v.me);
    misbehave((bytes) => eve.socket.send(bytes));
    // The nested brackets are valid JSON of 16,000 characters and need not end the connection;
    // here a view is awaited instead.
    const end = name === 'too deep' ? eve.until((v) => v.time) : eve.ended;
    expect([name, await end]).not.toEqual([name, 1008]);
    eve.socket.terminate();
  }
  // Names such as `constructor` and `__proto__` exist on every plain object, so a careless lookup
  // would find something. The move afterwards shows that Ann's connection has survived all of
  // them.
  for (const strange of [null, 7, [], {}, { type: 'constructor' }, { type: 'build', id: '__proto__' }])
    ann.send(strange);
  ann.send(MOVE);
  await ann.until(moved);
});

it('refuses for good only what no new try can mend', async () => {
  const { port } = await host();
  expect(await testPhone(port, profile('Eve', 'e', false)).ended).toContain('This private code opens no city');
  for (const first of [null, {}, { name: 'Eve', key: 'E'.repeat(64), create: true }, { name: 3, key: 'e'.repeat(64) }])
    expect(await testPhone(port, first).ended).toContain('Invalid profile');
  const ann = testPhone(port, profile('Ann', 'a'));
  await ann.until((v) => v.me);
  // Guessing is slowed down: the page may come back later. Who knows a code is not kept waiting for it.
  const guesses = Array.from({ length: 80 }, () => testPhone(port, profile('Eve', 'e', false)).ended);
  // 1013 means try again later. It is enough that some of the eighty guesses meet it.
  expect(await Promise.all(guesses)).toContain(1013);
  const pages = Array.from({ length: 6 }, () => testPhone(port, profile('Ann', 'a', false)));
  await Promise.all(pages.map((page) => page.until((v) => v.me)));
  // The seventh page takes the place of the first.
  expect(await ann.ended).toContain('too many pages');

  const foreign = new WebSocket(`ws://localhost:${port}/classic/socket`, { origin: 'http://elsewhere' });
  // The refusal comes as a plain HTTP answer, before there is a WebSocket. The empty listener is
  // needed because Node throws an `error` event that nobody listens to.
  const [, response] = await once(
    foreign.on('error', () => {}),
    'unexpected-response',
  );
  expect(response.statusCode).toBe(403);
});

it('never gives up a good copy for one that does not load', async () => {
  const first = await host();
  const { campaign } = await testPhone(first.port, profile('Ann', 'a')).until((v) => v.me);
  await first.close();
  const db = new Database(join(data, 'varrow.db'));
  const read = (column: string) => unpack(db.prepare(`SELECT ${column} FROM campaigns`).pluck().get() as Buffer);
  // Still sound JSON in a sound packing; only the version is one that does not load.
  const broken = read('good').replace('"version":6', '"version":7');

  // The newest copy is broken: the campaign goes on from the good one and says so.
  db.prepare('UPDATE campaigns SET latest = ?').run(pack(broken));
  const second = await host();
  const back = await testPhone(second.port, profile('Ann', 'a')).until((v) => v.notice);
  expect([back.campaign, back.notice!.en]).toEqual([campaign, expect.stringContaining('goes on from the one before')]);
  await second.close();
  // The broken copy was put away in a table of its own, not thrown away.
  expect(unpack(db.prepare('SELECT world FROM faulty_copies').pluck().get() as Buffer)).toBe(broken);

  // No copy loads: they all stay, the player is told, and newcomers are led elsewhere.
  db.prepare('UPDATE campaigns SET good = ?').run(pack(broken));
  const { port } = await host();
  // The first try is turned away with 1012, and the next one lands in another campaign. Ann's city
  // belongs to the broken one, so she gets an explanation.
  expect(await testPhone(port, profile('Bob', 'b')).ended).toBe(1012);
  expect((await testPhone(port, profile('Bob', 'b')).until((v) => v.me)).campaign).not.toBe(campaign);
  expect(await testPhone(port, profile('Ann', 'a')).ended).toContain('This campaign cannot be loaded');
  expect(read('good')).toBe(broken);
  db.close();
});

it('plays on while nothing can be stored, and stores again afterwards', async () => {
  const { port } = await host();
  const ann = testPhone(port, profile('Ann', 'a'));
  await ann.until((v) => v.me);
  const db = new Database(join(data, 'varrow.db'));
  // Every update that touches `saved` is undone with an error, which looks to the host like a full
  // disk.
  db.exec(`CREATE TRIGGER full BEFORE UPDATE OF saved ON campaigns BEGIN SELECT raise(ABORT, 'disk is full'); END`);
  ann.send(MOVE);
  // The view that reports the error already shows the move: an order is carried out even if it
  // cannot be stored.
  expect(moved(await ann.until((v) => v.saveError))).toBe(true);
  expect(await health(port)).toMatchObject({ status: 'broken', saveError: true });
  db.exec('DROP TRIGGER full');
  db.close();
  // Another x than before, so that no older view can satisfy the wait.
  ann.send({ ...MOVE, x: 22 });
  await ann.until((v) => !v.saveError && v.me.layout.hq?.x === 22);
});

it('does no work for whoever asks for many things at once, or stays after the farewell', async () => {
  const { port } = await host();
  // Lists the open descriptors of this process. The host runs in it too, so connections or files
  // left open would show in the count at the end.
  const before = readdirSync('/dev/fd').length;
  const asked = 'GET /classic/frontier/continent.webp HTTP/1.1\r\nHost: game\r\n\r\n'.repeat(100);
  for (let i = 0; i < 5; i++) {
    const stranger = connect(port, '127.0.0.1', () => stranger.write(asked));
    // Without `resume` the answers would stay unread and `close` might not come.
    await once(stranger.resume(), 'close');
    expect(stranger.bytesRead).toBeLessThan(4 * 2 ** 20);
  }
  // Never answers the farewell, so the line stays up until the server cuts it.
  const rude = connect(port, '127.0.0.1');
  // The handshake is written by hand, because a WebSocket library would answer the farewell by
  // itself.
  rude.write(
    `GET /classic/socket HTTP/1.1\r\nHost: game\r\nOrigin: http://game\r\nConnection: Upgrade\r\nUpgrade: websocket\r\nSec-WebSocket-Version: 13\r\nSec-WebSocket-Key: ${'A'.repeat(22)}==\r\n\r\n`,
  );
  await once(rude, 'data');
  const told = performance.now();
  rude.write(Buffer.from([0x82, 0x81, 0, 0, 0, 0, 1]));
  await once(rude.resume(), 'close');
  expect(performance.now() - told).toBeLessThan(20_000);
  await expect.poll(() => readdirSync('/dev/fd').length).toBeLessThan(before + 20);
  expect(await health(port)).toMatchObject({ status: 'ok', crowded: false });
});

it('as players have it, loses no order older than a second in a crash, and keeps a second host out of the folder', async () => {
  const { host: child, port } = await startHost(data);
  // The other host is a separate process, so the folder must be guarded between processes, not
  // just within one.
  await expect(startServer(settings())).rejects.toThrow('Another host');
  const ann = testPhone(port, profile('Ann', 'a'));
  await ann.until((v) => v.me);
  ann.send(MOVE);
  await ann.until(moved);
  // Taken after the move has been seen, so a save later than this moment contains it.
  const now = Date.now();
  await expect.poll(() => lastSaved(data)).toBeGreaterThan(now);
  // SIGKILL cannot be caught: the host gets no chance to store anything on its way out.
  child.kill('SIGKILL');
  await once(child, 'exit');

  const next = await host();
  expect(moved(await testPhone(next.port, profile('Ann', 'a')).until((v) => v.me))).toBe(true);
});
