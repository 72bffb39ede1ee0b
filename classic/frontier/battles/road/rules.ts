import type { LaneBattle, LaneObject } from '../lane/rules.ts';
import type { PowerKind } from '../powers/tables.ts';
import { MOST_TROOPS } from '../lane/tables.ts';

/** One gate crossed: what it did, and what the other gate of the pair would have done to the same column. */
export interface GateStep {
  /** Battle time of the crossing. */
  at: number;
  /** Where the crossed gate stood, 0 (left) to 1 (right). */
  x: number;
  value: string;
  before: number;
  after: number;
  charged: boolean;
  crate: boolean;
  beacon: boolean;
  /** The other gate's value; absent when it had already left the road. */
  other?: string;
  /** The count that the other gate would have given. */
  alternative?: number;
  otherCrate?: boolean;
  otherBeacon?: boolean;
}

/** What one hero's power did in a battle. */
export interface HeroCasts {
  kind: PowerKind;
  uses: number;
  /** How many of the uses were ordered by the player. */
  manual: number;
  /** Total effect; for fury and haste the highest percentage instead. */
  amount: number;
  /** Total side effect: troops from shields, barrier from heals. */
  extra: number;
}

export type LossCause = 'column' | 'hazard' | 'boss';

/** The story of one lane battle, kept for its report. */
export interface RoadLog {
  /** The last twelve gates crossed, oldest first. */
  gates: GateStep[];
  heroes: Record<string, HeroCasts>;
  /** Damage dealt by every source; once a hunt is over, what the titan lost. */
  damage: number;
  /** Losses taken by the barrier. */
  blocked: number;
  loss: Record<LossCause, number>;
  bursts: number;
}

export const MOST_GATES = 12;

/** The column's size after a gate. Preview, crossing and debrief all ask here, so they agree. */
export function through(count: number, value: string, bonus = 0): number {
  const number = Number(value.slice(1));
  const sign = value[0];
  const raw =
    sign === '×' ? count * number : sign === '÷' ? count / number : sign === '−' ? count - number : count + number;
  const base = Math.max(1, Math.min(MOST_TROOPS, Math.floor(raw)));
  return Math.min(MOST_TROOPS, base + Math.round(Math.max(0, base - count) * bonus));
}

/** The battle's log, created at the first event worth keeping. */
export function log(b: LaneBattle): RoadLog {
  b.roadLog ??= {
    gates: [],
    heroes: {},
    damage: 0,
    blocked: 0,
    loss: { column: 0, hazard: 0, boss: 0 },
    bursts: 0,
  };
  return b.roadLog;
}

/** Leads the column through a gate. Runs while the pair still stands on the road. */
export function cross(b: LaneBattle, gate: LaneObject, bonus: number): void {
  const before = b.count;
  b.count = through(before, gate.value, bonus);
  const step: GateStep = {
    at: b.t,
    x: gate.x,
    value: gate.value,
    before,
    after: b.count,
    charged: gate.charged === true,
    crate: gate.crate === true,
    beacon: gate.beacon === true,
  };
  const other = b.objects.find((o) => o !== gate && o.kind === 'gate' && o.at === gate.at);
  if (other) {
    step.other = other.value;
    step.alternative = through(before, other.value, bonus);
    step.otherCrate = other.crate === true;
    step.otherBeacon = other.beacon === true;
  }
  const { gates } = log(b);
  gates.push(step);
  if (gates.length > MOST_GATES) gates.shift();
}

/** Books one cast. Buffs keep their best percentage, since percentages do not add up. */
export function skill(
  b: LaneBattle,
  hero: string,
  kind: PowerKind,
  amount: number,
  extra: number,
  manual: boolean,
): void {
  const { heroes } = log(b);
  const casts = (heroes[hero] ??= { kind, uses: 0, manual: 0, amount: 0, extra: 0 });
  casts.uses += 1;
  if (manual) casts.manual += 1;
  if (kind === 'fury' || kind === 'haste') casts.amount = Math.max(casts.amount, amount);
  else casts.amount += amount;
  casts.extra += extra;
}
