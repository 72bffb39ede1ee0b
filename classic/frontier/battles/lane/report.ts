import { teamOf } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { CasualtyOutcome } from '../../progression/clinic/rules.ts';
import type { MarkGain, PairCast, UnitPlan } from '../../progression/prestige/rules.ts';
import type { BranchGain } from '../../progression/veterans/rules.ts';
import type { Loot } from '../expedition/progress.ts';
import type { ExpeditionRun } from '../expedition/rules.ts';
import type { RoadLog } from '../road/rules.ts';
import type { LaneBattle } from './rules.ts';
import { victory } from '../../missions/journeys/rules.ts';
import * as astrolabe from '../../progression/astrolabe/rules.ts';
import * as prestige from '../../progression/prestige/rules.ts';
import * as veterans from '../../progression/veterans/rules.ts';

/** What a battle paid. */
export interface LaneLoot extends Loot {
  /** Breakthrough: crates brought home, and the parts they held. */
  crates?: number;
  scrap?: number;
  /** Experience of heroes who won a cleared stage for the first time. */
  practice?: Record<string, number>;
}

/** The result of a lane battle, as its commander finds it in the reports. */
export interface LaneReport {
  roadLog?: RoadLog;
  /** Experience of the regiments, and service marks. */
  training: BranchGain[];
  marks: MarkGain[];
  /** Manoeuvres the contingent could make, and the one it made. */
  pairs: UnitPlan['pairs'];
  cooperation: PairCast | null;
  key: string;
  /** Play time of the end. */
  at: number;
  army: number;
  tile: number;
  heroes: string[];
  titan: boolean;
  expedition: ExpeditionRun | null;
  /** Null for a hunt that did not see the titan fall. */
  won: boolean | null;
  /** Troops dead or wounded. */
  losses: number;
  outcome: CasualtyOutcome;
  loot: LaneLoot;
  fr: string;
  en: string;
}

export const MOST_REPORTS = 8;

/** Files the result and pays what every battle teaches: regiments, journeys, routes and service marks. */
export function laneReport(
  w: World,
  p: Commander,
  b: LaneBattle,
  won: boolean | null,
  losses: number,
  fr: string,
  en: string,
  loot: LaneLoot = {},
): void {
  const run = b.expedition;
  const heroes = [...teamOf(p, b.army)];
  const fought = won === true || (b.titan?.damage ?? 0) > 0;
  const training = fought ? veterans.fieldXP(p, b.roster, b.regular, lesson(b)) : [];
  if (won) victory(p, heroes, b);
  if (won && run && !run.trail && run.site === undefined) {
    astrolabe.record(w, p, 'roads', 1, run.stage);
  }
  const marks = run?.trail ? [] : prestige.roadReward(p, b, won === true, (loot.food ?? 0) > 0);
  const entry: LaneReport = {
    ...(b.roadLog && { roadLog: b.roadLog }),
    training,
    marks,
    pairs: b.unitPlan?.pairs ?? [],
    cooperation: b.pairCast ?? null,
    key: b.key,
    at: w.time,
    army: b.army,
    tile: b.tile,
    heroes,
    titan: b.titan !== undefined,
    expedition: run ?? null,
    won,
    losses,
    outcome: b.outcome ?? { survived: b.regular, wounded: 0, dead: 0 },
    loot,
    fr,
    en,
  };
  p.laneReports = [entry, ...(p.laneReports ?? [])].slice(0, MOST_REPORTS);
}

/** Regiment experience at stake. */
function lesson(b: LaneBattle): number {
  const run = b.expedition;
  if (run) return 3 + Math.floor(Math.min(60, run.trail?.leg ?? run.stage) / 5);
  return b.titan ? 7 : 9;
}
