import { t } from '../../phone/kit/text.ts';

/** Headings by dialog id; asked for at every tap, so they stay cheap. */
export const headings = () => ({
  drHome: t('Drone compagnon', 'Companion drone'),
  drParts: t('Trouver des pièces', 'Find parts'),
});

export const screens = () => import('./screens.ts');
