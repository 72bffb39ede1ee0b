import type { Commander, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { March } from '../../battles/march/rules.ts';
import type { SignalReward } from './tables.ts';

/** An incident on the board; once answered it travels with its march. */
export interface RadarSignal {
  id: string;
  tile: number;
  /** Row of `SIGNALS`. */
  kind: number;
  /** 1 to 3. */
  rank: number;
  /** The order being carried out, and whether it has been switched; only once sent. */
  choice?: number;
  changed?: boolean;
}

export interface RadarLog {
  /** Toward the next observatory, 0 to 3. */
  clues: number;
  cleared: number;
  observatories: number;
  /** Signals of the current board already resolved. */
  used: string[];
  /** The last five results, newest first; `at` is play time. */
  recent: { kind: number; choice: number; at: number; loot: SignalReward }[];
}

/** What a seat sees, as `radarBoard`. */
export interface RadarBoard extends RadarLog {
  offers: RadarSignal[];
  /** Play seconds until the next board. */
  left: number;
  active: (RadarSignal & { army: number; kindOfMarch: 'signal' | 'survey'; end: number })[];
}

export function initRadar(p: Commander): void {
  p.radarLog ??= { clues: 0, cleared: 0, observatories: 0, used: [], recent: [] };
}

/** What a signal pays for the order chosen, to a squad of these hero branches. */
export function reward(_row: Pick<RadarSignal, 'kind' | 'rank' | 'choice'>, _branches: readonly string[]): SignalReward {
  return {}; // stand-in: radar
}

export function radarView(_w: World, _p: Commander): RadarBoard | null {
  return null; // stand-in: radar
}

export function radarOrder(
  _w: World,
  _p: Commander,
  _command: { type: string },
  _s: Pick<EngineServices, 'canSend' | 'free' | 'march'>,
): boolean {
  return false; // stand-in: radar
}

/** Called for an arrived march of the radar, which has already left the list of marches. */
export function radarArrive(
  _w: World,
  _p: Commander,
  _m: March,
  _s: Pick<EngineServices, 'branch' | 'experience' | 'march' | 'missionEvent' | 'report'>,
): void {
  // stand-in: radar
}

export function validateRadar(_w: World): void {
  // stand-in: radar
}
