import type { Grid } from '../../../shared/drawing/sheets.ts';
import type { EncounterKind } from '../../snapshot.ts';

/** Own things, the selection, the world's capital and targets. */
export const gold = '#ffcf55';
/** The player's alliance. */
export const mint = '#59ffcf';
/** An alliance without a colour, and a city without an alliance. */
export const STRANGER = '#ff986b';
export const FREE_CITY = '#dbedff';

/** Picture sheet and cell. */
export type Art = readonly [sheet: Grid, cell: number];

/** Picture sheet, cell and colour on the map. */
export type EncounterArt = [sheet: Grid, cell: number, tint: string];

/** What stands on a land, by the kind of its site; the land's number chooses. */
export const buildings: Record<string, Art[]> = {
  Mine: [
    ['world', 5],
    ['outskirts', 1],
  ],
  Ferme: [
    ['world', 4],
    ['village', 4],
  ],
  Centrale: [
    ['world', 6],
    ['outskirts', 5],
  ],
  Raffinerie: [
    ['village', 2],
    ['outskirts', 4],
  ],
  Laboratoire: [
    ['village', 3],
    ['works', 3],
  ],
  Ruines: [['world', 7]],
  'Varrow stabilisée': [
    ['landmarks', 6],
    ['outskirts', 4],
  ],
  Forteresse: [['world', 1]],
};
export const OTHER_BUILDING: Art = ['world', 7];

/** The same building in meadow, snow or sand stands in a sheet of its own: cell of `world` → column there. */
export const CLIMATE_COLUMN: Record<number, number> = { 1: 0, 4: 1, 5: 2, 6: 3, 7: 4 };

/** Industry in the open country looks different from the town's: kind of site → sheet of its art → cell of `industries`. */
export const INDUSTRIES: Record<string, Partial<Record<Grid, number>>> = {
  Mine: { outskirts: 0 },
  Centrale: { world: 1, outskirts: 2 },
  Raffinerie: { outskirts: 3 },
  Laboratoire: { works: 4 },
};

export const WORLD_CAPITAL: Art = ['capitals', 4];
/** Cells of the regional capitals, by region. */
export const REGIONAL_CAPITALS = [0, 1, 2, 3, 7, 8];

export const encounterArt: Record<EncounterKind, EncounterArt> = {
  frontier: ['titans', 1, '#6deaff'],
  creature: ['units', 5, '#ef9aff'],
  boss: ['giants', 0, '#ff7760'],
  convoy: ['units', 10, '#ffd65e'],
  village: ['village', 4, '#7bffd0'],
  ruins: ['world', 7, '#b69bff'],
  resource: ['props', 4, '#ffd65e'],
};

/** Giants are known by their names: each has an outline and a colour of its own. */
export const giants: Record<string, EncounterArt> = {
  'Brise-col': encounterArt.boss,
  'Mère des congères': ['giants', 1, '#8fd8ff'],
  'Le Dormeur de grès': ['giants', 2, '#ffb85c'],
  'Grand-Ressac': ['giants', 3, '#3fe0d0'],
};

/** Creatures have a picture each, chosen by the slot that ends their id. */
export const creatureCells: Record<string, number> = { 4: 9, 5: 5, 6: 2 };
export const OTHER_CREATURE = 9;
