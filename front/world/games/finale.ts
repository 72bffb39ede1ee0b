/**
 * How a game of skill ends: its field lives on for a moment while the result is sent, then it is told, large, whether it
 * was won. Everything moves by style sheet to where it stays from the start, so that calm pages show the end at once.
 */
import './finale.css';
import { isCalm } from '../../../shared/drawing/calm.ts';
import { papers } from '../../frame/papers.ts';
import { esc } from '../../kit/markup.ts';
import type { Run } from './run.ts';

/** The last blow is seen for so long before anything is written over it, ms. */
export const SEEN = 500;
/** A field lives on for so long after its last step, ms; what rolls stops sooner. */
const REST = 2200;
const BRAKES = 1200;
const COLORS = ['var(--saffron)', 'var(--mint)', 'var(--white)', 'var(--ember)'];

export interface Ending {
  won: boolean;
  /** As it stands in the panel: what comes before the first dot is written large. */
  title: string;
  /** A picture's markup, above the title. */
  emblem?: string;
  /** What it brought, as markup. */
  prize?: string;
  /** Without rays and papers: they came before, or are still to come. */
  quiet?: boolean;
}

/** Milliseconds since a run's last step, at most `REST`, which calm pages show at once; 0 until then. */
export function since<G extends Run<G>>(g: G): number {
  if (!g.game.over(g)) return 0;
  return isCalm() ? REST : Math.min(REST, performance.now() - g.ended);
}

/** Whether the picture moves: the game is played, or its field comes to rest. */
export const moves = <G extends Run<G>>({ mode, ended }: G): boolean =>
  !isCalm() && (mode === 'playing' || performance.now() < ended + REST);

/** How far something has rolled on since the last step, ever slower until it halts. */
export const rolled = <G extends Run<G>>(g: G, way: number): number =>
  way * (1 - (1 - Math.min(1, since(g) / BRAKES)) ** 2);

export const coins = (gold: number): string => (gold ? `<i class="coin"></i>+${gold}` : '');

/** Writes the end over a field, or takes the last one away. */
export function finale(field: HTMLElement, ending: Ending | undefined): void {
  field.querySelector('.finale')?.remove();
  if (!ending) return;
  const { won, title, emblem = '', prize, quiet } = ending;
  const cheers = won && !quiet;
  const [large = '', ...small] = title.split(' · ');
  const told = [
    emblem,
    `<b style="--letters:${Math.max(8, large.length)}">${esc(large)}</b>`,
    small.length ? `<small>${esc(small.join(' · '))}</small>` : '',
    prize ? `<span class="won-prize">${prize}</span>` : '',
  ];
  // The panel tells the same in words that are read aloud.
  field.insertAdjacentHTML(
    'beforeend',
    `<div class="finale ${won ? 'won' : 'lost'}${quiet ? ' quiet' : ''}" aria-hidden="true">${cheers ? '<i class="rays"></i>' : ''}<div class="told">${told.join('')}</div>${cheers ? papers(COLORS) : ''}</div>`,
  );
}
