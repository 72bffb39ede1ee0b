/*
 * Checks the lending of troops, the refusal of bad requests and the use of bought items, each case
 * on a city of its own made by `city`. Refusals are compared against a copy of the whole world,
 * since the host relies on a thrown text having changed nothing.
 */
import { expect, test } from 'vitest';
import type { Commander, World } from '../ground/records.ts';
import { itemTargets, mobilizeWorld, previewWorld, returnWorld, useCityItem } from './main-front-transfers.ts';
import { createWorld, join } from './world-creation.ts';

function city(): [World, Commander] {
  const w = createWorld(1, 0, { individualCity: true });
  return [w, join(w, 'ann', 'Ann')!];
}

test('lent troops come back exactly as they left', () => {
  const [w, p] = city();
  p.regiments = { infantry1: 4, armor2: 3 };
  const before = structuredClone(p);
  const transfer = mobilizeWorld(w, p, 20, { army: 0, ids: ['nova', 'bram'] });
  // The city starts with 28 troops, so lending 20 leaves 8, and both regiments go along whole.
  expect([p.troops, p.worldAway, transfer.roster]).toEqual([8, 20, { armor2: 3, infantry1: 4 }]);
  // Worth is capped at 2 for each soldier, so 20 of them give at most 40.
  expect(transfer.power).toBeLessThanOrEqual(40);
  expect(() => returnWorld(p, { count: 21, roster: {} })).toThrow('Retour de district incohérent.');
  returnWorld(p, transfer);
  expect(p).toEqual({ ...before, worldAway: 0 });
});

// 29 is one more than the troops at home, and the last row names the right heroes in the wrong
// order.
test.each([
  [0, undefined, 'Effectif indisponible dans la cité.'],
  [1.5, undefined, 'Effectif indisponible dans la cité.'],
  [29, undefined, 'Effectif indisponible dans la cité.'],
  [5, { army: 3, ids: [] }, 'Choisis une escouade valide.'],
  [5, { army: 1, ids: ['rex'] }, 'Ces héros sont déjà en mission. Choisis une autre escouade.'],
  [5, { army: 0, ids: ['bram', 'nova'] }, 'La formation a changé. Vérifie les héros avant le départ.'],
])('%s troops with %o are refused', (count, choice, text) => {
  const [w, p] = city();
  p.worldTeams = [{ army: 1, ids: ['rex'] }];
  const before = structuredClone(w);
  expect(() => previewWorld(w, p, count, choice)).toThrow(text);
  expect(w).toEqual(before);
});

test('an item acts on the exact job it was bought for', () => {
  const [w, p] = city();
  p.job = { kind: 'build', id: 'mill', start: 0, end: 1000 };
  const target = itemTargets(w, p).build[0]!;
  expect(target).toEqual({ key: 'mill/0/1000', name: 'Serres', seconds: 1000 });
  useCityItem(w, p, 'build', target.key);
  expect(p.job.end).toBe(700);
  // The item took 300 seconds off, which turned the key into mill/0/700, so the old one matches
  // nothing.
  const stale = 'Cible indisponible ou déjà modifiée. Ton objet est conservé.';
  expect(() => useCityItem(w, p, 'build', target.key)).toThrow(stale);
  expect(() => useCityItem(w, p, 'constructor', target.key)).toThrow(stale);
  w.time = 500;
  // 700 - 300 lies before the present 500, so the end is held at 500 and the job completes at
  // once.
  useCityItem(w, p, 'build', 'mill/0/700');
  expect([p.job, p.buildings.mill]).toEqual([null, 2]);

  expect(itemTargets(w, p).module[0]).toEqual({
    key: 'nova/gear/0',
    name: 'Nova · Module offensif 0 → 1',
  });
  useCityItem(w, p, 'module', 'nova/gear/0');
  expect([p.gear.nova, p.events[1]!.progress]).toEqual([1, 1]);
});
