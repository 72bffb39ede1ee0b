import type { Commander, World } from '../../engine/records.ts';
import type { StanceImpact } from '../garrison/rules.ts';
import type { Rally } from '../rally/rules.ts';
import type { SiegeReview } from '../tactics/review.ts';
import type { SiegeCombat } from './rules.ts';

/** A settled siege. Never changed after it was stored. */
export interface SiegeArchiveRecord {
  /** The rally's id. */
  id: string;
  /** Play time of the settlement. */
  at: number;
  attacker: string;
  defender: string;
  /** True when the headquarters was breached. */
  won: boolean;
  /** Siege seconds, at most 12. */
  duration: number;
  combat: SiegeCombat;
  /** The human who had a computer ally lead it. */
  requester?: string;
}

/** A commander's losses in one siege, over all its armies. */
export interface SiegeLosses {
  survived: number;
  wounded: number;
  dead: number;
  /** Service marks earned there: branch index and number. */
  marks?: { i: number; n: number }[];
}

export interface ReplayRow extends Omit<SiegeArchiveRecord, 'combat'> {
  outcome?: SiegeLosses;
  review: SiegeReview;
  stanceImpact: StanceImpact | null;
}

/** The seat's archived sieges: all without their combat, the selected one with it. */
export interface ReplayView {
  replays: ReplayRow[];
  replay: (ReplayRow & Pick<SiegeArchiveRecord, 'combat'>) | null;
}

export function archiveCombat(w: World, rally: Rally, target: Commander, won: boolean): void {
  // stand-in: siege archive
}

/** Save upgrade 4 to 5: introduces the archive and rebuilds running sieges. */
export function upgradeSieges(w: World): void {
  // stand-in: siege archive
  w.version = 5;
  w.archive = [];
  for (const p of [...w.players, ...w.bots]) {
    p.replayIds = [];
    p.selectedReplay = null;
    p.guardReady = 0;
    p.rallyReady = 0;
  }
}

/** Load check of everything siege-related. Throws "Invalid Varrow siege history". */
export function validateSieges(w: World): void {
  // stand-in: siege archive
}
