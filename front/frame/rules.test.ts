/*
 * Pins how compareVersion reads a newer, equal, older or unreadable version against this client's
 * own 0.17.1.
 */
import { expect, it } from 'vitest';
import { compareVersion } from './rules.ts';

it.each([
  ['0.18.0', 1],
  ['1.0.0', 1],
  ['0.17.9', 8],
  ['0.17.1', 0],
  ['0.17.0', -1],
  ['0.17', null],
  [17, null],
])('the offered version %s differs by %s', (version, difference) => {
  expect(compareVersion(version)).toBe(difference);
});
