/** The gift of the day comes forward and flies into its row of the bag, which flashes; then tomorrow's lights up. */
import { isCalm } from '../../shared/drawing/calm.ts';
import { lay, middle, type Spot } from '../frame/gain.ts';

/** All of its way, ms. */
const FLIGHT = 950;
/** As wide as it gets, px. */
const GROWN = 116;
/** It grows so far above its place, px. */
const LIFT = 40;

/** To be called once the page shows what was received; `id` is the item. */
export function deliver(root: HTMLElement, id: string): void {
  const day = root.querySelector('.ec-week [aria-current]');
  const shown = day?.querySelector('.tile');
  const goal = root.querySelector(`.ec-item [data-item="${CSS.escape(id)}"]`);
  if (!shown || !goal || isCalm()) return;
  const row = goal.parentElement!;
  carry(
    shown,
    reveal(row, () => middle(goal)),
    goal.clientWidth,
  );

  // Everything stands in the page already, and only comes when the gift has landed.
  const landed = { delay: FLIGHT, fill: 'backwards' } as const;
  goal.animate([{ opacity: 0, scale: 1.35 }, { opacity: 1, scale: 1.35, offset: 0.01 }, {}], {
    ...landed,
    duration: 260,
  });
  row.animate([{}, { background: 'var(--own)', boxShadow: '0 0 0 7px var(--own)', offset: 0.05 }, {}], {
    ...landed,
    duration: 1100,
  });
  day!.nextElementSibling?.animate(
    [{ background: 'none', borderColor: 'transparent' }, { scale: 1.16, offset: 0.4 }, {}],
    { ...landed, delay: FLIGHT + 250, duration: 420 },
  );
}

/** What was bought flies from its shelf into the link to the inventory, or into the menu while that is out of sight. */
export function stow(offer: string): void {
  const shelf = document.querySelector(`[data-action="economy.buyItem"][data-id="${CSS.escape(offer)}"]`);
  const bought = shelf?.closest('.offer')?.querySelector('.tile .pic');
  if (!bought || isCalm()) return;
  const link = bought.closest('.pad')!.querySelector('[href="#inventory"]')!;
  const { x, y } = middle(link);
  const goal = link.contains(document.elementFromPoint(x, y)) ? link : document.querySelector('[data-open-hub]')!;
  carry(bought, middle(goal), 30);
  const lit = { boxShadow: '0 0 0 4px var(--time)', scale: 1.06, ...(goal === link && { background: 'var(--own)' }) };
  goal.animate([{}, { ...lit, offset: 0.08 }, {}], {
    delay: FLIGHT,
    duration: 700,
  });
}

/** A picture comes forward and flies to a place, where it is so wide in the end, px. */
function carry(shown: Element, to: Spot, width: number): void {
  const from = middle(shown);
  const gift = lay('ec-gift', shown.outerHTML, from);
  // Drawn at its largest, so that it is sharp there.
  gift.style.width = `${GROWN}px`;
  const at = (x: number, y: number, scale: number): string => `translate(${x}px, ${y}px) scale(${scale})`;
  // What grows at the edge of the page stays inside it.
  const aside = Math.min(innerWidth - GROWN / 2, Math.max(GROWN / 2, from.x)) - from.x;
  const large = at(aside, -LIFT, 1);
  const way = gift.animate(
    [
      { transform: at(0, 0, shown.clientWidth / GROWN), easing: 'cubic-bezier(0.2, 1.5, 0.4, 1)' },
      { transform: large, offset: 0.36 },
      { transform: large, offset: 0.56, easing: 'cubic-bezier(0.55, 0, 0.9, 0.55)' },
      { transform: at(to.x - from.x, to.y - from.y, width / GROWN) },
    ],
    FLIGHT,
  );
  way.onfinish = () => gift.remove();
}

/** Scrolls something into view, and measures meanwhile what will be there. */
function reveal<T>(element: Element, measure: () => T): T {
  const page = element.closest('main')!;
  const { scrollTop } = page;
  element.scrollIntoView({ block: 'nearest' });
  const [measured, top] = [measure(), page.scrollTop];
  page.scrollTop = scrollTop;
  page.scrollTo({ top, behavior: 'smooth' });
  return measured;
}
