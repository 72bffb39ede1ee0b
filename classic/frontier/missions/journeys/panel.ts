import { owns } from '../../ground/lookups.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import type { Phone } from '../../phone/kit/phone.ts';
import { t } from '../../phone/kit/text.ts';
import { path, ready } from './rules.ts';

export const headings = () => ({
  jrBook: t('Parcours des héros', 'Hero journeys'),
  jrStory: t('Parcours personnel', 'Personal journey'),
});

export const NUMERALS = ['I', 'II', 'III', 'IV'];
/** Chapters after which a hero's power takes a style. */
export const STYLE_CHAPTER = 2;

/** A chapter can be completed, or a style waits to be chosen. */
export function pending({ m }: Phone, hero: string): boolean {
  if (!owns(m, hero)) return false;
  const { chapter, style } = path(m, hero);
  return ready(m, hero) || (chapter >= STYLE_CHAPTER && !style);
}

/** Some hero's journey waits for the player. */
export const hasPending = (phone: Phone): boolean => Object.keys(HEROES).some((hero) => pending(phone, hero));

export const screens = () => import('./screens.ts');
