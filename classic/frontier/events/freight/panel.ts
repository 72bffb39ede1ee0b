import type { FreightContext, PanelExtension } from '../../phone/kit/context.ts';
import type { PublicMarch } from '../../engine/snapshots.ts';

export interface FreightPanel extends PanelExtension {
  /** A wide link to the feature. */
  link(): string;
  /** A duel or an interception needs the player. */
  urgent(): boolean;
  /** A chip for the head of the screen, or nothing. */
  alert(): string;
  mapLink(sector: number): string;
  /** Opens the dialog on a truck. */
  select(truck: string): void;
  /** The button that stands in for calling a truck back. */
  order(march: PublicMarch): string;
}

// stand-in: freight
export function freightPhone(_ui: FreightContext): FreightPanel {
  return {
    link: () => '',
    urgent: () => false,
    alert: () => '',
    mapLink: () => '',
    select: () => undefined,
    order: () => '',
  };
}
