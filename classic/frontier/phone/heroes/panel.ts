import type { FormationCopy } from '../../progression/formations/panel.ts';
import { heroName } from '../kit/heroes.ts';
import type { Phone } from '../kit/phone.ts';
import { t } from '../kit/text.ts';
import { emptySwap, type Swap } from './swap.ts';

interface Choice {
  /** Filter of the collection. */
  filter: string;
  /** The hero greeted after a first recruitment. */
  welcomeId: string | null;
  /** The squad being edited. */
  lineup: FormationCopy | null;
  swap: Swap;
  /** The last draw whose cards have turned over, and when they began to, ms. */
  turned: { serial: number; at: number };
}

export const fresh = (): Choice => ({
  filter: 'all',
  welcomeId: null,
  lineup: null,
  swap: emptySwap(),
  turned: { serial: 0, at: 0 },
});

export const headings = ({ hero }: Phone) => ({
  selectHero: heroName(hero),
  teamEditor: t('Composer une armée', 'Build a squad'),
  bonds: t('Liens entre héros', 'Hero bonds'),
  odds: t('Tirages et fragments', 'Draws and shards'),
  reveal: t('Recrutement', 'Recruitment'),
});

export const screens = () => import('./screens.ts');
