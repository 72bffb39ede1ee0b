/*
 * Supplies the heading of the eras dialog and loads its screens when called.
 */
import { t } from '../../phone/kit/text.ts';

export const headings = () => ({ pgEras: t('Époques de la ville', 'City eras') });

export const screens = () => import('./screens.ts');
