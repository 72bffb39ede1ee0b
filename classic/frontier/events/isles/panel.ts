import { t } from '../../phone/kit/text.ts';
import type { StormPace, StormSide } from './records.ts';
import { SPIRE } from './tables.ts';

export type IslesTab = 'play' | 'reports' | 'rank' | 'rules';

/** What the player has chosen for the isles, and where he looks. */
interface Choice {
  /** Season and match that the choices below belong to. */
  context: string;
  match: string;
  tab: IslesTab;
  /** Island and group on the map. */
  selected: number;
  k: number;
  army: number;
  /** Position among the formation's heroes. */
  captain: number;
  team: StormSide;
  pace: StormPace;
  /** The report and the season to show; 0 is the newest. */
  report: number;
  season: number;
  /** Play time of the newest snapshot painted, and the animation clock (ms) when it came. */
  stamp: number;
  received: number;
}

export const fresh = (): Choice => ({
  context: '',
  match: '',
  tab: 'play',
  selected: SPIRE,
  k: 0,
  army: 0,
  captain: 0,
  team: 0,
  pace: 'calm',
  report: 0,
  season: 0,
  stamp: -1,
  received: 0,
});

export const name = (): string => t('Les Îles de l’Orage', 'Storm Isles');

export const headings = () => ({ twStorm: name() });

export const screens = () => import('./screens.ts');
