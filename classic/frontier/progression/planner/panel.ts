/*
 * Keeps the starting choice and the dialog titles apart from the dialogs themselves, which
 * `screens` loads by dynamic import when called.
 */
import { t } from '../../phone/kit/text.ts';

export const FIRST_GOAL = 5;

interface Choice {
  goal: string;
  level: number;
}

export const fresh = (): Choice => ({ goal: 'hq', level: FIRST_GOAL });

export const headings = () => ({
  bpHome: t('Planifier les travaux', 'Plan construction'),
  bpPick: t('Choisir un bâtiment', 'Choose a building'),
  bpPath: t('Objectif de construction', 'Building target'),
});

export const screens = () => import('./screens.ts');
