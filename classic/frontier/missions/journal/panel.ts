import type { PanelContext, PanelExtension } from '../../phone/context.ts';

export interface MissionsPanel extends PanelExtension {
  /** The current chapter’s goal; progress from 0 to 1. */
  objective(): { title: string; subtitle: string; progress: number };
}

// stand-in: journal
export function makeMissions(_ui: PanelContext): MissionsPanel {
  return {
    objective: () => ({ title: '', subtitle: '', progress: 0 }),
  };
}
