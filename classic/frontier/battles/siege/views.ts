import type { Commander, World } from '../../engine/records.ts';
import type { LiveTactics } from '../tactics/rules.ts';
import type { ReplayView } from './archive.ts';
import type { SiegeCombat } from './rules.ts';

/** A running combat as every seat sees it: recent events only. */
export function liveCombat(combat: SiegeCombat): SiegeCombat & LiveTactics {
  return { ...combat }; // stand-in: siege views
}

/** The seat's archived sieges; only the selected one carries its events. */
export function replayView(w: World, p: Commander): ReplayView {
  return { replays: [], replay: null }; // stand-in: siege views
}
