/*
 * Checks that a mistyped variable is refused with an error naming it and its rule, and that valid
 * text becomes typed settings.
 */
import { expect, it } from 'vitest';
import { readRivalry, readSettings } from './settings.ts';

it('names a mistyped setting in one sentence', () => {
  for (const [name, value, rule] of [
    ['PORT', 'abc', 'a whole number from 0 to 65535'],
    ['PORT', '70000', 'a whole number from 0 to 65535'],
    ['THREADS', '-3', 'a whole number from 0 to 256'],
    ['TRUST_PROXY', 'true', '1 or 0'],
    ['CLASSIC_CITIES', 'yes', '1 or 0'],
    ['CLOCK', 'manuel', 'manual or left out'],
    ['LOG_LEVEL', 'loud', 'one of trace, debug, info, warn, error, fatal, silent'],
    ['ANDROID_VERSION', '1.2', 'three numbers, such as 1.2.3'],
  ] as const)
    expect(() => readSettings({ [name]: value })).toThrow(`${name} is ${rule}.`);
  // Only the beginning is compared, since the names that follow come from the table of modes.
  expect(() => readRivalry({ RIVALS: 'mean' })).toThrow('RIVALS is one of ');
  // Port 0 survives because only undefined falls back to 8080; an empty LOG_LEVEL counts as left
  // out.
  const given = readSettings({ PORT: '0', TRUST_PROXY: '1', CLOCK: 'manual', LOG_LEVEL: '', THREADS: '2' });
  expect(given).toMatchObject({ port: 0, proxy: true, manualClock: true, log: 'warn', threads: 2 });
});
