/** A seeded stream of its own for tools that play at random; the campaign's stream stays the campaign's. */
export interface Dice {
  /** 0 up to 1. */
  roll(): number;
  /** A whole number, both ends included. */
  whole(from: number, to: number): number;
  chance(share: number): boolean;
  /** One entry; undefined from an empty list. */
  pick<T>(list: readonly T[]): T;
}

export function dice(seed: number): Dice {
  let state = seed >>> 0 || 1;
  const roll = (): number => {
    state ^= state << 13;
    state ^= state >>> 17;
    state ^= state << 5;
    state >>>= 0;
    return state / 2 ** 32;
  };
  return {
    roll,
    whole: (from, to) => from + Math.floor(roll() * (to - from + 1)),
    chance: (share) => roll() < share,
    pick: (list) => list[Math.floor(roll() * list.length)]!,
  };
}
