import type { Commander, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';

export function commandOrder(_w: World, _p: Commander, _raw: unknown, _s: EngineServices): boolean {
  return false; // stand-in: alliance council
}

/** Settles council and outposts after a commander left the alliance; the engine has already named a new leader. */
export function onDeparture(
  _w: World,
  _p: Commander,
  _allianceId: string,
  _wasLeader: boolean,
  _s: EngineServices,
): void {
  // stand-in: alliance council
}

/** The councils' load check. */
export function validateCommand(w: World): void {
  w.commandPosts ??= [];
  w.commandAwards ??= []; // stand-in: alliance council
}
