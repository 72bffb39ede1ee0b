/*
 * Holds the player's choice for the outskirts and opens a district's dialog. The screens load on
 * demand through `screens`.
 */
import { openDialog } from '../../phone/kit/navigation.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { label, t } from '../../phone/kit/text.ts';
import { SITES } from './tables.ts';

interface Choice {
  selected: number;
  /** The army of the next rescue; −1 while none is chosen. */
  army: number;
}

export const fresh = (): Choice => ({ selected: 0, army: -1 });

/** Opens a district’s dialog. */
export function select(phone: Phone, site: number): void {
  // An unknown index is ignored, so the heading below finds an entry for the selected district.
  if (!SITES[site]) return;
  phone.chosen.outskirts.selected = site;
  // Clears the army, so that a choice made for one district does not carry over to the next.
  phone.chosen.outskirts.army = -1;
  openDialog(phone, 'ouSite');
}

export const headings = (phone: Phone) => ({
  ouHome: t('Quartiers à libérer', 'Outskirts'),
  ouSite: label(SITES[phone.chosen.outskirts.selected]),
});

export const screens = () => import('./screens.ts');
