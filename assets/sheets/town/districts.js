/** The twelve buildings of the districts in three tiers. */
import { BUILDING } from '../../studio/stages.js';
import { academy } from '../../kit/town/academy.js';
import { depot } from '../../kit/town/depot.js';
import { embassy } from '../../kit/town/embassy.js';
import { garage } from '../../kit/town/garage.js';
import { hangar } from '../../kit/town/hangar.js';
import { market } from '../../kit/town/market.js';
import { power } from '../../kit/town/power.js';
import { quarry } from '../../kit/town/quarry.js';
import { radar } from '../../kit/town/radar.js';
import { tavern } from '../../kit/town/tavern.js';
import { wallTower } from '../../kit/town/wall-tower.js';
import { workshop } from '../../kit/town/workshop.js';

/**
 * The order fixes the places on the sheet, four to a row, and is the same in the three tiers. Each
 * entry must be indexable by 0, 1 and 2 and give a drawing there.
 */
const BUILDINGS = [depot, academy, radar, garage, market, workshop, wallTower, embassy, hangar, power, quarry, tavern];

/**
 * `level` counts from 0, so 'districts-elite' takes building[1]. A building without that entry
 * would put undefined in its cell, with no error at this point.
 */
const tier = (level) => ({
  columns: 4,
  rows: 3,
  cell: 320,
  stage: BUILDING,
  cells: BUILDINGS.map((building) => building[level]),
});

export const sheets = { districts: tier(0), 'districts-elite': tier(1), 'districts-ascended': tier(2) };
