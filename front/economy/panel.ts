/** Expeditions, inventory and shop. */
import type { StateSnapshot } from '../snapshot.ts';
import { expeditions } from './expeditions.ts';
import { inventory } from './inventory.ts';
import { shop } from './shop.ts';

export function render(s: StateSnapshot, tab: string): string {
  if (!s.economy) return '';
  if (tab === 'inventory') return inventory(s);
  return tab === 'shop' ? shop(s) : expeditions(s);
}
