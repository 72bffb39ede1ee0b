/*
 * Drives the breach page through a test phone and reads the markup it gives back. The tests share
 * one world, one commander and one set of choices, so they depend on their order: the share chosen
 * in the first is still expected in the second. The last runs on fake timers to follow the end of
 * a defence into its result.
 */
import { expect, test, vi } from 'vitest';
import { act } from '../../engine/act.ts';
import { services } from '../../engine/services.ts';
import { testPhone } from '../../phone/shell/fixture.ts';
import { close } from './rules.ts';
import { END, HISTORY, LIMIT, WAVES } from './tables.ts';

const { phone, world, me, send, refresh, press, body } = testPhone();
const record = me.defenseRecord!;

/** The button with an action: what it says, and whether it can be pressed. */
function control(action: string): { text: string; off: boolean } | null {
  const found = new RegExp(`<button[^>]*data-act="${action}"([^>]*)>(.*?)</button>`, 's').exec(body('bdHome'));
  return found && { text: found[2]!, off: / disabled/.test(found[1]!) };
}

test('says why an army cannot go, and sends what the player chose', () => {
  // The changes build on one another. Each removes the obstacle before it and sets up the next, so
  // the rows cannot be reordered freely.
  const reasons: [change: () => void, text: string][] = [
    [() => (me.troops = 3), 'Five troops required'],
    [() => Object.assign(me, { troops: 40 }) && press('bdTier', 2), 'Win the previous difficulty'],
    [() => press('bdTier', 1) ?? (record.ready = world.time + 61), 'Rest · 1:01'],
    [() => Object.assign(world, { left: LIMIT }) && (record.ready = 0), 'Season ending soon'],
  ];
  for (const [change, text] of reasons) {
    change();
    refresh();
    expect(control('bdStart')).toEqual({ text, off: true });
  }
  world.left = 3000;
  refresh();
  expect(control('bdStart')).toEqual({ text: 'Open breach', off: false });
  press('bdShare', 0.25);
  press('bdStart', 1);
  // A quarter of 40 troops is 10.
  expect(send).toHaveBeenLastCalledWith({ type: 'breachStart', tier: 1, army: 0, count: 10 });
});

test('a fresh result stands above the others for a minute and a half', () => {
  const entry = { won: true, tier: 1, completed: WAVES, skipped: 0, damage: 900, kills: 40, loot: {}, first: true };
  // At 89 seconds the result is still news; at 90, set below, it no longer is, as the comparison
  // is strict.
  record.history = Array.from({ length: HISTORY }, () => ({ ...entry, at: world.time - 89 }));
  refresh();
  expect(body('bdHome').indexOf('First victory')).toBeLessThan(body('bdHome').indexOf('Open breach'));
  record.history[0]!.at = world.time - 90;
  refresh();
  expect(body('bdHome').indexOf('First victory')).toBeGreaterThan(body('bdHome').indexOf('Open breach'));
  expect(phone.chosen.breach.share).toBe(0.25);
});

test('whoever watches the end of his defence sees it before he reads the result; whoever comes later reads it at once', () => {
  vi.useFakeTimers();
  // No class is ever found on this document, so the page does not count as calm and the end is
  // played.
  vi.stubGlobal('document', { documentElement: { classList: { contains: () => false } } });
  const fight = (): void => {
    Object.assign(me, { troops: 60 });
    Object.assign(record, { ready: 0, history: [] });
    refresh();
    expect(act(world, me.id, { type: 'breachStart', tier: 1, army: 0, count: 10 })).toBe(true);
    refresh();
  };
  const finish = (): void => {
    close(world, world.breaches[0]!, services, false);
    world.marches = [];
    refresh();
  };
  fight();
  expect(body('bdHome')).toContain('data-act="bdPower"');
  finish();
  // The breach was closed while its wall still stood: lost, but not broken.
  expect(body('bdHome')).toMatch(/bd-live over lost(?! broken)/);
  expect(body('bdHome')).not.toContain('Defense ended');
  vi.mocked(phone.render).mockClear();
  // Runs the timer that the page set for itself, which must render exactly once.
  vi.advanceTimersByTime(1000 * END.lasts);
  expect(phone.render).toHaveBeenCalledOnce();
  expect(body('bdHome')).toContain('Defense ended');

  fight();
  // Building the page marks the breach as watched. Only the jump in time then makes that too old,
  // so the result appears without the played end.
  body('bdHome');
  world.time += END.stale + 1;
  finish();
  expect(body('bdHome')).toContain('Defense ended');
  vi.unstubAllGlobals();
  vi.useRealTimers();
});
