import type { Commander, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type {
  StormChoice,
  StormGroup,
  StormKit,
  StormReport,
  StormRound,
  StormRow,
  StormSeat,
  StormSide,
  StormSignal,
  StormState,
} from './rules.ts';

type PublicRow = Omit<StormRow, 'id' | 'orders' | 'eligible' | 'prize'>;
type OwnRow = Pick<StormRow, 'index' | 'orders' | 'eligible' | 'prize'>;

/** What everybody sees of the live match: no goal, signal, kit or counter. */
export interface StormPublic
  extends Pick<
    StormRound,
    'id' | 'phase' | 'start' | 'end' | 't' | 'scores' | 'rotation' | 'pace' | 'rookie' | 'sites' | 'events'
  > {
  seats: Pick<StormSeat, 'index' | 'name' | 'side' | 'bot' | 'ready'>[];
  units: Omit<StormGroup, 'goal'>[];
}

/** What a commander sees besides. */
export interface StormPrivate {
  serial: number;
  joined: boolean;
  /** Prizes received this season. */
  paid: number;
  history: (Omit<StormReport, 'rows'> & { rows: PublicRow[]; mine: OwnRow | null })[];
  table: StormState['table'];
  archives: StormState['archives'];
  /** In the lobby, the side that the commander's alliance already took. */
  forced: StormSide | null;
  choices: StormChoice[];
  me: {
    index: number;
    kit: StormKit;
    auto: boolean;
    pilot: boolean;
    cool: number;
    ping: number;
    orders: number;
    held: number;
    goals: number[];
    signal: StormSignal | null;
  } | null;
}

export function stormPublic(_w: World): StormPublic | null {
  return null; // stand-in: storm isles
}

export function stormPrivate(_w: World, _p: Commander, _s: EngineServices): StormPrivate {
  // stand-in: storm isles
  return {
    serial: 0,
    joined: false,
    paid: 0,
    history: [],
    table: [],
    archives: [],
    forced: null,
    choices: [],
    me: null,
  };
}

export function validateStorm(_w: World, _s: EngineServices): void {
  // stand-in: storm isles
}
