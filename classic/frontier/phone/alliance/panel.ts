import { t } from '../kit/text.ts';

/** The typed name of a new alliance. */
export const fresh = () => ({ name: '' });

export const headings = () => ({
  cohesion: t('Cohésion', 'Cohesion'),
  leaveGroup: t('Quitter ton alliance ?', 'Leave your alliance?'),
});

export const screens = () => import('./screens.ts');
