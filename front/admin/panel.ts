/** The tools of those who run the game: clock, accounts, operations, reported messages. */
import { coming } from '../markup.ts';
import type { StateSnapshot } from '../snapshot.ts';
import type { Send } from '../sync.ts';

/** The whole screen: administration, operations, account directory and reported messages, in this order. */
export const render = (s: StateSnapshot): string =>
  coming('admin', 'Administration', 'Les outils du serveur arrivent avec un prochain chapitre.');

/** Called after each render of the screen. */
export function bind(root: HTMLElement, s: StateSnapshot, send: Send): void {}

/** The account search was submitted. */
export function search(form: HTMLFormElement): void {}

/** The player has no administrator's rights any more: what the search found is forgotten. */
export function forget(): void {}
