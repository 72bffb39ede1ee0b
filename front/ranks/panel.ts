/** Leaderboards, and the merit tables of this world and of all worlds. */
import { coming } from '../markup.ts';
import type { StateSnapshot } from '../snapshot.ts';

export const render = (s: StateSnapshot): string =>
  coming('rank', 'Palmarès', 'Les classements s’ouvrent avec un prochain chapitre.');

/** Called after each render of the screen. */
export function bind(root: HTMLElement, s: StateSnapshot): void {}
