/*
 * Plays the dig rules on small worlds: what a round buries, when a dig is accepted, and how
 * computer members finish a board. Time moves only where a test sets `w.time`, and the round, the
 * energy and the computer members' digs all follow from it.
 */
import { expect, test } from 'vitest';
import { seat, type Seated } from '../../territory/fixture.ts';
import type { Commander, World } from '../../ground/records.ts';
import { commander } from '../../engine/commander.ts';
import { services } from '../../engine/services.ts';
import { createWorld } from '../../engine/world-creation.ts';
import { order, site, tick, view } from './rules.ts';
import { check } from './save-check.ts';
import { period } from './tables.ts';

function dig<const Names extends readonly string[]>(...ids: Names): Seated<Names> {
  const w = createWorld(1, 0, { individualCity: true });
  return [w, ...seat(w, ...ids)];
}

/**
 * Takes round, season and side from the current view, so that only the cell or the energy can
 * cause a refusal.
 */
const excavate = (w: World, p: Commander, cell: number): boolean => {
  const { round, season, side } = view(w, p);
  return order(w, p, { round, season, side, cell }, services);
};

test('every round buries the next three treasures, without moving the world’s stream', () => {
  const [w, p] = dig('ann');
  const { seed } = w;
  const seen = [0, 5, 16].map((round) => {
    w.time = round * period;
    expect(['mine', 'monster']).toContain(w.tiles[site(w)]!.kind);
    expect(new Set(w.dig!.pieces.flatMap((piece) => piece.cells)).size).toBe(9);
    return view(w, p).pieces.map((piece) => piece.id);
  });
  // Ids run on from round to round, modulo 16: round 5 starts at 3 × 5 = 15 and wraps to 0 and 1.
  expect(seen).toEqual([
    [0, 1, 2],
    [15, 0, 1],
    [0, 1, 2],
  ]);
  expect(w.seed).toBe(seed);
});

test('seven digs at once, then one every six seconds, only where something is left', () => {
  const [w, p] = dig('ann');
  // Everything lies in the three upper rows.
  site(w);
  w.dig!.pieces = [0, 1, 2].map((id) => ({ id, cells: [6 * id, 6 * id + 1, 6 * id + 2] }));
  // Column 3 and row 3 hide nothing, and 36 is off the board; refusals cost no energy, so seven
  // digs remain.
  expect([excavate(w, p, 3), excavate(w, p, 18), excavate(w, p, 36)]).toEqual([false, false, false]);
  for (const cell of [0, 1, 2, 6, 7, 8, 12]) expect(excavate(w, p, cell)).toBe(true);
  expect(excavate(w, p, 12)).toBe(false);
  // Cell 13 still hides a piece, so only the spent energy refuses it. Seven digs of six seconds
  // put `ready` at 42; the first point returns at 42 - 36 = 6.
  expect(excavate(w, p, 13)).toBe(false);
  expect(view(w, p)).toMatchObject({ stock: 0, next: 6, rows: [0, 0, 2, 0, 0, 0], cols: [0, 1, 1, 0, 0, 0] });
  expect(p.collection).toMatchObject({ paid: [0, 1], ready: 42 });
  w.time = 6;
  expect(excavate(w, p, 13)).toBe(true);
  expect(order(w, p, { round: 1, season: 1, side: 'p:ann', cell: 14 }, services)).toBe(false);
  expect(() => check(JSON.parse(JSON.stringify({ ...w, dig: undefined })))).not.toThrow();
});

test('computer members finish the board for those who have dug', () => {
  const [w, ann, bob] = dig('ann', 'bob');
  const bot = commander(w, 'bot', 0);
  Object.assign(bot, { bot: true, name: 'Bot', color: '#000000' });
  w.bots.push(bot);
  const cohesion = { rank: 0, xp: 0, next: 4, bonus: 0 };
  w.alliances.push({ id: 'a1', name: 'Dawn', leader: 'ann', score: 0, war: null, cohesion });
  for (const p of [ann, bob, bot]) p.alliance = 'a1';
  // Only treasure 0 is missing from the first set, and this round buries 0, 1 and 2.
  ann.collection = { items: [0, 1, 1, 1, ...Array<number>(12).fill(0)], paid: [], ready: 0 };
  const { cores, tickets } = ann;

  const open = Array.from({ length: 36 }, (_, cell) => cell).find((cell) => excavate(w, ann, cell))!;
  expect(view(w, bob)).toMatchObject({ bot: 14, helpers: [{ id: 'ann', n: 1 }], last: { x: open, id: 'ann' } });
  // One dig every 14 seconds, the last at 490, allows 35 computer digs: enough for all the other
  // cells.
  for (; w.time < 36 * 14; w.time += 1) tick(w, services);
  expect(w.dig!.boards[0]!.opened.every(({ id }, i) => id === (i ? 'bot' : 'ann'))).toBe(true);
  expect(view(w, ann)).toMatchObject({ pieces: [{ n: 3 }, { n: 3 }, { n: 3 }], rows: Array(6).fill(0) });
  // The scarab completes the first set; the others are second copies.
  expect([ann.cores - cores, ann.tickets - tickets]).toEqual([16 + 3 + 3, 3]);
  expect(ann.reports.some((report) => report.en === 'Dig · Scarab · full set, +16 crystals and 3 tickets')).toBe(true);
  // Bob never dug, and payment goes through `w.players` only, so the bot's digs earn it nothing.
  expect([bob.collection, bot.collection]).toEqual([undefined, undefined]);

  check(w);
  // The same cells in another order no longer pass as a piece.
  w.dig!.pieces[0]!.cells.reverse();
  expect(() => check(w)).toThrow('Invalid excavation');
});
