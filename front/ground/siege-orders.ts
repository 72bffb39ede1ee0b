/** Words and pictures of marches and their orders. */
import type { SiegeOrder, ArmyPhase } from '../snapshot.ts';

export const phases: Record<ArmyPhase, string> = {
  out: 'En marche',
  return: 'Retour',
  guard: 'Garnison',
  siege: 'Siège',
  war: 'Guerre des Varrows',
  rally: 'Rassemblement',
};

/** Phases in which an army's orders may still change, and those in which it is on its way. */
export const EDITABLE: ArmyPhase[] = ['rally', 'out', 'guard', 'siege'];
export const UNDERWAY: ArmyPhase[] = ['rally', 'out', 'siege'];

/** How marches, rallies and sieges come to nothing. Pages know these by their beginnings, and tell them everywhere. */
export const takenBy = (sector: number, winner: string): string => `Secteur ${sector} pris par ${winner}.`;
export const closedBefore = (sector: number): string => `Secteur ${sector} fermé à l’arrivée.`;
export const rallyEnded = (sector: number): string => `Rassemblement annulé · secteur ${sector}.`;
export const siegeEnded = (sector: number): string => `Siège levé · secteur ${sector}.`;
/** The same for somebody whose alliance is gone from one moment to the next, garrisons and all. */
export const expelled = (alliance: string, by: string): string =>
  `Exclusion de l’alliance ${alliance}, décidée par ${by}.`;
export const isExpulsion = (report: string): boolean => report.startsWith('Exclusion ');
export const isSetback = (report: string): boolean =>
  /^(Secteur \d+ (pris par|fermé à)|Rassemblement annulé|Siège levé|Exclusion) /.test(report);

export interface OrderCard {
  id: SiegeOrder;
  name: string;
  /** The order that it counters. */
  counters: SiegeOrder | '';
  /** Cell of the orders' picture sheet, 3 × 3. */
  cell: number;
}

export const orders: OrderCard[] = [
  { id: 'balance', name: 'Équilibre', counters: '', cell: 3 },
  { id: 'rush', name: 'Percée', counters: 'flank', cell: 4 },
  { id: 'guard', name: 'Garde', counters: 'rush', cell: 0 },
  { id: 'flank', name: 'Débordement', counters: 'guard', cell: 2 },
];

/** The order that a sector's ground favours, and that its militia fights by. */
export const terrainOrder = (id: number): SiegeOrder => (['rush', 'guard', 'flank'] as const)[(id - 1) % 3]!;
