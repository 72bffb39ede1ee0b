/*
 * Tests how the phone presents joint offensives: the invitation card with its obstacles, the
 * prepare and dismiss actions, and the list of past results. Each test starts from `invitation`,
 * changes the phone's model or the invitation directly, then presses actions and reads the
 * rendered body or the sent messages.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';
import type { JointResult } from './rules.ts';
import { lastResult, pending } from './panel.ts';

/** Ana is invited to take the sector beside her ally's. */
function invitation() {
  const seat = testPhone();
  const { phone, world } = seat;
  const [target, tile] = phone.m.targets as [number, number];
  const goal = world.tiles.find(({ kind }) => kind === 'city')!.id;
  const lead = { id: 'bot-ash0', tile, army: 1, state: 'moving' as const };
  // The phone's model receives this same object, so a test that later changes `current.end` also
  // changes what the panel sees.
  const current = { id: 'joint1', start: 0, end: phone.v.time + 60, parallel: false, goal, target, lead, wing: null };
  phone.m.tarrowen.joint = { current, past: [] };
  phone.m.available = 20;
  return { ...seat, current, goal, target, lead };
}

const prepare = (body: string): string => /<button[^>]*data-act="jfPrepare"[^>]*>/.exec(body)![0];

test('the card says why nobody can march yet', () => {
  const { phone, body, target, press } = invitation();
  press('twOpen', 'map');
  expect(prepare(body('twWorld'))).not.toContain('disabled');
  phone.m.available = 4;
  expect(body('twWorld')).toContain('five free troops');
  phone.m.targets = phone.m.targets.filter((id) => id !== target);
  expect(body('twWorld')).toContain('Wait for the allied capture');
  expect(prepare(body('twWorld'))).toContain('disabled');
});

test('an invitation is prepared or declined only while it is open', () => {
  const { phone, press, send, current, target } = invitation();
  expect(pending(phone)).toBe(1);
  press('jfDismiss', 'joint1');
  expect(send).toHaveBeenCalledExactlyOnceWith({ type: 'jointDismiss', id: 'joint1' });
  press('jfPrepare', 'joint1');
  expect(phone).toMatchObject({ dialog: 'deploy', tile: target });
  // `isOpen` asks for an end strictly later than now, so an end equal to the current time already
  // closes the invitation. The second dismissal then sends nothing, and the total stays at one
  // message.
  current.end = phone.v.time;
  press('jfDismiss', 'joint1');
  expect(pending(phone)).toBe(0);
  expect(send).toHaveBeenCalledOnce();
});

test('a result is news for a while, but not to whoever had declined', () => {
  const { phone, body, press, lead, goal } = invitation();
  // `wing` is filled because `results` drops pairs without one.
  const past = (id: string, at: number, muted: boolean) =>
    ({ id, at, muted, side: 'ash', goal, lead, wing: lead, held: 1, after: null }) as JointResult & { muted: boolean };
  const { time } = phone.v;
  phone.m.tarrowen.joint = {
    current: null,
    past: [past('c', time, true), past('b', time, false), past('a', -99, false)],
  };
  // 'c' comes first but is muted, so the search moves on to 'b', whose age is 0.
  expect(lastResult(phone)?.id).toBe('b');
  press('twOpen', 'war');
  expect(body('twWorld')).toContain('Show previous · 2');
  press('jfOlder');
  press('jfResult', 'a');
  expect(body('twWorld')).toMatch(/data-id="a"[^>]*aria-expanded="true"/);
});
