import type { Commander, SpecialistRoster, World } from '../../engine/records.ts';
import type { CasualtyOutcome } from '../../progression/clinic/rules.ts';
import type { March } from '../march/rules.ts';
import type { Rally, RallySummary } from './rules.ts';

/** The marches stationed as guards at the commander's headquarters, whoever owns them. */
export function guards(w: World, p: Commander): March[] {
  return []; // stand-in: rallies
}

/** Whether p may attack q's headquarters. p's own shield plays no part. */
export function hostile(w: World, p: Commander, q: Commander | null | undefined): boolean {
  return false; // stand-in: rallies
}

export function contingent(w: World, rally: Rally): March[] {
  return []; // stand-in: rallies
}

/** The command strength of a squad; with the defaults, its leadership alone. */
export function commandFactor(team: Commander, count = 1, units = 1): number {
  return 0; // stand-in: rallies
}

/** The siege strength of `count` troops of one army with that roster. */
export function strength(p: Commander, army: number, count: number, roster: SpecialistRoster = {}): number {
  return 0; // stand-in: rallies
}

/** Seconds until the slowest of these columns arrives. */
export function rallyTravel(w: World, units: readonly March[]): number {
  return 0; // stand-in: rallies
}

export function depart(w: World, rally: Rally): void {
  // stand-in: rallies
}

/** Removes a march and brings its troops home. */
export function sendHome(w: World, march: March): void {
  // stand-in: rallies
}

export function disband(w: World, rally: Rally, cancelled = false): void {
  // stand-in: rallies
}

/** Recalls one column of a rally that has not reached its target. */
export function withdraw(w: World, march: March): boolean {
  return false; // stand-in: rallies
}

/** The first siege that stands on the commander's headquarters. */
export function homeSiege(w: World, p: Commander): Rally | undefined {
  return undefined; // stand-in: rallies
}

/** Reports a siege with its losses to one commander, and adds them to its replay record. */
export function siegeReport(
  w: World,
  rally: Rally,
  p: Commander,
  outcome: CasualtyOutcome,
  fr: string,
  en: string,
): void {
  // stand-in: rallies
}

/** The public form of a rally, less its `impact`. */
export function rallySummary(w: World, rally: Rally): RallySummary {
  const { combat: _combat, ...fields } = rally;
  return { ...fields, power: 0, members: [] }; // stand-in: rallies
}
