import type { AstrolabeContext, PanelExtension } from '../../phone/context.ts';

export interface ObservatoryPanel extends PanelExtension {
  /** A wide link to the feature. */
  link(): string;
}

// stand-in: astrolabe
export function observatoryPhone(_ui: AstrolabeContext): ObservatoryPanel {
  return {
    link: () => '',
  };
}
