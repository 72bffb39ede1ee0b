/** Ways through the five games of skill that win or do well, for tests and for whoever plays at random. */
import * as assault from '../../front/world/games/assault/rules.ts';
import * as escort from '../../front/world/games/escort/rules.ts';
import { TICKS } from '../../front/world/games/escort/tables.ts';
import * as hunt from '../../front/world/games/hunt/rules.ts';
import * as rampart from '../../front/world/games/rampart/rules.ts';
import * as titan from '../../front/world/games/titan/rules.ts';

/** A drive from crate to crate. */
export function drive(seed: number): number[] {
  const gates = escort.course(seed);
  return Array.from({ length: TICKS }, (_, t) => (gates.find(({ at }) => at + 3 > t) ?? gates.at(-1)!).crate);
}

/** Leaves every zone in time, and otherwise stands before the nearest foe. */
export function fight(s: hunt.HuntState): number[] {
  const trace: number[] = [];
  let aim = s.x;
  while (!hunt.over(s)) {
    const blow = s.warnings.find((w) => Math.abs((w.end ?? w.x) - aim) <= w.r + 2);
    const at = blow?.end ?? blow?.x ?? 0;
    if (blow) aim = at > 120 ? at - blow.r - 4 : at + blow.r + 4;
    else if (!s.warnings.length) aim = s.foes[0]?.x ?? 120;
    aim = Math.max(0, Math.min(240, aim));
    trace.push(aim);
    hunt.step(s, aim);
  }
  return trace;
}

/** From gate to gate. */
export function charge(seed: number): number[] {
  const gates = assault.createRun(seed).items.filter(({ kind }) => kind !== 'varrow');
  return Array.from({ length: assault.TICKS }, (_, t) => Math.round(1000 * (gates.find(({ at }) => at > t)?.x ?? 0.5)));
}

/** Stops the first crystals, and lets the others through. */
export function hold(seed: number, stopped: number): number[] {
  const waves = rampart.start(seed).waves.slice(0, stopped);
  return Array.from({ length: rampart.LIMIT }, (_, i) => waves.find(({ open }) => open === i + 1)?.lane ?? 0);
}

/** Strikes where the gold is. */
export const raid = (seed: number): number[] => titan.pattern(seed).map(({ gold }) => gold);
