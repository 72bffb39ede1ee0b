import type { LaneBattle } from '../../battles/lane/rules.ts';
import type { Order, Orders } from '../commands.ts';
import type { Commander, Tile, World } from '../../ground/records.ts';
import type { EngineServices } from '../services.ts';

/** What is looked up once for every order. */
export interface OrderContext {
  /** 0 to 2: the command's own, else the active preset. */
  army: 0 | 1 | 2;
  /** The sector the command names, when the board has it. */
  tile: Tile | undefined;
  /** The army's lane battle. */
  battle: LaneBattle | undefined;
  services: EngineServices;
}

/** Applies a command whole and answers true, or changes nothing but the notice and answers false. */
export type OrderRule<K extends keyof Orders> = (
  w: World,
  p: Commander,
  command: Order<K>,
  context: OrderContext,
) => boolean;

/** A rule for every order. Messages of the alliance's room never pass here. */
export type OrderRules = { [K in Exclude<keyof Orders, 'roomPost' | 'roomRead' | 'roomAction'>]: OrderRule<K> };
