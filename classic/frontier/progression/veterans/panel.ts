import type { PanelContext, PanelExtension } from '../../phone/context.ts';

// stand-in: veteran regiments
export function veteransPhone(_ui: PanelContext): PanelExtension {
  return {};
}
