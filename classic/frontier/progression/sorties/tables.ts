/*
 * Holds the limits on what a sortie may take and its default preference; both texts of TOO_FEW get
 * their number from MIN_TROOPS.
 */
import { capitalized, inEnglish, spelled } from '../../../../shared/typography.ts';
import type { SortiePreference } from './rules.ts';

/** No deployment leaves with fewer soldiers. */
export const MIN_TROOPS = 5;
export const TOO_FEW = [
  `Il faut ${spelled(MIN_TROOPS)} soldats`,
  `${capitalized(inEnglish(MIN_TROOPS))} troops required`,
] as const;

export const MAX_RESERVE = 100000;

export const DEFAULT: Readonly<SortiePreference> = { share: 100, reserve: 0 };
