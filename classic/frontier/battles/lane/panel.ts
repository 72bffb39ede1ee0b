import type { Shell } from '../../phone/state.ts';

/** The lane battle on the phone. */
export interface LaneScreen {
  /** The body while a battle is shown. */
  fight(): string;
  powers(): string;
  activeEffects(): string;
  /** The `powersHelp` dialog. */
  powersHelp(): string;
}

// stand-in: lane battle screen
export function laneScreen(_shell: Shell): LaneScreen {
  return { fight: () => '', powers: () => '', activeEffects: () => '', powersHelp: () => '' };
}
