/*
 * Pins the duel engine to exact outcomes: stage lineups, choice of target, damage, accepted inputs
 * and replays of a log. Matches are built from computer lineups, orders go through play or
 * straight into the log, and the state is read with frame. That function keeps one running replay
 * per match object and hands out its own frame, so a result that must outlive the next call is
 * copied first. A copied match is a new object and is replayed from tick 0.
 */
import { expect, test } from 'vitest';
import { HEROES } from '../../ground/vocabulary.ts';
import { frame, opponent, play } from './engine.ts';
import { check } from './save-check.ts';
import type { ArenaFighter, ArenaInput, ArenaMatch } from './records.ts';

const s = { heroes: HEROES };

function match(a: ArenaFighter[], b: ArenaFighter[], log: ArenaInput[] = []): ArenaMatch {
  return { id: 'league1', ids: ['ann', 'bob'], names: ['Ann', 'Bob'], stage: 0, start: 10, teams: [a, b], log };
}

/**
 * The copy has a new identity, so the engine's replay cache does not know it and must rebuild the
 * fight from teams and log alone.
 */
const copy = <T>(value: T): T => JSON.parse(JSON.stringify(value));
/**
 * Without heroes it passes undefined, which lets the stage pick its default roster; an empty array
 * would field an empty team.
 */
const stage = (n: number, ...heroes: string[]) => opponent(n, s, heroes.length ? heroes : undefined);
/**
 * Enough health to outlast the test and almost no attack, so that nobody falls and changes the
 * targets.
 */
const idle = { hp: 1_000_000, attack: 1 };

test('a stage fields its own heroes at its own strength', () => {
  expect(stage(1).map((u) => u.id)).toEqual(['mei', 'sylva']);
  expect(stage(6).map((u) => u.id)).toEqual(['jade', 'helios', 'nyx']);
  expect(stage(30).map((u) => u.id)).toEqual(['nova', 'flint', 'cinder', 'volt', 'sky']);
  // 305 × 0.80445 × 1.18, and a scout attacks every second.
  expect(stage(1)[0]).toMatchObject({ hp: 290, attack: 30, skill: 102, tempo: 10 });
});

test('equal teams fall together', () => {
  expect(frame(match(stage(10), stage(10)), 400).winner).toBe(2);
});

// Two casts by bob share tick 61: once the first is recorded, the second is refused as the same
// kind in the same tick. The three focus and auto orders are sure to count, so more than 4 entries
// means that at least two casts were recorded too.
test('a match played live replays to the same end, from any moment', () => {
  const g = match(stage(12), stage(12));
  const orders: [number, string, string, number][] = [
    [12, 'ann', 'focus', 1],
    [12, 'bob', 'auto', 0],
    [40, 'ann', 'auto', 0],
    [61, 'bob', 'cast', 0],
    [61, 'bob', 'cast', 1],
    [62, 'ann', 'cast', 2],
    [75, 'bob', 'cast', 2],
    [80, 'ann', 'cast', 0],
  ];
  for (const [t, id, kind, slot] of orders) play({ time: g.start + t / 10 }, { id }, g, { id: g.id, kind, slot });
  expect(g.log.length).toBeGreaterThan(4);
  const end = copy(frame(g, 400));
  expect(end.winner).not.toBeNull();

  expect(frame(copy(g), 400)).toEqual(end);
  // Going back from the end to tick 50 makes frame start again from tick 0. The last check then
  // runs the same replay forward, and 1000 stops where the winner was decided.
  const middle = copy(frame(g, 50));
  expect(middle.tick).toBe(50);
  expect(frame(copy(g), 50)).toEqual(middle);
  expect(frame(g, 1000)).toEqual(end);
});

// Each row spoils one part of an order that would otherwise count: ann focusing living rival 1 at
// tick 10.
test.each<[string, Partial<{ who: string; id: string; kind: string; slot: number }>]>([
  ['a stranger', { who: 'cat' }],
  ['another match', { id: 'league2' }],
  ['no such order', { kind: 'toString' }],
  ['a slot that is none', { slot: 1.5 }],
  ['automatic powers neither on nor off', { kind: 'auto', slot: 2 }],
  ['automatic powers as they are', { kind: 'auto', slot: 1 }],
  ['a rival that is not there', { kind: 'focus', slot: 4 }],
  ['an empty gauge', { kind: 'cast', slot: 0 }],
])('an input that changes nothing is not recorded: %s', (_, { who = 'ann', ...order }) => {
  const g = match(stage(1), stage(1));
  expect(play({ time: 11 }, { id: who }, g, { id: g.id, kind: 'focus', slot: 1, ...order })).toBe(false);
  expect(g.log).toEqual([]);
});

test('one order of a kind a tick, and after 160 only a yield', () => {
  const g = match(stage(1), stage(1));
  const order = (t: number, kind: string, slot: number) =>
    play({ time: g.start + t / 10 }, { id: 'ann' }, g, { id: g.id, kind, slot });
  expect(order(5, 'focus', 1)).toBe(true);
  expect(order(5, 'focus', 0)).toBe(false);
  expect(order(5, 'auto', 0)).toBe(true);
  // Stage 1 fields two heroes, so these entries aim at an empty slot and change nothing when
  // replayed; they only fill the log.
  g.log = Array.from({ length: 160 }, (): ArenaInput => ({ t: 5, side: 1, kind: 'focus', slot: 4 }));
  expect(order(6, 'focus', 0)).toBe(false);
  expect(order(6, 'yield', 0)).toBe(true);
  expect(g.log).toHaveLength(161);
  expect(frame(copy(g), 400)).toMatchObject({ tick: 6, winner: 1 });
});

// Rex in slot 0 is told to focus slot 2, but row is compared before focus. Among the front slots 0
// and 1 his own column decides, which leaves slot 0.
test('the front row covers the back, whatever the focus', () => {
  const rivals = stage(1, 'bram', 'bram', 'nova', 'nova').map((u) => ({ ...u, ...idle }));
  const g = match(stage(5, 'rex'), rivals, [{ t: 0, side: 0, kind: 'focus', slot: 2 }]);
  const hurt = frame(g, 60).units.filter((u) => u.side === 1 && u.hp < u.max);
  expect(hurt.map((u) => u.slot)).toEqual([0]);
});

test('a shield takes a hit first, and late hits are stronger', () => {
  // With side 0's powers off, rex deals plain blows of 100. The first takes the shield from 150 to
  // 50, the second loses 50 to it and 50 to health. Blows come every 12 ticks, so 277 and 301 are
  // hits too, the latter at 100 × 1.65.
  const hero = { ...stage(5, 'rex')[0]!, attack: 100, skill: 1 };
  const wall = { ...stage(5, 'bram')[0]!, ...idle, skill: 1, openShield: 150 };
  const g = match([{ ...hero, hp: 1_000_000 }], [wall], [{ t: 0, side: 0, kind: 'auto', slot: 0 }]);
  const loss = (from: number, to: number) => frame(g, from).units[1]!.hp - frame(copy(g), to).units[1]!.hp;
  // The first two blows land at ticks 13 and 25.
  expect(loss(12, 24)).toBe(0);
  expect(loss(24, 25)).toBe(50);
  expect(loss(276, 277)).toBe(100);
  expect(loss(300, 301)).toBe(165);
});

test('a stored result that the replay does not reach is refused', () => {
  const g = match(stage(14), stage(12), [{ t: 30, side: 1, kind: 'focus', slot: 1 }]);
  const { tick, winner } = frame(g, 400);
  // Starts from a truthful record and swaps in one change, so each refusal has a single cause.
  // Tick and winner were taken out as plain values beforehand and do not move with the shared
  // frame.
  const load = (change: Partial<ArenaMatch>) => {
    const archive = [{ ...copy(g), end: tick, winner: winner!, ...change }];
    return () => check({ players: [{ id: 'ann' }, { id: 'bob' }], league: { live: [], invitations: [], archive } });
  };
  expect(load({})).not.toThrow();
  expect(load({ winner: 1 - winner! })).toThrow('Invalid hero league');
  expect(load({ end: tick - 1 })).toThrow('Invalid hero league');
  expect(load({ log: [{ t: 20, side: 0, kind: 'yield', slot: 0 }] })).toThrow('Invalid hero league');
  expect(load({ teams: [[{ ...stage(1)[0]!, id: 'constructor' }], stage(1)] })).toThrow('Invalid hero league');
});
