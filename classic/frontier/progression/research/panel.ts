/*
 * Gives the research panel its starting choice and dialog titles, and loads the screens themselves
 * only when screens() is first called.
 */
import { t } from '../../phone/kit/text.ts';
import type { TreeId } from './tables.ts';

interface Choice {
  shownTree: TreeId;
  selected: string;
}

export const fresh = (): Choice => ({ shownTree: 'city', selected: 'agronomy' });

export const headings = () => ({
  science: t('Laboratoire', 'Laboratory'),
  rsDetail: t('Recherche', 'Research'),
  rsSpecialty: t('Spécialisation', 'Specialty'),
});

export const screens = () => import('./screens.ts');
