/** Alliance, chat and council. */
import { coming } from '../markup.ts';
import type { StateSnapshot } from '../snapshot.ts';

/** The screens `alliance` and `chat`; for `map`, what stands below the map: the council, or the grid of territories. */
export function render(s: StateSnapshot, tab: string): string {
  if (tab === 'map') return '';
  return tab === 'chat'
    ? coming('chat', 'Discussions', 'Les salons s’ouvrent avec un prochain chapitre.')
    : coming('alliance', 'Alliance', 'Les alliances se forment avec un prochain chapitre.');
}

/** Called after each render of `alliance` and `chat`; `reset` names the action that was just accepted. */
export function bindSocial(root: HTMLElement, s: StateSnapshot, reset?: string | true): void {}

/** Opens the private thread with this commander at the next render of the chat. */
export function preparePrivate(target: string): void {}
