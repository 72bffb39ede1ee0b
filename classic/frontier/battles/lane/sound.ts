import type { Shell } from '../../phone/state.ts';

/** The sounds of the battle on the screen. */
export interface LaneCues {
  /** Compares this snapshot with the one before, and plays what happened. */
  laneAudio(): void;
}

// stand-in: lane battle sounds
export function laneCues(_shell: Shell): LaneCues {
  return { laneAudio: () => undefined };
}
