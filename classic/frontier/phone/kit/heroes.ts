/** Heroes as every screen shows them. */
import { HEROES } from '../../ground/vocabulary.ts';
import { own } from './lookups.ts';
import type { Phone } from './phone.ts';
import { esc, label } from './text.ts';

export const MOST_STARS = 5;

/** A hero's portrait; `dressed` in the ceremonial look. */
export const art = (hero: string, look = '', dressed = false): string =>
  `<canvas data-art="hero" data-hero="${esc(hero)}" data-ceremony="${dressed ? 1 : 0}" class="${look}" role="img" aria-label="${heroName(hero)}"></canvas>`;

/** A picture beside the name that it stands for: whoever listens hears that once. */
export const unspoken = (image: string): string => image.replace('role="img"', '$& aria-hidden="true"');

export const heroName = (hero: string): string => label(own(HEROES, hero));

export const rarity = (hero: string): string => own(HEROES, hero)?.rarity ?? 'R';

export function stars({ m }: Phone, hero: string): string {
  const rank = own(m.stars, hero) ?? 0;
  return `<span class="vr-stars" role="img" aria-label="${rank} / ${MOST_STARS}">${'★'.repeat(rank)}<i>${'★'.repeat(MOST_STARS - rank)}</i></span>`;
}
