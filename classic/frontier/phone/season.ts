import type { Shell } from './state.ts';

/** The season tab. */
export interface SeasonScreen {
  season(): string;
}

// stand-in: season
export function seasonScreen(_shell: Shell): SeasonScreen {
  return {
    season: () => '',
  };
}
