import { picture } from '../../phone/kit/pieces.ts';
import { heroes } from '../../progression/heirlooms/rules.ts';

/** Sheet and cell of a hero's heirloom; the thirty lie on two sheets. */
export function heirloomOf(hero: string): [sheet: 'heirlooms-a' | 'heirlooms-b', cell: number] {
  const k = Math.max(0, heroes.indexOf(hero));
  const half = heroes.length / 2;
  return k < half ? ['heirlooms-a', k] : ['heirlooms-b', k - half];
}

export const heirloom = (hero: string, look = ''): string => picture(...heirloomOf(hero), look);
