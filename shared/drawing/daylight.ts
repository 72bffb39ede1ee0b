/** Campaign seconds of one day of the town. */
export const DAY = 1800;

/** Campaign second 0 is seven in the morning. */
const START = 7 / 24;

export type SkyPhase = 'night' | 'dawn' | 'day' | 'dusk';

/** The sky over a town. */
export interface SkyState {
  /** The season's look, 0 to 3: embers, rain, snow, prisms. */
  id: number;
  /** 0 to 24. */
  hour: number;
  phase: SkyPhase;
  /** Weights from 0 to 1. */
  dawn: number;
  dusk: number;
  dark: number;
  /** Strength of all lamps; at dusk they may be brighter than it is dark. */
  lamps: number;
}

/** A smooth step from 0 at `from` to 1 at `to`. */
function ramp(from: number, to: number, hour: number): number {
  const f = Math.max(0, Math.min(1, (hour - from) / (to - from)));
  return f * f * (3 - 2 * f);
}

function phaseAt(hour: number): SkyPhase {
  if (hour < 5 || hour >= 20) return 'night';
  if (hour < 8) return 'dawn';
  return hour < 17 ? 'day' : 'dusk';
}

/** A season's look, 0 to 3: embers, rain, snow, prisms. */
export const seasonOf = (season: number): number => (((season - 1) % 4) + 4) % 4;

/** The sky of a season at a campaign second. */
export function citySky(season: number, seconds: number): SkyState {
  const day = seconds / DAY + START;
  const hour = 24 * (day - Math.floor(day));
  const dawn = ramp(4, 6, hour) * (1 - ramp(6, 9, hour));
  const dusk = ramp(16, 18.8, hour) * (1 - ramp(18.8, 21.5, hour));
  const dark = 1 - ramp(4.6, 8.1, hour) + ramp(17.2, 20.9, hour);
  return {
    id: seasonOf(season),
    hour,
    phase: phaseAt(hour),
    dawn,
    dusk,
    dark,
    lamps: Math.max(dark, 0.63 * Math.max(dawn, dusk)),
  };
}
