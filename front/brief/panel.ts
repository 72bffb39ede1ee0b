/** What happened since the last visit, and the next useful step. */
import { coming } from '../markup.ts';
import type { StateSnapshot } from '../snapshot.ts';

export const briefing = (s: StateSnapshot): string =>
  coming('brief', 'Bilan', 'Ton bilan s’ouvre avec un prochain chapitre.');
