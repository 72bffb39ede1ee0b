/*
 * Supplies three card builders that each return an empty string, so a caller that joins them into
 * its markup adds nothing.
 */
import type { PanelContext, PanelExtension } from '../../phone/context.ts';

export interface ProgressionPanel extends PanelExtension {
  /** The building’s development card, or nothing. */
  building(id: string): string;
  clinicCard(): string;
  aidCard(): string;
}

// stand-in: development
export function makeProgression(_ui: PanelContext): ProgressionPanel {
  return {
    building: () => '',
    clinicCard: () => '',
    aidCard: () => '',
  };
}
