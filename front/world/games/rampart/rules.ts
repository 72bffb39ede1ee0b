/** The rampart: ten crystals run down three lanes, and each is stopped by pressing its lane in front of the gate. */
import { draws } from '../../../../shared/random-stream.ts';
import { FULL_BONUS, PERFECT, SECONDS } from '../tables.ts';

/** Milliseconds a step, and the steps of a run. */
export const MS = 50;
export const LIMIT = (1000 * SECONDS.rampart) / MS;
export const CRYSTALS = PERFECT.rampart;
/** Percent of strength that a stopped crystal adds. */
export const EACH = FULL_BONUS / CRYSTALS;
/** Steps that a wrong press locks the gates. */
const LOCK = 16;
/** Steps from the portal to the gate. */
const APPROACH = 39;

export interface Crystal {
  /** 1 to 3 from the left. */
  lane: number;
  /** Steps at which it comes into view, and the first and last at which it can be stopped. */
  spawn: number;
  open: number;
  end: number;
  status: 'approach' | 'sealed' | 'missed';
}

export interface RampartState {
  tick: number;
  score: number;
  bonus: number;
  /** The first step at which a press counts. */
  ready: number;
  waves: Crystal[];
  feedback: { tick: number; lane: number; kind: 'sealed' | 'wrong' | 'early' | 'missed' } | null;
}

export function start(seed: number): RampartState {
  if (!Number.isSafeInteger(seed)) throw new Error('Défense inconnue.');
  const draw = draws(seed);
  const waves: Crystal[] = [];
  let lane = 1 + draw(3);
  for (let i = 0; i < CRYSTALS; i++) {
    if (i && draw(5)) lane = ((lane + draw(2)) % 3) + 1;
    const end = 53 + 27 * i + draw(4);
    const open = end - (13 - Math.floor(i / 2));
    waves.push({ lane, spawn: open - APPROACH, open, end, status: 'approach' });
  }
  return { tick: 0, score: 0, bonus: 0, ready: 1, waves, feedback: null };
}

/** One step; the input is the pressed lane, or 0. */
export function step(s: RampartState, input: number): RampartState {
  if (s.tick >= LIMIT || !Number.isInteger(input) || input < 0 || input > 3)
    throw new Error('Commande de rempart invalide.');
  const t = ++s.tick;
  const target = s.waves.find(({ status, open, end }) => status === 'approach' && open <= t && t <= end);
  if (input && t >= s.ready) {
    if (target?.lane === input) {
      target.status = 'sealed';
      s.score++;
      s.bonus = EACH * s.score;
      s.feedback = { tick: t, lane: input, kind: 'sealed' };
    } else {
      s.ready = t + LOCK;
      s.feedback = { tick: t, lane: input, kind: target ? 'wrong' : 'early' };
    }
  }
  for (const crystal of s.waves) {
    if (crystal.status !== 'approach' || crystal.end !== t) continue;
    crystal.status = 'missed';
    s.feedback = { tick: t, lane: crystal.lane, kind: 'missed' };
  }
  return s;
}

/** Judges the presses of a whole run. */
export function replay(seed: number, trace: unknown): { score: number; bonus: number } {
  if (!Array.isArray(trace) || trace.length !== LIMIT) throw new Error('Défense incomplète ou trop longue.');
  const s = start(seed);
  for (const input of trace) step(s, input);
  return { score: s.score, bonus: s.bonus };
}
