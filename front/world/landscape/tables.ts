import type { EncounterKind } from '../../snapshot.ts';

/** Picture sheet, cell and colour on the map. */
export type EncounterArt = [sheet: string, cell: number, tint: string];

export const encounterArt: Record<EncounterKind, EncounterArt> = {
  frontier: ['titans', 1, '#6deaff'],
  creature: ['units', 5, '#ef9aff'],
  boss: ['titans', 0, '#ff7760'],
  convoy: ['units', 10, '#ffd65e'],
  village: ['village', 4, '#7bffd0'],
  ruins: ['world', 7, '#b69bff'],
  resource: ['props', 4, '#ffd65e'],
};

/** Creatures have a picture each, chosen by the slot that ends their id. */
export const creatureCells: Record<string, number> = { 4: 9, 5: 5, 6: 2 };
export const OTHER_CREATURE = 9;
