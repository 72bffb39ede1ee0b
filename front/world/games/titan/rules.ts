/** The daily raid: twelve impacts, a lane chosen before each. Shared with the server, which replays the lanes. */
import { lcg32 } from '../../../../shared/random-stream.ts';

export interface TitanWave {
  /** The lane that deals most, and the one that costs a heart; the third deals a little. */
  gold: number;
  red: number;
  ms: number;
}

export const rounds = 12;
export const HEARTS = 3;
/** Life of the boss, and damage from its golden lane and from the third. */
export const LIFE = 100;
export const DAMAGE = { gold: 5, blue: 2 };
export const BEST = DAMAGE.gold * rounds;
/** Gold for a good score, and for everybody who took part once the boss has fallen. */
export const GOOD = { score: 25, gold: 5 };
export const VICTORY = 20;
const LANES = 3;

/** Milliseconds before the impact of wave i; the raid gets faster every four waves. */
export const duration = (i: number): number => 1800 - 300 * Math.floor(i / 4);

/** A whole fight, seconds. */
export const FIGHT = Array.from({ length: rounds }, (_, i) => duration(i)).reduce((sum, ms) => sum + ms) / 1000;

export function pattern(seed: number): TitanWave[] {
  const draw = lcg32(seed);
  // The low bits of the stream repeat soon.
  const bit = (): number => (draw() >>> 20) % 2;
  const waves: TitanWave[] = [];
  for (let i = 0; i < rounds; i++) {
    const gold: number = i ? (waves[i - 1]!.gold + 1 + bit()) % LANES : draw() % LANES;
    waves.push({ gold, red: (gold + 1 + bit()) % LANES, ms: duration(i) });
  }
  return waves;
}

/** Damage dealt from a lane; 0 means a lost heart. */
export function hit(wave: TitanWave, lane: unknown): number {
  if (!Number.isInteger(lane) || (lane as number) < 0 || (lane as number) >= LANES)
    throw new Error('Position de combat invalide.');
  if (lane === wave.gold) return DAMAGE.gold;
  return lane === wave.red ? 0 : DAMAGE.blue;
}

/** Judges the lanes of a fight: all twelve, or fewer when the last one cost the third heart. */
export function replay(seed: number, trace: unknown): { score: number; ms: number; hearts: number } {
  if (!Array.isArray(trace) || trace.length > rounds) throw new Error('Combat invalide.');
  const waves = pattern(seed);
  let [score, ms, hearts] = [0, 0, HEARTS];
  trace.forEach((lane, i) => {
    if (!hearts) throw new Error('Combat déjà terminé.');
    const points = hit(waves[i]!, lane);
    if (!points) hearts--;
    score += points;
    ms += waves[i]!.ms;
  });
  if (hearts && trace.length < rounds) throw new Error('Combat incomplet.');
  return { score, ms, hearts };
}
