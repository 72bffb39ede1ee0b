/*
 * Checks the breaches of a world and throws at the first rule that is broken. It first fills in
 * missing lists and records, then walks from the commanders' records to the breaches and their
 * defenders. On the way it gathers the keys of the defenders' marches, with which it finally
 * checks the opposite direction: no march may belong to a breach without a defender.
 */
import { pick } from '../../ground/lookups.ts';
import type { World } from '../../ground/records.ts';
import { isList, isRecord, isWhole } from '../../../../shared/input-checks.ts';
import {
  HISTORY,
  LANES,
  MAX_BREACHES,
  MAX_DEFENDERS,
  MAX_EFFECTS,
  MAX_ENEMIES,
  MAX_ENERGY,
  MAX_SCHEDULE,
  REGIONS,
  TIERS,
  WAVES,
} from './tables.ts';
import type { Breach, BreachArrival, BreachDefender } from './records.ts';
import { fresh, open } from './rules.ts';

/**
 * Being an assertion, it also narrows the types for the lines after it.
 */
function demand(ok: unknown): asserts ok {
  if (!ok) throw new Error('Invalid Varrow breach');
}

/**
 * Strings, undefined and NaN fail too, since nothing is converted.
 */
const finite = (...values: unknown[]) => values.every((n) => Number.isFinite(n));

export function check(w: World): void {
  open(w);
  demand(isList(w.breaches, MAX_BREACHES));
  for (const p of w.players) {
    const { best, ready, history } = fresh(p);
    demand(isList(best, 3) && best.length === 3 && best.every((n) => isWhole(n, 0, WAVES)));
    demand(finite(ready) && isList(history, HISTORY));
  }
  const ids = new Set<string>();
  const keys = new Set<string>();
  for (const b of w.breaches) {
    demand(isRecord(b) && typeof b.id === 'string' && !ids.has(b.id));
    ids.add(b.id);
    checkBreach(w, b);
    for (const u of b.units) checkDefender(w, b, u, keys);
  }
  // Can only run after the loop, when the keys of all breaches are known.
  for (const m of w.marches) if (m.kind === 'breach' || m.kind === 'bastion') demand(keys.has(m.key));
}

function checkBreach(w: World, b: Breach): void {
  demand(pick(w.players, b.host)?.home === b.tile && isWhole(b.tier, 1, TIERS.length));
  // The host must be among the defenders, because its leaving closes the breach.
  demand(isList(b.units, MAX_DEFENDERS) && b.units.every(isRecord) && pick(b.units, b.host));
  demand(new Set(b.units.map((u) => u.id)).size === b.units.length);
  demand(isList(b.barriers, LANES) && b.barriers.length === LANES && finite(...b.barriers));
  demand(finite(b.hp, b.max, b.time, b.start, b.end, b.next, b.freezeUntil, b.energy, b.spawned, b.kills, b.serial));
  // A wall at zero is refused: a stored breach is one that still stands.
  demand(b.hp > 0 && b.hp <= b.max && b.energy >= 0 && b.energy <= MAX_ENERGY && b.end > b.start);
  demand(isWhole(b.wave, 0, WAVES) && isWhole(b.cleared, 0, b.wave));
  demand(isList(b.effects, MAX_EFFECTS));
  for (const e of b.effects) demand(isRecord(e) && isWhole(e.lane, 0, LANES - 1) && finite(e.at, e.y, e.amount));
  demand(isList(b.schedule, MAX_SCHEDULE) && b.schedule.every(isArrival));
  demand(isList(b.enemies, MAX_ENEMIES) && b.enemies.every(isArrival));
  for (const e of b.enemies) {
    // Before the first wave the range from 1 to 0 is empty, so no enemy may exist yet. Progress
    // stays below 1, which is the wall.
    demand(isWhole(e.wave, 1, b.wave) && isWhole(e.id, 1, b.serial) && finite(e.y) && e.y >= 0 && e.y < 1);
  }
}

/**
 * Serves both enemies still scheduled and those on the field, which are stored with these same
 * fields.
 */
function isArrival(e: BreachArrival): boolean {
  return (
    isRecord(e) &&
    isWhole(e.lane, 0, LANES - 1) &&
    isWhole(e.kind, 0, 2 * REGIONS - 1) &&
    typeof e.boss === 'boolean' &&
    finite(e.hp, e.max, e.speed, e.at) &&
    e.hp > 0 &&
    e.hp <= e.max &&
    e.speed > 0 &&
    e.speed <= 1
  );
}

function checkDefender(w: World, b: Breach, u: BreachDefender, keys: Set<string>): void {
  // Writes the default into the world itself, so a defender stored without it counts as present
  // from the start.
  u.skipped ??= 0;
  demand(isWhole(u.skipped, 0, WAVES) && isWhole(u.lane, 0, LANES - 1) && typeof u.auto === 'boolean');
  demand(finite(u.eta, u.power, u.ready, u.next, u.damage) && u.damage >= 0 && u.power > 0);
  demand(isList(u.heroes, 5) && u.heroes.length && u.heroes.every((id) => typeof id === 'string'));
  const m = w.marches.find((other) => other.key === u.key && (other.kind === 'breach' || other.kind === 'bastion'));
  // The last condition keeps two defenders from sharing one march.
  demand(m && m.id === u.id && m.tile === b.tile && m.breach === b.id && !keys.has(u.key));
  // Ties the flag to the kind of march: `station` changes both together.
  demand(u.arrived === (m.kind === 'bastion'));
  keys.add(u.key);
}
