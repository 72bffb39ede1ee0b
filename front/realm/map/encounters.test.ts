/*
 * Drives a test realm through its public orders and its clock, and calls succeed directly where a
 * defence has to be won without playing it. Expectations come mostly from what a player sees, with
 * the stored world read for purses, trails and winners. Time moves only through play.pass, so
 * limits that last hours or days are tested by passing exactly that long.
 */
import { expect, it } from 'vitest';
import type { Encounter } from '../../snapshot.ts';
import { COLUMNS, sector } from '../../ground/geometry.ts';
import { neighbours } from '../../ground/campaign-route.ts';
import { DAY, HOUR, MINUTE } from '../clock.ts';
import { setting } from '../env.ts';
import { type Play, testRealm } from '../fixture.ts';
import { edit } from '../record.ts';
import type { Scene } from '../subject.ts';
import { succeed } from './encounters.ts';

/**
 * Built anew for each use, because a scene carries the time at which it was made.
 */
const scene = ({ realm, env }: Play): Scene => ({ ...setting(realm, env, env.now), world: realm.worlds[1]! });
/**
 * Takes the record's number from a public name: frontier-42 gives 42.
 */
const row = (id: string): number => Number(id.match(/\d+/)![0]);

it('creatures wander along their row, at the announced minute, and no two encounters share a place', () => {
  const play = testRealm();
  const seen = new Map<string, Encounter>();
  let moves = 0;
  // 144 steps of ten minutes make one day, long enough to cross several six-hour rotations.
  for (let i = 0; i < 24 * 6; i++) {
    const { world } = play.see();
    const slots = world!.encounters.map(({ id }) => id.split('-')[1]);
    expect(new Set(slots).size).toBe(slots.length);
    for (const now of world!.encounters) {
      const before = seen.get(now.id);
      seen.set(now.id, now);
      expect(sector(now.x, now.y)).toBe(now.sector);
      // After a rotation the newcomers have new names, so they have no earlier sighting to compare
      // with.
      if (!before || before.sector === now.sector) continue;
      moves++;
      expect(now.sector).toBe(before.nextSector);
      expect(before.moveAt).toBeLessThanOrEqual(play.env.now);
      expect(Math.abs(now.sector - before.sector)).toBe(1);
      // A difference of one is not enough: sectors COLUMNS and COLUMNS + 1 are consecutive numbers
      // in different rows.
      expect(Math.ceil(now.sector / COLUMNS)).toBe(Math.ceil(before.sector / COLUMNS));
    }
    play.pass(10 * MINUTE);
  }
  expect(moves).toBeGreaterThan(60);
});

it('a first defender opens depot and trails for six hours, a second for a day and three gold each', () => {
  const play = testRealm();
  const { world } = scene(play);
  play.pass(MINUTE);
  const maud = play.see().player!.id;
  const { id, sector: defended } = play.see().world!.frontier!;
  const gold = (player: number): number => world.purses[player]!.gold;
  // Somebody may have been faster.
  edit(world, 'meetings', row(id)).winners = [];
  // Read before the first success, so that the final difference covers both what a success pays
  // and the shared premium.
  const [before, other] = [gold(maud), gold(1)];

  succeed(scene(play), row(id), maud);
  const open = play.env.now + 6 * HOUR;
  expect(play.see().world!.depots).toMatchObject([{ id, sector: defended, until: open, can: true }]);
  for (const near of [defended, ...neighbours(defended)]) expect(world.trails[near]!.until).toBe(open);
  const { food } = play.see().world!.city!;
  expect(play.send({ action: 'world.depot', id })).toEqual({ done: true });
  expect(play.send({ action: 'world.depot', id })).toHaveProperty('refused');
  expect(play.see().world!.city!.food).toBe(food + 50);

  // The refusal comes before anything is written, so the repeated success neither pays nor counts
  // as the second defender.
  expect(() => succeed(scene(play), row(id), maud)).toThrow('déjà');
  succeed(scene(play), row(id), 1);
  expect([gold(maud) - before, gold(1) - other]).toEqual([3, 3]);
  expect(play.see().world!.frontier).toMatchObject({ done: true, mine: true, until: play.env.now + DAY });
  // A depot closes at the very moment of its end, so passing exactly one day is enough.
  play.pass(DAY);
  expect(play.see().world!.depots.some((depot) => depot.id === id)).toBe(false);
  expect(play.see().world!.trails.every(({ until }) => until > play.env.now)).toBe(true);
});

it('explores, harvests five times a day, and moves the city only to explored places, once a day', () => {
  const play = testRealm();
  const send = (action: string, to: number): boolean => 'done' in play.send({ action, sector: to });
  const { home } = play.see().world!;
  // Sectors 7, 8 and 9 fill the list where home has fewer than five neighbours. All six must
  // differ, since exploring a sector twice is refused.
  const lands = [home.sector, ...neighbours(home.sector), 7, 8, 9].slice(0, 6);
  expect(send('world.harvest', lands[0]!)).toBe(false);
  expect(send('world.move', lands[1]!)).toBe(false);
  expect(lands.map((id) => send('world.explore', id))).toEqual(lands.map(() => true));
  const { gold } = play.see().player!;
  expect(lands.map((id) => send('world.harvest', id))).toEqual([true, true, true, true, true, false]);
  // A sector pays between one and five gold by its number: sector 7 gives 1 + 6 % 5 = 2.
  expect(play.see().player!.gold - gold).toBe(lands.slice(0, 5).reduce((sum, id) => sum + 1 + ((id - 1) % 5), 0));
  expect(send('world.move', lands[1]!)).toBe(true);
  expect(play.see().world!.home.sector).toBe(lands[1]);
  expect(send('world.move', lands[0]!)).toBe(false);
  play.pass(DAY);
  // The sixth land was refused yesterday only for the daily limit; it stays explored, so it can be
  // harvested now.
  expect([send('world.move', lands[0]!), send('world.harvest', lands[5]!)]).toEqual([true, true]);
});

it('the week’s objective asks nothing for people who have not come back', () => {
  const play = testRealm();
  const goal = (): number => play.see().world!.chapter!.goal;
  play.pass(7 * DAY);
  const withMaud = goal();
  play.pass(7 * DAY);
  // No order is sent between the two readings; the later goal must be lower by exactly twelve.
  expect(withMaud - goal()).toBe(12);
});
