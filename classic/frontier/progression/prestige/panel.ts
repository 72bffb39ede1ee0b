import { t } from '../../phone/kit/text.ts';

/** Sizes of the previewed contingent; the last one stands for all free troops. */
export const ALL = 100_000;

interface Choice {
  branch: number;
  army: number;
  size: number;
}

export const fresh = (): Choice => ({ branch: 0, army: 0, size: ALL });

export const headings = () => ({
  prRanks: t('Prestige des régiments', 'Regiment prestige'),
  prPairs: t('Manœuvres combinées', 'Combined maneuvers'),
  prHomeGuard: t('Coopération du QG', 'HQ cooperation'),
});

export const screens = () => import('./screens.ts');
