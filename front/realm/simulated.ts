/** How a simulated commander plays. */
export const BEHAVIOURS = [
  'casual',
  'regular',
  'intensive',
  'industrial',
  'scientist',
  'explorer',
  'conqueror',
  'collaborative',
  'inactive',
] as const;
export type Behaviour = (typeof BEHAVIOURS)[number];
