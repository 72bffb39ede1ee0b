/*
 * Tests the province screens on a simulated phone: world fields are set by hand, `refresh`
 * redraws, and the tests then read the HTML or the commands sent. Changes to the world show only
 * after a `refresh`, so the order of edit, refresh and press matters.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../../phone/shell/fixture.ts';
import { adjacent } from '../../ground/geography.ts';
import { pool } from './board.ts';

/** Ana holds the sectors around her headquarters, with a province on the first. */
function province(left: number) {
  const seat = testPhone();
  const { world, me, refresh, press } = seat;
  const tile = adjacent(world, me.home)[0]!;
  me.buildings.hq = 2;
  world.tiles[tile]!.owner = me.id;
  const site = { tile, kind: 0, level: 1, left };
  pool(world).sites.push(site);
  refresh();
  press('pvPick', tile);
  return { ...seat, tile, site };
}

test('a province is removed at the second press, unless its works ended in between', () => {
  const { press, send, refresh, site, tile } = province(2);
  press('pvRetire', `${tile}/0/1/true`);
  // The works end between the two presses. The button's key still says `true`, so that press sends
  // nothing; the key with `false` is a different one and needs two presses of its own.
  site.left = 0;
  refresh();
  press('pvRetire', `${tile}/0/1/true`);
  press('pvRetire', `${tile}/0/1/false`);
  expect(send).not.toHaveBeenCalled();
  press('pvRetire', `${tile}/0/1/false`);
  expect(send).toHaveBeenCalledExactlyOnceWith({
    type: 'provinceRetire',
    tile,
    kind: 0,
    level: 1,
    working: false,
  });
});

test('a button is closed for the reason that stands beside it', () => {
  const { phone, world, me, refresh, body, tile } = province(0);
  // The button counts as open when no `pvBuild` button in the screen carries `disabled`.
  const open = () => !/data-act="pvBuild"[^>]* disabled/.test(body('pvSite'));
  me.governor.xp = 24;
  Object.assign(me, { food: 1000, metal: 1000 });
  refresh();
  expect(open()).toBe(true);
  me.buildings.hq = 1;
  refresh();
  expect(body('pvSite')).toContain('HQ 2 required');
  expect(open()).toBe(false);
  // Losing the sector changes what the screen says, but the chosen sector stays selected.
  world.tiles[tile]!.owner = null;
  refresh();
  expect(body('pvSite')).toContain('Owner decides');
  expect(phone.chosen.provinces.tile).toBe(tile);
});

test('available land comes in pages of twelve', () => {
  const { world, me, refresh, body, press, phone } = testPhone();
  const land = world.tiles.filter(({ kind }) => !['base', 'city', 'core'].includes(kind)).slice(0, 13);
  for (const tile of land) tile.owner = me.id;
  refresh();
  const shown = () => body('pvHome').match(/pv-land/g)!.length;
  expect(shown()).toBe(12);
  press('pvPage', 1);
  expect(shown()).toBe(1);
  expect(body('pvHome')).toMatch(/data-act="pvPage" data-id="1"[^>]* disabled/);
  // With twelve sectors left there is one page. The screen falls back to it, while the stored page
  // stays 1.
  land[12]!.owner = null;
  refresh();
  expect(shown()).toBe(12);
  expect(phone.chosen.provinces.page).toBe(1);
});
