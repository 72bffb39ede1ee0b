import type { PanelContext } from '../../phone/context.ts';
import type { LaneReport } from '../lane/report.ts';

/** What gates and powers were worth in a battle; empty without a road log. */
export function debrief(_ui: PanelContext, _report: LaneReport | undefined): string {
  // stand-in: road debrief
  return '';
}
