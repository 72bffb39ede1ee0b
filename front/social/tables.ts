import type { Cell } from '../frame/tables.ts';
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

export const roomIcons: Record<string, Cell> = {
  world: 'world',
  alliance: 'alliance',
  officers: 'rank',
  system: 'journal',
  government: 'base',
  interworld: 'tarrowen',
  private: 'mail',
};
