import { t } from '../../phone/kit/text.ts';

interface Choice {
  /** The stage on the page; 0 for the next one. */
  selected: number;
  /** The chosen army; −1 until the page has shown. */
  army: number;
}

export const fresh = (): Choice => ({ selected: 0, army: -1 });

export const headings = () => ({
  exBook: t('Expéditions', 'Expeditions'),
  exAtlas: t('Atlas des six fronts', 'Six-front atlas'),
  exTrophies: t('Trophées de ville', 'City trophies'),
});

export const screens = () => import('./screens.ts');
