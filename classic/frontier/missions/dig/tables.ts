/** Seconds of play time a site stays open. */
export const period = 900;

/** Energy points, and seconds of play time to regain one. */
export const cap = 7;
export const rest = 6;

/** Seconds between two digs of an alliance's computer members. */
export const COMPUTER_REST = 14;

/** Sides whose boards one site keeps. */
export const MAX_BOARDS = 256;

/** The board is a square of this side, its cells numbered row by row. */
export const SIDE = 6;
export const CELLS = SIDE * SIDE;

/** Treasures of a site, and cells that each of them covers. */
export const PIECES = 3;
export const CELLS_OF_PIECE = 3;

/** Four sets; treasure t belongs to set floor(t / 4). */
export const sets = [
  { fr: 'Dunes', en: 'Dunes' },
  { fr: 'Marées', en: 'Tides' },
  { fr: 'Braises', en: 'Embers' },
  { fr: 'Ciel', en: 'Sky' },
] as const;

export const names = [
  { fr: 'Scarabée', en: 'Scarab' },
  { fr: 'Disque solaire', en: 'Sun disc' },
  { fr: 'Chacal', en: 'Jackal' },
  { fr: 'Pyramide', en: 'Pyramid' },
  { fr: 'Perle', en: 'Pearl' },
  { fr: 'Trident', en: 'Trident' },
  { fr: 'Hippocampe', en: 'Seahorse' },
  { fr: 'Couronne de corail', en: 'Coral crown' },
  { fr: 'Phénix', en: 'Phoenix' },
  { fr: 'Taureau', en: 'Bull' },
  { fr: 'Flamme', en: 'Flame' },
  { fr: 'Œuf de dragon', en: 'Dragon egg' },
  { fr: 'Lune', en: 'Moon' },
  { fr: 'Saturne', en: 'Saturn' },
  { fr: 'Sablier', en: 'Hourglass' },
  { fr: 'Étoile', en: 'Star' },
] as const;

/** Shapes of a treasure, as offsets from its first cell: two bars and the four corners. Their order is drawn from. */
export const shapes: readonly (readonly [number, number, number])[] = [
  [0, 1, 2],
  [0, SIDE, 2 * SIDE],
  [0, 1, SIDE],
  [0, 1, SIDE + 1],
  [0, SIDE, SIDE + 1],
  [1, SIDE, SIDE + 1],
];

/** Rewards of a treasure, and of one that completes its set. */
export const TREASURE_CORES = 3;
export const SET_CORES = 16;
export const SET_TICKETS = 3;
