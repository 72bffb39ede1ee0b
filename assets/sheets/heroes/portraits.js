/** Portraits of all thirty heroes: head and shoulders, each with a bearing of its own. */
import { CHAMPIONS } from '../../kit/hero/cast/champions.js';
import { HEROES } from '../../kit/hero/cast/heroes.js';
import { PARAGONS } from '../../kit/hero/cast/paragons.js';
import { portrait } from '../../kit/hero/hero.js';

export const sheets = {
  heroes: { columns: 3, rows: 2, cells: HEROES.map(portrait) },
  champions: { columns: 4, rows: 3, cells: CHAMPIONS.map(portrait) },
  paragons: { columns: 4, rows: 3, cells: PARAGONS.map(portrait) },
};
