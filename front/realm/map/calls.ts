import { rollWhole } from '../chance.ts';
import { MINUTE } from '../clock.ts';
import { schedule } from '../moments.ts';
import type { Scene } from '../subject.ts';

/** Simulated commanders who may answer one call. */
export const MOST_ANSWERS = 3;

/** Lets an alliance's simulated commanders hear of a rally, or of an army that marches on their land. */
export function call({ world, time }: Scene, kind: 'rallyCall' | 'alarm', target: number): void {
  const answers = 1 + rollWhole(world, MOST_ANSWERS);
  for (let i = 0; i < answers; i++) schedule(world, time + 15_000 + rollWhole(world, 2 * MINUTE), kind, target);
}
