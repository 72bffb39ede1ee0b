/** The convoy escort: steering between crates and roadblocks. Whole numbers only. */
import { draws } from '../../../../shared/random-stream.ts';
import { CRATES, CRATES_A_GOLD, LIVES, MIN_CRATES, TICKS } from './tables.ts';

export const WIDTH = 200;
export const MIDDLE = 100;
/** Lane centres on the road. */
const LANES = [24, MIDDLE, 176];
/** Contact is possible this many steps before and after a gate. */
const NEAR = 3;

export interface EscortGate {
  /** The step at which it reaches the vehicle. */
  at: number;
  crate: number;
  blocks: number[];
}

export interface EscortState {
  tick: number;
  /** 0 to 200. */
  x: number;
  life: number;
  crates: number;
  /** A bit a gate: its roadblock cost a life, its crate was taken. */
  hits: number;
  taken: number;
  last: { tick: number; hit: boolean } | null;
}

export function course(seed: number): EscortGate[] {
  const draw = draws(seed);
  const offset = draw(3);
  return Array.from({ length: CRATES }, (_, i) => {
    const danger = i < 3 ? 1 : (i + offset) % 3;
    const safe = (danger + 1 + draw(2)) % 3;
    const blocked = i >= 4 && i % 3 ? [danger, 3 - danger - safe] : [danger];
    return { at: 46 + 38 * i, crate: LANES[safe]!, blocks: blocked.map((lane) => LANES[lane]!) };
  });
}

export const initial = (): EscortState => ({
  tick: 0,
  x: MIDDLE,
  life: LIVES,
  crates: 0,
  hits: 0,
  taken: 0,
  last: null,
});

export const over = (s: EscortState): boolean => s.life === 0 || s.tick === TICKS;

export const won = (s: EscortState): boolean => s.tick === TICKS && s.life > 0 && s.crates >= MIN_CRATES;

export const premium = (s: EscortState): number =>
  won(s) ? Math.floor(s.crates / CRATES_A_GOLD) + Number(s.life === LIVES) : 0;

export function step(s: EscortState, gates: EscortGate[], target: number): EscortState {
  if (over(s) || !Number.isInteger(target) || target < 0 || target > WIDTH)
    throw new Error('Commande de conduite invalide.');
  s.tick++;
  s.x += Math.max(-8, Math.min(8, target - s.x));
  gates.forEach((gate, i) => {
    if (Math.abs(gate.at - s.tick) > NEAR) return;
    const bit = 1 << i;
    if (!(s.hits & bit) && gate.blocks.some((block) => Math.abs(block - s.x) <= 30)) {
      s.life--;
      s.hits |= bit;
      s.last = { tick: s.tick, hit: true };
    }
    if (!(s.taken & bit) && Math.abs(gate.crate - s.x) <= 32) {
      s.crates++;
      s.taken |= bit;
      s.last = { tick: s.tick, hit: false };
    }
  });
  return s;
}

/** Judges a submitted drive; it must end exactly where the drive ended. */
export function verify(seed: number, trace: unknown): EscortState {
  if (!Array.isArray(trace) || !trace.length || trace.length > TICKS) throw new Error('Trajet invalide.');
  const s = initial();
  const gates = course(seed);
  for (const target of trace) step(s, gates, target);
  if (!over(s)) throw new Error('Trajet incomplet.');
  return s;
}
