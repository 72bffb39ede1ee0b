import type { World } from './records.ts';

/** Introduces rallies, reports and rivals: in a new world, and in a save older than version 4. */
export function upgradeDiplomacy(w: World): void {
  // stand-in: diplomacy
  w.version = 4;
  w.rallies = [];
  w.nextCouncil = w.time + 2;
  w.bots = [];
  w.botAlliances = [];
}

/** Load check of commanders, rivals, rallies and marches. Throws "Invalid Varrow diplomacy". */
export function validateDiplomacy(w: World): void {
  // stand-in: diplomacy
}
