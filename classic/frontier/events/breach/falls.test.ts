/*
 * Feeds witness three hand-made snapshots that share one memory object, then checks which falls it
 * has gathered there.
 */
import { expect, test } from 'vitest';
import { witness } from './falls-renderer.ts';
import type { BreachEffect, BreachEnemy } from './records.ts';
import type { Shot } from './renderer.ts';

/**
 * The cast leaves out hp, speed and other fields that witness doesn't read.
 */
const enemy = (id: number, lane: number, y: number, kind: number, boss = false) =>
  ({ id, lane, y, kind, boss }) as BreachEnemy;
const kill = (at: number, lane: number, y: number): BreachEffect => ({ at, kind: 'kill', lane, y, amount: 9 });

// The first snapshot only fills memory.enemies, against which later kills are matched. The third
// repeats the same kills, but 50.1 is not after the told time 50.15, so none is added twice. Lane
// 2 has no victim: wave 3 and tier 1 give region 2, hence kind 4 or 5.
test('a death is noted once, with the looks of who died; whoever was never seen looks like his wave', () => {
  const memory = { told: -1, enemies: [], falls: [] } as unknown as Shot['memory'];
  const see = (time: number, enemies: BreachEnemy[], effects: BreachEffect[]) =>
    witness({ memory, b: { time, wave: 3, tier: 1, enemies, effects } } as unknown as Shot);
  see(50, [enemy(1, 0, 0.5, 7), enemy(2, 0, 0.1, 8), enemy(3, 1, 0.5, 2, true)], []);
  const deaths = [kill(50.1, 0, 0.52), kill(50.1, 1, 0.51), kill(50.1, 2, 0)];
  see(50.15, [enemy(2, 0, 0.12, 8)], deaths);
  see(50.3, [enemy(2, 0, 0.14, 8)], deaths);
  expect(memory.falls.map(({ lane, kind, boss }) => [lane, kind, boss])).toEqual([
    [0, 7, false],
    [1, 2, true],
    [2, expect.toSatisfy((kind: number) => Math.floor(kind / 2) === 2), false],
  ]);
  // Out of the portal, down the road.
  expect(memory.falls[2]!.to).toBeGreaterThan(0.19);
});
