/*
 * Checks how a convoy takes up its kept inputs and how one tap of an arrow becomes steps. Both
 * tests build only part of a game object and hand it to `take`, which must come before the steps.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { catchUp, take } from '../run.ts';
import { escort } from './panel.ts';
import { MIDDLE } from './rules.ts';
import { MS } from './tables.ts';

afterEach(() => vi.unstubAllGlobals());

test('a convoy that the device kept goes on where it stood, and nowhere else until somebody steers', () => {
  const trace = Array.from({ length: 7 }, () => 0);
  vi.stubGlobal('localStorage', { getItem: () => JSON.stringify({ token: 'mine', trace }) });
  const resumed = (token: string) => {
    const g = { game: escort, encounter: { id: 'convoy-3' }, turn: 0, tap: 0 } as Parameters<typeof escort.input>[0];
    take(g, { seed: 137, token, until: Infinity });
    return { steps: g.trace.length, at: g.state.x, next: escort.input(g) };
  };
  expect(resumed('mine')).toEqual({ steps: 7, at: MIDDLE - 7 * 8, next: MIDDLE - 7 * 8 });
  expect(resumed('another')).toEqual({ steps: 0, at: MIDDLE, next: MIDDLE });
  // The stub serialises `trace` at each read, so this reaches the next call. One bad input drops
  // the whole trace, including the three good steps before it.
  trace[3] = 999;
  expect(resumed('mine')).toEqual({ steps: 0, at: MIDDLE, next: MIDDLE });
});

test('an arrow that was let go before the next step steers once', () => {
  const g = { game: escort, encounter: { id: 'convoy-3' }, turn: 0, last: 0 } as Parameters<typeof escort.input>[0];
  take(g, { seed: 137, until: Infinity });
  Object.assign(g, { mode: 'playing', tap: 1 });
  catchUp(g, MS);
  const aim = g.target;
  // The time is absolute: from MS to 3 * MS two more steps fall due, and their equal aims show
  // that the tap was used up.
  catchUp(g, 3 * MS);
  expect([Math.sign(aim - MIDDLE), g.trace]).toEqual([1, [aim, aim, aim]]);
});
