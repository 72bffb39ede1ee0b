/** Expeditions, inventory and shop. */
import { has } from '../kit/commander.ts';
import type { StateSnapshot } from '../snapshot.ts';
import { expeditions } from './expeditions.ts';
import { deliver } from './gift.ts';
import { inventory } from './inventory.ts';
import { shop } from './shop.ts';

export function render(s: StateSnapshot, tab: string): string {
  if (!has(s, 'economy')) return '';
  if (tab === 'inventory') return inventory(s);
  return tab === 'shop' ? shop(s) : expeditions(s);
}

/** Called after each render; `reset` names the order that was just accepted. */
export function shown(root: HTMLElement, { economy }: StateSnapshot, reset?: string | true): void {
  const { calendar, index } = economy?.supplies ?? {};
  if (reset === 'economy.loginGift' && calendar) deliver(root, calendar[index!]!);
}
