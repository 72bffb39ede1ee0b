import type { Commander, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { EXPANSION } from './tables.ts';
import type { Pace } from './tables.ts';

const isPace = (id: unknown): id is Pace => typeof id === 'string' && Object.hasOwn(EXPANSION, id);

/** Chooses the pace of the computer commanders. For the host. */
export function setExpansion(w: Pick<World, 'expansion'>, id: unknown): boolean {
  if (!isPace(id)) return false;
  w.expansion = id;
  return true;
}

/** One expansion turn of a computer commander. */
export function botExpansion(_w: World, _p: Commander, _s: EngineServices): void {
  // stand-in: border expansion
}
