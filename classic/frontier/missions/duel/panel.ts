/*
 * Supplies the duel's page titles, and imports its screens only when asked.
 */
import { t } from '../../phone/kit/text.ts';

export const headings = () => ({
  duHome: t('Duel des alliances', 'Alliance duel'),
  duCup: t('Coupe des alliances', 'Alliance cup'),
  duStore: t('Comptoir du duel', 'Duel exchange'),
});

export const screens = () => import('./screens.ts');
