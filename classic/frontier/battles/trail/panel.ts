import type { PanelContext, PanelExtension } from '../../phone/kit/context.ts';
import type { LaneReport } from '../lane/report.ts';

export interface TrailPanel extends PanelExtension {
  /** What follows a leg, for the result dialog. */
  after(report: LaneReport): string;
}

// stand-in: breakthrough
export function trailPhone(_ui: PanelContext): TrailPanel {
  return {
    after: () => '',
  };
}
