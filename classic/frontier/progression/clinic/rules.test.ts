/*
 * Checks the infirmary's rules on a commander with 100 soldiers: who is admitted, what a treatment
 * costs, how it starts and ends, and how an outcome is worded. The expected numbers follow from
 * the formulas in `rules.ts` and must be worked out again when a factor there changes. The
 * functions change the commander they are given, so within a test each step builds on the one
 * before.
 */
import { expect, test } from 'vitest';
import { commander } from '../../engine/commander.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { admit, affordableBatch, beds, heal, outcomeText, recover, treatment } from './rules.ts';

const fresh = (changes: Partial<Commander> = {}): Commander =>
  Object.assign(commander({ time: 0, clock: 0 } as World, 'ana', 0), { troops: 100 }, changes);

// A first-level infirmary has 6 + 6 = 12 beds. Of 20 fallen, 53.2 % make 10.64, rounded to 11,
// which leaves one bed for the second battle. Both times the fallen leave the army, wounded or
// not: 100 − 40 = 60.
test('the infirmary takes in its share of the fallen, as long as it has beds', () => {
  const p = fresh();
  expect(beds(p)).toBe(12);
  expect(admit(p, {}, 50, 20)).toEqual({ survived: 30, wounded: 11, dead: 9 });
  expect(admit(p, {}, 30, 20)).toEqual({ survived: 10, wounded: 1, dead: 19 });
  expect(p.troops).toBe(60);

  const homeless = fresh();
  homeless.buildings.hospital = 0;
  expect(admit(homeless, {}, 50, 20)).toEqual({ survived: 30, wounded: 0, dead: 20 });
  expect(treatment(homeless, 200)).toBeNull();
});

test('specialists are saved first, the highest grades before all', () => {
  const regiments = { infantry2: 2, air2: 1, armor3: 1 };
  const p = fresh({ regiments: { ...regiments, infantry1: 1 } });
  const roster = { ...regiments };
  // Six fall, four of them specialists, and 53.2 % of six are wounded.
  expect(admit(p, roster, 6, 6)).toEqual({ survived: 0, wounded: 3, dead: 3 });
  // The single `armor3` goes first. `air2` and `infantry2` share a grade, so the key's text
  // decides and one `infantry2` is left out.
  expect(p.wounded).toEqual({ count: 3, roster: { armor3: 1, air2: 1, infantry2: 1 } });
  expect([roster, p.regiments]).toEqual([{}, { infantry1: 1 }]);
});

test('a treatment costs more for higher grades', () => {
  const p = fresh({ wounded: { count: 10, roster: { armor3: 2 } } });
  // Two soldiers of grade 3 add 2 × 0.4 × 3 = 2.4 to the work of ten, making 12.4. Food is 18.6,
  // metal 6.2 and time 65.6 / 1.055, each rounded up.
  expect(treatment(p, 200)).toMatchObject({ count: 10, max: 10, food: 19, metal: 7, seconds: 63 });
  // With 100 soldiers in a garrison of 104, only four can return, and the two specialists are
  // among them.
  expect(treatment(p, 104)).toMatchObject({ count: 4, max: 4, roster: { armor3: 2 } });
  // Refused in turn: more than are waiting, an empty batch, and a garrison without room.
  expect([treatment(p, 200, 11), treatment(p, 200, 0), treatment(p, 100)]).toEqual([null, null, null]);
});

test('without a count the largest batch that can be paid is treated, and returns with its grades', () => {
  const w = { time: 5 } as World;
  const p = fresh({ wounded: { count: 10, roster: { air1: 1 } }, food: 9, metal: 9 });
  const services = { cap: () => 200, pay: () => true } as unknown as EngineServices;
  // Five soldiers are 5.4 of work and cost 9 food, all there is; six would cost 10.
  expect(affordableBatch(p, 200)).toBe(5);
  expect(heal(w, p, services)).toBe(true);
  expect(p.healing).toMatchObject({ count: 5, roster: { air1: 1 }, start: 5 });
  expect(p.wounded).toEqual({ count: 5, roster: {} });
  expect(heal(w, p, services)).toBe(false);

  const told: unknown[] = [];
  // Both stubs drop the world and the commander, the first two arguments, and keep what the player
  // is told.
  const news = {
    missionEvent: (...event: unknown[]) => told.push(event.slice(2)),
    report: (...texts: unknown[]) => told.push(texts.slice(2)),
  } as unknown as EngineServices;
  // One second before the end nothing may change; at the end itself the group is due.
  const { end } = p.healing!;
  recover(w, p, end - 1, news);
  expect(p.troops).toBe(100);
  recover(w, p, end, news);
  expect([p.troops, p.regiments, p.healing]).toEqual([105, { air1: 1 }, null]);
  expect(told).toEqual([
    ['healed', 5],
    ['Infirmerie · 5 de retour dans la garnison', 'Infirmary · 5 returned to the garrison'],
  ]);
});

test('an outcome reads in both languages', () => {
  const outcome = { survived: 9, wounded: 2, dead: 1 };
  expect(outcomeText(outcome)).toBe('9 valides · 2 blessés · 1 morts');
  expect(outcomeText(outcome, true)).toBe('9 returned to duty · 2 wounded · 1 dead');
});
