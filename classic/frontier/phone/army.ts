import type { Shell } from './state.ts';
import type { ArmySummary } from '../engine/snapshots.ts';

/** Garrison, training and the three armies. */
export interface ArmyScreen {
  /** The `army` dialog. */
  army(): string;
  /** The `operations` dialog. */
  operationsPanel(): string;
  /** The barracks’ picture. */
  musterScene(): string;
  /** What an army is doing, in a few words. */
  teamStatus(army: ArmySummary): string;
}

// stand-in: army
export function armyScreen(_shell: Shell): ArmyScreen {
  return {
    army: () => '',
    operationsPanel: () => '',
    musterScene: () => '',
    teamStatus: () => '',
  };
}
