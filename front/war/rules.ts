/** Who wins the objectives of a Saturday round. Whole numbers only, so that a tie is a tie on every machine. */

import type { WarState, WarWorld } from '../snapshot.ts';
import { ENTRY, SUNDAY } from './tables.ts';

type Effort = Pick<WarWorld, 'base' | 'effort'>;

/** What a tally reads of a war week, seen from one's own world; also last week's. */
export interface Rounds extends Pick<WarState, 'role' | 'entry'> {
  self: Effort;
  enemy: Effort;
}

interface RoundTally {
  /** Own points, then the rival's. */
  points: [number, number];
  /** For each objective 1 for the own world, -1 for the rival, 0 for a tie. */
  signs: number[];
}

export interface ImpactForecast {
  power: number;
  current: RoundTally;
  after: RoundTally;
  /** The fewest soldiers that take the lead; 0 when no number does. */
  threshold: number;
}

export const OBJECTIVES = 4;
export const INVADER = 'Invasion';

/** Both worlds' power on effort entry i as it counts: weighed by headcount, the invader's stronger at its entry. */
export function weigh(a: Effort, b: Effort, i: number, invades: boolean, entry: number[], extra = 0): [number, number] {
  const boosted = entry[Math.floor(i / OBJECTIVES)] === i % OBJECTIVES;
  const own = ((a.effort[i] ?? 0) + extra) * b.base * (boosted && invades ? (100 + ENTRY) / 10 : 10);
  const rival = (b.effort[i] ?? 0) * a.base * (boosted && !invades ? (100 + ENTRY) / 10 : 10);
  return [own, rival];
}

/** Above 0 when world a leads on effort entry i. */
export function advantage(...sides: Parameters<typeof weigh>): number {
  const [own, rival] = weigh(...sides);
  return own - rival;
}

/** The points of a round, with some power added on one objective. */
export function roundScore(w: Rounds, slot: number, choice = -1, power = 0): RoundTally {
  const tally: RoundTally = { points: [0, 0], signs: [] };
  for (let i = 0; i < OBJECTIVES; i++) {
    const extra = i === choice ? power : 0;
    const lead = advantage(w.self, w.enemy, OBJECTIVES * slot + i, w.role === INVADER, w.entry, extra);
    const sign = lead > 0 ? 1 : lead < 0 ? -1 : 0;
    if (sign) tally.points[sign > 0 ? 0 : 1] += i + 1;
    tally.signs.push(sign);
  }
  return tally;
}

/**
 * Who has won the week: 1 the own world, -1 the rival, 0 nobody, since it isn't over or nobody fought. A tie goes to the
 * invader, in a week under the first rules to the defence.
 */
export function verdict({ day, self, enemy, role, draw }: WarState): number {
  const fought = [...self.effort, ...enemy.effort].some((power) => power > 0);
  if (day < SUNDAY || !fought) return 0;
  if (self.battle !== enemy.battle) return self.battle > enemy.battle ? 1 : -1;
  return (role === INVADER) === !draw.legacy ? 1 : -1;
}

/** What n soldiers on an objective would change now; nothing when they can't be sent there. */
export function forecast(
  w: Rounds & Pick<WarState, 'window' | 'powers'>,
  choice: number,
  n: number,
): ImpactForecast | null {
  const power = Number.isInteger(n) ? w.powers[n - 1] : 0;
  if (!power || !Number.isInteger(choice) || choice < 0 || choice >= OBJECTIVES) return null;
  return {
    power,
    current: roundScore(w, w.window),
    after: roundScore(w, w.window, choice, power),
    threshold: 1 + w.powers.findIndex((extra) => roundScore(w, w.window, choice, extra).signs[choice]! > 0),
  };
}
