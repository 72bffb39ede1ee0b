import type { PanelContext, PanelExtension } from '../../phone/context.ts';

export interface ResidentsPanel extends PanelExtension {
  /** Rescued residents to be welcomed. */
  readyCount(): number;
  /** The residents’ card for a building, or nothing. */
  building(id: string): string;
}

// stand-in: residents
export function makeResidents(_ui: PanelContext): ResidentsPanel {
  return {
    readyCount: () => 0,
    building: () => '',
  };
}
