import * as distinctions from '../../events/laurels/rules.ts';
import * as journeys from '../../missions/journeys/panel.ts';
import { art, rarity } from '../kit/heroes.ts';
import type { Phone } from '../kit/phone.ts';

/** A framed portrait with rarity and journey badge. */
export const portrait = (phone: Phone, hero: string): string =>
  `<span class="vr-portrait ${rarity(hero)}">${art(hero, '', distinctions.dressed(phone.m, hero))}<i>${rarity(hero)}</i>${journeys.badge(phone, hero)}</span>`;
