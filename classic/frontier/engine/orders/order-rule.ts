import type { LaneBattle } from '../../battles/lane/rules.ts';
import type { Command } from '../commands.ts';
import type { Commander, Tile, World } from '../../ground/records.ts';
import type { EngineServices } from '../services.ts';

/** What the dispatcher works out once for every command. */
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
export type OrderRule = (w: World, p: Commander, command: Command, context: OrderContext) => boolean;
