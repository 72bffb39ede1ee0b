/*
 * Gives the astrolabe's titles and initial page choice without loading its screens, which
 * `screens` imports on demand.
 */
import { label, t } from '../../phone/kit/text.ts';
import { STAGES } from './tables.ts';

export const LAST = STAGES.length - 1;

interface Choice {
  /** The stage on the page; −1 follows the next one. */
  shown: number;
}

/**
 * Returns a new object on each call, because tapping a stage tab writes to `shown`.
 */
export const fresh = (): Choice => ({ shown: -1 });
export const stageTitle = (): string => label(STAGES[LAST]);
export const headings = () => ({
  obHome: stageTitle(),
  obSky: t('Carnet des constellations', 'Constellation journal'),
  obFocus: t('Orientation de l’astrolabe', 'Astrolabe alignment'),
});

export const screens = () => import('./screens.ts');
