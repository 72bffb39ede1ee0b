/** The version of this client, which the wrapper application carries too. */
export const clientVersion = '0.17.1';

/** Every screen's title; the keys are also what stands behind the # of the address. */
export const titles: Record<string, string> = {
  city: 'Ville',
  map: 'Monde',
  worlds: 'Mondes',
  profile: 'Commandant',
  alliance: 'Alliance',
  rank: 'Palmarès',
  shop: 'Boutique',
  admin: 'Administration',
  update: 'Mise à jour',
  guide: 'Journal',
  brief: 'Bilan',
  expeditions: 'Expéditions',
  war: 'Varrows',
  battles: 'Batailles',
  chat: 'Chat',
  inventory: 'Inventaire',
};

/** Cells of the icon sheet, 4 × 4. */
export const iconCells: Record<string, number> = {
  city: 0,
  map: 1,
  worlds: 1,
  profile: 2,
  alliance: 3,
  rank: 4,
  shop: 5,
  admin: 6,
  update: 6,
  guide: 9,
  brief: 9,
  expeditions: 10,
  merit: 11,
  war: 14,
  battles: 14,
  chat: 15,
};

/** Cells of the icon sheet, 4 × 4. */
export const cells = {
  base: 0,
  world: 1,
  heroes: 2,
  alliance: 3,
  season: 4,
  gift: 5,
  science: 6,
  troops: 7,
  buildings: 8,
  journal: 9,
  tarrowen: 10,
  rank: 11,
  food: 12,
  metal: 13,
  cores: 14,
  mail: 15,
} as const;
export type Cell = keyof typeof cells;
