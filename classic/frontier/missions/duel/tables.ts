import type { GoalKind } from '../journal/tables.ts';

/** Length of a round, play seconds. */
export const PERIOD = 600;

/** Rounds of a cup; the last one is the final. */
export const CUP_ROUNDS = 6;
export const cupOf = (round: number): number => Math.floor(round / CUP_ROUNDS);

/** Points a commander can score in a round. */
export const CAP = 120;

/** Personal milestones of a round; each pays one token. */
export const STEPS: readonly number[] = [20, 50, 90];

/** Points that make a member count for the podium and for the trophy. */
export const QUALIFIED = 20;

/** `worth` points for every whole `step` units (1 when left out) counted during the round. */
export type CupTask = readonly [kind: GoalKind, worth: number, step?: number];

export interface Discipline {
  fr: string;
  en: string;
  tasks: readonly CupTask[];
}

/** The disciplines; round r plays row r mod 6. */
export const ROUNDS: readonly Discipline[] = [
  {
    fr: 'Bâtisseurs',
    en: 'Builders',
    tasks: [
      ['works', 16],
      ['studied', 14],
      ['charter', 22],
      ['gathered', 6, 100],
      ['signals', 6],
    ],
  },
  {
    fr: 'Appel des héros',
    en: 'Hero call',
    tasks: [
      ['upgrades', 6],
      ['recruits', 10],
      ['forgeDone', 16],
      ['titan', 5, 100],
      ['signals', 5],
    ],
  },
  {
    fr: 'Mobilisation',
    en: 'Mobilization',
    tasks: [
      ['trained', 6, 5],
      ['promoted', 6, 5],
      ['healed', 3, 5],
      ['helped', 5],
      ['defended', 5],
    ],
  },
  {
    fr: 'Reconnaissance',
    en: 'Reconnaissance',
    tasks: [
      ['signals', 12],
      ['gathered', 8, 100],
      ['capture', 9],
      ['studied', 10],
      ['expedition', 14],
    ],
  },
  {
    fr: 'Chasse aux géants',
    en: 'Giant hunt',
    tasks: [
      ['titan', 10, 100],
      ['slay', 22],
      ['defended', 6],
      ['expedition', 15],
      ['capture', 7],
    ],
  },
  {
    fr: 'Front uni',
    en: 'United front',
    tasks: [
      ['siegeWin', 30],
      ['teamWin', 20],
      ['capture', 12],
      ['defended', 5],
      ['powers', 4],
      ['helped', 4],
    ],
  },
];

/** Table points by rank; whoever scored and stands lower gets the last entry. */
export const TABLE_POINTS = [5, 3, 2, 1] as const;
/** Tokens of the ranks 1 to 3. */
export const PODIUM_TOKENS = [3, 2, 1] as const;
export const TROPHY_TOKENS = 5;

/** What tokens buy. All but the drone's parts go to the commander's stock of the same name. */
export const SHOP = {
  tickets: { cost: 5, n: 2, fr: 'Billets de recrutement', en: 'Recruitment tickets' },
  parts: { cost: 4, n: 6, fr: 'Pièces de drone', en: 'Drone parts' },
  cores: { cost: 3, n: 15, fr: 'Cristaux', en: 'Crystals' },
  metal: { cost: 1, n: 180, fr: 'Métal', en: 'Metal' },
} as const;

export type ShopItem = keyof typeof SHOP;
