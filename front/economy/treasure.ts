/** A chest comes forward, shakes twice and opens; then its gold flies to the purse. */
import { isCalm } from '../../shared/drawing/calm.ts';
import { after, gain, lay, shownBeside } from '../frame/gain.ts';
import { grouped } from '../kit/markup.ts';
import type { ActionRequest, Player, StateSnapshot } from '../snapshot.ts';

/** When the coins leave the chest, and when it is gone, ms. */
const OPENED = 1150;
const GONE = 2100;

/** An order that opens a chest, of the pass or from the bag. */
export function opensChest({ action, id }: ActionRequest, economy: StateSnapshot['economy']): boolean {
  if (action !== 'economy.useItem') return action === 'economy.openChest';
  const { items = {} } = economy?.supplies ?? {};
  return Object.hasOwn(items, String(id)) && !!items[String(id)]?.chest;
}

export function openTreasure(rises: number[], now: Player): void {
  if (isCalm()) return gain(rises, now);
  const at = { x: innerWidth / 2, y: innerHeight * 0.46 };
  const made = lay(
    'treasure',
    `<i class="rays"></i><i class="closed"></i><i class="open"></i>${rises[0] ? `<b><i class="coin"></i>+${grouped(rises[0])}</b>` : ''}`,
    at,
  );
  made.style.setProperty('--head', `${document.querySelector('.vd-hud')?.getBoundingClientRect().bottom ?? 0}px`);
  if (shownBeside) {
    const { left, top, width, height } = shownBeside;
    made.style.setProperty('--dx', `${left + width / 2 - at.x}px`);
    made.style.setProperty('--dy', `${top + height / 2 - at.y}px`);
  }
  after(GONE, () => made.remove());
  gain(rises, now, { x: at.x, y: at.y - 30 }, OPENED);
}
