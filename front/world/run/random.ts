/** The seeded stream of the skill games: server and player build the same course from the same seed. */

/** Advances the state and gives it back, a whole number from 0 to 2³² - 1. */
type Lcg32 = () => number;

/** Any whole number is a seed; its low 32 bits count. */
export function lcg32(seed: number): Lcg32 {
  let state = seed >>> 0;
  // The product stays below 2⁵³, so plain numbers are exact.
  return () => (state = (state * 1_664_525 + 1_013_904_223) % 4_294_967_296);
}

/** Draws whole numbers from 0 up to, but not including, `choices`. */
export function draws(seed: number): (choices: number) => number {
  const next = lcg32(seed);
  return (choices) => Math.floor((next() * choices) / 4_294_967_296);
}
