import { t } from '../kit/text.ts';

export type Sort = 'near' | 'skill';

interface Choice {
  /** The settler that the player came for. */
  selected: string;
  sort: Sort;
}

export const fresh = (): Choice => ({ selected: '', sort: 'near' });

export const heading = () => t('Recruter des joueurs IA', 'Recruit AI players');

export const headings = () => ({ aiRecruit: heading() });

export const screens = () => import('./screens.ts');
