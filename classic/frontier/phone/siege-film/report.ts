import type { SeatPrivate } from '../../engine/snapshots.ts';

/** A siege's report; `compact` is one line, `seek` adds a jump to the highlight. Empty without a review. */
export function siegeDebrief(_record: SeatPrivate['replays'][number], _compact = false, _seek = false): string {
  // stand-in: siege report
  return '';
}
