/** The chosen soldiers against those who hold the land, as one bar: who is likely to win has the full colour. */
import { ENOUGH } from '../../ground/campaign-route.ts';
import { grouped } from '../../kit/markup.ts';

/** The smaller side keeps room for its number, in hundredths of the bar. */
const LEAST = 24;

const share = (ours: number, theirs: number): number =>
  Math.min(100 - LEAST, Math.max(LEAST, (100 * ours) / Math.max(1, ours + theirs)));

const isWeak = (ours: number, theirs: number): boolean => ours < ENOUGH * theirs;

/** Nothing for a land without soldiers. Names and figures stand in words around it. */
export const odds = (ours: number, theirs: number): string =>
  theirs
    ? `<div class="wm-odds${isWeak(ours, theirs) ? ' weak' : ''}" aria-hidden="true" data-theirs="${theirs}" style="--ours:${share(ours, theirs)}%"><b>${grouped(ours)}</b><b>${grouped(theirs)}</b></div>`
    : '';

/** Follows the number of soldiers in a form. */
export function weigh(form: HTMLElement | null): void {
  const bar = form?.querySelector<HTMLElement>('.wm-odds');
  const field = form?.querySelector<HTMLInputElement>('#wm-count');
  if (!bar || !field) return;
  const [ours, theirs] = [Number(field.value), Number(bar.dataset.theirs)];
  bar.style.setProperty('--ours', `${share(ours, theirs)}%`);
  bar.firstElementChild!.textContent = grouped(ours);
  bar.classList.toggle('weak', isWeak(ours, theirs));
}
