/** What a city did while its commander was away, for the summary that greets him. */
import { isRecord } from '../../../shared/input-checks.ts';
import { MAX_ABSENCE } from '../ground/lookups.ts';
import type { Commander } from '../ground/records.ts';
import { BUILDINGS, TECH } from '../ground/vocabulary.ts';

export interface ReturnSummary {
  /** Unix milliseconds. */
  at: number;
  /** The absence was longer than the credit. */
  capped: boolean;
  seconds: number;
  /** Net changes of the stocks. */
  food: number;
  metal: number;
  cores: number;
  /** Buildings that rose, with their new level. */
  buildings: [id: string, level: number][];
  study: string | null;
  tasks: {
    trained: number;
    healed: number;
    drills: number;
    made: number;
    forge: boolean;
    site: boolean;
    prestige: boolean;
    landmark: boolean;
  };
}

/** A commander before the credit of an absence, for `returnSummary`. */
interface Departure {
  buildings: Record<string, number>;
  study: string | null;
  troops: number;
  cores: number;
  /** Workshop products made ever. */
  made: number;
  /** Troops under treatment. */
  healing: number;
  drills: number;
  /** Whether such a job was running. */
  forge: boolean;
  site: boolean;
  prestige: boolean;
  landmark: boolean;
}

/** Shortest absence worth a summary when nothing was finished, seconds. */
const SHORT_ABSENCE = 60;

/** Takes note of a commander before the credit of an absence. */
export const departure = (p: Commander): Departure => ({
  buildings: { ...p.buildings },
  study: p.study?.id ?? null,
  troops: p.troops,
  cores: p.cores,
  made: p.factory?.made ?? 0,
  healing: p.healing?.count ?? 0,
  drills: p.drills.length,
  forge: !!p.forging,
  site: !!p.outskirts?.job,
  prestige: !!p.prestige?.job,
  landmark: !!p.astrolabe?.job,
});

/** Writes `lastAway` after the credit, unless the absence was short and brought nothing. */
export function returnSummary(p: Commander, before: Departure, now: number, capped: boolean): void {
  if (!p.offline) return;
  const after = departure(p);
  const healed = after.healing ? 0 : before.healing;
  const tasks = {
    trained: after.troops - before.troops - healed,
    healed,
    drills: before.drills - after.drills,
    made: after.made - before.made,
    forge: before.forge && !after.forge,
    site: before.site && !after.site,
    prestige: before.prestige && !after.prestige,
    landmark: before.landmark && !after.landmark,
  };
  const buildings = Object.keys(BUILDINGS)
    .filter((id) => after.buildings[id]! > (before.buildings[id] ?? 0))
    .map((id): [string, number] => [id, after.buildings[id]!]);
  const study = after.study ? null : before.study;
  const cores = after.cores - before.cores;
  const eventful = buildings.length > 0 || !!study || cores !== 0 || Object.values(tasks).some(Boolean);
  if (p.offline.seconds < SHORT_ABSENCE && !eventful) return;
  const { seconds, food, metal } = p.offline;
  p.lastAway = { at: now, capped, seconds, food, metal, cores, buildings, study, tasks };
}

/** Whether a stored summary can still be shown. */
export function validReturn(summary: unknown): summary is ReturnSummary {
  if (!isRecord(summary)) return false;
  const { at, seconds, food, metal, cores, buildings, study, tasks } = summary;
  if (![at, seconds, food, metal, cores].every(Number.isFinite)) return false;
  if ((seconds as number) < 0 || (seconds as number) > MAX_ABSENCE) return false;
  const risen = (entry: unknown): boolean =>
    Array.isArray(entry) &&
    entry.length === 2 &&
    typeof entry[0] === 'string' &&
    Object.hasOwn(BUILDINGS, entry[0]) &&
    Number.isSafeInteger(entry[1]);
  return (
    Array.isArray(buildings) &&
    buildings.length <= Object.keys(BUILDINGS).length &&
    buildings.every(risen) &&
    (!study || (typeof study === 'string' && Object.hasOwn(TECH, study))) &&
    isRecord(tasks) &&
    Object.values(tasks).every((value) => typeof value === 'boolean' || Number.isFinite(value))
  );
}
