/** Colours for sides that bring none of their own. */
export const PALETTE = [
  '#ffbe46',
  '#63dcff',
  '#ff648a',
  '#83ef96',
  '#b9a0ff',
  '#ff944c',
  '#68f7d9',
  '#ff94eb',
  '#ebef80',
  '#869bff',
] as const;

/** Seconds between two looks at the board, and the longest time without a frame. */
export const interval = 30;
export const LONGEST_GAP = 180;

export const BOOK_LIMIT = 3;
export const FRAME_LIMIT = 2000;
export const GROUP_LIMIT = 5000;
export const LARGEST_BOARD = 64;
