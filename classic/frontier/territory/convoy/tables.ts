/** Cargo of the supply convoys, in turn. */
export const LOADS = [
  { fr: 'Réserves agricoles', en: 'Harvest convoy', food: 320, metal: 100, cores: 8 },
  { fr: 'Métal raffiné', en: 'Refined metal', food: 100, metal: 320, cores: 8 },
  { fr: 'Cristaux de la Varrow', en: 'Varrow crystals', food: 100, metal: 100, cores: 24 },
] as const;

/** Seconds at the headquarters, and from start to arrival. */
export const LOADING = 15;
export const JOURNEY = 105;
/** Seconds from the start to the computers' first council, and between two. */
export const FIRST_COUNCIL = 25;
export const COUNCIL_EVERY = 12;
/** No computer escort joins in the last seconds. */
export const COUNCIL_MARGIN = 14;
/** Escorts must reach the convoy this long before it arrives. */
export const ARRIVAL_MARGIN = 0.1;
/** Influence with which the sponsoring side begins. */
export const OWNER_LEAD = 12;
/** Season points that the winners share. */
export const PRIZE_POINTS = 90;
/** Food, and as much metal, for every escort that stays to the end, by its headquarters' level. */
export const relief = (hq: number): number => 15 + 10 * Math.max(0, 7 - hq);
/** A convoy starts only while the season lasts longer than this. */
export const SEASON_MARGIN = 110;
/** Seconds to the season's first convoy. */
export const FIRST_CONVOY = 180;
export const DELIVERY_LIMIT = 16;
