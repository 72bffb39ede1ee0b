/** The sky over a town. */
export interface SkyState {
  /** The season's sky, 0 to 3. */
  id: number;
  /** 0 to 24. */
  hour: number;
  phase: 'night' | 'dawn' | 'day' | 'dusk';
  /** Weights from 0 to 1. */
  dawn: number;
  dusk: number;
  dark: number;
  lamps: number;
}

/** The sky of a season at a campaign second; a day lasts 1800 seconds and starts at 7:00. */
export function citySky(_season: number, _seconds: number): SkyState {
  // stand-in: sky clock
  return { id: 0, hour: 12, phase: 'day', dawn: 0, dusk: 0, dark: 0, lamps: 0 };
}
