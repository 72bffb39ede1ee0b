import { t } from '../../phone/kit/text.ts';
import type { Ending } from './ending.ts';
import type { BreachView } from './records.ts';

/** What the player has chosen for his next defence. */
interface Choice {
  /** Difficulty 1 to 3. */
  tier: number;
  /** Formation 0 to 2; −1 before the first choice. */
  army: number;
  /** Part of the free troops to send. */
  share: number;
  /** The defence that he fights in and looks at, as it was last shown. */
  watched: BreachView['live'] | null;
  /** How it ended before his eyes, and the animation clock (ms) then. */
  end: { ending: Ending; since: number } | null;
}

export const fresh = (): Choice => ({ tier: 1, army: -1, share: 1, watched: null, end: null });

export const headings = () => ({
  bdHome: t('Défense de la brèche', 'Breach defense'),
  bdHelp: t('Défendre ensemble', 'Defending together'),
});

export const screens = () => import('./screens.ts');
