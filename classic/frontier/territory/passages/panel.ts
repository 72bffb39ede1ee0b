import { t } from '../../phone/kit/text.ts';
import type { PathId } from './tables.ts';

interface Choice {
  /** A path's stages, or the passages on the map. */
  tab: PathId | 'map';
}

export const fresh = (): Choice => ({ tab: 'supply' });

export const passagesName = (): string => t('Passages de saison', 'Season passages');

export const headings = () => ({ twPaths: passagesName() });

export const screens = () => import('./screens.ts');
