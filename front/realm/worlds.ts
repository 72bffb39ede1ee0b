/*
 * Creates a world numbered one above the highest existing id, stores its `about` record, then lets
 * the subjects add theirs.
 */
import { LATEST_MAP } from './map/lands.ts';
import { insert, placeOf, type World, worlds } from './record.ts';
import type { Setting } from './subject.ts';

/** Begins a world; every subject adds what it starts with. */
export function newWorld(setting: Setting, name: string): World {
  const { realm, secret, subjects } = setting;
  // The 0 makes the first world number 1.
  const world = placeOf(realm, Math.max(0, ...worlds(realm).map(({ id }) => id)) + 1);
  const chance = Number.parseInt(secret().slice(0, 8), 16);
  insert(world, 'about', { id: 1, name, rival: 0, map: LATEST_MAP, chance, ids: {} });
  // Runs after the insert, so `fresh` can already find `about`.
  for (const subject of subjects) subject.fresh?.({ ...setting, world });
  return world;
}
