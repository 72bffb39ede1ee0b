import type { Label } from '../engine/records.ts';
import type { PanelContext } from './context.ts';
import type { Job, Resource } from './state.ts';

// stand-in: outpost

/** A building's picture on cards and headings. */
export function facilityArt(_id: string, _level = 0): string {
  return '';
}

/** Level, gains, needs and the control that builds; `busy`: every crew works, `reserved`: the planner holds the building. */
export function upgradeCard(
  _ui: PanelContext,
  _id: string,
  _info: Label,
  _resources: Record<Resource, string>,
  _job: Job | undefined,
  _busy: boolean,
  _reserved: boolean,
): string {
  return '';
}
