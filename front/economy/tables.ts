/** Expeditions, inventory and shop: what screens promise and the rules keep. */

/** Routes by number; the headquarters unlocks one a level. `at` is the part of the scene that a band shows, percent. */
export const routes: readonly { name: string; scene: string; at: number }[] = [
  { name: 'Prospecter les filons', scene: 'dig-site', at: 80 },
  { name: 'Patrouiller la frontière', scene: 'rampart', at: 34 },
  { name: 'Secourir les réfugiés', scene: 'joint-front', at: 70 },
  { name: 'Étudier une anomalie', scene: 'breach', at: 0 },
  { name: 'Cartographier les ruines', scene: 'storm-banner', at: 60 },
  { name: 'Coordonner un convoi', scene: 'command-post', at: 80 },
];

/** The route that each speciality favours, and what it adds there. */
export const affinity: readonly number[] = [4, 0, 1, 2, 3, 5];
export const FAVOUR = { gold: 4, merit: 1 };

/** Buildings of the city that improve the sorties, up to a level. */
export const sources = [
  ['hq', 'QG'],
  ['mill', 'Serres'],
  ['barracks', 'Caserne'],
  ['hospital', 'Infirmerie'],
  ['foundry', 'Fonderie'],
  ['lab', 'Laboratoire'],
] as const;
export const TOP_SUPPORT = 6;

/** Cartography. */
export const TOP_TECH = 6;
/** Gold that each level adds to a sortie. */
export const TECH_GOLD = 1;
export const TOP_STUDY = 3;
/** Sorties that bring a talent to its next rank. */
export const TALENT_RANKS: readonly number[] = [5, 25, 100];
/** Sorties of a day after which they bring less. */
export const FEWER: readonly number[] = [12, 48];

/** The season's pass. */
export const PASS_STEP = 3;
export const PASS_LEVELS = 60;
/** XP of an action for whoever is behind the season's even pace; others get one. */
export const PACE_BEHIND = 2;
export const PASS_XP = PASS_STEP * PASS_LEVELS;
export const CHEST_GOLD = 20;
/** Stars that unlock a new colour. */
export const STAR_COLORS: readonly number[] = [1, 10, 20, 30, 40, 50, 60];

/** The part of an alliance offer's price that the alliance gets: one in so many. */
export const ALLIANCE_SHARE = 4;
export const SHARE_TOLD = 'un quart';
/** Simulated purchases that the receipts list. */
export const RECEIPTS = 8;
