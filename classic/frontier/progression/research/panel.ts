import type { PanelContext, PanelExtension } from '../../phone/context.ts';

// stand-in: research
export function researchPhone(_ui: PanelContext): PanelExtension {
  return {};
}
