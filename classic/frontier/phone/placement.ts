import type { Shell } from './state.ts';
import type { Plot } from '../engine/town-plots.ts';

/** Putting a building on a plot. None of these renders. */
export interface PlacementRules {
  /** Starts placing a building or landmark, at `target` if given. */
  beginPlace(id: string, target?: Plot): void;
  /** Moves the building in hand; the result waits for no order any more. */
  position(x: number, y: number): void;
  /** Gives up, and restores the city as it was seen before. */
  cancelPlace(): void;
  /** Moves on to the next free plot. */
  suggestPlot(): void;
}

// stand-in: placement
export function placementRules(_shell: Shell): PlacementRules {
  return {
    beginPlace: () => undefined,
    position: () => undefined,
    cancelPlace: () => undefined,
    suggestPlot: () => undefined,
  };
}
