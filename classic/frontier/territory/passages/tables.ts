import type { PerTheme } from '../../ground/lookups.ts';
import type { TileKind } from '../../ground/records.ts';

/** The four seasons' passages, by theme. */
export const PASSAGES: PerTheme<{
  fr: string;
  en: string;
  color: string;
  /** Sectors that the season's goals ask for. */
  kind: TileKind;
  /** The second kind that they ask for. */
  other: TileKind;
  /** Percent off the time of marches into a passage. */
  discount: number;
  /** How far the passages' centres are shifted across their direction. */
  offset: number;
}> = [
  {
    fr: 'Ponts des moissons',
    en: 'Harvest bridges',
    color: '#ffcb54',
    kind: 'farm',
    other: 'mine',
    discount: 20,
    offset: 1,
  },
  {
    fr: 'Viaducs des forges',
    en: 'Forge viaducts',
    color: '#ff8246',
    kind: 'mine',
    other: 'farm',
    discount: 25,
    offset: -2,
  },
  {
    fr: 'Arches du givre',
    en: 'Frost arches',
    color: '#8cecff',
    kind: 'relay',
    other: 'fort',
    discount: 30,
    offset: -3,
  },
  {
    fr: 'Portails du prisme',
    en: 'Prism gates',
    color: '#e5aaff',
    kind: 'ruins',
    other: 'relay',
    discount: 35,
    offset: 2,
  },
];

/** What the holder of a linked centre gets, by the theme of its land. */
export const PAY = {
  /** For each linked sector. */
  food: 6,
  /** Once, and again for each linked sector of level 2 or higher. */
  metal: 10,
  /** For each linked centre. */
  points: 8,
  /** Many from so many linked sectors on. */
  cores: { few: 1, many: 3, from: 4 },
};

/** Seconds that each stage's goals must be held. */
export const DURATIONS: readonly number[] = [120, 300, 600, 1200];
/** A path with all its stages finished. */
export const LAST_STAGE = 4;

export type PathId = 'supply' | 'vanguard';
/** `theme` and `other` are the season's two kinds, `land` any sector, `pass` a passage centre, `fort` a level-2 sector. */
export type GoalKey = 'theme' | 'other' | 'land' | 'pass' | 'city' | 'fort';

/** Goals of each path's stages, held together. */
export const GOALS: Readonly<Record<PathId, readonly (readonly (readonly [GoalKey, number])[])[]>> = {
  supply: [
    [['theme', 1]],
    [
      ['theme', 2],
      ['other', 1],
    ],
    [
      ['theme', 3],
      ['pass', 1],
    ],
    [
      ['theme', 4],
      ['pass', 1],
      ['fort', 2],
    ],
  ],
  vanguard: [
    [['land', 3]],
    [
      ['theme', 1],
      ['pass', 1],
    ],
    [
      ['theme', 1],
      ['city', 1],
    ],
    [
      ['theme', 2],
      ['city', 1],
      ['pass', 2],
    ],
  ],
};

/** Rewards of the first stage; stage k pays k times as much. */
export const PRIZES: Readonly<
  Record<PathId, { food: number; metal: number; cores: number; points: number; tickets: number }>
> = {
  supply: { food: 180, metal: 150, cores: 5, points: 40, tickets: 0 },
  vanguard: { food: 0, metal: 0, cores: 7, points: 100, tickets: 1 },
};

export const ROUTE_LIMIT = 4;
export const ROUTE_TILES = 9;
export const TEAM_LIMIT = 256;
