/*
 * Describes the plaza panel and builds one without effects: plazaPhone ignores its context, select
 * and paint do nothing, and visitButton returns an empty string that adds nothing to surrounding
 * markup.
 */
import type { LandmarksContext, PanelExtension } from '../../phone/context.ts';
import type { PublicCommander } from '../../engine/snapshots.ts';
import type { PaintOptions } from '../../phone/state.ts';

export interface PlazaPanel extends PanelExtension {
  /** Opens a landmark’s dialog. */
  select(landmark: string): void;
  visitButton(player: PublicCommander): string;
  /** Draws the town being visited. */
  paint(canvas: HTMLCanvasElement, options: PaintOptions): void;
}

// stand-in: landmarks
export function plazaPhone(_ui: LandmarksContext): PlazaPanel {
  return {
    select: () => undefined,
    visitButton: () => '',
    paint: () => undefined,
  };
}
