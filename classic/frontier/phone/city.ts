import type { Shell } from './state.ts';

/** The city tab. */
export interface CityScreen {
  /** The tab’s body; the placement screen while a building is being placed. */
  base(): string;
  placementView(): string;
}

// stand-in: city
export function cityScreen(_shell: Shell): CityScreen {
  return {
    base: () => '',
    placementView: () => '',
  };
}
