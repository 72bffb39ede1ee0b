const MODULUS = 2 ** 32;

/**
 * The campaign's only source of chance. Every draw takes one step, in the order in which the rules run, so that a
 * save continues exactly as the running game would. The product stays below 2^53: plain numbers are exact.
 */
export function rand(w: { seed: number }): number {
  w.seed = (w.seed * 1_664_525 + 1_013_904_223) % MODULUS;
  return w.seed / MODULUS;
}

/** Hashes a number to 32 bits, for draws that must not move the campaign's stream. */
export function mix(x: number): number {
  let n = x >>> 0;
  n = Math.imul(n ^ (n >>> 16), 0x45d9f3b) >>> 0;
  n = Math.imul(n ^ (n >>> 16), 0x45d9f3b) >>> 0;
  return (n ^ (n >>> 16)) >>> 0;
}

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
