export type EffectId = 'food' | 'metal' | 'capacity' | 'defense' | 'recovery' | 'build' | 'train' | 'lab';

/** French and English label of each district bonus. */
export const EFFECTS: Record<EffectId, [string, string]> = {
  food: ['Vivres / min', 'Food / min'],
  metal: ['Métal / min', 'Metal / min'],
  capacity: ['Capacité de troupes', 'Troop capacity'],
  defense: ['Défense du QG', 'HQ defense'],
  recovery: ['Récupération après combat (%)', 'Battle recovery (%)'],
  build: ['Vitesse de construction (%)', 'Build speed (%)'],
  train: ['Vitesse de formation (%)', 'Training speed (%)'],
  lab: ['Vitesse de recherche (%)', 'Research speed (%)'],
};

export interface District {
  fr: string;
  en: string;
  /** Place on the town grid, outside the walls. */
  x: number;
  y: number;
  /** Headquarters level that opens the district; also its tier in every price and reward. */
  hq: number;
  /** Expedition stage that sets the difficulty of the rescue. */
  stage: number;
  effect: EffectId;
  /** Bonus per level. */
  amount: number;
}

/** Twelve districts on four roads of three, road by road: water, summit, sky, victory. */
export const SITES: District[] = [
  { fr: 'Château d’eau', en: 'Water tower', x: -4, y: 5, hq: 1, stage: 1, effect: 'food', amount: 3 },
  { fr: 'Gare des réfugiés', en: 'Refugee station', x: -4, y: 15, hq: 3, stage: 6, effect: 'capacity', amount: 5 },
  { fr: 'Dispensaire', en: 'Field clinic', x: -4, y: 25, hq: 7, stage: 17, effect: 'recovery', amount: 1 },
  { fr: 'Jardins suspendus', en: 'Hanging gardens', x: 5, y: -4, hq: 2, stage: 3, effect: 'food', amount: 5 },
  { fr: 'Mine prismatique', en: 'Prism mine', x: 15, y: -4, hq: 5, stage: 13, effect: 'metal', amount: 4 },
  { fr: 'Antenne des cimes', en: 'Summit antenna', x: 25, y: -4, hq: 10, stage: 26, effect: 'defense', amount: 4 },
  { fr: 'Centrale des rapides', en: 'Rapids plant', x: 34, y: 5, hq: 3, stage: 7, effect: 'build', amount: 2 },
  { fr: 'Quai des dirigeables', en: 'Airship dock', x: 34, y: 15, hq: 8, stage: 20, effect: 'capacity', amount: 9 },
  { fr: 'Arènes du levant', en: 'Sunrise arena', x: 34, y: 25, hq: 14, stage: 39, effect: 'train', amount: 3 },
  { fr: 'Chantier naval', en: 'Shipyard', x: 5, y: 34, hq: 4, stage: 10, effect: 'metal', amount: 5 },
  { fr: 'Observatoire', en: 'Observatory', x: 15, y: 34, hq: 11, stage: 31, effect: 'lab', amount: 2 },
  { fr: 'Porte de la victoire', en: 'Victory gate', x: 25, y: 34, hq: 19, stage: 55, effect: 'defense', amount: 8 },
];

export const ROAD_LENGTH = 3;

/** The level that opens the next district of a road, and the one from which a district shines. */
export const OPENING_LEVEL = 2;
export const SPLENDID = 4;

/** Level of a fully restored district. */
export const MAX_LEVEL = 5;
