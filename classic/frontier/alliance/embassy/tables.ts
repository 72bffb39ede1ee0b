/** Lengths of a pact, in seconds of play. */
export const TERMS = [300, 600] as const;
/** Amounts that a trade may move. */
export const LOTS = [50, 100, 200, 400] as const;
/** Life of an offer, in seconds. */
export const LIFE = 120;
/** Rest after a pact before its signatories may sign another, in seconds. */
export const REST = 300;
/** Rest after a delivered trade, and after every offer that came to nothing. */
export const TRADE_REST = 120;
export const REFUSED_REST = 45;

/** Open offers that one side may have made, and that may wait for one side. */
export const SENT_LIMIT = 3;
export const RECEIVED_LIMIT = 4;
export const OFFER_LIMIT = 36;
export const REST_LIMIT = 256;
export const LOG_LIMIT = 40;
/** Finished offers shown to a commander. */
export const LOG_SHOWN = 12;
/** No pact is signed with less of the season left; an offer needs time to be read. */
export const PEACE_MARGIN = 300;
export const OFFER_MARGIN = 3;

/** Computer envoys: first turn after the season's start, time between turns, pause before an answer. */
export const FIRST_TURN = 480;
export const TURN_EVERY = 420;
export const ANSWER_AFTER = 12;
/** Sides whose land is further apart than this have no quarrel. */
export const BORDER = 7;
/** A computer leader keeps this much of a good back, and offers a trade only from a larger stock. */
export const RESERVE = 180;
export const SURPLUS = 260;

/** How an offer ended. */
export const outcomes = {
  trade: { fr: 'Échange livré', en: 'Trade delivered' },
  peace: { fr: 'Pacte signé', en: 'Pact signed' },
  expired: { fr: 'Offre expirée', en: 'Offer expired' },
  declined: { fr: 'Offre refusée', en: 'Offer declined' },
  withdrawn: { fr: 'Offre retirée', en: 'Offer withdrawn' },
  leader: { fr: 'Changement de chef ou de camp', en: 'Leader or side changed' },
  war: { fr: 'Guerre déclarée', en: 'War declared' },
  season: { fr: 'Fin de saison', en: 'Season ended' },
  reserves: { fr: 'Réserves insuffisantes pour l’IA', en: 'AI needs its reserves' },
  price: { fr: 'Taux défavorable pour l’IA', en: 'AI declined the rate' },
  front: { fr: 'L’IA veut poursuivre sa tarrowen', en: 'AI intends to keep expanding' },
  busy: { fr: 'Conditions de paix indisponibles', en: 'Peace terms unavailable' },
  quiet: { fr: 'Frontière trop éloignée pour l’IA', en: 'Too far from AI territory' },
} as const;

export type Outcome = keyof typeof outcomes;
