import { everyone, player } from '../../ground/lookups.ts';
import { report } from '../../ground/messages.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { StanceImpact } from '../garrison/rules.ts';
import type { Rally } from '../rally/rules.ts';
import type { SiegeReview } from '../tactics/review.ts';
import { runCombat, type SiegeCombat, startCombat } from './rules.ts';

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

interface ReplayRow extends Omit<SiegeArchiveRecord, 'combat'> {
  outcome?: SiegeLosses;
  review: SiegeReview;
  stanceImpact: StanceImpact | null;
}

/** The seat's archived sieges: all without their combat, the selected one with it. */
export interface ReplayView {
  replays: ReplayRow[];
  replay: (ReplayRow & Pick<SiegeArchiveRecord, 'combat'>) | null;
}

export const REPLAYS = 6;

/** Keeps the recording of a settled siege for the humans who fought in it. */
export function archiveCombat(w: World, rally: Rally, target: Commander, won: boolean): void {
  const combat = rally.combat!;
  combat.duration = combat.t;
  const record: SiegeArchiveRecord = {
    id: rally.id,
    at: w.time,
    attacker: player(w, rally.leader)!.name,
    defender: target.name,
    won,
    duration: combat.t,
    combat,
  };
  const viewers = new Set([...combat.attackers, ...combat.defenders].map(({ id }) => id));
  const sponsor = w.players.find(({ id }) => id === rally.requester);
  if (sponsor && sponsor.alliance === rally.alliance && !viewers.has(sponsor.id)) {
    record.requester = sponsor.id;
    viewers.add(sponsor.id);
    const fr = `${won ? 'Victoire' : 'Échec'} contre ${target.name} · opération déléguée`;
    report(w, sponsor, fr, `${won ? 'Victory' : 'Defeat'} against ${target.name} · delegated rally`);
  }
  w.archive.unshift(record);
  for (const p of w.players) if (viewers.has(p.id)) grantReplay(w, p, record);
  const kept = new Set(w.players.flatMap(({ replayIds }) => replayIds));
  w.archive = w.archive.filter(({ id }) => kept.has(id));
}

/** Lets a commander watch a siege again; its latest report of this moment, or a new one, leads there. */
function grantReplay(w: World, p: Commander, { id, defender }: SiegeArchiveRecord): void {
  p.replayIds = [id, ...p.replayIds].slice(0, REPLAYS);
  for (const known of Object.keys(p.siegeLosses)) if (!p.replayIds.includes(known)) delete p.siegeLosses[known];
  if (p.selectedReplay && !p.replayIds.includes(p.selectedReplay)) p.selectedReplay = null;
  if (p.reports[0]?.at !== w.time) report(w, p, `Fin du siège de ${defender}`, `Siege of ${defender} ended`);
  p.reports[0]!.replayId = id;
}

/** Save upgrade 4 to 5: introduces the archive, and rebuilds running sieges up to this moment. Pays nothing. */
export function upgrade(w: World): void {
  w.version = 5;
  w.archive = [];
  for (const p of everyone(w)) {
    p.replayIds = [];
    p.selectedReplay = null;
    p.guardReady = 0;
    p.rallyReady = 0;
  }
  for (const rally of w.rallies) {
    if (rally.phase !== 'siege') continue;
    startCombat(w, rally, true);
    runCombat(w, rally);
  }
}
