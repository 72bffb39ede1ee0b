import type { BuildingId } from '../../ground/vocabulary.ts';

export type RawGood = 'alloy' | 'cloth' | 'cell';
export type Input = RawGood | 'food' | 'metal' | 'cores';

/** The intermediate goods; the one at index k is product k. */
export const raw: RawGood[] = ['alloy', 'cloth', 'cell'];

type Product = [
  fr: string,
  en: string,
  building: BuildingId,
  level: number,
  /** Seconds per unit, before the workshop's speed. */
  seconds: number,
  /** Inputs per unit, in the order in which they are taken. */
  inputs: Partial<Record<Input, number>>,
];

/** Seconds that a unit of the reserve adds, and that one gift moves; drone parts in a unit of them. */
export const RESERVE = 180;
export const DRONE_PARTS = 4;

export const products: Product[] = [
  ['Alliage', 'Alloy', 'foundry', 1, 45, { metal: 70 }],
  ['Tissu', 'Fabric', 'mill', 1, 40, { food: 75 }],
  ['Cellule', 'Cell', 'lab', 1, 60, { food: 25, metal: 30, cores: 1 }],
  [`Réserve de ${RESERVE / 60} min`, `${RESERVE / 60}-minute reserve`, 'workshop', 1, 75, { alloy: 1, cell: 1 }],
  [`${DRONE_PARTS} pièces de drone`, `${DRONE_PARTS} drone parts`, 'hangar', 1, 90, { alloy: 2, cell: 1 }],
  ['Billet de recrutement', 'Recruitment ticket', 'academy', 2, 180, { cloth: 2, cell: 2 }],
  ['Manuel de maîtrise', 'Mastery manual', 'academyhall', 1, 150, { cloth: 2, alloy: 1 }],
];

/** What the market gives for a delivery, one of the three in turn: seconds of the reserve, tickets, or sparks. */
export const PRIZE = { seconds: 600, tickets: 2, sparks: 3 };

export const BATCH_SIZES = [1, 3, 5];

/** Seconds of the reserve that one tap may spend. */
export const FAST_SECONDS = [60, 300, 1800];

/** Mastery points in one manual. */
export const BOOK_XP = 30;
