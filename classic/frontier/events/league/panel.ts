import type { PanelContext, PanelExtension } from '../../phone/kit/context.ts';
import type { Hero } from '../../ground/vocabulary.ts';

export interface ArenaCue {
  /** The match. */
  key: string;
  /** Its tick. */
  at: number;
  /** 920 when the second side was struck, else 360. */
  x: number;
  strong?: boolean;
}

export interface LeaguePanel extends PanelExtension {
  /** The latest blow of the fight on the screen, for the sounds. */
  cue(): ArenaCue | null;
  /** Draws the fight; time in milliseconds. */
  paint(canvas: HTMLCanvasElement, time: number): void;
  /** Opens the fight screen on a tower fight; without an id on the one to come. */
  watchTower(id?: string): void;
  /** Opens it on the trial to come. */
  watchTrial(): void;
}

// stand-in: hero league
export function leaguePhone(_ui: PanelContext, _heroes: Record<string, Hero>): LeaguePanel {
  return {
    cue: () => null,
    paint: () => undefined,
    watchTower: () => undefined,
    watchTrial: () => undefined,
  };
}
