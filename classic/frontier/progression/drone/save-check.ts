/*
 * Validates the drones of a loaded world in two passes. The first gives every commander a drone
 * record if it lacks one and tests its fields. The second compares each battle's drone with its
 * owner's, and relies on the first for sound records. Any mismatch throws, and nothing is repaired
 * beyond the missing record.
 */
import type { World } from '../../ground/records.ts';
import type { LaneBattle } from '../../battles/lane/rules.ts';
import { isWhole } from '../../../../shared/input-checks.ts';
import { everyone } from '../../ground/lookups.ts';
import { MODULES, MOST_LEVEL, MOST_RANK, SOURCES } from './tables.ts';
import { type BattleDrone, chassis, type DroneRecord, fresh, slots } from './rules.ts';

/** Refuses a save with a malformed drone, or a battle whose copy no longer matches it. */
export function check(w: World): void {
  const commanders = everyone(w);
  for (const p of commanders) {
    // A commander without a drone gets an unassembled one instead of failing the check.
    fresh(p);
    if (!soundDrone(p.drone!)) throw new Error('Invalid Varrow companion');
  }
  for (const b of w.battles) {
    // A battle without a drone is valid, since `launch` adds one only when it follows that army.
    if (!b.drone) continue;
    const drone = commanders.find((p) => p.id === b.id)?.drone;
    if (!drone || !soundCopy(b, b.drone, drone)) throw new Error('Invalid Varrow companion');
  }
}

/**
 * The order matters: the level is tested before `slots` reads it, and `installed` must be an array
 * before its length counts. At level 0 there are no slots, so the list must be empty.
 */
function soundDrone(drone: DroneRecord): boolean {
  const { level, army, parts, installed, ranks, earned } = drone;
  return (
    isWhole(level, 0, MOST_LEVEL) &&
    isWhole(army, 0, 2) &&
    isWhole(parts, 0) &&
    Array.isArray(installed) &&
    installed.length <= slots(drone) &&
    new Set(installed).size === installed.length &&
    installed.every((id) => Object.hasOwn(MODULES, id)) &&
    !!ranks &&
    Object.keys(MODULES).every((id) => isWhole(ranks[id], 1, MOST_RANK)) &&
    !!earned &&
    Object.entries(earned).every(([source, n]) => Object.hasOwn(SOURCES, source) && isWhole(n, 0))
  );
}

/**
 * Level and chassis are compared with the live record, so a drone that changes level during its
 * battle makes the save invalid. The timers and the position only have to be finite numbers; `at`
 * starts at −10.
 */
function soundCopy(b: LaneBattle, copy: BattleDrone, drone: DroneRecord): boolean {
  return (
    drone.army === b.army &&
    drone.level === copy.level &&
    chassis(drone) === copy.frame &&
    [copy.ready, copy.at, copy.x, copy.y].every(Number.isFinite)
  );
}
