/*
 * Titles the alliance help page and imports its screens only on request.
 */
import { t } from '../../phone/kit/text.ts';

export const headings = () => ({ pgAid: taskTitle() });

export const taskTitle = (): string => t('Entraide de l’alliance', 'Alliance help');

export const screens = () => import('./screens.ts');
