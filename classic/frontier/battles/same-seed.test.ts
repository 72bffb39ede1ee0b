/*
 * Plays one war from a fixed seed twice, once straight through and once with JSON reloads on the
 * way, and expects equal worlds. Orders go in through `act` and time through `tick`, so both runs
 * get the same input, and state that a reload loses or alters can show up as a difference.
 */
import { expect, test } from 'vitest';
import { seat } from '../territory/fixture.ts';
import type { World } from '../ground/records.ts';
import { act } from '../engine/act.ts';
import { migrate } from '../engine/migrate.ts';
import { createWorld } from '../engine/world-creation.ts';
import { tick } from '../engine/world-step.ts';
import { tarrowenTargets } from '../territory/network/rules.ts';

const reload = (w: World): World => migrate(JSON.parse(JSON.stringify(w)), 0);

/** War between fresh commanders and all rivals, by commands alone, with a reload at each of these steps. */
function war(reloads: number[] = []): World {
  let w = createWorld(7, 0);
  // After a reload these still point into the old world, so later orders may take only lasting
  // values from them, such as `ann.home`.
  const [ann, bob, cid] = seat(w, 'ann', 'bob', 'cid');
  const [near, far] = tarrowenTargets(w, ann);
  // The rivals attack at once instead of after some minutes.
  for (const bot of w.bots) bot.nextExpansion = 1;

  // Looked up when the order is given, since the rally does not exist before the siege is sent.
  const siege = () => w.rallies.find(({ leader }) => leader === bob.id)?.id;
  // Commands are functions so that they read `w` at their own step; the archive entry for the
  // replay, for one, comes into being during the war.
  const orders: [step: number, id: string, command: () => object][] = [
    [0, 'ann', () => ({ type: 'attack', army: 0, tile: near, count: 10 })],
    [0, 'ann', () => ({ type: 'attack', army: 1, tile: far, count: 10 })],
    [0, 'bob', () => ({ type: 'expedition', army: 1, stage: 1 })],
    [0, 'cid', () => ({ type: 'hunt', army: 0, id: w.titan.id, count: cid.troops })],
    [150, 'ann', () => ({ type: 'autoPowers', army: 0, enabled: true })],
    [160, 'ann', () => ({ type: 'move', army: 0, x: 0.2 })],
    [300, 'ann', () => ({ type: 'retreat', army: 1 })],
    [400, 'bob', () => ({ type: 'siege', army: 0, tile: ann.home })],
    [650, 'bob', () => ({ type: 'siegeOrder', id: siege(), order: 'press' })],
    [660, 'ann', () => ({ type: 'siegeSkill', id: siege(), hero: 'nova' })],
    [850, 'ann', () => ({ type: 'replay', id: w.archive[0]!.id })],
  ];
  for (let step = 0; step < 860; step += 1) {
    for (const [at, id, command] of orders) {
      // A refused order fails at once instead of quietly turning this into another war.
      if (at === step) expect(act(w, id, command() as never), `${id} at ${step}`).toBe(true);
    }
    // Comes after the orders of the step and before its tick, so the reload also has to carry
    // orders that were only just given.
    if (reloads.includes(step)) w = reload(w);
    tick(w, 0.05);
  }
  return w;
}

// The uninterrupted world is reloaded once at the end too, so that changes made by the round trip
// itself do not count as differences.
test('the same seed gives the same battles to the last soldier, also when they are reloaded in their middle', () => {
  const w = war();
  const [ann, bob, cid] = w.players;
  // Null is the result of the hunt, which is neither won nor lost.
  const results = [ann, bob, cid].map((p) => p!.laneReports.map(({ won }) => won));
  expect(results).toEqual([[true, false], [true], [null]]);
  expect(w.bots.flatMap(({ laneReports = [] }) => laneReports).length).toBeGreaterThan(5);
  expect(w.archive).toMatchObject([{ attacker: 'bob', defender: 'ann' }]);
  expect(ann!.selectedReplay).toBe(w.archive[0]!.id);

  // On the road, before the guardians fall, and between the orders of the siege.
  expect(reload(war([170, 320, 655, 670]))).toEqual(reload(w));
});
