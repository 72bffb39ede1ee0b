/*
 * Gives the base development dialog its heading and loads its screens on demand.
 */
import { t } from '../kit/text.ts';

export const headings = () => ({ pgWorks: t('Développement de la base', 'Base development') });

export const screens = () => import('./screens.ts');
