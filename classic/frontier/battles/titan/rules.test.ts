/*
 * Takes a world's titan through hit points, shared damage, kill or escape, rest and the next
 * spawn. `hunters` makes the world, `hunt` puts a commander into a battle, and `tick` closes the
 * hunt once the titan is dead or its time is up. All battles draw on the one pool in `w.titan`,
 * while shell, slams and damage dealt by one battle sit in its own `b.titan`.
 */
import { expect, test } from 'vitest';
import type { Commander, World } from '../../ground/records.ts';
import type { LaneBattle } from '../lane/rules.ts';
import { score } from '../../numbers/economy/payment.ts';
import { report } from '../../ground/messages.ts';
import { createWorld, join } from '../../engine/world-creation.ts';
import { finish } from '../lane/finish.ts';
import { hit } from '../lane/hit.ts';
import { launch } from '../lane/launch.ts';
import { march } from '../march/rules.ts';
import { hitTitan, huntMotion, spawn, tick as advance, wall } from './rules.ts';
import { check } from './save-check.ts';

function hunters(...ids: string[]): World {
  const w = createWorld(1, 0, { individualCity: true });
  for (const id of ids) join(w, id, id);
  return w;
}

function hunt(w: World, p: Commander): LaneBattle {
  p.troops = 100;
  march(w, p, p.home, w.titan.tile, 'hunt', 0, 100);
  // Taking the march off the list lets the battle start at once, with no travel time to play
  // through.
  const m = w.marches.pop()!;
  launch(w, p, w.tiles[w.titan.tile]!, { ...m, hunt: w.titan.id });
  return w.battles.at(-1)!;
}

const tick = (w: World): void => advance(w, { finish, report, score });

test('hit points follow the hunters, until the first hunt leaves', () => {
  const w = hunters('ann');
  expect(w.titan).toMatchObject({ id: 't1', index: 0, level: 1, max: 1785 });
  expect(w.tiles[w.titan.tile]!.kind).toBe('monster');
  w.titan.scaled = true;
  join(w, 'bob', 'Bob');
  // Rescaled for two hunters it would be 1785 × 1.48, rounded up to 2642.
  expect(w.titan.max).toBe(1785);
});

test('all hunters strike one pool, and the best ones share the extra ticket', () => {
  const w = hunters('ann', 'bob', 'cid');
  const [ann, bob, cid] = w.players;
  const battles = w.players.map((p) => hunt(w, p));
  const { max } = w.titan;
  hitTitan(w, battles[0]!, 500);
  hitTitan(w, battles[1]!, 100);
  hitTitan(w, battles[1]!, 400);
  check(structuredClone(w));
  // The blow is cut to what the pool still holds after 500 + 100 + 400.
  expect(hitTitan(w, battles[2]!, 1e6)).toBe(max - 1000);
  expect(w.titan.hp).toBe(0);
  // Forces a three-way tie at 500, so each hunter gets the base ticket and the extra one. It has
  // to follow `check`, as the scores no longer add up to the damage.
  w.titan.scores[2]!.damage = 500;
  const tickets = ann!.tickets;
  tick(w);
  expect([ann, bob, cid].map((p) => p!.tickets - tickets)).toEqual([2, 2, 2]);
  expect(w.battles).toHaveLength(0);
  expect(ann!.laneReports[0]).toMatchObject({ won: true, titan: true });
  expect(wall(w)).toMatchObject({ active: false, left: 75 });
  // Reaches the end of the rest exactly, which is enough for `tick` to spawn the next titan.
  w.time += 75;
  tick(w);
  expect(w.titan).toMatchObject({ id: 't2', level: 2, index: 1, active: true });
});

test('an escaped titan pays nobody and comes back weaker, but never below level 1', () => {
  const w = hunters('ann');
  const b = hunt(w, w.players[0]!);
  hit(w, b, { ...b.objects[0]!, kind: 'enemy', hp: 62 }, 62);
  hitTitan(w, b, 130);
  w.titan.level = 3;
  w.time = w.titan.end;
  tick(w);
  expect(w.players[0]!.notice!.en).toBe('The titan escaped. Damage dealt · 130');
  // The columns before the titan count nowhere in the result.
  expect(w.players[0]!.laneReports[0]).toMatchObject({ won: null, en: 'Hunt · 130 damage', roadLog: { damage: 130 } });
  // The old titan still had hit points, so each spawn lowers the level by one: 3, 2, 1, then held
  // at 1.
  spawn(w);
  expect(w.titan.level).toBe(2);
  spawn(w);
  spawn(w);
  expect(w.titan.level).toBe(1);
});

test('a closed shell lets a fifth through, at least one point', () => {
  const w = hunters('ann');
  const b = hunt(w, w.players[0]!);
  b.titan!.armored = true;
  // Zero damage returns early, 3 × 0.2 = 0.6 rounds to 1, and 100 × 0.2 is 20.
  expect([0, 3, 100].map((damage) => hitTitan(w, b, damage))).toEqual([0, 1, 20]);
});

test('the colossus slams each announced lane once', () => {
  const w = hunters('ann');
  const b = hunt(w, w.players[0]!);
  const titan = { ...b.objects[0]!, kind: 'boss' as const, at: 10 };
  b.t = 11;
  huntMotion(w, b, titan);
  expect(b.titan!.warning!.x).toBe(0.5);
  // Ages 1.6, 1.65 and 3 all lie in the first 3.6 s cycle: the first one slams for 22 % of 100
  // troops, and `slam` then blocks the others.
  for (const t of [11.6, 11.65, 13]) {
    b.t = t;
    huntMotion(w, b, titan);
  }
  expect(b).toMatchObject({ count: 78, loss: 22 });
});

test('a save whose scores do not add up is refused', () => {
  const w = hunters('ann');
  hitTitan(w, hunt(w, w.players[0]!), 10);
  // The scores still sum to 10, but `max` - `hp` is now 9.
  w.titan.hp += 1;
  expect(() => check(w)).toThrow('Invalid Varrow hunt');
});
