import { t } from '../../phone/kit/text.ts';

interface Choice {
  /** The sector whose government shows; −1 for none yet. */
  tile: number;
  /** Page of the available land. */
  page: number;
}

export const fresh = (): Choice => ({ tile: -1, page: 0 });

export const headings = () => ({
  pvHome: t('Provinces', 'Provinces'),
  pvSite: t('Gouvernement local', 'Local government'),
});

export const screens = () => import('./screens.ts');
