/** The kinds of orders on the map, and how each is shown. */
import type { LaneBattleView } from '../../battles/lane/rules.ts';
import type { MarchKind } from '../../battles/march/rules.ts';
import type { PublicMarch } from '../../engine/snapshots.ts';
import type { MarchPath } from './camera.ts';
import { CYAN, GOLD, RED } from '../../../../shared/drawing/map-signs.ts';

type OrderKind = MarchKind | 'battle';

/** How an order of this kind is shown. The public picture never tells who or how many march. */
interface Manner {
  /** Its dashed line: flowing, with gaps on the way home, standing dots of who waits, none, or to a meeting point. */
  line: 'flowing' | 'sparse' | 'waiting' | 'none' | 'meeting';
  /** The line's colour, if not the owner's. */
  color?: string;
  marker: 'moving' | 'posted' | 'working' | 'fighting';
  /** Stands before the label's time. */
  tag?: string;
  /** Figures march behind it. */
  escorted?: boolean;
  /** The cell of `columns-map`: 0 carrier, 1 assault vehicle, 2 lorry, 3 scout. */
  vehicle: number;
}

export const MARCHING: Manner = { line: 'flowing', marker: 'moving', escorted: true, vehicle: 0 };

export const MANNERS: Partial<Record<OrderKind, Manner>> = {
  attack: { ...MARCHING, vehicle: 1 },
  return: { ...MARCHING, line: 'sparse' },
  gather: { ...MARCHING, vehicle: 2 },
  reinforce: { ...MARCHING, color: CYAN, tag: '+' },
  siege: { ...MARCHING, color: RED, tag: '⚔', vehicle: 1 },
  hunt: { ...MARCHING, tag: '◆', vehicle: 3 },
  signal: { ...MARCHING, vehicle: 3 },
  survey: { ...MARCHING, vehicle: 3 },
  cityMarch: { ...MARCHING, tag: '⚔' },
  rally: { line: 'waiting', color: GOLD, marker: 'posted', tag: '⚑', vehicle: 0 },
  cityWait: { line: 'waiting', marker: 'posted', tag: '⚑', vehicle: 0 },
  guard: { line: 'none', marker: 'posted', vehicle: 0 },
  harvest: { line: 'none', marker: 'working', vehicle: 0 },
  assault: { line: 'none', marker: 'fighting', tag: '⚔', vehicle: 0 },
  cityFight: { line: 'none', marker: 'fighting', tag: '⚔', vehicle: 0 },
  battle: { line: 'none', marker: 'fighting', vehicle: 0 },
  convoy: { line: 'meeting', marker: 'moving', vehicle: 0 },
  intercept: { line: 'meeting', marker: 'moving', vehicle: 0 },
};

/** An order on the screen. */
export interface Item {
  key: string;
  kind: OrderKind;
  manner: Manner;
  order: PublicMarch | LaneBattleView;
  /** Absent for a battle. */
  march: PublicMarch | null;
  way: MarchPath | null;
  /** Its place, and from the fan-out on its badge's. */
  x: number;
  y: number;
  color: string;
  /** Heading, radians. */
  angle: number;
  selected: boolean;
  varrow: boolean;
  /** Of the badge; set by the fan-out. */
  size: number;
}

export const defending = ({ march }: Item): boolean => march?.citySide === 'defense';

/** The vehicle of an order, a cell of `columns-map`: the kind of the order tells it, never the army. */
export const transport = ({ kind, march, manner }: Item): number =>
  kind === 'return' && march?.cargo ? 2 : manner.vehicle;
