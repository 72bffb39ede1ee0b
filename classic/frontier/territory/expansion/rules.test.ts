/*
 * Runs single expansion turns of computer commanders on a small board with scripted random draws,
 * and checks the target, the troops and the time of the next turn. The draws are consumed in the
 * order botExpansion asks for them, so adding, dropping or reordering a draw in the rules breaks
 * these tests. World time is moved forward by hand between turns, because a commander whose
 * waiting time still runs does nothing.
 */
import { expect, test } from 'vitest';
import type { Commander, World } from '../../ground/records.ts';
import { type EngineServices, services } from '../../engine/services.ts';
import { emptyBoard, give, NORTH, type Seated, way, WEST } from '../fixture.ts';
import { advice } from '../network/advice.ts';
import { network } from '../network/rules.ts';
import { botExpansion, setExpansion } from './rules.ts';

/** Draws come from a list; the test fails when the rule takes more, or leaves some. */
function turn(w: World, p: Commander, ...draws: number[]): number | undefined {
  // With the list emptied, the first march can only come from this turn.
  w.marches = [];
  const s: EngineServices = {
    ...services,
    rand: () => {
      expect(draws.length, 'draws left').toBeGreaterThan(0);
      return draws.shift()!;
    },
  };
  botExpansion(w, p, s);
  expect(draws).toEqual([]);
  return w.marches[0]?.tile;
}

function computer<const Names extends readonly string[]>(...names: Names): Seated<Names> {
  const [w, ...players] = emptyBoard(...names);
  const bots = players.filter(({ id }) => id.startsWith('bot'));
  for (const p of bots) Object.assign(p, { bot: true, personality: 'skilled', troops: 40, nextExpansion: 0 });
  w.players = players.filter((p) => !bots.includes(p));
  w.bots = bots;
  w.botAlliances = w.alliances.filter(({ leader }) => leader.startsWith('bot'));
  // The flag must be set before the next line, which uses it to drop these alliances from the
  // human list.
  for (const alliance of w.botAlliances) alliance.bot = true;
  w.alliances = w.alliances.filter(({ bot }) => !bot);
  w.rivalMode = 'social';
  // Past the 1800 seconds after which computer alliances compare scores.
  w.time = 2000;
  return [w, ...players];
}

test('a settler takes the weakest free sectors around it, and stops', () => {
  const [w, settler] = computer('bot');
  const { home } = settler;
  w.tiles[home + 1]!.level = 2;
  w.tiles[home - 1]!.owner = 'ai';
  // The Varrow defend the west, walls the east.
  expect(turn(w, settler, 0.5, 0.5, 0)).toBe(home - w.w);
  // 0.68 of 40 troops is 27.2, rounded down.
  expect(w.marches[0]).toMatchObject({ kind: 'attack', army: 1, regular: 27 });
  expect(settler.nextExpansion).toBeCloseTo(2000 + 175 * 0.83);
  // The time is still 2000, so the turn ends before any draw.
  expect(turn(w, settler)).toBeUndefined();

  w.time = 3000;
  // A missed turn takes its time all the same.
  expect(turn(w, settler, 0, 0.1)).toBeUndefined();
  expect(settler.nextExpansion).toBeGreaterThan(3000);
  w.time = 4000;
  settler.buildings.hq = 1;
  // With headquarters level 1 a settler stops at 3 + 1 sectors, so no third draw picks a target.
  give(w, settler, home + 1, home + 2, home + 3, home + 4);
  expect(turn(w, settler, 0, 0.5)).toBeUndefined();
});

test('an alliance member goes for its objective, and rivals keep pace with each other', () => {
  const [w, p, mate] = computer('bot', 'bot+', 'bob');
  expect(mate.alliance).toBe('a-bot');
  expect(turn(w, p, 0.99, 0.5)).toBeDefined();
  // 117 and 39 of the draw; there is no other computer alliance.
  expect(p.nextExpansion).toBe(Math.round(2000 + 156 * 0.83));

  w.botAlliances[0]!.objective = WEST;
  w.botAlliances.push({ ...w.botAlliances[0]!, id: 'ash', score: 8000 });
  w.time = 3000;
  const first = turn(w, p, 0, 0.5)!;
  const away = ({ x, y }: { x: number; y: number }) => Math.abs(x - w.tiles[WEST]!.x) + Math.abs(y - w.tiles[WEST]!.y);
  // The first capture lies one step closer to the objective than the headquarters.
  expect(away(w.tiles[first]!)).toBe(away(w.tiles[p.home]!) - 1);
  // Far behind the other one, it acts a quarter sooner.
  expect(p.nextExpansion).toBe(Math.round(3000 + 117 * 0.83 * 0.74));
});

test('at its limit a computer alliance takes objectives only, and more troops for them', () => {
  const [w, p] = computer('bot', 'bot+', 'bob');
  p.buildings.hq = 1;
  const road = way(w, p.home, NORTH).slice(1, -1);
  give(w, p, ...road);
  // At headquarters level 1 the limit is at most 8 + 3 = 11 sectors, whatever the humans hold.
  expect(road.length).toBeGreaterThan(11);
  expect(turn(w, p, 0, 0.5)).toBe(NORTH);
  expect(w.marches[0]!.regular).toBe(Math.ceil(0.84 * 40));
  w.time = 3000;
  give(w, p, NORTH);
  // Only the next step to another site is left, so there is nothing to misjudge.
  const { path } = advice(w, network(w), 'a-bot')!;
  expect(turn(w, p, 0)).toBe(path[1]);
});

test('the host’s pace is one of three', () => {
  const [w] = emptyBoard('ann');
  // 'toString' is refused because only the table's own keys count, not inherited ones.
  expect([setExpansion(w, 'calm'), setExpansion(w, 'toString'), setExpansion(w, 1)]).toEqual([true, false, false]);
  expect(w.expansion).toBe('calm');
});
