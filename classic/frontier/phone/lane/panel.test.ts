/*
 * Runs the lane controls on a battle launched in a test world. The tests change the world's
 * `battle`, then call `show` to bring the change to the phone before they read markup or move the
 * column.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { launch } from '../../battles/lane/launch.ts';
import type { LaneBattle, LaneObject } from '../../battles/lane/rules.ts';
import type { Phone } from '../kit/phone.ts';
import { type TestPhone, testPhone } from '../shell/fixture.ts';
import { lead, powers } from './controls.ts';
import { activeEffects, fight } from './fight.ts';

let seat: TestPhone;
let phone: Phone;
let battle: LaneBattle;

beforeEach(() => {
  seat = testPhone();
  phone = seat.phone;
  const { world, me } = seat;
  const tile = world.tiles.find(({ kind }) => kind === 'mine')!;
  // `as never` lets the order through with only these fields.
  launch(world, me, tile, { key: 'ana#0', army: 0, regular: 20, count: 20, roster: {}, kind: 'attack' } as never);
  battle = world.battles[0]!;
  show();
});

/** Shows the battle as it is now. */
function show(): void {
  // The refresh comes first, because the phone's battle is then picked from the renewed view.
  seat.refresh();
  phone.battle = phone.v.battles[0]!;
}

const foe: LaneObject = { at: 2, kind: 'enemy', x: 0.5, y: 0.3, value: '', hp: 9, maxHp: 9 };
/** A power's button by its hero. */
const power = (hero: string) => powers(phone).match(new RegExp(`<button[^>]*data-id="${hero}"[^]*?</button>`))![0];

test('powers say what they wait for', () => {
  battle.t = 3;
  show();
  // Nova strikes, so she needs a foe; Bram can always shield, up to the highest barrier.
  expect(power('nova')).toMatch(/disabled.*Wait/);
  expect(power('bram')).not.toContain('disabled');
  battle.objects.push(foe);
  battle.barrier = 999;
  battle.burstReady = 0;
  // Nova is ready at battle second 6.4 and it is second 3, so 3.4 remain and show as 4.
  battle.cooldowns = { nova: 6.4 };
  show();
  expect(power('nova')).toMatch(/disabled.*4 s/);
  expect(power('bram')).toMatch(/disabled.*Max/);
  expect(activeEffects(phone)).toBe('Shield 999');
  expect(fight(phone)).toMatch(/data-act="burst"[^>]*><span>Squad · Activate/);
  phone.v = { ...phone.v, offline: true };
  // Two powers, the automatic powers, both arrows, the squad power, the pilot and the retreat; the
  // way back and the help stay usable.
  expect(fight(phone).match(/<button[^>]* disabled/g)).toHaveLength(8);
});

test('the column follows the thumb at once, but the host decides at the gates', () => {
  vi.stubGlobal('matchMedia', () => ({ matches: false }));

  const column = (now: number) => lead(phone, now)!;
  // The first frame places the column at the battle's 0.5 and starts the frame clock.
  column(1000);
  phone.nextX = 0.9;
  expect(column(1100) - 0.5).toBeCloseTo(0.19);
  // Steps of 100 ms, because `lead` counts no more than that per frame.
  for (let now = 1200; now < 1600; now += 100) column(now);
  expect(column(1600)).toBeCloseTo(0.9);

  // The host still has the column on the right when the gates come: the picture waits at the middle.
  Object.assign(battle, { x: 0.9, aim: 0.9, t: 3 });
  for (const gate of battle.objects) gate.y = 0.8;
  show();
  phone.nextX = 0.1;
  for (let now = 1700; now < 2500; now += 100) column(now);
  // Exactly the middle, since `heldBack` returns 0.5 for a column coming from the right.
  expect(column(2500)).toBe(0.5);
  battle.x = 0.45;
  show();
  // The host is now on the left too, so the column may cross.
  expect(column(2600)).toBeLessThan(0.5);
});
