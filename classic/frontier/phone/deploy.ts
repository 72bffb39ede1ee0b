import type { Shell } from './state.ts';

/** Sending an army to a sector. */
export interface DeployScreen {
  /** The `deploy` dialog. */
  dispatch(): string;
  /** What the chapter still wants brought home, the troops that would do it, and what the chosen ones would bring. */
  chapterHaul(): { remaining: number; need: number; expected: number } | null;
}

// stand-in: deploy
export function deployScreen(_shell: Shell): DeployScreen {
  return {
    dispatch: () => '',
    chapterHaul: () => null,
  };
}
