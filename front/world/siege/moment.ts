/** One moment of a past siege, and where everybody stands in it. Any moment follows from the report alone. */
import { clamp } from '../../../shared/arithmetic.ts';
import type { SiegeOrder, SiegeRound, SiegeSide, WorldBattleReport } from '../../snapshot.ts';

export const WIDTH = 640;

export interface Moment {
  report: WorldBattleReport;
  /** 0 is the start, then 1 to 3. */
  round: number;
  /** Of the round, 0 to 1. */
  phase: number;
  /** The round's last still. */
  settled: boolean;
}

type Hero = SiegeSide['heroes'][number];
export type Side = 0 | 1;
export const SIDES: readonly Side[] = [0, 1];

export interface StageFigure {
  /** Feet. */
  x: number;
  y: number;
  size: number;
  side: Side;
  cell: number;
  /** Height above the ground. */
  bob: number;
  /** The castle of a land without a garrison. */
  fort: boolean;
  hero: Hero | null;
  lean: number;
  /** It runs and leaves dust behind, or holds a shield before itself. */
  runs: boolean;
  shield: boolean;
}

export const ramp = (x: number, a: number, b: number): number => clamp((x - a) / (b - a), 0, 1);
export const ease = (s: number): number => s * s * (3 - 2 * s);
export const mix = (a: number, b: number, s: number): number => a + (b - a) * s;

/** What the lines do in a round: run, clash, fall back; 0 at the start. */
export const timeOf = ({ round, phase }: Moment): number => (round ? phase : 0);
/** The start shows the lines of the first round. */
export const roundOf = ({ report, round }: Moment): SiegeRound => report.rounds[Math.max(1, round) - 1]!;
export const isFinal = ({ round, settled }: Moment): boolean => round === 3 && settled;
/** How far the last round has come. */
export const endOf = (m: Moment): number => (isFinal(m) ? 1 : m.round === 3 ? m.phase : 0);
export const loserOf = ({ won }: WorldBattleReport): Side => (won ? 1 : 0);

/** The detachments of a side in a round, and with their heroes. */
const listOf = (m: Moment, side: Side): SiegeRound['attack'] => (side ? roundOf(m).defense : roundOf(m).attack);
const teamsOf = ({ report }: Moment, side: Side): SiegeSide[] => (side ? report.guards : report.attack);
export const unguarded = (m: Moment): boolean => !roundOf(m).defense.length;
export const bonusOf = (m: Moment, side: Side): number => listOf(m, side).reduce((sum, { bonus }) => sum + bonus, 0);

/** The hero whose power did most in the round. */
export function leadOf(m: Moment, side: Side): Hero | null {
  let best = -1;
  let lead: Hero | null = null;
  listOf(m, side).forEach(({ skill }, i) => {
    if (!skill || skill.points <= best) return;
    best = skill.points;
    lead = teamsOf(m, side)[i]?.heroes[skill.slot] ?? null;
  });
  return lead;
}

/** The order that most of a side's power follows. */
export function mainOrder(units: SiegeRound['attack']): SiegeOrder | null {
  const power = new Map<SiegeOrder, number>();
  for (const unit of units) power.set(unit.order, (power.get(unit.order) ?? 0) + unit.power);
  return [...power].sort((a, b) => b[1] - a[1])[0]?.[0] ?? null;
}

/** The share of its endurance that the defence has lost; reports of old tell only who won. */
export function worn(m: Moment): number {
  const { report, round, settled } = m;
  if (!round) return 0;
  const { endurance, rounds, won } = report;
  const after = (n: number): number => {
    const hp = rounds[n - 1]?.hp[1];
    if (endurance && hp !== undefined) return 1 - Math.max(0, hp) / endurance;
    return ((won ? 1 : 0.3) * n) / 3;
  };
  const before = round > 1 ? after(round - 1) : 0;
  return mix(before, after(round), settled ? 1 : ramp(m.phase, 0.48, 0.62));
}

// The lines ----------------------------------------------------------------------------------------------------------

/** How far each order lets its troops run. */
const REACH: Record<SiegeOrder, number> = { guard: 37, rush: 92, flank: 74, balance: 65 };
const TROOPS = [
  [0, 8, 2, 0, 4],
  [1, 6, 7, 1, 5],
] as const;
/** From the side's edge to each figure; who stands in front has a place of its own. */
const PLACES = [65, 141, 204, 84, 140] as const;
const MOST = PLACES.length;
const FORT_AT = 132;
const FRONT_AT = 204;

/** A side's figures, the one in front last; a land without a garrison has its castle. */
export function line(m: Moment, side: Side): StageFigure[] {
  const units = listOf(m, side);
  const sign = side ? -1 : 1;
  const still = { side, bob: 0, lean: 0, runs: false, shield: false, hero: null };
  if (!units.length) return [{ ...still, fort: true, x: side ? WIDTH - FORT_AT : FORT_AT, y: 304, size: 193, cell: 0 }];

  const { report, round, settled } = m;
  const t = timeOf(m);
  const push = ease(ramp(t, 0, 0.47)) * (1 - 0.85 * ease(ramp(t, 0.68, 1)));
  const stride = !round ? 0 : isFinal(m) ? 0.15 : settled ? 0.57 : push;
  const retreat = round === 3 && side === loserOf(report) ? 32 * ease(ramp(t, 0.76, 1)) : 0;
  const recoil = round && !settled ? 18 * ramp(t, 0.48, 0.53) * (1 - ramp(t, 0.53, 0.66)) : 0;
  const soldiers = units.reduce((sum, { count }) => sum + count, 0);
  const count = clamp(soldiers, 1, MOST);
  const first = Math.min(2, count - 1);

  const figures = Array.from({ length: count }, (_, i): StageFigure => {
    const { order } = units[i % units.length]!;
    const front = i === first;
    const hero = front ? leadOf(m, side) : null;
    const run = stride * (hero ? 0.74 : 1) * REACH[order];
    const fan = order === 'flank' ? 34 * Math.sin(2 * i) * stride : 0;
    return {
      side,
      fort: false,
      hero,
      x: (side ? WIDTH : 0) + sign * ((front ? FRONT_AT : PLACES[i]!) + run - retreat - recoil),
      y: (front ? 286 : 186 + 32 * i) + fan,
      size: hero ? 176 : front ? 150 : 104 + 6 * i,
      cell: TROOPS[side][i]!,
      bob: settled ? 0 : Math.abs(Math.sin(29 * t + i)) * 9 * push,
      lean: 0.08 * stride,
      runs: stride > 0.15,
      shield: stride > 0.15 && order === 'guard',
    };
  });
  return [...figures.toSpliced(first, 1), figures[first]!];
}
