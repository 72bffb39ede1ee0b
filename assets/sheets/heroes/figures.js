/** The heroes at full length: from behind as they lead a column up the road, and from the side as they fight. */
import { CHAMPIONS } from '../../kit/hero/cast/champions.js';
import { HEROES } from '../../kit/hero/cast/heroes.js';
import { PARAGONS } from '../../kit/hero/cast/paragons.js';
import { rear, side } from '../../kit/hero/hero.js';

const FIRST = [...HEROES, ...CHAMPIONS];

export const sheets = {
  vanguard: { columns: 6, rows: 3, cells: FIRST.map(rear) },
  'paragon-rear': { columns: 4, rows: 3, cells: PARAGONS.map(rear) },
  legends: { columns: 6, rows: 3, cells: FIRST.map(side) },
  'paragon-side': { columns: 4, rows: 3, cells: PARAGONS.map(side) },
};
