import type { Phone } from '../../phone/kit/phone.ts';
import { t } from '../../phone/kit/text.ts';

interface Choice {
  /** The army that leaves next; null until the player or the first free one decides. */
  army: number | null;
}

export const fresh = (): Choice => ({ army: null });

export const headings = (_phone: Phone) => ({
  trHome: t('Percée infinie', 'Endless breakthrough'),
  trGarage: t('Garage de la Percée', 'Breakthrough garage'),
});

export const screens = () => import('./screens.ts');
