/** Takes the player to what is advised. */
import { recommend } from '../brief/rules.ts';
import { flash } from '../kit/notice.ts';
import type { StateSnapshot } from '../snapshot.ts';
import { map } from '../world/map/state.ts';

/** The map opens what the advice speaks of; where that is no single thing, the player also hears what to do there. */
export function heed(s: StateSnapshot): void {
  const { tab, target, place = 'home', why } = recommend(s);
  if (tab !== 'map') return;
  map.wanted = target || place;
  if (!target) flash(why);
}
