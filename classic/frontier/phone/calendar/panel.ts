import { t } from '../kit/text.ts';

interface Choice {
  mode: string;
  scope: string;
  /** All suggestions are shown. */
  expanded: boolean;
  /** The round whose actions are previewed. */
  preview: string;
  /** The storage key of the loaded choices. */
  loaded: string;
}

export const fresh = (): Choice => ({ mode: 'now', scope: 'all', expanded: false, preview: '', loaded: '' });

export const headings = () => ({ caHome: t('Calendrier', 'Calendar') });

export const screens = () => import('./screens.ts');
