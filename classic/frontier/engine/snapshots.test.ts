/*
 * Checks that the public wall and a seat's view reveal only what they should, leave the world
 * unchanged and stay small for a city on its own board.
 */
import { expect, test } from 'vitest';
import { march } from '../battles/march/rules.ts';
import { view, wall } from './snapshots.ts';
import { createWorld, join } from './world-creation.ts';
import { tick } from './world-step.ts';

test('a snapshot shows each seat its own secrets only, and takes nothing from the world', () => {
  const w = createWorld(3, 0);
  const p = join(w, 'ann', 'Ann')!;
  tick(w, 10);
  p.food = 10.9;
  p.regiments = { infantry1: 3 };
  march(w, p, p.home, p.home - 1, 'attack', 0, 20);
  // Both run once before the clone, so that anything a first reading fills in does not count as a
  // change.
  wall(w);
  view(w, 'ann');
  const before = structuredClone(w);

  const shared = wall(w);
  const { me, ...open } = view(w, 'ann', shared);
  expect(open).toEqual(shared);
  expect(me).toMatchObject({ food: 10, available: 8, deployedHeroes: ['nova', 'bram'] });
  for (const secret of ['journal', 'radarLog', 'defenseRecord', 'siegeLosses', 'roomState'])
    expect(me).not.toHaveProperty(secret);
  expect(shared.marches[0]).not.toHaveProperty('roster');
  // A rival's id gets no private record either, since view looks only among the human players.
  for (const id of ['nobody', w.bots[0]!.id]) expect(view(w, id, shared).me).toBeNull();
  expect(shared.players.map((q) => 'canGuard' in q)).toEqual([false, ...w.bots.map(() => true)]);
  expect(w).toEqual(before);
});

test('a city inside the main front is shown without the board on which it stands alone', () => {
  const w = createWorld(3, 0, { individualCity: true });
  join(w, 'ann', 'Ann');
  // Counts characters of JSON; the wall sends an empty tile list for such a world.
  expect(JSON.stringify(view(w, 'ann')).length).toBeLessThan(30_000);
});
