import type { Relation } from '../snapshot.ts';

/** How two alliances stand to each other, in the order of the choice. */
export const relations: Record<Relation, string> = {
  neutral: 'Neutralité',
  allied: 'Alliance',
  coalition: 'Coalition',
  pact: 'Non-agression',
  trade: 'Commerce',
  truce: 'Cessez-le-feu',
  rival: 'Rivalité',
  war: 'Guerre',
};

/** Sections of a member's screen. */
export const sections = {
  home: 'Quartier',
  ops: 'Missions',
  people: 'Membres',
  treaties: 'Pactes',
} as const;
export type Section = keyof typeof sections;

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

export const roomIcons: Record<string, Cell> = {
  world: 'world',
  alliance: 'alliance',
  officers: 'rank',
  system: 'journal',
  government: 'base',
  interworld: 'tarrowen',
  private: 'mail',
};
