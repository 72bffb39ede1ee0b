/** The day's raid on the titan. */
import { flash } from '../../notice.ts';
import type { StateSnapshot } from '../../snapshot.ts';
import type { Send } from '../../sync.ts';

type Raid = NonNullable<StateSnapshot['world']>['titan'];

/**
 * Takes its condition from the raid handed in: without one, the player gets no notice at all.
 */
export function openTitan(initial: Raid, send: Send, latest: () => Raid): void {
  if (initial) flash('Le défi de la Tisseuse s’ouvre avec un prochain chapitre.');
}
