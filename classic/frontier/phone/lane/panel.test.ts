import { beforeEach, expect, test, vi } from 'vitest';
import { testPhone, type TestPhone } from '../shell/fixture.ts';
import { launch } from '../../battles/lane/launch.ts';
import type { LaneBattle, LaneObject } from '../../battles/lane/rules.ts';

let phone: TestPhone;
let battle: LaneBattle;

beforeEach(() => {
  phone = testPhone();
  const { world, me } = phone;
  const tile = world.tiles.find(({ kind }) => kind === 'mine')!;
  launch(world, me, tile, { key: 'ana#0', army: 0, regular: 20, count: 20, roster: {}, kind: 'attack' } as never);
  battle = world.battles[0]!;
  show();
});

/** Shows the battle as it is now. */
function show(): void {
  phone.refresh();
  phone.shell.state.battle = phone.shell.v.battles[0]!;
}

const foe: LaneObject = { at: 2, kind: 'enemy', x: 0.5, y: 0.3, value: '', hp: 9, maxHp: 9 };
/** A power's button by its hero. */
const power = (hero: string) =>
  phone.shell.screens.lane.powers().match(new RegExp(`<button[^>]*data-id="${hero}"[^]*?</button>`))![0];

test('powers say what they wait for', () => {
  const { shell } = phone;
  battle.t = 3;
  show();
  // Nova strikes, so she needs a foe; Bram can always shield, up to the highest barrier.
  expect(power('nova')).toMatch(/disabled.*Wait/);
  expect(power('bram')).not.toContain('disabled');
  battle.objects.push(foe);
  battle.barrier = 999;
  battle.burstReady = 0;
  battle.cooldowns = { nova: 6.4 };
  show();
  expect(power('nova')).toMatch(/disabled.*4 s/);
  expect(power('bram')).toMatch(/disabled.*Max/);
  expect(shell.screens.lane.activeEffects()).toBe('Shield 999');
  expect(shell.screens.lane.fight()).toMatch(/data-act="burst"[^>]*><span>Squad · Activate/);
  shell.state.v = { ...shell.v, offline: true };
  expect(shell.screens.lane.fight().match(/<button[^>]* disabled/g)).toHaveLength(8);
});

test('the column follows the thumb at once, but the host decides at the gates', () => {
  vi.stubGlobal('matchMedia', () => ({ matches: false }));
  const { state, screens } = phone.shell;
  const lead = (now: number) => screens.lane.lead(now)!;
  lead(1000);
  state.nextX = 0.9;
  expect(lead(1100) - 0.5).toBeCloseTo(0.19);
  for (let now = 1200; now < 1600; now += 100) lead(now);
  expect(lead(1600)).toBeCloseTo(0.9);

  // The host still has the column on the right when the gates come: the picture waits at the middle.
  Object.assign(battle, { x: 0.9, aim: 0.9, t: 3 });
  for (const gate of battle.objects) gate.y = 0.8;
  show();
  state.nextX = 0.1;
  for (let now = 1700; now < 2500; now += 100) lead(now);
  expect(lead(2500)).toBe(0.5);
  battle.x = 0.45;
  show();
  expect(lead(2600)).toBeLessThan(0.5);
});
