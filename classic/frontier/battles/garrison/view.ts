import { formationSize, inField } from '../../numbers/armies.ts';
import type { Commander, World } from '../../ground/records.ts';
import { homeSiege } from '../rally/columns.ts';
import { baseDefense, type DefenseParts } from '../rally/defense.ts';
import { defaults, defenders, type GarrisonLine, type GarrisonPreference, lineup } from './rules.ts';

/** The commander's private view of its headquarters' defence. */
export interface GarrisonView extends GarrisonPreference, GarrisonLine {
  parts: DefenseParts;
  power: number;
  /** True while a siege stands on the headquarters: nothing can be changed then. */
  locked: boolean;
  /** Per army, the heroes who would defend if it left now. */
  after: string[][];
}

export function view(w: World, p: Commander): GarrisonView {
  const siege = homeSiege(w, p);
  const legacy = !!siege && (!siege.combat?.stance || !!siege.legacyWatch);
  const absent = inField(w, p);
  const size = formationSize(p);
  const parts = { walls: 0, troops: 0, allies: 0, leadership: 0 };
  const power = baseDefense(w, p, parts);
  const { active, bench } = lineup(p, absent, size, legacy);
  const line = [...active, ...bench];
  const after = p.formations.map((preset) =>
    legacy
      ? defenders(p, [...absent, ...preset], size, legacy)
      : line.filter((id) => !preset.includes(id)).slice(0, size),
  );
  return { ...(p.garrison ?? defaults()), active, bench, parts, power, locked: !!siege, after };
}
