import type { Commander, World } from '../../engine/records.ts';
import type { CasualtyOutcome } from '../../progression/clinic/rules.ts';
import type { UnitStats } from '../../progression/specialists/rules.ts';
import type { March } from '../march/rules.ts';

/** Where the defence of a headquarters comes from. Integers. */
export interface DefenseParts {
  walls: number;
  troops: number;
  allies: number;
  leadership: number;
}

/** The defence of a commander's headquarters; fills `detail` when given. */
export function baseDefense(w: World, p: Commander, detail: Partial<DefenseParts> | null = null): number {
  return 0; // stand-in: headquarters defence
}

/** What heroes on duty at home add to local troops. Guards never receive it. */
export function localLeadership(w: World, p: Commander, count: number, stats: UnitStats): number {
  return 0; // stand-in: headquarters defence
}

/** Removes the losses of a march, or of the garrison at home when there is none. */
export function casualties(
  w: World,
  p: Commander,
  march: March | null,
  count: number,
  fraction: number,
): CasualtyOutcome {
  return { survived: count, wounded: 0, dead: 0 }; // stand-in: casualties
}
