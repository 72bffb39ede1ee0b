/** The weekly war between two worlds. */
import { coming } from '../markup.ts';
import type { StateSnapshot } from '../snapshot.ts';

export const render = (s: StateSnapshot): string =>
  coming('war', 'Guerre des Varrows', 'La carte des opérations s’ouvre avec un prochain chapitre.');
