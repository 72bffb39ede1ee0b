import type { Commander, World } from '../../engine/records.ts';
import type { DefenseParts } from '../rally/defense.ts';
import { defaults } from './rules.ts';
import type { GarrisonLine, GarrisonPreference } from './rules.ts';

/** The commander's private view of its headquarters' defence. */
export interface GarrisonView extends GarrisonPreference, GarrisonLine {
  parts: DefenseParts;
  power: number;
  /** True while a siege stands on the headquarters: nothing can be changed then. */
  locked: boolean;
  /** Per army, the heroes who would defend if it left now. */
  after: string[][];
}

export function watchView(w: World, p: Commander): GarrisonView {
  // stand-in: garrison view
  return {
    ...(p.garrison ?? defaults()),
    active: [],
    bench: [],
    parts: { walls: 0, troops: 0, allies: 0, leadership: 0 },
    power: 0,
    locked: false,
    after: [[], [], []],
  };
}
