/*
 * Walks the live battles of a world and tests the power fields of each against the squad that
 * fights it. The first fault throws and ends the walk. The signal's own check needs the battle's
 * clock, so it runs apart from the plain field tests, which come first. The last cast's names are
 * written only after all tests of that battle have passed.
 */
import type { World } from '../../ground/records.ts';
import type { RelaySignal } from '../../missions/journeys/rules.ts';
import type { LaneBattle } from '../lane/rules.ts';
import { isRecord, isWhole } from '../../../../shared/input-checks.ts';
import { everyone } from '../../ground/lookups.ts';
import * as journeys from '../../missions/journeys/rules.ts';
import { MOST_TROOPS } from '../lane/tables.ts';
import { powerOf, POWERS } from './tables.ts';
import { type LaneCast, type LaneImpact, MOST_IMPACTS } from './rules.ts';

/** Refuses a save whose live battles carry malformed power fields, and renews the names of the last casts. */
export function check(w: World): void {
  const commanders = everyone(w);
  for (const b of w.battles) {
    // An unknown commander, or an army without a formation, yields undefined and is refused like a
    // malformed field.
    const squad = commanders.find((p) => p.id === b.id)?.formations?.[b.army];
    if (!squad || !soundPowers(b, squad)) throw new Error('Invalid Varrow lane');
    if (b.signal) {
      journeys.checkSignal(b.signal, b.t);
      if (!ownSignal(b, b.signal, squad)) throw new Error('Invalid Varrow lane');
    }
    if (b.cast) {
      const { fr, en } = powerOf(b.cast.hero);
      Object.assign(b.cast, { fr, en });
    }
  }
}

function ownSignal(b: LaneBattle, signal: RelaySignal, squad: string[]): boolean {
  return signal.id === b.id && squad.includes(signal.hero);
}

function soundPowers(b: LaneBattle, squad: string[]): boolean {
  const { cooldowns, barrier, impacts, cast: last, journeyCasts } = b;
  return (
    Object.entries(cooldowns ?? {}).every(([hero, at]) => squad.includes(hero) && Number.isFinite(at)) &&
    (barrier === undefined || isWhole(barrier, 0, MOST_TROOPS)) &&
    (impacts === undefined ||
      (Array.isArray(impacts) && impacts.length <= MOST_IMPACTS && impacts.every(soundImpact))) &&
    (last === undefined || last === null || soundCast(last, squad)) &&
    (journeyCasts === undefined ||
      (isRecord(journeyCasts) &&
        Object.entries(journeyCasts).every(([hero, casts]) => squad.includes(hero) && isWhole(casts, 1, 99))))
  );
}

function soundImpact(i: LaneImpact): boolean {
  // The optional chaining turns a null entry into undefined values, which fail the test instead of
  // raising a TypeError. Number.isFinite converts nothing, so a numeric string fails too.
  return [i?.at, i?.x, i?.y, i?.amount].every(Number.isFinite);
}

/**
 * The own-key test must precede powerOf, which would give undefined for an unlisted hero and break
 * on `.kind`.
 */
function soundCast(last: LaneCast, squad: string[]): boolean {
  return (
    squad.includes(last.hero) &&
    Object.hasOwn(POWERS, last.hero) &&
    last.kind === powerOf(last.hero).kind &&
    [last.amount, last.at, last.x, last.y].every(Number.isFinite)
  );
}
