import { inTurn } from '../../../shared/arithmetic.ts';
import { about, edit, type Realm, type World, worlds } from '../record.ts';

/**
 * Who fights whom in a week. All stand in a circle around the first and move one place a week, so that each meets each;
 * with an odd number one fights the echo, number 0.
 */
export function pairWorlds(realm: Realm, week: number): void {
  const circle = worlds(realm).map((world) => world.id);
  if (circle.length % 2) circle.push(0);
  const [first = 0, ...others] = circle;
  const row = [first, ...others.map((_, i) => inTurn(others, i + week))];
  row.forEach((id, i) => {
    const world = realm.worlds[id];
    if (world) edit(world, 'about', 1).rival = row.at(-1 - i)!;
  });
}

/** The other side of this week's war; none is the echo, which follows the mean of all worlds. */
export const rivalOf = (realm: Realm, world: World): World | undefined => realm.worlds[about(world).rival];
