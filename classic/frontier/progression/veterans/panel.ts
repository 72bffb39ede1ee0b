/*
 * Supplies the starting choice, the two dialog titles and a loader that imports the screens only
 * when called.
 */
import { t } from '../../phone/kit/text.ts';

interface Choice {
  army: number;
  branch: number;
  size: number;
}

export const fresh = (): Choice => ({ army: 0, branch: 0, size: 25 });
export const headings = () => ({
  vtHome: t('Régiments vétérans', 'Veteran regiments'),
  vtMix: t('Répartition des troupes', 'Troop mix'),
});

export const screens = () => import('./screens.ts');
