/*
 * Builds a simulated commander's town from its number, name and headquarters level alone. Nothing
 * is stored or drawn at random, so the same input gives the same town. Two tables decide what
 * stands where and from which level; the first fills the buildings, the second adds monuments to
 * the same records.
 */
import { mix } from '../../../shared/random-stream.ts';
import type { BuildingId } from '../../../classic/frontier/ground/vocabulary.ts';
import type { Skyline } from '../../../classic/frontier/progression/plaza/rules.ts';
import type { Commander } from '../people/commanders.ts';

/** Buildings of a simulated commander's town: where they stand, and the headquarters level that raises them. */
const PLAN: readonly [id: BuildingId, x: number, y: number, from: number][] = [
  ['hq', 10, 10, 1],
  ['barracks', 10, 16, 1],
  ['foundry', 16, 10, 1],
  ['lab', 16, 16, 1],
  ['mill', 16, 22, 1],
  ['hospital', 22, 16, 1],
  ['depot', 10, 22, 2],
  ['radar', 4, 16, 2],
  ['walltower', 4, 10, 3],
  ['market', 22, 22, 3],
  ['quarry', 22, 10, 4],
  ['academy', 16, 4, 4],
  ['garage', 4, 22, 5],
  ['infantry', 10, 4, 5],
  ['workshop', 22, 4, 6],
  ['armory', 4, 4, 7],
  ['power', 26, 13, 8],
  ['tavern', 13, 26, 9],
];
/**
 * These share the records filled from `PLAN`, so a name used in both would overwrite the building.
 */
const LANDMARKS: readonly [id: string, x: number, y: number, from: number][] = [
  ['fountain', 26, 19, 3],
  ['skywing', 19, 26, 8],
  ['firebird', 26, 26, 14],
];
const MOST_MONUMENT = 5;

/** The town of a simulated commander, the same for every guest and growing with its headquarters. */
export function simulatedTown({ id, name, hq }: Readonly<Commander>): Skyline {
  const buildings: Record<string, number> = {};
  const levels: Record<string, number> = {};
  const layout: Skyline['layout'] = {};
  for (const [building, x, y, from] of PLAN) {
    if (hq < from) continue;
    // The lag, at most three levels, does not depend on `hq`, so it stays put as the town grows.
    // Changing a position in `PLAN` can change it.
    const behind = building === 'hq' ? 0 : mix(id * 31 + x * 7 + y) % 4;
    // At `hq` 6 a lag of 2 gives level 4; at `hq` 2 a lag of 3 still gives 1.
    buildings[building] = Math.max(1, hq - behind);
    layout[building] = { x, y };
  }
  for (const [monument, x, y, from] of LANDMARKS) {
    if (hq < from) continue;
    // One level more for every five of `hq`: the fountain has 1 at 3, 2 at 8 and 5 from 23 on.
    buildings[monument] = levels[monument] = Math.min(MOST_MONUMENT, 1 + Math.floor((hq - from) / 5));
    layout[monument] = { x, y };
  }
  return { id: String(id), name, buildings, layout, land: 1, plaza: { levels } };
}
