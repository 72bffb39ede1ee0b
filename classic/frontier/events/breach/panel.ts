import type { PanelContext, PanelExtension } from '../../phone/kit/context.ts';

// stand-in: breach defence
export function breachPhone(_ui: PanelContext): PanelExtension {
  return {};
}
