/*
 * Draws a hero's framed portrait as markup: the picture, dressed as the laurels rules say, the
 * rarity, and a numeral for the chapter reached on the hero's journey.
 */
import * as distinctions from '../../events/laurels/rules.ts';
import { NUMERALS } from '../../missions/journeys/panel.ts';
import { path } from '../../missions/journeys/rules.ts';
import { tint } from '../../missions/journeys/tints.ts';
import { art, rarity, unspoken } from '../kit/heroes.ts';
import type { Phone } from '../kit/phone.ts';

/** The pin of the journey's chapter, or nothing. */
function chapterPin({ m }: Phone, hero: string): string {
  const { chapter } = path(m, hero);
  // Chapters count from 1 and `NUMERALS` from 0, so chapter 3 reads entry 2. Chapter 0 gives no
  // pin.
  return chapter ? `<em class="jr-pin" style="--tint:${tint(hero)}">${NUMERALS[chapter - 1]}</em>` : '';
}

/** A framed portrait with rarity and journey. */
export const portrait = (phone: Phone, hero: string): string =>
  `<span class="vr-portrait ${rarity(hero)}">${unspoken(art(hero, '', distinctions.dressed(phone.m, hero)))}<i>${rarity(hero)}</i>${chapterPin(phone, hero)}</span>`;
