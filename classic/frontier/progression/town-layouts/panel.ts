import type { CityPlansContext, PanelExtension } from '../../phone/context.ts';
import type { Plot } from '../../engine/town-plots.ts';
import type { PaintOptions } from '../../phone/state.ts';

export interface UrbanPanel extends PanelExtension {
  /** A wide link to the feature. */
  link(): string;
  /** Whether a building would reach its partner from this plot; may be empty. */
  previewText(building: string, at: Plot): string;
  /** Draws the plan’s preview. */
  paint(canvas: HTMLCanvasElement, options: PaintOptions): void;
}

// stand-in: city plans
export function urbanPhone(_ui: CityPlansContext): UrbanPanel {
  return {
    link: () => '',
    previewText: () => '',
    paint: () => undefined,
  };
}
