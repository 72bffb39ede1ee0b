/*
 * Checks the price of a relic's successive levels and the rules for passing relics between heroes,
 * each time on a new commander.
 */
import { expect, test } from 'vitest';
import { commander } from '../../engine/commander.ts';
import type { World } from '../../ground/records.ts';
import { equip, forgeCost, relicLevel } from './rules.ts';

const fresh = () => commander({ time: 0, clock: 0 } as World, 'ana', 0);

test('each level of a relic asks for more', () => {
  const p = fresh();
  p.buildings.workshop = 1;
  // With a workshop at level 1 the time is 48 / 1.04, about 46.2, rounded up to 47.
  expect(forgeCost(p, 'compass')).toEqual({
    level: 1,
    hq: 2,
    shop: 1,
    rank: 0,
    food: 0,
    metal: 100,
    cores: 2,
    seconds: 47,
  });
  p.relics.compass = 1;
  expect(forgeCost(p, 'compass')).toMatchObject({ level: 2, hq: 5, shop: 5, rank: 1, metal: 400, cores: 4 });
  // Level 5 is the last. `constructor` is a property that plain objects inherit, so it must not
  // pass for a relic.
  p.relics.compass = 5;
  expect([forgeCost(p, 'compass'), forgeCost(p, 'constructor')]).toEqual([null, null]);
});

test('a relic moves from hero to hero, but not away from the field', () => {
  const p = fresh();
  p.relics = { ember: 3, aegis: 1 };
  expect(equip(p, 'nova', 'ember', [])).toBe(true);
  expect(relicLevel(p, 'ember')).toBe(3);
  // Nova wears the relic and is locked, which blocks the transfer although rex is free.
  expect(equip(p, 'rex', 'ember', ['nova'])).toBe(false);
  expect(equip(p, 'nova', 'ember', [])).toBe(false);
  expect(equip(p, 'rex', 'ember', [])).toBe(true);
  expect(equip(p, 'rex', 'aegis', [])).toBe(true);
  // Taking aegis pushed ember off rex.
  expect(p.equippedRelics).toEqual({ rex: 'aegis' });
  // Aegis is worn, but not by a hero in the acting squad.
  expect(relicLevel(p, 'aegis')).toBe(0);

  expect(equip(p, 'rex', 'crown', [])).toBe(false);
  expect(equip(p, 'iris', 'ember', [])).toBe(false);
  expect(equip(p, 'nova', 'none', [])).toBe(false);
  expect(equip(p, 'rex', 'none', [])).toBe(true);
  expect(p.equippedRelics).toEqual({});
});
