import type { SortiePreference } from './rules.ts';

/** No deployment leaves with fewer soldiers. */
export const MIN_TROOPS = 5;

export const MAX_RESERVE = 100000;

export const DEFAULT: Readonly<SortiePreference> = { share: 100, reserve: 0 };
