/*
 * Feeds laneAudio a series of battle snapshots and checks which sound, if any, reaches a mocked
 * mixer. Each snapshot is compared with the one before through phone.lastCue, so the calls within
 * a test depend on their order.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { LaneBattleView } from '../../battles/lane/rules.ts';
import { testPhone, type TestPhone } from '../shell/fixture.ts';
import { laneAudio } from './sound.ts';

let phone: TestPhone;
const update = vi.fn();

// A fresh phone per test keeps the last cue of one test from reaching the next.
beforeEach(() => {
  phone = testPhone();
  update.mockClear();
  vi.stubGlobal('document', { hidden: false });
  Object.assign(phone.phone, { laneSound: true, mix: { update, stop: vi.fn() } });
});

/** What is heard when the next snapshot of the battle comes. */
function hear(change: Partial<LaneBattleView>): string {
  // The fixed key marks all snapshots as one battle; another key would silence the first one after
  // it.
  const calm = { key: 'ana#0', x: 0.5, count: 40, burstAt: null, cast: null, shot: null };
  phone.phone.battle = { ...calm, ...change } as LaneBattleView;
  update.mockClear();
  laneAudio(phone.phone);
  return update.mock.calls.map(([, [event]]) => event.type).join();
}

test('one sound a snapshot, the most important first', () => {
  expect(hear({ t: 1, count: 40 })).toBe('');
  // Troops fall from 40 to 30 as well, but the burst is tested first. The next snapshot repeats
  // burstAt 1.1, so only the loss is heard.
  expect(hear({ t: 1.15, count: 30, burstAt: 1.1 })).toBe('burst');
  expect(hear({ t: 1.3, count: 28, burstAt: 1.1 })).toBe('hit');
  expect(hear({ t: 1.45, count: 28, burstAt: 1.1, cast: { kind: 'heal', at: 1.4 } as LaneBattleView['cast'] })).toBe(
    '',
  );
});

test('at the breach kills are heard now and then, and blasts at once', () => {
  const hearBreach = (time: number, ...effects: [kind: string, at: number][]) => {
    phone.phone.dialog = 'bdHome';
    const live = { id: 'bd1', time, effects: effects.map(([kind, at]) => ({ kind, at, lane: 1 })) };
    phone.phone.m.breach = { live } as unknown as typeof phone.phone.m.breach;
    update.mockClear();
    laneAudio(phone.phone);
    return update.mock.calls.map(([, [event]]) => event.type).join();
  };
  expect(hearBreach(10)).toBe('');
  expect(hearBreach(10.15, ['kill', 10.1])).toBe('hit');
  // Only 0.15 s have passed since the hit at 10.15, less than the 0.65 s between kills. A blast
  // ignores that wait.
  expect(hearBreach(10.3, ['kill', 10.1], ['kill', 10.2])).toBe('');
  expect(hearBreach(10.45, ['kill', 10.4], ['blast', 10.4])).toBe('burst');
  expect(hearBreach(11.1, ['kill', 11.05])).toBe('hit');
  // The gap of 1.3 s exceeds 0.7 s, so the kill is not told.
  expect(hearBreach(12.4, ['kill', 12.3])).toBe('');
});

test('shots are heard now and then, and a stalled link tells nothing', () => {
  const heard = Array.from({ length: 12 }, (_, i) => hear({ t: 1 + 0.2 * i, shot: { at: 1 + 0.2 * i, x: 0, y: 0 } }));
  // The first snapshot only sets the baseline. Shots then sound at 1.2, 1.8, 2.4 and 3.0, because
  // 0.4 s is still under the 0.45 s spacing.
  expect(heard.filter(Boolean)).toEqual(['shot', 'shot', 'shot', 'shot']);
  expect(hear({ t: 5, count: 10 })).toBe('');
  // Time ran backwards, so nothing sounds, yet this snapshot becomes the baseline for 5.1.
  expect(hear({ t: 4.9, count: 5 })).toBe('');
  expect(hear({ t: 5.1, count: 4 })).toBe('hit');
});
