import { rollWhole } from '../chance.ts';
import { MINUTE } from '../clock.ts';
import { schedule } from '../moments.ts';
import { read } from '../record.ts';
import type { Scene } from '../subject.ts';
import { isPrize } from './lands.ts';

/** Simulated commanders who may answer one call, and a call to a prize. */
const MOST = 3;
export const MOST_FOR_PRIZE = 10;

/** Lets an alliance's simulated commanders hear of a rally, or of an army that marches on their land. */
export function call({ world, time }: Scene, kind: 'rallyCall' | 'alarm', target: number): void {
  const forPrize = kind === 'rallyCall' && isPrize(world, read(world, 'rallies', target).sector);
  const answers = forPrize ? MOST_FOR_PRIZE : 1 + rollWhole(world, MOST);
  for (let i = 0; i < answers; i++) schedule(world, time + 15_000 + rollWhole(world, 2 * MINUTE), kind, target);
}
