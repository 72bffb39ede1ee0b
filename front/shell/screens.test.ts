/*
 * Renders the screens of each fixture state with hostile text in place of the free text, and
 * checks that none of it comes out as live markup. Poisoned snapshots go through the same
 * `content`, `frame` and `entry` that serve the player. The large screens must be loaded first, or
 * only their waiting line would be checked.
 */
import { expect, it } from 'vitest';
import { snapshotOf, STATES } from '../fixture.ts';
import { frame } from '../frame/panel.ts';
import { plays } from '../kit/commander.ts';
import { content, load, loaded, screenKeys } from './screens.ts';
import { entry } from '../sign-in/panel.ts';

/** Words of the game's own, by which pages look things up; everything else is poisoned, what is added later too. */
const IDS = /^(id|ids|kind|phase|key|order|plan|skill|relation|incoming|outgoing)$/;
const HOSTILE = `<img src=x onerror="alert('1')">&`;

/** A copy in which every free text wants to become markup. */
const poison = <T>(value: T, key = ''): T => {
  if (typeof value === 'string') return (IDS.test(key) ? value : HOSTILE) as T;
  // Items keep the name of their list, so the strings in `ids` stay whole.
  if (Array.isArray(value)) return value.map((item) => poison(item, key)) as T;
  if (!value || typeof value !== 'object') return value;
  return Object.fromEntries(Object.entries(value).map(([name, item]) => [name, poison(item, name)])) as T;
};

it('a world that sends no map shows the plain grid of its territories', async () => {
  await load('map');
  expect(content({ ...snapshotOf('leader'), world: undefined }, 'map')).toMatch(/^(?!.*wm-stage).*id="vd-grid"/s);
});

it.each(STATES)('no text becomes markup on any screen (%s)', async (state) => {
  const s = poison({ ...snapshotOf(state), announcement: '-', androidVersion: '-' });
  await Promise.all([load('map'), load('battles')]);
  // `load` swallows a failed import, so only this shows that both modules came.
  expect(Object.keys(loaded).toSorted()).toEqual(['battles', 'map']);
  // The map takes the snapshot before its body is built, as in a real render.
  if (plays(s)) loaded.map!.settle(s);
  const screens = s.user
    ? screenKeys(s).map((key) => [key, key === 'city' ? '' : frame(s, key, screenKeys(s), content(s, key))])
    : ['login', 'register', 'recover'].map((mode) => [mode, entry(s, mode as 'login')]);
  for (const [key, html] of screens) {
    expect(html, key).not.toContain('<img src=x');
    // Catches quotes that would end an attribute.
    expect(html, key).not.toContain(`"alert('`);
    expect(html, key).not.toMatch(/undefined|NaN|\[object/);
  }
});
