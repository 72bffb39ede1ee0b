import type { PanelContext, PanelExtension } from '../../phone/context.ts';

// stand-in: expeditions
export function expeditionPhone(_ui: PanelContext): PanelExtension {
  return {};
}
