import { button } from '../../phone/kit/markup.ts';
import { own } from '../../phone/kit/lookups.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { label, t } from '../../phone/kit/text.ts';
import { rank } from '../../progression/heirlooms/rules.ts';
import { MAX_RANK, NAMES } from '../../progression/heirlooms/tables.ts';
import { BONDS } from '../../progression/paragons/tables.ts';
import { heirloom } from './heirloom-panel.ts';
import { FLOORS, HOUSES } from './tables.ts';

/** What the player has chosen in the towers and among the heirlooms. */
interface Choice {
  /** House 0 to 9. */
  house: number;
  /** 0 is the highest open floor. */
  floor: number;
  /** Formation 0 to 2. */
  army: number;
  /** Whose heirloom is shown. */
  hero: string;
}

export const fresh = (): Choice => ({ house: 0, floor: 0, army: 0, hero: 'nova' });

export const heirloomName = (hero: string): string => label(own(NAMES, hero));

export const headings = ({ chosen }: Phone) => ({
  spHome: t('Tours des lignées', 'Lineage towers'),
  spFloor: label(BONDS[chosen.spire.house]),
  spItems: t('Héritages', 'Heirlooms'),
  spItem: heirloomName(chosen.spire.hero),
});

/** A button with the hero's heirloom. */
export const shortcut = (phone: Phone, hero: string): string =>
  button(
    'spPick',
    `${heirloom(hero)}<span class="vr-flex"><b>${heirloomName(hero)}</b><small>${rank(phone.m, hero)}/${MAX_RANK}</small></span>`,
    { id: hero, look: 'vr-launch' },
  );

/** Floors cleared, " / 100". */
export const progress = ({ m }: Phone): string =>
  `${m.spire.cleared.reduce((sum, floors) => sum + floors, 0)} / ${HOUSES * FLOORS}`;

export const screens = () => import('./screens.ts');
