/*
 * Pins the sky computed for chosen seasons and seconds, then feeds such a sky to the switch and
 * checks its English markup in both states.
 */
import { expect, test } from 'vitest';
import { speak } from '../../classic/frontier/phone/kit/text.ts';
import { citySky, DAY } from './daylight.ts';
import { skyControl } from '../../classic/frontier/art/sky/control.ts';

// 1125 of 1800 seconds are 15 hours, so 7 becomes 22, and a whole `DAY` more changes nothing.
// Season 5 wraps round to look 0, season 0 to look 3.
test.each([
  [1, 0, { id: 0, hour: 7, phase: 'dawn', dawn: 0.7407, dusk: 0, dark: 0.2342, lamps: 0.4667 }],
  [2, 225, { id: 1, hour: 10, phase: 'day', dawn: 0, dusk: 0, dark: 0, lamps: 0 }],
  [5, 1125, { id: 0, hour: 22, phase: 'night', dawn: 0, dusk: 0, dark: 1, lamps: 1 }],
  [0, 1125 + DAY, { id: 3, hour: 22, phase: 'night', dawn: 0, dusk: 0, dark: 1, lamps: 1 }],
])('season %i at second %i', (season, seconds, wanted) => {
  const { id, phase, ...weights } = citySky(season, seconds);
  expect({ id, phase }).toEqual({ id: wanted.id, phase: wanted.phase });
  // The table holds rounded weights, so these are compared to four places only.
  for (const [key, value] of Object.entries(weights)) {
    expect(value).toBeCloseTo(wanted[key as keyof typeof weights], 4);
  }
});

test('the switch names the hour, the season and what it does', () => {
  speak('en');
  // 7.98 is about 07:58, yet 07:55 is expected: the label rounds down to five minutes, not to the
  // nearest.
  const sky = { ...citySky(3, 0), hour: 7.98 };
  const on = skyControl(true, sky);
  expect(on).toContain('☀ Dawn · 07:55 · Snow');
  expect(on).toContain('Use fixed daylight');
  expect(on).toContain('aria-pressed="true"');
  // The dot matches no line break, so these parts must stand in this order on one line.
  expect(skyControl(false, sky)).toMatch(/aria-pressed="false".*Fixed daylight.*Enable cycle/);
});
