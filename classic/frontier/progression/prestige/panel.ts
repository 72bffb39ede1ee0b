import type { PanelContext, PanelExtension } from '../../phone/context.ts';

export interface PrestigePanel extends PanelExtension {
  /** What a deployment would allow; may be empty. */
  forecast(army: number, count: number): string;
}

// stand-in: regiment prestige
export function prestigePhone(_ui: PanelContext): PrestigePanel {
  return {
    forecast: () => '',
  };
}
