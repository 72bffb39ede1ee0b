/** Takes the player to what is advised. */
import { recommend } from '../brief/rules.ts';
import { flash } from '../kit/notice.ts';
import type { StateSnapshot } from '../snapshot.ts';
import { map } from '../world/map/state.ts';

/** Words of the advised button, until its screen is shown. */
let advised = '';

/** The map opens what the advice speaks of; where that is no single thing, the player also hears what to do there. */
export function heed(s: StateSnapshot): void {
  const { tab, target, place = 'home', title, why } = recommend(s);
  if (tab === 'war') advised = title;
  if (tab !== 'map') return;
  map.wanted = target || place;
  if (!target) flash(why);
}

/** The war's many orders stand far down on a phone: the advised one comes into view. */
export function lead(root: HTMLElement): void {
  const button = advised && [...root.querySelectorAll('main button')].find((one) => one.textContent.includes(advised));
  advised = '';
  if (button) button.scrollIntoView({ block: 'center' });
}
