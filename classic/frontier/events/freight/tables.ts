/** Seconds of play between two boards of offers. */
export const CYCLE = 600;

/** Offers a board, and boards that may be drawn again in one cycle. */
export const OFFERS = 3;
export const REROLLS = 2;

/** Headquarters level from which a human is offered contracts. */
export const MIN_HQ = 2;

/** Troops on the road with a truck or after one. */
export const TROOPS = 5;

/** Seconds of rest after a delivery, a duel or a recall. */
export const REST = 90;

/** A duel lasts at most this many seconds, and so does an interceptor's march after contact. */
export const DUEL = 40;

/** A truck this close to its delivery, in seconds, can no longer be intercepted. */
export const TOO_LATE = 61;

/** Part of each good that a won interception takes. */
export const ROBBERY = 0.3;

/** Seconds between two turns of the computer rivals, and before their first one. */
export const TURN = 70;
export const FIRST_TURN = 100;

/** Free troops that a computer rival wants before it drives out. */
export const RIVAL_TROOPS = 12;

/** Metal that a computer rival, which builds no drone, is paid for one part. */
export const METAL_PER_PART = 10;

export const MAX_TRUCKS = 12;
export const HISTORY = 8;

/** Duels that each human finds again in the archive. */
export const REPLAYS = 2;
/** Those of eight. */
export const MAX_DUELS = 8 * REPLAYS;

export const TOP_GRADE = 4;

/** The grade of an interceptor's march, which carries nothing. */
export const RAIDER_GRADE = 5;

export type Good = 'food' | 'metal' | 'cores' | 'parts' | 'tickets';

export const GOODS: Readonly<Record<Good, { fr: string; en: string }>> = {
  food: { fr: 'vivres', en: 'food' },
  metal: { fr: 'métal', en: 'metal' },
  cores: { fr: 'cristaux', en: 'crystals' },
  parts: { fr: 'pièces', en: 'parts' },
  tickets: { fr: 'billets', en: 'tickets' },
};
