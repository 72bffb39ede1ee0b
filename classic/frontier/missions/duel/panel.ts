import type { PanelContext, PanelExtension } from '../../phone/kit/context.ts';

// stand-in: alliance cup
export function duelPhone(_ui: PanelContext): PanelExtension {
  return {};
}
