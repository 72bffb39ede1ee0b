/** The twelve buildings of the districts in three tiers. */
import { garage, power, quarry, workshop } from '../../kit/town/crafts.js';
import { depot, embassy, market, tavern } from '../../kit/town/trade.js';
import { academy, hangar, radar, wallTower } from '../../kit/town/watch.js';
import { BUILDING } from '../../studio/stages.js';

const BUILDINGS = [depot, academy, radar, garage, market, workshop, wallTower, embassy, hangar, power, quarry, tavern];

const tier = (level) => ({
  columns: 4,
  rows: 3,
  cell: 320,
  stage: BUILDING,
  cells: BUILDINGS.map((building) => building[level]),
});

export const sheets = { districts: tier(0), 'districts-elite': tier(1), 'districts-ascended': tier(2) };
