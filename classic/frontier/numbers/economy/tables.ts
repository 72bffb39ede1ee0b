import type { BuildingId, Hero, SiteId } from '../../ground/vocabulary.ts';

/** A building and the level it must have. */
export type Support = readonly [id: BuildingId, level: number];

interface Foundation {
  /** Minimum headquarters level of the first construction. */
  hq: number;
  support: readonly Support[];
}

/** What the first construction of a building needs. Later levels ask for the headquarters only. */
export const foundations: Readonly<Record<string, Foundation>> = {
  depot: { hq: 1, support: [] },
  quarry: { hq: 1, support: [] },
  bureau: { hq: 1, support: [] },
  infantry: { hq: 2, support: [['barracks', 2]] },
  radar: { hq: 2, support: [['lab', 2]] },
  workshop: { hq: 2, support: [['foundry', 2]] },
  academy: { hq: 3, support: [['lab', 2]] },
  market: {
    hq: 3,
    support: [
      ['depot', 2],
      ['mill', 2],
    ],
  },
  garage: { hq: 3, support: [['workshop', 2]] },
  walltower: { hq: 3, support: [['barracks', 2]] },
  power: {
    hq: 4,
    support: [
      ['foundry', 3],
      ['quarry', 2],
    ],
  },
  command: {
    hq: 4,
    support: [
      ['barracks', 3],
      ['radar', 2],
    ],
  },
  embassy: { hq: 4, support: [['market', 2]] },
  armory: {
    hq: 5,
    support: [
      ['infantry', 3],
      ['workshop', 3],
    ],
  },
  academyhall: {
    hq: 5,
    support: [
      ['academy', 3],
      ['barracks', 4],
    ],
  },
  tavern: { hq: 5, support: [['market', 3]] },
  vault: {
    hq: 6,
    support: [
      ['depot', 4],
      ['walltower', 3],
    ],
  },
  refinery: {
    hq: 6,
    support: [
      ['power', 3],
      ['quarry', 4],
    ],
  },
  hangar: {
    hq: 7,
    support: [
      ['garage', 4],
      ['power', 3],
    ],
  },
  airfield: {
    hq: 8,
    support: [
      ['hangar', 3],
      ['radar', 5],
    ],
  },
} satisfies Record<SiteId, Foundation>;

/**
 * Raising the headquarters from level l needs the l-th building of this list at level l. All stand from the start, so
 * the path never asks for a higher headquarters.
 */
export const headquartersPath: readonly BuildingId[] = [
  'barracks',
  'mill',
  'foundry',
  'lab',
  'hospital',
  'foundry',
  'lab',
  'barracks',
  'hospital',
  'mill',
  'lab',
  'foundry',
  'barracks',
  'hospital',
  'lab',
  'mill',
  'foundry',
  'hospital',
  'barracks',
  'lab',
  'foundry',
  'mill',
  'hospital',
  'barracks',
];

/** Last levels. */
export const MAX_BUILDING = 25;
export const MAX_TECH = 20;
export const MAX_HERO = 40;
export const MAX_LAND = 6;
export const MAX_GEAR = 15;
export const MAX_SKILL = 10;
export const MAX_STARS = 5;
export const MAX_FORTIFICATION = 5;

/** Recruiting one of the first six heroes: crystals and headquarters level; the others go by rarity. */
export const FIRST_HEROES: readonly (readonly [cores: number, hq: number])[] = [
  [4, 1],
  [6, 1],
  [8, 1],
  [10, 2],
  [12, 3],
  [14, 4],
];
export const HERO_PRICES: Readonly<Record<Hero['rarity'], readonly [cores: number, hq: number]>> = {
  R: [6, 1],
  SR: [12, 3],
  SSR: [22, 5],
};

/** Chances of a recruitment draw, the best rarity first; the rest is R. */
export const SSR_CHANCE = 0.1;
export const SR_CHANCE = 0.45;

/** Draws of a batch, which holds an SSR for certain. */
export const DRAWS = 10;

/** What aims at a hero who is already here: tickets, and the shards that they bring. */
export const FOCUS = { tickets: 2, shards: 5 };

/** Shards for a hero who is already here. */
export const DUPLICATE_SHARDS = 5;

/** What a kind of sector adds to its defence. */
export const SECTOR_DEFENSE: Readonly<Record<string, number>> = {
  core: 220,
  city: 72,
  monster: 30,
  fort: 16,
  relay: 8,
};
