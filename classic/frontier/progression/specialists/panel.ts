import { t } from '../../phone/kit/text.ts';
import type { DrillType } from './rules.ts';
import type { Branch } from './tables.ts';

interface Choice {
  /** The troop branch on the screen. */
  branch: Branch;
  mode: DrillType;
  /** The branch that a transfer takes from; empty when none is chosen. */
  source: string;
  /** The size of the next drill; null for the largest on offer. */
  amount: number | null;
  /** The army whose deployment priority shows. */
  army: number;
}

export const fresh = (): Choice => ({ branch: 'infantry', mode: 'drill', source: '', amount: null, army: 0 });

export const headings = () => ({ pgArmy: t('Corps d’armée', 'Army branches') });

export const screens = () => import('./screens.ts');
