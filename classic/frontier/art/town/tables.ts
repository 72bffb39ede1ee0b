/*
 * Holds the town's look-up tables by id: labels, the order of hero pictures, era tints and
 * pictogram paths. The town's scene takes a layout entry as a site only if its id is a key of
 * `names`, so an id left out there gets no plot. `alias` leads buildings without a drawing of
 * their own to a key of `glyphs`. Lookups accept any string, while `satisfies` makes the type
 * check fail when a building lacks a label or a pictogram. Order counts in `heroes`: after the
 * first 6 names, rex at index 6 opens the second group.
 */
import { monuments } from '../../progression/plaza/tables.ts';
import { PARAGON_IDS } from '../../progression/paragons/tables.ts';
import type { BuildingId } from '../../ground/vocabulary.ts';

/**
 * Short French and English names of all that stands on plots. The order is that of the building pictures, not that of
 * the catalogue; the landmarks follow the 26 buildings.
 */
export const names: Record<string, { fr: string; en: string }> = {
  hq: { fr: 'QG', en: 'HQ' },
  barracks: { fr: 'Caserne', en: 'Barracks' },
  foundry: { fr: 'Fonderie', en: 'Foundry' },
  lab: { fr: 'Labo', en: 'Lab' },
  mill: { fr: 'Serres', en: 'Farms' },
  hospital: { fr: 'Infirmerie', en: 'Clinic' },
  depot: { fr: 'Dépôt', en: 'Depot' },
  academy: { fr: 'Académie', en: 'Academy' },
  radar: { fr: 'Radar', en: 'Radar' },
  garage: { fr: 'Garage', en: 'Garage' },
  market: { fr: 'Marché', en: 'Market' },
  workshop: { fr: 'Atelier', en: 'Workshop' },
  walltower: { fr: 'Tour', en: 'Tower' },
  embassy: { fr: 'Ambassade', en: 'Embassy' },
  hangar: { fr: 'Hangar', en: 'Hangar' },
  power: { fr: 'Centrale', en: 'Power' },
  quarry: { fr: 'Carrière', en: 'Quarry' },
  tavern: { fr: 'Taverne', en: 'Tavern' },
  bureau: { fr: 'Travaux', en: 'Builders' },
  infantry: { fr: 'Infanterie', en: 'Infantry' },
  armory: { fr: 'Blindés', en: 'Armor' },
  airfield: { fr: 'Aviation', en: 'Airfield' },
  command: { fr: 'Tactique', en: 'Tactics' },
  academyhall: { fr: 'Institut', en: 'Institute' },
  refinery: { fr: 'Raffinerie', en: 'Refinery' },
  vault: { fr: 'Trésor', en: 'Vault' },
  ...monuments,
} satisfies Record<BuildingId, { fr: string; en: string }>;

/** A building's or landmark's name in the town; undefined for anything else. */
export function cityLabel(id: string, lang: string): string | undefined {
  // An unlisted id has no entry, and reading a language from it below would throw. Testing own
  // keys also turns away inherited ones such as toString.
  if (!Object.hasOwn(names, id)) return undefined;
  // Any language but 'en' gets French, so 'de' gives 'Caserne' for the barracks.
  return names[id]![lang === 'en' ? 'en' : 'fr'];
}

/** The heroes in the order of their pictures: 6, then 12, then the paragons, each group on its own sheet. */
export const heroes: string[] = [
  ...'nova bram iris volt nyx atlas'.split(' '),
  ...'rex mei orion sol echo flint jade odin sky axel luna titan'.split(' '),
  ...PARAGON_IDS,
];

/** Tint of each era. */
export const civicColors = ['#e7c691', '#ff9a4d', '#80d6ff', '#ffe572', '#e49dff', '#78ffed'];

/**
 * SVG path data, with capitals absolute and small letters relative: `power` goes from (9.2, 1.5)
 * to (3.5, 9), then `h4` leads to (7.5, 9) and `l-.7 5.5` to (6.8, 14.5). Some parts, such as the
 * base line `M3.5 13.5h9` of `hq`, enclose no area and show only when stroked. The constant has no
 * annotation so that its exact keys survive for `Outline`; as a plain record of strings it would
 * let any target pass in `alias`.
 */
const outlines = {
  hq: 'M2.5 4.5 5.5 8 8 3l2.5 5 3-3.5L12.5 11h-9zM3.5 13.5h9',
  lab: 'M6.2 2h3.6M7 2v4L3.2 12.4a1.1 1.1 0 0 0 1 1.6h7.6a1.1 1.1 0 0 0 1-1.6L9 6V2M5 10h6',
  hospital: 'M6 2.5h4V6h3.5v4H10v3.5H6V10H2.5V6H6z',
  mill: 'M8 14V5M8 5C6.3 4 6.3 2.8 8 1.5 9.7 2.8 9.7 4 8 5M8 8.5C5.5 8.5 4.3 7.3 4.3 5 6.8 5 8 6.2 8 8.5c0-2.3 1.2-3.5 3.7-3.5 0 2.3-1.2 3.5-3.7 3.5M8 12.5c-2.5 0-3.7-1.2-3.7-3.5C6.8 9 8 10.2 8 12.5c0-2.3 1.2-3.5 3.7-3.5 0 2.3-1.2 3.5-3.7 3.5',
  foundry: 'M2 13.5V7.5L5.5 10V7.5L9 10V7.5l1.5 1V2.5h2.8v11z',
  quarry: 'M2.5 6.5C5 2.5 9.5 1.5 13.5 4.5M13.5 4.5C11 4.5 9.5 5 8.5 6M9.8 4.2 3 14',
  barracks: 'M8 1.8 13 3.6v4.2c0 3-2 5.2-5 6.4-3-1.2-5-3.4-5-6.4V3.6zM5.5 9.2 8 6.8l2.5 2.4',
  depot: 'M8 2 13.5 5v6L8 14l-5.5-3V5zM2.5 5 8 8l5.5-3M8 8v6',
  academy: 'M8 4C6.5 2.8 4.5 2.5 2 2.8v9.4c2.5-.3 4.5 0 6 1.2 1.5-1.2 3.5-1.5 6-1.2V2.8C11.5 2.5 9.5 2.8 8 4zM8 4v9.4',
  radar: 'M3 5.5a5.7 5.7 0 0 0 7.5 7.5zM6.8 9.2 9.5 6.5M9 3.3A4 4 0 0 1 12.7 7M9.5.9A6.5 6.5 0 0 1 15.1 6.5M4.5 14h5',
  vault: 'M3.5 7.2h9v6.8h-9zM5.3 7.2V5a2.7 2.7 0 0 1 5.4 0v2.2M8 9.8v1.8',
  star: 'M8 1.5 9.7 6.3 14.5 8 9.7 9.7 8 14.5 6.3 9.7 1.5 8 6.3 6.3z',
  tree: 'M8 1.5 12 7h-2l3 4.5H3L6 7H4zM8 11.5v3',
  garage: 'M2 11V8.5l1.8-.8L5.3 4.5h5.4l1.5 3.2 1.8.8V11zM4 7.7h8M4.5 11v1.8M11.5 11v1.8',
  market: 'M2.5 6.5 3.8 2.5h8.4l1.3 4c0 2-2.7 2-2.7 0 0 2-2.8 2-2.8 0 0 2-2.8 2-2.8 0 0 2-2.7 2-2.7 0zM3.5 8.5v5h9v-5',
  workshop: 'M13.8 4.3 11.5 6.5 9.5 4.5l2.2-2.3A3.7 3.7 0 0 0 7.2 6.8L2.5 11.5l2 2 4.7-4.7a3.7 3.7 0 0 0 4.6-4.5z',
  walltower: 'M4 14V7L2.8 5.5V2h2.4v1.8h1.6V2h2.4v1.8h1.6V2h2.4v3.5L12 7v7zM6.8 14v-3.2h2.4V14',
  embassy: 'M3.5 14.5v-13M3.5 2.5c3-1.5 5 1.5 9 0v6c-4 1.5-6-1.5-9 0',
  airfield:
    'M8 1.5c.9 0 1.2 1.2 1.2 2.5v2.3l4.8 3v1.5L9.2 9.5v2.7l1.6 1.3v1L8 13.7l-2.8.8v-1l1.6-1.3V9.5L2 10.8V9.3l4.8-3V4c0-1.3.3-2.5 1.2-2.5z',
  power: 'M9.2 1.5 3.5 9h4l-.7 5.5L12.5 7h-4z',
  tavern:
    'M3 4.5h7.5v8a1.3 1.3 0 0 1-1.3 1.3H4.3A1.3 1.3 0 0 1 3 12.5zM10.5 6.5h1.2a1.6 1.6 0 0 1 1.6 1.6v1.3a1.6 1.6 0 0 1-1.6 1.6h-1.2M5.5 7v4M8 7v4M4 2.3h5.5',
  command: 'M8 3.5a4.5 4.5 0 1 0 0 9 4.5 4.5 0 0 0 0-9zM8 1v4M8 11v4M1 8h4M11 8h4',
  refinery: 'M8 1.5c2.7 3.2 4.3 5.5 4.3 7.9a4.3 4.3 0 0 1-8.6 0c0-2.4 1.6-4.7 4.3-7.9zM6 9.8a2 2 0 0 0 1.7 2',
  bureau: 'M3 5.2 6.5 2h3l2 2.2-2.3 2.2L8 5.3 5.3 7.5zM8.3 6 13 12.8 11.5 14 6.8 6.8',
  anchor:
    'M8 5.5v9M8 1.5a2 2 0 1 0 0 4 2 2 0 0 0 0-4zM5.5 7.5h5M2.5 9.5c0 3 2.5 5 5.5 5s5.5-2 5.5-5M2.5 9.5 1.5 11M13.5 9.5l1 1.5',
  train:
    'M4.5 2h7a1.2 1.2 0 0 1 1.2 1.2V10a1.5 1.5 0 0 1-1.5 1.5H4.8A1.5 1.5 0 0 1 3.3 10V3.2A1.2 1.2 0 0 1 4.5 2zM3.3 7h9.4M5.5 9.3h.1M10.4 9.3h.1M5 11.5 3.5 14M11 11.5l1.5 2.5',
} satisfies Record<string, string>;
/**
 * Ties `alias` to the drawings: each building id without a key in `outlines` must stand there, and
 * its target must be one of these keys. One step therefore resolves an alias, as from infantry to
 * barracks. A building that gets its own drawing must leave `alias`, where its entry would be
 * refused as an excess key.
 */
type Outline = keyof typeof outlines;

/** Outlines of the pictograms in a box of 16 × 16. */
export const glyphs: Record<string, string> = outlines;

/** Buildings that share another's pictogram. */
export const alias: Record<string, string> = {
  infantry: 'barracks',
  armory: 'garage',
  hangar: 'airfield',
  academyhall: 'academy',
  astrolabe: 'radar',
} satisfies Record<Exclude<BuildingId, Outline> | 'astrolabe', Outline>;
