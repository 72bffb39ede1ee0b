/**
 * What an order brings is seen: coins leave the pressed button, land in the purse one by one, and each lifts the number
 * there. The page holds the end from the start; calm pages only tell what was gained.
 */
import { isCalm } from '../../shared/drawing/calm.ts';
import { grouped, icon } from '../kit/markup.ts';
import type { Player } from '../snapshot.ts';

export interface Spot {
  x: number;
  y: number;
}

/** A coin's way, and the time between two coins, ms. */
const FLIGHT = 640;
const GAP = 55;
const MOST = 10;
/** Merit leaves a little later than gold, ms. */
const SECOND = 120;
/** The tag below the purse stands so long, ms. */
const TAG = 1900;
/** Nothing flies nearer to the edge of the page than this, px. */
const EDGE = 18;

const KINDS = [
  ['gold', '<i class="coin"></i>'],
  ['merit', icon('merit')],
] as const;

/** What still flies counts towards this; whatever flies for an earlier one no longer does. */
let goal: Player | undefined;
/** How much gold and merit is still in the air. */
let flying: number[] = [];
let pressed: Spot = { x: 0, y: 0 };
/** What has to be seen before the coins leave, ms. */
let shownFirst = 0;
/** The picture beside the pressed button. */
export let shownBeside: DOMRect | undefined;

/** Remembers where the last order began: the page is drawn anew before its answer can be shown. */
export function watchPresses(): void {
  document.addEventListener(
    'click',
    ({ target }) => {
      const button = (target as Element).closest?.('button');
      if (!button) return;
      payFrom(middle(button), 0);
      shownBeside = button.closest('li, .ec-item')?.querySelector('.pic')?.getBoundingClientRect();
    },
    true,
  );
}

/** What the last order brings leaves from here, once something else has been seen. */
export function payFrom(place: Spot, wait: number): void {
  [pressed, shownFirst] = [place, wait];
}

export function middle(element: Element): Spot {
  const { left, top, width, height } = element.getBoundingClientRect();
  return { x: left + width / 2, y: top + height / 2 };
}

/** Gold and merit as the page shows them now. */
const purses = (): HTMLElement[] => [...document.querySelectorAll<HTMLElement>('.vd-funds > span')];

const write = (i: number, amount: number): void => purses()[i]?.querySelector('b')?.replaceChildren(grouped(amount));

/**
 * Called whenever the page is drawn anew: a count that still runs ends at the new number, or goes on where the purse is
 * the same.
 */
export function settlePurse(now: Player | undefined): void {
  const isSame = now && goal?.id === now.id && KINDS.every(([kind]) => goal![kind] === now[kind]);
  if (!isSame) [goal, flying] = [undefined, []];
  if (now) KINDS.forEach(([kind], i) => write(i, now[kind] - (flying[i] ?? 0)));
}

/** Nothing below an open dialog: there the result itself speaks. */
export function rises(before: Player | undefined, now: Player | undefined): number[] | undefined {
  const isSame = before?.world === now?.world && before?.id === now?.id;
  if (!before || !now || !isSame || !purses().length || document.querySelector('dialog[open]')) return;
  const list = KINDS.map(([kind]) => Math.max(0, now[kind] - before[kind]));
  return list.some((rise) => rise > 0) ? list : undefined;
}

/** `from` and `wait` are where and when the coins leave, if not from the pressed button at once. */
export function gain(list: number[], now: Player, from = pressed, wait = shownFirst): void {
  if (isCalm()) return tag(list);
  goal = now;
  flying = [...list];
  list.forEach((rise, i) => {
    if (!rise) return;
    const [kind, picture] = KINDS[i]!;
    const coins = Math.min(MOST, i ? rise : 2 + Math.round(Math.sqrt(rise)));
    const purse = (): Element | null | undefined => purses()[i]?.firstElementChild;
    if (!purse()) return;
    write(i, now[kind] - rise);
    toss(Array(coins).fill(picture), middle(purse()!), { from, wait: wait + (i ? SECOND : 0) }, (left) => {
      if (goal !== now) return;
      flying[i] = Math.round((rise * left) / coins);
      write(i, now[kind] - flying[i]!);
      pop(purse());
    });
  });
  after(wait + FLIGHT, () => tag(list));
}

/** Whatever something has flown into. */
export const pop = (element: Element | null | undefined): void =>
  void element?.animate([{ scale: 1.55 }, { scale: 1 }], { duration: 190, easing: 'ease-out' });

/**
 * Pictures leave one after another, if nothing else is said from the pressed button; `landed` hears at each landing how
 * many are still in the air.
 */
export function toss(
  pictures: readonly string[],
  to: Spot,
  { from = pressed, wait = shownFirst } = {},
  landed: (left: number) => void,
): void {
  const last = pictures.length - 1;
  pictures.forEach((picture, k) => {
    fly(picture, from, to, last && k / last - 0.5, k, wait + GAP * k, () => landed(last - k));
  });
}

/** A pause that follows the same clock as everything that moves. */
export function after(ms: number, then: () => void): void {
  document.body.animate([], ms).onfinish = then;
}

/** Counts from one whole number to the other, which stands in the page before and after. */
export function count(from: number, to: number, ms: number, write: (n: number) => void): void {
  if (isCalm()) return;
  const clock = document.body.animate([], ms);
  const step = (): void => {
    const share = clock.playState === 'finished' ? 1 : (clock.effect?.getComputedTiming().progress ?? 0);
    write(Math.round(from + (to - from) * share));
    if (share < 1) requestAnimationFrame(step);
  };
  step();
}

export function lay(classes: string, markup: string, { x, y }: Spot): HTMLElement {
  const element = document.createElement('div');
  element.className = classes;
  element.setAttribute('aria-hidden', 'true');
  element.innerHTML = markup;
  element.style.left = `${x}px`;
  element.style.top = `${y}px`;
  document.body.append(element);
  return element;
}

/** Out of the button like a handful thrown up, then all the same way. `side` is −0.5 to 0.5. */
function fly(picture: string, from: Spot, to: Spot, side: number, k: number, delay: number, landed: () => void): void {
  const coin = lay('flying', picture, from);
  const [ox, oy] = [128 * side + 14 * Math.sin(5 * k), -46 - 26 * Math.cos(3 * side) - 8 * (k % 3)];
  const inside = (x: number): number => Math.min(innerWidth - EDGE, Math.max(EDGE, from.x + x)) - from.x;
  const at = (x: number, y: number, scale: number): string => `translate(${x}px, ${y}px) scale(${scale})`;
  const way = coin.animate(
    [
      { transform: at(0, 0, 0.3), opacity: 0, easing: 'cubic-bezier(0.1, 0.8, 0.4, 1)' },
      { transform: at(inside(0.8 * ox), 0.8 * oy, 1.25), opacity: 1, offset: 0.24, easing: 'linear' },
      { transform: at(inside(ox), oy, 1.25), opacity: 1, offset: 0.42, easing: 'cubic-bezier(0.55, 0, 0.9, 0.55)' },
      { transform: at(to.x - from.x, to.y - from.y, 0.8), opacity: 1 },
    ],
    { duration: FLIGHT, delay, fill: 'both' },
  );
  way.onfinish = () => {
    coin.remove();
    landed();
  };
}

/** What was gained, hanging below the purse for a moment. */
function tag(list: number[]): void {
  const box = document.querySelector('.vd-funds')?.getBoundingClientRect();
  if (!box) return;
  const words = KINDS.map(([, picture], i) => (list[i] ? `${picture}+${grouped(list[i]!)}` : ''));
  label(words, { x: box.left, y: box.bottom + 7 }, 'gain-tag below-purse');
}

/** Pictures with their amounts, for a moment. */
export function label(words: string[], place: Spot, look = 'gain-tag'): void {
  const said = words.filter(Boolean).map((word) => `<span>${word}</span>`);
  const made = lay(look, said.join(''), place);
  after(TAG, () => made.remove());
}
