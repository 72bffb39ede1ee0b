import type { StormGroup, StormRound, StormSeat } from './rules.ts';

/** Plans one piloted seat for the current second. */
export function bot(_r: StormRound, _x: StormSeat): void {
  // stand-in: storm isles
}

/** The island that the pilot chooses for a group. */
export function destination(_r: StormRound, _x: StormSeat, _u: StormGroup): number {
  return 1; // stand-in: storm isles
}
