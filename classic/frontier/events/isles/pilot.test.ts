/*
 * Checks how piloted seats pick islands and abilities by running the planner on small hand-made
 * rounds. Each round holds just the fields needed, and the events and goals written into it are
 * the evidence.
 */
import { expect, test } from 'vitest';
import { bot, destination } from './pilot.ts';
import type { StormRound } from './records.ts';
import { newGroup } from './rules.ts';

/** Two captains a side in a fresh match, all in port. */
function match(changes: Partial<StormRound> = {}): StormRound {
  const seats = [0, 1, 2, 3].map((index) => ({
    index,
    side: index < 2 ? 0 : 1,
    next: 0,
    cool: 0,
    kit: { rating: 100 },
  }));
  // Two groups a seat, in seat order, because the planner finds them by slicing at twice the
  // index.
  const units = seats.flatMap((x) => [0, 1].map((k) => newGroup(x.index, k, x.side as 0 | 1)));
  const sites = Array.from({ length: 7 }, () => ({ owner: -1, charge: 0, contested: false, held: [0, 0] }));
  const state = { id: 2, t: 100, rotation: 0, rookie: -1, pings: [null, null], events: [], sites, seats, units };
  return { ...state, ...changes } as unknown as StormRound;
}

test('captains spread over the islands, and follow a signal', () => {
  const r = match();
  for (const x of r.seats.slice(0, 2)) bot(r, x);
  expect(new Set(r.units.slice(0, 4).map((u) => u.goal)).size).toBeGreaterThan(2);

  const free = destination(match(), r.seats[0]!, match().units[0]!);
  // Picks an island that the group wouldn't choose unprompted, so reaching it proves the signal's
  // pull.
  const marked = [1, 2, 3, 4, 5].find((k) => k !== free && k !== 3)!;
  const signalled = match({ pings: [{ tile: marked, seat: 1, end: 110 }, null] });
  expect(destination(signalled, signalled.seats[0]!, signalled.units[0]!)).toBe(marked);
});

test('a learner helps its ships only when they are badly hurt', () => {
  const abilities = (rookie: -1 | 0, hp: number) => {
    const r = match({ rookie });
    Object.assign(r.units[0]!, { at: 3, hp });
    // Sunk, so it is skipped and casts nothing.
    Object.assign(r.units[1]!, { hp: 0 });
    // The first group of seat 2, an enemy: without one docked here no ability is cast.
    Object.assign(r.units[4]!, { at: 3 });
    bot(r, r.seats[0]!);
    return r.events.map((e) => e.type);
  };
  expect([abilities(-1, 80), abilities(-1, 50), abilities(0, 50), abilities(0, 40)]).toEqual([
    ['rally'],
    ['restore'],
    [],
    ['restore'],
  ]);
});
