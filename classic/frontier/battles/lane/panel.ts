import type { Shell } from '../../phone/state.ts';

/** The lane battle on the phone. */
export interface LaneScreen {
  /** The body while a battle is shown. Its canvas is `data-art="battle"`, its steering slider is marked `data-steer`. */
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
