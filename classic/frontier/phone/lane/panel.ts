/*
 * Titles come from a function, so that `t` runs after `speak`; the screens load when first asked
 * for.
 */
import { t } from '../kit/text.ts';

export const headings = () => ({
  rrDetail: t('Portes et pouvoirs', 'Gates and powers'),
  laneResult: t('Bilan du combat', 'Battle results'),
  powersHelp: t('Pouvoirs des héros', 'Hero powers'),
  abandon: t('Abandonner cet assaut ?', 'Abandon assault?'),
});

export const screens = () => import('./screens.ts');
