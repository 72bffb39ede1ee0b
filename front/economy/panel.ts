/** Expeditions, inventory and shop. */
import { coming } from '../markup.ts';
import type { StateSnapshot } from '../snapshot.ts';

export function render(s: StateSnapshot, tab: string): string {
  if (tab === 'inventory')
    return coming('inventory', 'Inventaire', 'Ton inventaire s’ouvre avec un prochain chapitre.');
  if (tab === 'shop') return coming('shop', 'Boutique', 'La boutique ouvre avec un prochain chapitre.');
  return coming('expeditions', 'Expéditions', 'Les premières sorties partent avec un prochain chapitre.');
}
