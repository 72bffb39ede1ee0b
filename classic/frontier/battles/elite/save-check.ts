/*
 * Validates the elite part of a world and throws at the first commander or battle that fails.
 * Medals are checked against the stars of the same commander, and a road against its run and its
 * gates. It also writes: a commander without a record gets an empty one, and the hazard in flight
 * is replaced.
 */
import type { Commander, World } from '../../ground/records.ts';
import type { ExpeditionRun } from '../expedition/rules.ts';
import type { LaneBattle, LaneEvent, LaneObject } from '../lane/rules.ts';
import { isWhole } from '../../../../shared/input-checks.ts';
import { pick } from '../../ground/lookups.ts';
import { STAGES } from '../expedition/tables.ts';
import { earned, type EliteRoad, fresh, obstacle } from './rules.ts';

const UPGRADE = /^[+×]\d{1,3}$/;

/** Refuses a save with malformed medals or roads. */
export function check(w: World): void {
  for (const p of w.players) {
    if (!soundMedals(p)) throw new Error('Invalid elite front');
  }
  for (const b of w.battles) {
    const run = b.expedition;
    if (!run?.road) continue;
    if (!soundRoad(w, b, run, run.road)) throw new Error('Invalid elite front');
    // The hazard follows from run and time, so the stored one is never used. This needs a road
    // that has already passed its checks.
    run.road.obstacle = obstacle(run, b.t);
  }
}

function soundMedals(p: Commander): boolean {
  const d = fresh(p);
  // The order matters: earned reads the medals by index, so their shape must be proven first.
  return (
    Array.isArray(d.medals) &&
    d.medals.length === STAGES &&
    d.medals.every((medal, i) => isWhole(medal, 0, 3) && (medal === 0 || (p.front.stars[i] ?? 0) > 0)) &&
    (d.display === -1 || earned(d, d.display))
  );
}

function soundRoad(w: World, b: LaneBattle, run: ExpeditionRun, road: EliteRoad): boolean {
  const cleared = (pick(w.players, b.id)?.front.stars[run.stage - 1] ?? 0) > 0;
  return (
    run.site === undefined &&
    typeof road.elite === 'boolean' &&
    [road.charged, road.hits, road.passed].every((n) => isWhole(n, 0, 3)) &&
    (!road.elite || run.trail !== undefined || cleared) &&
    b.events.every(soundGate) &&
    b.objects.every(soundGate)
  );
}

function soundGate(o: LaneEvent | LaneObject): boolean {
  if (o.kind !== 'gate') return true;
  const { charge: filled, goal, upgrade } = o;
  // A full gate keeps its charge equal to the goal, so equality is valid. Configure sets all three
  // fields on every gate, so a missing one is refused.
  return (
    Number.isFinite(filled) &&
    Number.isFinite(goal) &&
    goal! > 0 &&
    filled! >= 0 &&
    filled! <= goal! &&
    typeof upgrade === 'string' &&
    UPGRADE.test(upgrade)
  );
}
