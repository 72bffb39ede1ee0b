/** The map of the world: its markup. */
import { coming } from '../../markup.ts';
import type { StateSnapshot } from '../../snapshot.ts';

/** Nothing for a commander without a home on the map. */
export const render = (s: StateSnapshot): string =>
  s.world?.home ? coming('map', 'Monde', 'La carte des 500 secteurs s’ouvre avec un prochain chapitre.') : '';
