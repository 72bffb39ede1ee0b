/** The three species of world titans; they take turns. */
export const SPECIES: readonly { fr: string; en: string }[] = [
  { fr: 'Braise, le colosse', en: 'Ember the Colossus' },
  { fr: 'Sköll, le loup de givre', en: 'Sköll the Frost Wolf' },
  { fr: 'Onyx, le scarabée', en: 'Onyx the Scarab' },
];

/** Places in `SPECIES`. */
export const COLOSSUS = 0;
export const WOLF = 1;
export const SCARAB = 2;

export const WINDOW_SECONDS = 900;
export const REST_SECONDS = 75;
export const MOST_LEVEL = 30;
