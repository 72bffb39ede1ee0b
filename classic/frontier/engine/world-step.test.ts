/*
 * Runs campaigns through tick and checks the state it leaves. They start at time 0 with one human,
 * and tests overwrite clocks, such as the season's rest or a march's end, to put an event just
 * ahead. Slice length matters: at most 0.05 s while a march or battle exists, otherwise up to 1 s.
 */
import { expect, test } from 'vitest';
import { march } from '../battles/march/rules.ts';
import type { Commander, World } from '../ground/records.ts';
import { createWorld, join } from './world-creation.ts';
import { tick } from './world-step.ts';

function campaign(): [World, Commander] {
  const w = createWorld(3, 0);
  return [w, join(w, 'ann', 'Ann')!];
}

test('time that is none changes nothing', () => {
  const [w] = campaign();
  const before = structuredClone(w);
  for (const dt of [0, -1, NaN, Infinity]) tick(w, dt);
  expect(w).toEqual(before);
});

test('a march arrives at the step that reaches its end, but for a rounding', () => {
  const [w, p] = campaign();
  for (const army of [0, 1]) march(w, p, p.home, p.home, 'return', army, 5);
  w.marches[0]!.end = 0.05 + 1e-9;
  // A march is due once its end is within 1e-8 of the world's time, so 1e-9 over still arrives and
  // 1e-7 over waits.
  w.marches[1]!.end = 0.05 + 1e-7;
  tick(w, 0.05);
  expect(w.marches.map(({ army }) => army)).toEqual([1]);
});

test('a study that ends on the way raises production from there on', () => {
  const earned = (end: number): number => {
    const [w, p] = campaign();
    const { food } = p;
    p.study = { id: 'agronomy', start: 0, end };
    tick(w, 60);
    return p.food - food;
  };
  const [early, half, never] = [earned(1e-9), earned(30), earned(1e9)];
  expect(early).toBeCloseTo(never * 1.08);
  // Thirty seconds pass at each rate: if the plain minute earns 100, early earns 108 and half
  // earns 104.
  expect(half).toBeCloseTo((early + never) / 2);
});

test('a season ends on time, pays its winner, and leaves towns and armies as they were', () => {
  const [w, p] = campaign();
  const bob = join(w, 'bob', 'Bob')!;
  p.score = 500;
  w.left = 0.3;
  march(w, p, p.home, p.home - 1, 'attack', 0, 20);
  const { cores, troops, buildings } = structuredClone(p);
  tick(w, 1);
  // The march holds slices to 0.05 s, so the rollover comes at 0.3 and the other 0.7 s already run
  // off the new season.
  expect(w).toMatchObject({ season: 2, left: w.duration - 0.7, marches: [], nextAI: 0.3 + 45 });
  expect(w.history).toMatchObject([{ season: 1, name: 'Ann', score: 500 }]);
  expect(p).toMatchObject({ cores: cores + 40, troops, buildings, score: 0 });
  expect(p.notice).toMatchObject({ fr: 'Saison remportée ! +40 cristaux', en: 'Season won! +40 crystals' });
  expect(bob.notice).toMatchObject({ fr: 'Nouvelle saison · +10 cristaux' });
});

test('everybody hears once, two minutes ahead, that alliances will be fixed', () => {
  const [w, p] = campaign();
  const news = 'In 2 min alliances will be fixed until the next season.';
  const heard = () => p.reports.filter(({ en }) => en === news).length;
  w.time = w.duration - 721;
  w.left = 721;
  tick(w, 0.5);
  expect(heard()).toBe(0);
  // A chest of the event whose round ends two minutes ahead.
  p.journal!.event.counts.points = 100;
  // The rest sinks from 720.5 to 718.5. The announcement is also given the rest from before the
  // slice, so it can tell the crossing from later slices.
  tick(w, 2);
  expect(p.notice!.en).toBe(news);
  tick(w, 200);
  expect(heard()).toBe(1);
});

test('a held season does not run down, nor slow the world at its end', () => {
  const [w] = campaign();
  // If this rest capped the slices, 20 seconds would take two million of them.
  w.left = 1e-5;
  w.holdCycle = true;
  tick(w, 20);
  expect(w).toMatchObject({ season: 1, left: 1e-5, time: 20, clock: 20 });
});
