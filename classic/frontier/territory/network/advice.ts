import type { PactSource } from '../../alliance/embassy/pacts.ts';
import type { CityWarPublicView } from '../../alliance/city-war/view.ts';
import type { Commander, Realm, Tile } from '../../engine/records.ts';
import type { CrownHold } from '../season/rules.ts';
import type { SupplyNetwork } from './rules.ts';

export interface RouteAdvice {
  /** The objective site. */
  tile: number;
  /** From a linked tile of the side to the site. */
  path: number[];
}

/** What a side could do next. */
export type MoveAdvice =
  /** A linked city under a running offensive. */
  | { kind: 'defend'; tile: number }
  /** The first capture of a way to an objective site. */
  | {
      kind: 'road';
      tile: number;
      goal: number;
      path: number[];
      /** Captures on the way. */
      steps: number;
      /** The goal is owned, but cut off. */
      reconnect: boolean;
      /** The goal is the side's chosen objective. */
      pinned: boolean;
    }
  /** A capture that gives capital and cities a second link, and the tile whose loss it covers. */
  | { kind: 'bypass'; tile: number; cut: number }
  /** The loss of this tile breaks the links, and no single capture covers it. */
  | { kind: 'protect'; tile: number }
  /** The capture that adds most network points. */
  | { kind: 'income'; tile: number; gain: number; loss: number; recovered: number }
  | { kind: 'watch'; tile: number };

/** A phone's snapshot, as the advice reads it. */
export type AdvisedRealm = Omit<Realm, 'tiles'> &
  PactSource & {
    tiles: readonly (Tile & { power: number })[];
    left: number;
    tarrowen?: { hold: CrownHold | null } | null;
    cities?: Pick<CityWarPublicView, 'wars'> | null;
  };

export type AdvisedSeat = Pick<Commander, 'id' | 'alliance' | 'home'> & {
  targets: readonly number[];
};

/** The site that a side should go for: the chosen one, else the core, else the nearest. */
export function advice(
  _w: Pick<Realm, 'tiles' | 'w'> & PactSource,
  _net: SupplyNetwork,
  _side: string,
  _chosen?: number | null,
): RouteAdvice | undefined {
  return undefined; // stand-in: route advice
}

export function nextMove(
  _w: AdvisedRealm,
  _net: SupplyNetwork,
  _p: AdvisedSeat,
  _chosen?: number | null,
): MoveAdvice | undefined {
  return undefined; // stand-in: route advice
}

export function networkOpportunity(
  _w: AdvisedRealm,
  _net: SupplyNetwork,
  _p: AdvisedSeat,
  _rival?: string | null,
): (MoveAdvice & { kind: 'income' }) | undefined {
  return undefined; // stand-in: route advice
}

export function lifeline(
  _w: Pick<Realm, 'tiles' | 'w'>,
  _net: SupplyNetwork,
  _side: string,
  _targets: ReadonlySet<number>,
): (MoveAdvice & { kind: 'bypass' | 'protect' }) | undefined {
  return undefined; // stand-in: route advice
}
