import type { PanelContext, PanelExtension } from '../../phone/context.ts';

export interface OutskirtsPanel extends PanelExtension {
  /** Opens a district’s dialog. */
  select(site: number): void;
}

// stand-in: outskirts
export function outskirtsPhone(_ui: PanelContext): OutskirtsPanel {
  return {
    select: () => undefined,
  };
}
