/*
 * Checks the rules of a match on hand-made rounds: ways between islands, crossing times, capture
 * and combat. The helpers build a round at second 0 and put groups straight on an island; play
 * then ticks the same round on to a later second, so the numbers in a test add up from one call to
 * the next. Units lie two to a seat: 0 and 1 belong to seat 0, 2 and 3 to seat 1.
 */
import { expect, test } from 'vitest';
import type { World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { depart, newGroup, route } from './rules.ts';
import { tick } from './turn.ts';
import type { StormRound, StormSeat, StormSide } from './records.ts';

/**
 * Holds no services, so whatever these matches make tick do must get by without them.
 */
const s = {} as EngineServices;

function seat(index: number, side: StormSide, branch: StormSeat['kit']['branch'] = 'guard'): StormSeat {
  const statistics = { captures: 0, held: 0, hits: 0, repairs: 0, revivals: 0 };
  const pauses = { offline: null, next: 0, ping: 0, cool: 0, orders: 0, last: -100 };
  const who = { index, id: `p${index}`, name: `P${index}`, bot: false, side, ready: true, auto: false, pilot: false };
  return { ...who, ...pauses, ...statistics, kit: { rating: 100, branch } };
}

/** A match in play with all ships at their ports, and one island to look at. */
function match(...seats: StormSeat[]): StormRound {
  return {
    id: 1,
    season: 1,
    phase: 'play',
    start: 0,
    end: 180,
    t: 0,
    scores: [0, 0],
    seats,
    units: seats.flatMap((x) => [0, 1].map((k) => newGroup(x.index, k, x.side))),
    sites: Array.from({ length: 7 }, () => ({ owner: -1, charge: 0, contested: false, held: [0, 0] })),
    pings: [null, null],
    events: [],
    rotation: 0,
    pace: 'normal',
    rookie: -1,
  };
}

/**
 * The round starts at 0, so world time equals the match second; until is a point in time, not a
 * duration.
 */
const play = (r: StormRound, until: number) => tick({ time: until, isles: { live: r } } as World, s);
/**
 * The goal is set along with the place, so the group has nowhere else to go and stays.
 */
const dock = (r: StormRound, unit: number, at: number) => Object.assign(r.units[unit]!, { at, goal: at });

test('ways go over the first shortest crossings, long ones too', () => {
  // From 0 to 3 the ways over 1 and 2 are equally short, and 0-1 comes first in EDGES. A goal
  // already reached gives just itself, and 9, which is no island, an empty way.
  const ways = [
    [0, 3, [0, 1, 3]],
    [1, 5, [1, 2, 5]],
    [2, 4, [2, 1, 4]],
    [3, 6, [3, 4, 6]],
    [4, 2, [4, 1, 2]],
    [5, 1, [5, 2, 1]],
    [6, 3, [6, 4, 3]],
    [4, 4, [4]],
    [0, 9, []],
  ] as const;
  for (const [from, to, way] of ways) expect(route(from, to)).toEqual(way);
});

test('beacons and scouts shorten a crossing', () => {
  const r = match(seat(0, 0), seat(1, 0, 'scout'));
  const crossing = (unit: number, at: number, goal: number) => {
    const u = Object.assign(r.units[unit]!, { at, goal, to: null });
    depart(r, u);
    return u.end - u.start;
  };
  expect([crossing(0, 0, 1), crossing(1, 0, 1), crossing(0, 1, 4), crossing(3, 1, 4)]).toEqual([4, 5, 7, 7]);
  // Each beacon saves its owner a second: with both, unit 0 needs 2 s instead of 4. A contested
  // one does not count, so the 7 s way from 1 to 4 then takes 6.
  r.sites[1]!.owner = 0;
  r.sites[4]!.owner = 0;
  expect([crossing(0, 0, 1), crossing(2, 0, 1), crossing(3, 1, 4)]).toEqual([2, 2, 5]);
  r.sites[4]!.contested = true;
  expect(crossing(0, 1, 4)).toBe(6);
});

test('a lone group frees an enemy island in six seconds and takes it in twelve', () => {
  const r = match(seat(0, 0), seat(1, 1));
  Object.assign(r.sites[3]!, { owner: 0, charge: 6 });
  dock(r, 2, 3);
  // The charge drops by 1 a second, from 6 to 1, so side 0 still owns the spire and has scored 5
  // times 2 points.
  play(r, 5);
  expect(r.sites[3]!.owner).toBe(0);
  expect(r.scores).toEqual([10, 0]);
  play(r, 12);
  // Charge 0 at second 6 frees the island and -6 at second 12 captures it. Side 0 held it for five
  // seconds and side 1 for one, while the seat's own count covers all 12 seconds spent there.
  // Events are listed newest first.
  expect(r.sites[3]).toMatchObject({ owner: 1, charge: -6, held: [5, 1] });
  expect(r.events.map((e) => [e.type, e.side, e.t])).toEqual([
    ['capture', 1, 12],
    ['lost', 0, 6],
    ['storm', -1, 1],
  ]);
  expect(r.seats[1]).toMatchObject({ captures: 1, held: 12 });
});

test('ships fight at once, sink and come back; nobody scores a contested island', () => {
  const r = match(seat(0, 0), seat(1, 1));
  Object.assign(r.sites[3]!, { owner: 0, charge: 6 });
  dock(r, 0, 3);
  dock(r, 2, 3);
  dock(r, 3, 3);
  play(r, 4);
  // Two groups deal 12 + 9; one deals 12, shared, and the guard suffers less.
  expect([r.units[0]!.hp, r.units[2]!.hp, r.units[3]!.hp]).toEqual([16, 76, 80]);
  expect(r.sites[3]).toMatchObject({ charge: 6, contested: true });
  expect(r.scores).toEqual([0, 0]);
  play(r, 5);
  // With 16 life left, a blow of 21 stops at 0, and hits count only the life taken: 84 + 16 = 100.
  // The way back takes 9 s, from 5 to 14.
  expect(r.units[0]).toMatchObject({ hp: 0, back: 14 });
  expect(r.seats[0]).toMatchObject({ revivals: 1, held: 4 });
  expect(r.seats[1]!.hits).toBe(100);
  play(r, 14);
  // The group keeps its goal through the sinking, so it leaves port 0 at once for island 3 by way
  // of 1.
  expect(r.units[0]).toMatchObject({ hp: 100, at: 0, to: 1, goal: 3 });
});
