import type { PanelContext, PanelExtension } from '../../phone/context.ts';

export interface FactoryPanel extends PanelExtension {
  /** A wide link to the feature. */
  link(): string;
}

// stand-in: workshop
export function factoryPhone(_ui: PanelContext): FactoryPanel {
  return {
    link: () => '',
  };
}
