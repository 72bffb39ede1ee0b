/*
 * Tests the expedition page through the text it renders and the actions its controls send. Each
 * test changes the commander, refreshes or presses a control, and reads the page again. Labels are
 * compared together with whether the control can be pressed.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';

function setUp() {
  const seat = testPhone();
  const body = () => seat.body('exBook');
  return {
    ...seat,
    body,
    /** Text of an action's first control, and whether it can be pressed. */
    control(action: string): [string, boolean] | undefined {
      // The first part must match lazily: a greedy one would swallow " disabled" too, and every
      // control would look pressable. The attribute has to stand last in its tag.
      const found = new RegExp(`data-act="${action}"[^>]*?( disabled)?>(.*?)</button>`).exec(body());
      return found ? [found[2]!, !found[1]] : undefined;
    },
  };
}

test('the page opens on the next stage and says what a later one waits for', () => {
  const { phone, body, press, control, send } = setUp();
  expect(control('exLaunch')).toEqual(['Deploy · 1', true]);
  expect(body()).toContain('First clear');
  expect(body()).not.toContain('Elite route');
  press('exSelect', '5');
  expect(phone.returnScroll).toBe(0);
  expect(control('exLaunch')).toEqual(['Complete stage 4', false]);
  press('exSelect', '1');
  press('exLaunch', '1');
  expect(send).toHaveBeenCalledWith({ type: 'expedition', stage: 1, army: 0 });
});

test('patrols need three stars and a free army, whatever the sortie would take along', () => {
  const { me, refresh, press, control, body } = setUp();
  me.front.stars = [3, 2];
  me.sorties = [0, 1, 2].map(() => ({ share: 100, reserve: 9999 }));
  refresh();
  // With two stages cleared the page opens on stage 3, which has no stars to patrol with.
  expect(control('exSweep')).toBeUndefined();
  press('exSelect', '1');
  expect(control('exLaunch')![1]).toBe(false);
  expect(control('exSweep')).toEqual(['Patrol + XP · 3/3', true]);
  expect(body()).toContain('First personal clear on this route · +7 base XP for ');
  // The used patrols count only if the stored day is the world's current one; otherwise the page
  // would still offer 3/3.
  me.front.day = Math.floor(Date.UTC(2026, 5, 10) / 86_400_000);
  me.front.used = 3;
  refresh();
  expect(control('exSweep')).toEqual(['Patrol + XP · 0/3', false]);
});

test('chests open with their stars and stay open', () => {
  const { me, refresh, body, press } = setUp();
  // Eight stages of 3 and two of 1 make 26 stars: enough for the chest at 21, not for the one at
  // 30.
  me.front.stars = Array.from({ length: 10 }, () => 3).fill(1, 8);
  me.front.chests = ['0:0'];
  refresh();
  press('exSelect', '10');
  expect(body()).toContain('✓ 12 ★');
  expect(body()).toMatch(/data-id="0:1" class="vr-blue">21 ★ ↓/);
  expect(body()).toMatch(/data-id="0:2" class="" disabled>30 ★</);
});
