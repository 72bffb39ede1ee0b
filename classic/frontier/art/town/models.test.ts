import { expect, test } from 'vitest';
import { buildingArt } from './models.ts';

test.each([
  ['hq', 2, 'village', 0],
  ['hq', 3, 'upgrades', 0],
  ['hq', 4, 'eras', 1],
  ['hq', 25, 'eras', 5],
  ['barracks', 7, 'upgrades', 1],
  ['barracks', 8, 'village-elite', 1],
  ['barracks', 18, 'village-ascended', 1],
  ['mill', 1, 'village', 4],
  ['depot', 7, 'districts', 0],
  ['tavern', 17, 'districts-elite', 11],
  ['bureau', 7, 'works', 0],
  ['vault', 18, 'works-ascended', 7],
])('%s at level %i shows %s, cell %i', (id, level, sheet, cell) => {
  expect(buildingArt(id, level)).toMatchObject({ sheet, cell });
});

test('landmarks and unknown ids have no building picture', () => {
  expect([buildingArt('fountain', 3), buildingArt('constructor', 1)]).toEqual([undefined, undefined]);
});
