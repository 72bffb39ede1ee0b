/*
 * Light entry point of the news dialogs: starting state, translated titles, and a dynamic import
 * that loads the screens only when `screens` is called.
 */
import { t } from '../kit/text.ts';

/** The away summary of the reports is unfolded. */
export const fresh = () => ({ awayExpanded: false });

export const headings = () => ({
  command: t('Commandement', 'Command'),
  treasury: t('Ressources', 'Resources'),
  mailbox: t('Messages et récompenses', 'Messages and rewards'),
  archive: t('Combats à revoir', 'Battle replays'),
  reports: t('Rapports', 'Reports'),
});

export const screens = () => import('./screens.ts');
