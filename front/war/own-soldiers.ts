/**
 * One's own soldiers reach an objective: its bar runs from the share before them to the share with them, and where they have
 * taken the lead, the card's edge flashes and the new words are stamped on. The pay comes last, from there.
 */
import { isCalm } from '../../shared/drawing/calm.ts';
import { middle, payFrom } from '../frame/gain.ts';
import type { WarState } from '../snapshot.ts';
import { lead } from './rounds.ts';
import { INVADER, OBJECTIVES, roundScore, weigh } from './rules.ts';

/** When the bar sets out, and how long it runs, ms. */
const ARRIVED = 260;
const RUN = 850;
/** From the stamp to the pay, ms. */
const ADMIRED = 420;
const SPRINGS = 'cubic-bezier(0.2, 1.5, 0.4, 1)';

/** Called once the page shows the engagement. */
export function reach(root: HTMLElement, w: WarState): void {
  const own = w.deployments?.find(({ slot }) => slot === w.window);
  const card = own && root.querySelectorAll<HTMLElement>('.vg-cell')[own.choice];
  if (!card) return;
  // The long form has given way to cards that may stay out of sight.
  card.scrollIntoView({ block: 'center' });
  if (isCalm()) return;

  const at = OBJECTIVES * w.window + own.choice;
  const [allies, rival] = weigh(w.self, w.enemy, at, w.role === INVADER, w.entry, -own.power);
  const share = allies + rival ? (100 * allies) / (allies + rival) : 50;
  card.querySelector('.tag.good')?.animate([{ opacity: 0, scale: 1.8 }, {}], { duration: ARRIVED, easing: SPRINGS });
  const run = { delay: ARRIVED, duration: RUN, fill: 'backwards' } as const;
  card.querySelector('.tug i')?.animate([{ width: `${share}%` }, {}], { ...run, easing: 'ease-in-out' });
  // The line between both moves little: it is seen because the bar swells.
  card.querySelector('.tug')?.animate([{}, { scale: '1 2', offset: 0.2 }, { scale: '1 2', offset: 0.8 }, {}], run);

  const before = Math.sign(allies - rival);
  const isTurned = before !== roundScore(w, w.window).signs[own.choice];
  if (isTurned) stamp(card, before);
  payFrom(middle(card), ARRIVED + RUN + (isTurned ? ADMIRED : 0));
}

/** The old words stand until the bar has run, for the eye alone. */
function stamp(card: HTMLElement, before: number): void {
  const words = card.lastElementChild as HTMLElement;
  const old = document.createElement('div');
  old.className = 'vg-before';
  old.setAttribute('aria-hidden', 'true');
  old.innerHTML = lead(before);
  old.style.top = `${words.offsetTop}px`;
  card.prepend(old);
  const landed = { delay: ARRIVED + RUN, fill: 'backwards' } as const;
  old.animate([{ opacity: 1 }, { opacity: 1 }], ARRIVED + RUN).onfinish = () => old.remove();
  words.animate([{ opacity: 0, scale: 1.9, rotate: '-7deg' }, { opacity: 1, offset: 0.5 }, {}], {
    ...landed,
    duration: 240,
    easing: 'cubic-bezier(0.5, 0, 0.8, 0.6)',
  });
  card.animate(
    [
      {},
      { borderColor: 'var(--time)', boxShadow: '0 0 0 4px var(--time), 0 0 26px 8px var(--time)', offset: 0.16 },
      {},
    ],
    {
      delay: ARRIVED + RUN + 180,
      duration: 900,
    },
  );
}
