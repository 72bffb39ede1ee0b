import type { PanelContext, PanelExtension } from '../../phone/kit/context.ts';

export interface DigPanel extends PanelExtension {
  /** A wide link to the feature. */
  link(): string;
}

// stand-in: excavation
export function digPhone(_ui: PanelContext): DigPanel {
  return {
    link: () => '',
  };
}
