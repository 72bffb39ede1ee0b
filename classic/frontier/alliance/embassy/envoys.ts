import type { World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { SupplyNetwork } from '../../territory/network/rules.ts';

/** The embassy's share of a territory pass: offers lapse, computer leaders answer and propose. */
export function diplomacyTick(_w: World, _s: EngineServices, _net: SupplyNetwork): void {
  // stand-in: embassy
}
