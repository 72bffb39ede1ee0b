import type { Shell } from '../../phone/state.ts';

/** What a lane battle brought. */
export interface LaneResultScreen {
  /** The `laneResult` dialog, for the report that `resultKey` names. */
  laneResult(): string;
}

// stand-in: lane battle result
export function laneResultScreen(_shell: Shell): LaneResultScreen {
  return { laneResult: () => '' };
}
