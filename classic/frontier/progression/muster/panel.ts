import { t } from '../../phone/kit/text.ts';

interface Choice {
  /** The amount that the player chose; 0 stands for one group. */
  chosen: number;
}

export const fresh = (): Choice => ({ chosen: 0 });
export const heading = () => t('File de recrutement', 'Recruit queue');

export const headings = () => ({ muHome: heading() });

export const screens = () => import('./screens.ts');
