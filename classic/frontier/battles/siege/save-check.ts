/*
 * Validates the siege data of a loaded world and stops the load by throwing at the first value
 * that breaks a rule. The check goes from alliances to commanders, then to the archive, then to
 * the combats of running and archived sieges, and last to each commander's replay list. The later
 * steps rely on the earlier ones: combats are tested against the set of commander ids, replays
 * against the map of archive records. It also repairs as it goes, rebuilding cohesion from its
 * points and filling in missing claims.
 */
import { cohesion, milestones } from '../../numbers/cohesion.ts';
import { everyone, factions } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import { checkSignal } from '../../missions/journeys/rules.ts';
import { isRecord, isWhole } from '../../../../shared/input-checks.ts';
import { checkStance } from '../garrison/rules.ts';
import { checkTactics } from '../tactics/rules.ts';
import type { SiegeCombat, SiegeFighter } from './rules.ts';
import { EXCHANGES } from './tables.ts';
import { REPLAYS, type SiegeArchiveRecord } from './archive.ts';

const ARCHIVED = 48;

/**
 * The `never` return type lets the compiler narrow after a call, so `combat` counts as defined
 * below `if (!combat) fail()`.
 */
function fail(): never {
  throw new Error('Invalid Varrow siege history');
}

/** Load check of everything siege-related. Throws "Invalid Varrow siege history". */
export function check(w: World): void {
  for (const alliance of factions(w)) {
    const { xp = 0 } = alliance.cohesion ?? {};
    if (!isWhole(xp, 0, milestones.at(-1)!)) fail();
    if (alliance.recent !== undefined && !Array.isArray(alliance.recent)) fail();
    // Only `xp` is taken from the save; the rest of the record is derived anew.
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
  // The map merges equal ids, so two records sharing one give size 1 against length 2.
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
  // `Number.isFinite` also refuses numeric strings, which the comparisons below would silently
  // convert.
  if (!isWhole(pulse, 0, EXCHANGES) || !NUMBERS.every((key) => Number.isFinite(combat[key]))) fail();
  if (combat.attack < 0 || combat.defense < 0 || combat.t < 0 || combat.t > combat.duration + EPSILON) fail();
  if (!isRecord(initial)) fail();
  for (const camp of [attackers, defenders]) {
    // Units that left stay listed with their `left` time, so an empty camp is never valid.
    if (!Array.isArray(camp) || !camp.length || !camp.every((unit) => soundFighter(unit, ids))) fail();
  }
  for (const event of events) {
    // The fallback makes a null event fail on `t` instead of raising a TypeError.
    const { t, id, side } = event ?? {};
    if (!Number.isFinite(t) || !ids.has(id) || (side !== 'attack' && side !== 'defense')) fail();
  }
  for (const signal of [signals?.attack, signals?.defense]) if (signal !== undefined) checkSignal(signal, combat.t);
  checkStance(combat, fail);
  checkTactics(combat, fail);
}

/**
 * An empty hero list passes, since a unit may fight without heroes.
 */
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
    // A replay belongs to those who fought in it and to its requester. An id without a record
    // fails too, as both sides of the test are then undefined.
    if (!fought && record?.requester !== p.id) fail();
  }
}
