/*
 * Exercises the drone rules on a small real world: prices, slots, the freeze during a march, army
 * bonuses, the battle pulse and the parts earned. Most tests set level and ranks directly on the
 * record, then go through the same functions as the game. The save check closes two of them, once
 * to accept the result and once to refuse it.
 */
import { expect, test } from 'vitest';
import type { Commander, World } from '../../ground/records.ts';
import type { LaneBattle, LaneObject } from '../../battles/lane/rules.ts';
import { deployments } from '../../numbers/armies.ts';
import { createWorld, join } from '../../engine/world-creation.ts';
import { march } from '../../battles/march/rules.ts';
import { order as apply, launch, pulse, salvage, strength, travel, upgrade } from './rules.ts';
import { check } from './save-check.ts';

function camp(level = 0): [World, Commander] {
  const w = createWorld(1, 0, { individualCity: true });
  const p = join(w, 'ann', 'Ann')!;
  p.buildings.hq = 2;
  p.drone!.level = level;
  return [w, p];
}

/**
 * Passes the real `deployments`, so that a march started in a test freezes the loadout.
 */
const order = (w: World, p: Commander, type: string, id?: string, army?: number): boolean =>
  apply(w, p, { type, id, army } as never, { deployments });

// For frame 5: 30 + 12 × 25 = 330 metal, floor(0.6 × 5) = 3 cores and 5 + 1 = 6 parts. For wing 9:
// 35 × 81 = 2835 metal, 9 cores, 27 parts and drone level 18.
test.each([
  ['frame', 0, { metal: 30, cores: 0, parts: 0, hangar: 0 }],
  ['frame', 5, { metal: 330, cores: 3, parts: 6, hangar: 1 }],
  ['frame', 24, { metal: 6942, cores: 14, parts: 25, hangar: 12 }],
  ['wing', 1, { metal: 35, cores: 1, parts: 3, level: 2 }],
  ['wing', 9, { metal: 2835, cores: 9, parts: 27, level: 18 }],
])('the next step of %s from %i', (id, from, price) => {
  const drone = camp()[1].drone!;
  if (id === 'frame') drone.level = from;
  else drone.ranks[id] = from;
  expect(upgrade(drone, id)).toMatchObject(price);
});

test('assembly brings a first module; slots limit the others, and ranks stay', () => {
  const [w, p] = camp();
  expect(order(w, p, 'droneUpgrade', 'frame')).toBe(true);
  expect(p.drone).toMatchObject({ level: 1, installed: ['ember'] });
  // The second step asks for 2 parts and the drone has none; assembly itself needed none.
  expect(order(w, p, 'droneUpgrade', 'frame')).toBe(false);
  p.drone!.level = 10;
  p.drone!.ranks.ember = 4;
  // Level 10 has two slots. Wing joins ember, lens finds no room, the second tap on ember removes
  // it, and lens then fits.
  expect(['wing', 'lens', 'ember', 'lens'].map((id) => order(w, p, 'droneSlot', id))).toEqual([
    true,
    false,
    true,
    true,
  ]);
  expect(p.drone).toMatchObject({ installed: ['wing', 'lens'], ranks: { ember: 4 } });
  // Every plain object inherits `constructor`, so only an own-key lookup refuses it.
  expect(order(w, p, 'droneSlot', 'constructor')).toBe(false);
  check(w);
});

test('the loadout is frozen while its army is away', () => {
  const [w, p] = camp(5);
  // Refused because the drone already follows army 0.
  expect(order(w, p, 'droneArmy', undefined, 0)).toBe(false);
  march(w, p, p.home, p.home + 1, 'gather', 1, 5);
  // The followed army is at home here; it is the chosen one that is away.
  expect(order(w, p, 'droneArmy', undefined, 1)).toBe(false);
  expect(order(w, p, 'droneArmy', undefined, 2)).toBe(true);
  march(w, p, p.home, p.home + 1, 'gather', 2, 5);
  expect(order(w, p, 'droneSlot', 'wing')).toBe(false);
});

test('modules help the followed army alone', () => {
  const p = camp(10)[1];
  p.drone!.installed = ['wing'];
  p.drone!.ranks.wing = 5;
  p.drone!.ranks.link = 5;
  expect([travel(p, 0), travel(p, 1)]).toEqual([1.2, 1]);
  // Ten levels give 1 + 0.004 × 10 = 1.04. Link has rank 5 but is not installed, so it adds
  // nothing.
  expect([strength(p, 0), strength(p, 1)]).toEqual([1.04, 1]);
});

test('a pulse waits for an enemy, then strikes the nearest', () => {
  const [w, p] = camp(25);
  p.drone!.installed = ['ember', 'bloom', 'aegis'];
  p.drone!.ranks.bloom = 10;
  const b = { id: 'ann', army: 0, t: 2, count: 995, objects: [] as LaneObject[] } as LaneBattle;
  launch(p, b);
  const hit = (_w: World, _b: LaneBattle, o: LaneObject, damage: number): number => {
    o.hp -= damage;
    return damage;
  };
  pulse(w, b, p, 100, hit);
  // Without a target the pulse returns early and `ready` keeps the 2 set by `launch`.
  expect(b.drone!.ready).toBe(2);
  const foe = { kind: 'enemy', x: 0.2, y: 0.4, hp: 500 } as LaneObject;
  // The foe at y 0.4 beats the one at 0.3, and its twin at the same distance loses to the earlier
  // entry.
  b.objects = [{ ...foe, y: 0.3 }, foe, { ...foe }];
  pulse(w, b, p, 100, hit);
  // Bloom would bring 995 to 1005, but the count stops at 999. Aegis at rank 1 gives a barrier of
  // 2, and the next pulse is due at 2 + 4.6 − 0.05 × 25 = 5.35.
  expect(b).toMatchObject({ count: 999, barrier: 2, drone: { x: 0.2, y: 0.4, damage: 76, ready: 5.35 } });
  expect(foe.hp).toBe(424);
});

test('achievements bring parts to humans', () => {
  const [w, p] = camp();
  salvage(p, 'slay', 2);
  salvage(p, 'constructor');
  // The spread copy shares the same drone object, so parts credited to the bot would show up
  // below.
  salvage({ ...p, bot: true }, 'slay');
  expect(p.drone).toMatchObject({ parts: 16, earned: { slay: 16 } });
  // The copy says level 1 while the drone is at 0, which is enough for a refusal.
  w.battles.push({ id: 'ann', army: 0, drone: { frame: 0, level: 1 } } as LaneBattle);
  expect(() => check(w)).toThrow('Invalid Varrow companion');
});
