/** Numbers that look random and are the same at every drawing. */

/** A stream of numbers from 0 to 1 for one seed. */
export function random(seed) {
  let state = (seed * 2654435761) >>> 0;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let t = Math.imul(state ^ (state >>> 15), 1 | state);
    t = (t + Math.imul(t ^ (t >>> 7), 61 | t)) ^ t;
    return ((t ^ (t >>> 14)) >>> 0) / 4294967296;
  };
}

/** The i-th number of an even, jitter-free sequence between 0 and 1; give each dimension its own small prime. */
export function halton(i, prime) {
  let share = 1;
  let sum = 0;
  for (let rest = i; rest > 0; rest = Math.floor(rest / prime)) {
    share /= prime;
    sum += share * (rest % prime);
  }
  return sum;
}
