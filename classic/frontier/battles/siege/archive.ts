import { cohesion, milestones } from '../../numbers/cohesion.ts';
import { everyone, factions, player } from '../../ground/lookups.ts';
import { report } from '../../ground/messages.ts';
import type { Commander, World } from '../../ground/records.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import { validateSignal } from '../../missions/journeys/rules.ts';
import { isRecord, isWhole } from '../../ground/input-checks.ts';
import { validateCombat } from '../garrison/rules.ts';
import type { StanceImpact } from '../garrison/rules.ts';
import type { Rally } from '../rally/rules.ts';
import type { SiegeReview } from '../tactics/review.ts';
import { validateTactics } from '../tactics/rules.ts';
import { runCombat, startCombat } from './rules.ts';
import type { SiegeCombat, SiegeFighter } from './rules.ts';
import { EXCHANGES } from './tables.ts';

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

const ARCHIVED = 48;
const REPLAYS = 6;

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
  p.reports[0].replayId = id;
}

/** Save upgrade 4 to 5: introduces the archive, and rebuilds running sieges up to this moment. Pays nothing. */
export function upgradeSieges(w: World): void {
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

function fail(): never {
  throw new Error('Invalid Varrow siege history');
}

/** Load check of everything siege-related. Throws "Invalid Varrow siege history". */
export function validateSieges(w: World): void {
  for (const alliance of factions(w)) {
    const { xp = 0 } = alliance.cohesion ?? {};
    if (!isWhole(xp, 0, milestones.at(-1)!)) fail();
    if (alliance.recent !== undefined && !Array.isArray(alliance.recent)) fail();
    alliance.cohesion = cohesion(xp);
  }
  const commanders = everyone(w);
  for (const p of commanders) {
    p.cohesionClaims ??= [];
    const claims: unknown = p.cohesionClaims;
    if (!Array.isArray(claims) || !claims.every((rank) => isWhole(rank, 1, milestones.length))) fail();
  }

  const { archive } = w;
  if (!Array.isArray(archive) || archive.length > ARCHIVED || !archive.every(isRecord)) fail();
  const records = new Map(archive.map((record) => [record.id, record]));
  if (records.size !== archive.length) fail();
  const ids = new Set(commanders.map(({ id }) => id));
  for (const { phase, combat } of w.rallies) if (phase === 'siege') checkCombat(combat, ids);
  for (const { combat } of archive) checkCombat(combat, ids);
  for (const p of commanders) checkReplays(p, records);
}

const NUMBERS = ['t', 'duration', 'attack', 'defense', 'attackMax', 'defenseMax'] as const;
/** A siege time may pass the end by a rounding. */
const EPSILON = 1e-7;

function checkCombat(combat: SiegeCombat | undefined, ids: ReadonlySet<string>): void {
  if (!combat) fail();
  const { events, used, pulse, attackers, defenders, initial, signals } = combat;
  if (!Array.isArray(events) || !events.length || !Array.isArray(used)) fail();
  if (!isWhole(pulse, 0, EXCHANGES) || !NUMBERS.every((key) => Number.isFinite(combat[key]))) fail();
  if (combat.attack < 0 || combat.defense < 0 || combat.t < 0 || combat.t > combat.duration + EPSILON) fail();
  if (!isRecord(initial)) fail();
  for (const camp of [attackers, defenders]) {
    if (!Array.isArray(camp) || !camp.length || !camp.every((unit) => soundFighter(unit, ids))) fail();
  }
  for (const event of events) {
    const { t, id, side } = event ?? {};
    if (!Number.isFinite(t) || !ids.has(id) || (side !== 'attack' && side !== 'defense')) fail();
  }
  for (const signal of [signals?.attack, signals?.defense]) if (signal !== undefined) validateSignal(signal, combat.t);
  validateCombat(combat, fail);
  validateTactics(combat, fail);
}

const soundFighter = (unit: SiegeFighter | null, ids: ReadonlySet<string>): boolean =>
  !!unit &&
  ids.has(unit.id) &&
  Array.isArray(unit.heroes) &&
  unit.heroes.every((hero) => typeof hero === 'string' && Object.hasOwn(HEROES, hero));

function checkReplays(p: Commander, records: ReadonlyMap<string, SiegeArchiveRecord>): void {
  const { replayIds, selectedReplay } = p;
  if (!Number.isFinite(p.guardReady) || !Number.isFinite(p.rallyReady)) fail();
  if (!Array.isArray(replayIds) || replayIds.length > REPLAYS) fail();
  if (selectedReplay !== null && !replayIds.includes(selectedReplay)) fail();
  for (const id of replayIds) {
    const record = records.get(id);
    const fought = record && [...record.combat.attackers, ...record.combat.defenders].some((unit) => unit.id === p.id);
    if (!fought && record?.requester !== p.id) fail();
  }
}
