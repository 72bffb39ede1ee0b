/** All thirty heroes in ceremonial dress, each before a medallion. */
import { CHAMPIONS } from '../../kit/hero/cast/champions.js';
import { HEROES } from '../../kit/hero/cast/heroes.js';
import { PARAGONS } from '../../kit/hero/cast/paragons.js';
import { ceremony } from '../../kit/hero/hero.js';

/**
 * Builds three sheets as the module loads, calling ceremony once per hero. The arrow functions
 * keep map's index out of the second argument, which carries options for the paragons alone.
 */
export const sheets = {
  'asc-heroes': { columns: 3, rows: 2, cells: HEROES.map((hero) => ceremony(hero)) },
  'asc-champions': { columns: 4, rows: 3, cells: CHAMPIONS.map((hero) => ceremony(hero)) },
  'asc-paragons': { columns: 4, rows: 3, cells: PARAGONS.map((hero) => ceremony(hero, { paragon: true })) },
};
