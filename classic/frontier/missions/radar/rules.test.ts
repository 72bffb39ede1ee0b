/*
 * Exercises the radar rules in a world with one commander: payouts, how a board is drawn, and one
 * signal from answer to reward. Marches are moved on by hand, so the long test depends on its
 * order: send, arrive, switch the order on site, finish, then inspect the log. JSON copies of the
 * world go through the save check between those steps.
 */
import { expect, test } from 'vitest';
import { tileOf } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import { services } from '../../engine/services.ts';
import { createWorld, join } from '../../engine/world-creation.ts';
import { arrive } from '../../battles/march/rules.ts';
import { order as apply, view, reward } from './rules.ts';
import { check } from './save-check.ts';

function station(radar: number): [World, Commander] {
  const w = createWorld(1, 0, { individualCity: true });
  const p = join(w, 'ann', 'Ann')!;
  p.buildings.radar = radar;
  return [w, p];
}

const order = (w: World, p: Commander, command: { type: string; id: string; army?: number; choice: number }) =>
  apply(w, p, command, services);

/**
 * Sets the clock to the march's end before the arrival is handled, because the survey's own end is
 * counted from `w.time`.
 */
const next = (w: World): void => {
  const march = w.marches[0]!;
  w.time = march.end;
  arrive(w, march);
};

// Amounts are scaled first and rounded up, then the flat XP is added. Row three: 95 × 1.9 × 1.35 =
// 243.675 gives 244 food, and 14 XP becomes 35.91, so 36 + 4 = 40. Tickets stay at 2 whatever the
// rank or squad.
test.each([
  [{ kind: 0, rank: 1, choice: 0 }, [], { food: 95, xp: 14 }],
  [{ kind: 0, rank: 1, choice: 0 }, ['scout', 'guard'], { food: 129, xp: 23 }],
  [{ kind: 0, rank: 3, choice: 0 }, ['guard'], { food: 244, xp: 40 }],
  [{ kind: 5, rank: 3, choice: 1 }, [], { xp: 105, cores: 35 }],
  [{ kind: 5, rank: 3, choice: 1 }, ['guard'], { xp: 146, cores: 47 }],
  [{ kind: 5, rank: 3, choice: 0 }, ['guard'], { tickets: 2, cores: 18 }],
  [{ kind: 5, rank: 3, choice: 0 }, ['scout'], { tickets: 2, cores: 24, xp: 4 }],
])('signal %o pays a squad of %o', (signal, branches, loot) => {
  expect(reward(signal, branches)).toEqual(loot);
});

test('the board grows with the radar and stays put while signals are answered', () => {
  const count = (radar: number) => {
    const [w, p] = station(radar);
    const { offers } = view(w, p);
    const { x, y } = tileOf(w, p.home);
    const reach = 4 + Math.floor(radar / 3);
    for (const { tile } of offers) {
      expect(w.tiles[tile]!.kind).not.toBe('base');
      expect(Math.max(Math.abs(w.tiles[tile]!.x - x), Math.abs(w.tiles[tile]!.y - y))).toBeLessThanOrEqual(reach);
    }
    // The extra 0 keeps `Math.max` from returning -Infinity on the empty board of radar 0.
    return [offers.length, Math.max(0, ...offers.map((offer) => offer.rank)) <= 1 + Math.floor(radar / 4)];
  };
  // Slots are 3 + floor((radar − 1) / 6), so 6 still gives three signals and 7 gives the fourth.
  expect([0, 1, 6, 7, 13].map(count)).toEqual([
    [0, true],
    [3, true],
    [3, true],
    [4, true],
    [5, true],
  ]);

  // `view` creates the log that the lines below write to, so it has to run first.
  const [w, p] = station(1);
  const { offers } = view(w, p);
  p.radarLog!.used = [offers[0]!.id];
  expect(view(w, p).offers).toEqual(offers.slice(1));
  // The observatory takes slot 0, whose sector is drawn even while it offers nothing; the ordinary
  // signals therefore keep their tiles when it appears.
  p.radarLog!.clues = 3;
  expect(view(w, p).offers).toEqual([expect.objectContaining({ id: 'obs:1:0', kind: 5, rank: 3 }), ...offers.slice(1)]);
});

test('a signal is answered, redirected once, paid and noted', () => {
  const [w, p] = station(1);
  const [offer, other] = view(w, p).offers;
  expect(order(w, p, { type: 'signal', id: 'sig:1:0:9', army: 0, choice: 0 })).toBe(false);
  // One second under `SEASON_MARGIN`.
  w.left = 59;
  expect(order(w, p, { type: 'signal', id: offer!.id, army: 0, choice: 0 })).toBe(false);
  w.left = 600;
  expect(order(w, p, { type: 'signal', id: offer!.id, army: 0, choice: 0 })).toBe(true);
  expect(order(w, p, { type: 'signal', id: offer!.id, army: 1, choice: 0 })).toBe(false);
  expect(order(w, p, { type: 'signal', id: other!.id, army: 0, choice: 0 })).toBe(false);
  // Refused because the march is still travelling; a switch needs the `survey` stage.
  expect(order(w, p, { type: 'redirect', id: offer!.id, choice: 1 })).toBe(false);
  expect(view(w, p).offers).toHaveLength(2);

  next(w);
  // A survey lasts 15 + 5 × rank seconds, hence 20 at rank 1.
  expect(w.marches[0]).toMatchObject({ kind: 'survey', from: offer!.tile, regular: 5, end: w.time + 20 });
  expect(order(w, p, { type: 'redirect', id: offer!.id, choice: 0 })).toBe(false);
  expect(order(w, p, { type: 'redirect', id: offer!.id, choice: 1 })).toBe(true);
  expect(order(w, p, { type: 'redirect', id: offer!.id, choice: 0 })).toBe(false);
  expect(() => check(JSON.parse(JSON.stringify(w)))).not.toThrow();

  next(w);
  expect(w.marches).toMatchObject([{ kind: 'return', regular: 5, cargo: null }]);
  // `used` keeps the id only if the survey ends in the same 240-second round that drew the signal.
  expect(p.radarLog).toMatchObject({
    clues: 1,
    cleared: 1,
    used: [offer!.id],
    recent: [{ kind: offer!.kind, choice: 1 }],
  });
  expect(p.journal!.life.signals).toBe(1);
  expect(p.reports[0]!.fr).toMatch(/^Radar · .+ · récompenses reçues$/);
  expect(() => check(JSON.parse(JSON.stringify(w)))).not.toThrow();
  // One above `CLUES`, the highest count the check accepts.
  p.radarLog!.clues = 4;
  expect(() => check(w)).toThrow('Invalid Varrow radar');
});
