/**
 * The assault course: eighteen seconds of steering between hazards. The server replays it from seed and trace, so every
 * operation stands in its agreed order.
 */
import { clamp } from '../../../../shared/arithmetic.ts';
import { draws } from '../../../../shared/random-stream.ts';
import { FULL_BONUS, PERFECT } from '../tables.ts';
import { DASH, POWER_TICKS, powers, TICKS, WORTH } from './tables.ts';

export { POWER_TICKS, powers, TICKS } from './tables.ts';

export interface AssaultItem {
  /** 2i for the gate or flag of pair i, 2i + 1 for its hazard. */
  id: number;
  kind: 'gate' | 'flag' | 'varrow';
  /** Lane centre, 0 to 1 across the course. */
  x: number;
  width: number;
  /** The step at which it reaches the squad. */
  at: number;
  value: number;
}

export interface AssaultRun {
  /** Steps done. */
  tick: number;
  /** The squad, 0.07 to 0.93. */
  x: number;
  /** 0 to 120. */
  score: number;
  /** The siege bonus in percent, 0 to 30. */
  bonus: number;
  /** Gates and flags caught in a row. */
  combo: number;
  items: AssaultItem[];
  branch: string | null;
  /** Steps done when the captain's power was used. */
  activation: number | null;
}

export interface AssaultEvent {
  id: number;
  kind: AssaultItem['kind'];
  /** What the score changed by. */
  points: number;
  ok: boolean;
  /** A hazard that the shield took. */
  protectedHit: boolean;
}

const PAIRS = 12;
const FIRST_AT = 64;
const APART = 42;
const FASTEST = 0.042;
const SCOUT_REACH = 0.04;

export function createRun(seed: number, branch: string | null = null): AssaultRun {
  const draw = draws(seed);
  const items: AssaultItem[] = [];
  let lane = 1;
  for (let i = 0; i < PAIRS; i++) {
    const at = FIRST_AT + APART * i;
    lane = (lane + 1 + draw(2)) % 3;
    items.push({ id: 2 * i, kind: i % 3 === 2 ? 'flag' : 'gate', x: 0.2 + 0.3 * lane, width: 0.26, at, value: WORTH });
    const danger = (lane + 1 + draw(2)) % 3;
    items.push({ id: 2 * i + 1, kind: 'varrow', x: 0.2 + 0.3 * danger, width: 0.25, at, value: -WORTH });
  }
  const known = branch !== null && Object.hasOwn(powers, branch) ? branch : null;
  return { tick: 0, x: 0.5, score: 0, bonus: 0, combo: 0, items, branch: known, activation: null };
}

/** Uses the captain's power; once a run. */
export function activate(run: AssaultRun): boolean {
  if (!run.branch || run.activation !== null || run.tick >= TICKS) return false;
  run.activation = run.tick;
  return true;
}

/** Steps of power left. */
export const powerLeft = (run: AssaultRun): number =>
  run.activation === null ? 0 : Math.max(0, run.activation + POWER_TICKS - run.tick);

/** How far from its centre an item is touched. */
export const reach = (item: AssaultItem, active: string | null): number =>
  item.width / 2 + (active === 'scout' && item.kind !== 'varrow' ? SCOUT_REACH : 0);

/** What touching an item is worth. */
export function value(item: AssaultItem, active: string | null): number {
  if (item.kind === 'varrow') return active === 'guard' ? 0 : item.value;
  return item.value + (active === 'assault' ? DASH : 0);
}

/** One step towards the aim. */
export function step(run: AssaultRun, x: number): AssaultEvent[] {
  if (run.tick >= TICKS) return [];
  const target = Math.round(clamp(x, 0, 1) * 1000) / 1000;
  run.x = clamp(run.x + clamp(target - run.x, -FASTEST, FASTEST), 0.07, 0.93);
  const active = powerLeft(run) > 0 ? run.branch : null;
  run.tick++;
  const events: AssaultEvent[] = [];
  for (const item of run.items) {
    if (item.at !== run.tick) continue;
    const hazard = item.kind === 'varrow';
    if (Math.abs(run.x - item.x) > reach(item, active)) {
      if (!hazard) run.combo = 0;
      continue;
    }
    const before = run.score;
    const shielded = hazard && active === 'guard';
    run.score = clamp(before + value(item, active), 0, PERFECT.assault);
    if (!shielded) run.combo = hazard ? 0 : run.combo + 1;
    run.bonus = Math.round((FULL_BONUS * run.score) / PERFECT.assault);
    events.push({
      id: item.id,
      kind: item.kind,
      points: run.score - before,
      ok: shielded || !hazard,
      protectedHit: shielded,
    });
  }
  return events;
}

const whole = (n: unknown, most: number): n is number =>
  Number.isInteger(n) && (n as number) >= 0 && (n as number) <= most;

/** Judges a submitted trace; throws the reason when it can't be one of this course. */
export function replay(seed: number, trace: unknown, branch: string | null = null): { score: number; bonus: number } {
  const record = Array.isArray(trace) ? null : (trace as { path?: unknown; activate?: unknown } | null | undefined);
  const path = record ? record.path : trace;
  if (!Array.isArray(path) || path.length !== TICKS) throw new Error('Parcours incomplet.');
  const run = createRun(seed, branch);
  if (record && !(run.branch && whole(record.activate, TICKS - 1) && Object.keys(record).length === 2))
    throw new Error('Activation du capitaine invalide.');
  for (const aim of path) {
    if (!whole(aim, 1000)) throw new Error('Trajectoire invalide.');
    if (record && run.tick === record.activate) activate(run);
    step(run, aim / 1000);
  }
  return { score: run.score, bonus: run.bonus };
}
