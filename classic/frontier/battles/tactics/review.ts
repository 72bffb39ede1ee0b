import type { SiegeCombat, SiegeSide } from '../siege/rules.ts';

/** What one camp did in a siege. */
export interface CampTotals {
  damage: number;
  healed: number;
  shield: number;
  links: number;
  /** Amount gained by links. */
  extra: number;
  /** Amount this camp prevented. */
  blocked: number;
}

/** A finished siege as one commander reads it in its debrief. */
export interface SiegeReview {
  side: SiegeSide | null;
  attack: CampTotals;
  defense: CampTotals;
  personal: {
    orders: number;
    /** Net effect of the commander's orders. */
    net: number;
    powers: number;
    links: number;
    sent?: number;
    received?: number;
  };
  maneuvers?: { side: SiegeSide; pair: string; amount: number }[];
  peak: { t: number; fr: string; en: string; weight: number } | null;
}

/** The debrief of an archived combat. Computed once per record and commander: archived records never change. */
export function review(combat: SiegeCombat, id: string): SiegeReview {
  const totals = (): CampTotals => ({ damage: 0, healed: 0, shield: 0, links: 0, extra: 0, blocked: 0 });
  // stand-in: siege review
  return {
    side: null,
    attack: totals(),
    defense: totals(),
    personal: { orders: 0, net: 0, powers: 0, links: 0 },
    peak: null,
  };
}
