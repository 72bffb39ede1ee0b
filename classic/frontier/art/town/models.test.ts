import { expect, test } from 'vitest';
import { ids } from '../../progression/plaza/tables.ts';
import type { Context } from '../../../../shared/drawing/canvas.ts';
import { firstHouse } from './first-houses.ts';
import { buildingArt } from './models.ts';
import { monumentPicture } from './places.ts';
import { names } from './tables.ts';

// A cell is the building's place in `names` less its group's `first`: the vault's 7 on a works
// sheet means place 25, the last below `BUILDINGS`.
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
  // `constructor` would be found on a plain object through its prototype; the `Map` of places does
  // not know it.
  expect([buildingArt('fountain', 3), buildingArt('constructor', 1)]).toEqual([undefined, undefined]);
});

test('every building at every level, and every landmark, has a house of its own until its picture comes', () => {
  let faces = 0;
  const c = { beginPath() {}, lineTo() {}, fill: () => faces++ } as unknown as Context;
  // Levels 1, 3, 8 and 18 reach the base, upgraded, elite and ascended sheets.
  const looks = [1, 3, 8, 18].flatMap((level) => Object.keys(names).map((id) => buildingArt(id, level)));
  for (const art of [...looks, ...ids.map((id) => monumentPicture(id, 1))]) {
    if (!art) continue;
    // Without this reset, a house that fills nothing would pass on the count of the one before.
    faces = 0;
    firstHouse(c, art, 0, 0, false);
    expect(faces, `${art.sheet} ${art.cell}`).toBeGreaterThan(0);
  }
});
