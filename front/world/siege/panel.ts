/** Reports of past sieges. */
import { coming } from '../../markup.ts';
import type { StateSnapshot } from '../../snapshot.ts';

export const battles = (s: StateSnapshot): string =>
  coming('battles', 'Rapports de siège', 'Les rapports s’ouvrent avec un prochain chapitre.');
