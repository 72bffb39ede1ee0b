/*
 * Plays on fresh test realms to check where the first alliances get their lands and that a world's
 * stored map number decides which land facts players see. The first test measures distances in
 * sectors, by column and row; the second changes the number by hand and reads the outcome through
 * a player's view.
 */
import { expect, it } from 'vitest';
import { city, COLUMNS } from '../../ground/geometry.ts';
import { leader } from '../alliance/alliances.ts';
import { testRealm } from '../fixture.ts';
import { edit, list } from '../record.ts';
import { wardensOf } from './lands.ts';
import { landsOf } from './territories.ts';

/**
 * Sectors count from 1, row by row: with 25 columns, sector 263 becomes column 12, row 10.
 */
const place = (sector: number): [x: number, y: number] => [(sector - 1) % COLUMNS, Math.floor((sector - 1) / COLUMNS)];

it('the first alliances stand around their leaders’ homes, all over the map', () => {
  for (const world of Object.values(testRealm().realm.worlds)) {
    const first = list(world, 'alliances').map(({ id }) => {
      const { id: chief, name, slot } = leader(world, id)!;
      const home = place(city([chief, name, id, slot, 0]).sector);
      const held = landsOf(world, id);
      const lands = held.map((land) => place(land.id));
      expect(lands.length).toBe(3);
      // A stronghold is won, never given.
      expect(held.filter((land) => wardensOf(world, land.id))).toEqual([]);
      for (const land of lands) expect(Math.hypot(land[0] - home[0], land[1] - home[1])).toBeLessThan(7);
      return lands[0]!;
    });
    const width = ([0, 1] as const).map(
      (axis) => Math.max(...first.map((at) => at[axis])) - Math.min(...first.map((at) => at[axis])),
    );
    expect(Math.max(...width)).toBeGreaterThan(8);
  }
});

it('a world keeps the map that it began with', () => {
  const { realm, see } = testRealm();
  const capitals = (): number =>
    see().social!.territories!.filter(({ name }) => name.startsWith('Capitale régionale')).length;
  expect(capitals()).toBe(4);
  edit(realm.worlds[1]!, 'about', 1).map = 0;
  edit(realm.worlds[1]!, 'lands', 1).level = 0;
  // Map 0 has a regional capital in every region but the central one: 25 − 1 = 24.
  expect(capitals()).toBe(24);
});
