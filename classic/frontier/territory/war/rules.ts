import type { FieldServices } from '../../battles/field-services.ts';
import type { Rally } from '../../battles/rally/rules.ts';
import type { Commander, Tile, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { AllianceWar } from './plans.ts';

export type WarPhase = 'prepare' | 'advance' | 'final' | 'legacy';

/** Time before captures and sieges count, and length of the final phase. */
export const WAR_MUSTER = 60;
export const WAR_FINAL = 120;

export function warPhase(war: Pick<AllianceWar, 'start' | 'end' | 'legacy'>, time: number): WarPhase {
  if (war.legacy) return 'legacy';
  if (time < war.start + WAR_MUSTER) return 'prepare';
  return time < war.end - WAR_FINAL ? 'advance' : 'final';
}

/** Play time at which the present phase ends. */
export function phaseEnd(war: Pick<AllianceWar, 'start' | 'end' | 'legacy'>, time: number): number {
  const phase = warPhase(war, time);
  if (phase === 'prepare') return war.start + WAR_MUSTER;
  return phase === 'advance' ? war.end - WAR_FINAL : war.end;
}

export function declareWar(_w: World, _p: Commander, _target: string, _s: EngineServices): boolean {
  return false; // stand-in: alliance wars
}

/** The computer alliances' attempt to declare a war. */
export function rivalWar(_w: World, _s: EngineServices): boolean {
  return false; // stand-in: alliance wars
}

/** A city within reach of both alliances. */
export function contestedCity(_w: World, _a: string, _b: string): number | null {
  return null; // stand-in: alliance wars
}

/** The running war in which the alliance can earn points now. */
export function currentWar(_w: World, _alliance: string | null | undefined): AllianceWar | undefined {
  return undefined; // stand-in: alliance wars
}

/**
 * To be called after every capture, once the tile has its new owner.
 * Answers the war points earned.
 */
export function tarrowenCapture(
  _w: World,
  _p: Commander,
  _tile: Tile,
  _previous: Commander | null | undefined,
  _s: FieldServices,
): number | undefined {
  return undefined; // stand-in: alliance wars
}

/** To be called when a headquarters siege is resolved. */
export function tarrowenSiege(_w: World, _rally: Rally, _target: Commander, _won: boolean, _s: FieldServices): void {
  // stand-in: alliance wars
}
