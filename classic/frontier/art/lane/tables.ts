import type { Grid } from '../../../../shared/drawing/sheets.ts';

/** One of the seven lands that lane battles run through. */
export interface Land {
  /** Eight things that stand beside this road, in the order of `VERGE`. */
  sheet: Grid;
  /** Ground beside the road: itself, its light and its dark patches. */
  bank: readonly [string, string, string];
  /** The step from the bank down to the road, the light on its edge, and on the road's stones. */
  step: string;
  rim: string;
  light: string;
  /** Sky above the horizon, from its top, and the hills before it, far and near. */
  sky: readonly [string, string];
  hills: readonly [string, string];
  /** Air in front of what is far. */
  haze: string;
  /** What lies in the road's hollows, and what shines in it. */
  pool: readonly [string, string];
}

/** The open country of sectors, then the six fronts in their order. */
export const LANDS: readonly Land[] = [
  {
    sheet: 'verge-plain',
    bank: ['#86b24c', '#a6c95e', '#5d8f3c'],
    step: '#7a5a34',
    rim: '#c6dd7c',
    light: '#fff4dc',
    sky: ['#6db4ee', '#ffe9c4'],
    hills: ['#a9c7d8', '#8fb98a'],
    haze: '#fff0d0',
    pool: ['#6f8fa8', '#d9f0ff'],
  },
  {
    sheet: 'verge-pines',
    bank: ['#4f8a44', '#6fa552', '#2f6637'],
    step: '#54402a',
    rim: '#9cc468',
    light: '#f2f4dc',
    sky: ['#5f9fc8', '#e4f0cc'],
    hills: ['#8fb4b4', '#4f8668'],
    haze: '#dcebd0',
    pool: ['#54707c', '#c4e8ec'],
  },
  {
    sheet: 'verge-rust',
    bank: ['#dc8f4e', '#efb472', '#b9653a'],
    step: '#8a4424',
    rim: '#ffd49a',
    light: '#fff0d4',
    sky: ['#e88a5c', '#ffe2a4'],
    hills: ['#d99a7c', '#c0683f'],
    haze: '#ffdcaa',
    pool: ['#a8592f', '#f0b27a'],
  },
  {
    sheet: 'verge-glacier',
    bank: ['#dfeaf6', '#f8fcff', '#b4cbe2'],
    step: '#86a6c6',
    rim: '#ffffff',
    light: '#eef4ff',
    sky: ['#6aa6e4', '#f4f2ff'],
    hills: ['#b8cdea', '#8fb0d4'],
    haze: '#f2f7ff',
    pool: ['#8fc4ea', '#e8fbff'],
  },
  {
    sheet: 'verge-caves',
    bank: ['#5e4c92', '#7a66b4', '#41336e'],
    step: '#2c2250',
    rim: '#b9a2f4',
    light: '#e6dcff',
    sky: ['#241b48', '#a25fc4'],
    hills: ['#5b4593', '#3a2c68'],
    haze: '#b98ae4',
    pool: ['#3fa6b8', '#a6fbff'],
  },
  {
    sheet: 'verge-ashes',
    bank: ['#5a4c54', '#7a6a6c', '#3a3038'],
    step: '#2a2026',
    rim: '#c08a6a',
    light: '#ffe6d2',
    sky: ['#4a2a3c', '#ff9a54'],
    hills: ['#84505a', '#4c3440'],
    haze: '#f0a070',
    pool: ['#ff7a22', '#ffe08a'],
  },
  {
    sheet: 'verge-sky',
    bank: ['#e9f2ff', '#ffffff', '#bcd6f6'],
    step: '#c79a4a',
    rim: '#ffe6a8',
    light: '#fffaf0',
    sky: ['#4f8fe6', '#fff0d8'],
    hills: ['#cfe0fa', '#ffffff'],
    haze: '#fff6e6',
    pool: ['#9fd0f0', '#ffffff'],
  },
];

/** Cells of every verge: two tall plants, a landmark, three little stories, a tuft and some stones. */
export const VERGE = { plant: 0, other: 1, landmark: 2, tuft: 6, stones: 7 } as const;

/** Roads of the titans' lands. */
export const TITAN_ROUTES = [4, 2, 3] as const;

/** A road's picture is longer than the surface, and runs down this many of its lengths a second. */
export const STRIP = 1.25;
export const PACE = 0.17;

/** Where the land ends and the sky begins, as a share of the height. */
export const HORIZON = 0.085;
/** Down to here what comes along the road is still far: smaller, and nearer to the horizon. Below, nothing is moved. */
export const NEAR_FROM = 0.24;

/** Whoever falls is thrown, then lies on the road until the dust has settled; battle seconds. */
export const THROWN = 0.34;
export const LYING = 1.7;
/** Bodies that are drawn at once. */
export const MOST_FALLEN = 24;

/** A gate drops into its place, and raises dust; battle seconds. */
export const DROP = 0.24;
export const THUD = 0.42;
/** Gates that went by have left the picture after this, battle seconds. */
export const PASSED = 0.9;

/** A guardian's steps a second, and its roar when it appears, battle seconds. */
export const STEPS = 2.3;
export const ROAR = 1.1;

/** A change of the column's number is told for so long, battle seconds. */
export const CHANGE = 0.85;

/** A banner is carried for each of so many troops. */
export const COHORT = 150;
export const MOST_BANNERS = 6;
