/*
 * Counts pass levels from XP and gives the shop the words for a locked offer.
 */
import { grouped } from '../../shared/typography.ts';
import type { SupplyCatalogue, SupplyOffer } from '../snapshot.ts';
import { PASS_STEP } from './tables.ts';

export const passLevel = (xp: number): number => Math.floor(xp / PASS_STEP);

/** Why an offer cannot be bought now; empty when it can. */
export function reason(offer: SupplyOffer, guild: SupplyCatalogue['guild'], gold: number): string {
  const { group, level, limit, used, price } = offer;
  // The first reason wins; this one must precede the next, which reads the alliance's level.
  if (group && !guild) return 'Alliance requise';
  if (group && guild!.level < level) return `QG d’alliance ${level} requis`;
  if (used >= limit) return 'Épuisé';
  return gold < price ? `Il manque ${grouped(price - gold)} or` : '';
}
