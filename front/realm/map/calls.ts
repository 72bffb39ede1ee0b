import { CAPITAL } from '../../ground/geometry.ts';
import { rollWhole } from '../chance.ts';
import { MINUTE } from '../clock.ts';
import { schedule } from '../moments.ts';
import type { Scene } from '../subject.ts';

/** Simulated commanders who may answer one call, and a call to the world's capital. */
const MOST = 3;
export const MOST_FOR_CAPITAL = 10;

/** Lets an alliance's simulated commanders hear of a rally, or of an army that marches on their land. */
export function call({ world, time }: Scene, kind: 'rallyCall' | 'alarm', target: number): void {
  const forCapital = kind === 'rallyCall' && world.rallies[target]?.sector === CAPITAL;
  const answers = forCapital ? MOST_FOR_CAPITAL : 1 + rollWhole(world, MOST);
  for (let i = 0; i < answers; i++) schedule(world, time + 15_000 + rollWhole(world, 2 * MINUTE), kind, target);
}
