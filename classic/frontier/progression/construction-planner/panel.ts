import type { PanelContext, PanelExtension } from '../../phone/context.ts';

export interface PlannerPanel extends PanelExtension {
  /** A wide link to the feature. */
  link(): string;
  /** A button that aims at a building’s level. */
  target(building: string): string;
}

// stand-in: construction planner
export function plannerPhone(_ui: PanelContext): PlannerPanel {
  return {
    link: () => '',
    target: () => '',
  };
}
