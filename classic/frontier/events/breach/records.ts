import type { BreachPower } from './tables.ts';

export interface BreachDefender {
  id: string;
  /** Key of its march. */
  key: string;
  army: number;
  name: string;
  color: string;
  heroes: string[];
  bot: boolean;
  /** Strength of one shot, at least 4. */
  power: number;
  lane: number;
  /** False while it marches. */
  arrived: boolean;
  /** Waves that passed before it came; only later ones are paid. */
  skipped: number;
  /** End of its march. */
  eta: number;
  /** True: follows the enemy nearest the wall; false: holds its lane. */
  auto: boolean;
  /** Play times of the next shot, and from which it may use a power. */
  next: number;
  ready: number;
  damage: number;
  shot: { at: number; lane: number; y: number } | null;
}

/** An enemy of the wave that has yet to come out of the portal. */
export interface BreachArrival {
  at: number;
  /** 0..11: look and region; a guardian has its region, 0..5. */
  kind: number;
  boss: boolean;
  lane: number;
  hp: number;
  max: number;
  /** Lane lengths a second. */
  speed: number;
}

export interface BreachEnemy extends BreachArrival {
  id: number;
  /** From the portal (0) to the wall (1). */
  y: number;
  wave: number;
}

export type BreachEffectKind = 'hit' | 'kill' | 'leak' | BreachPower;

export interface BreachEffect {
  at: number;
  kind: BreachEffectKind;
  lane: number;
  y: number;
  amount: number;
}

/** A breach at one headquarters, defended by its alliance. */
export interface Breach {
  id: string;
  host: string;
  /** The host's alliance at the start. */
  alliance: string | null;
  tile: number;
  /** Difficulty 1..3. */
  tier: number;
  /** Play time of the last tick, of the start and of the end. */
  time: number;
  start: number;
  end: number;
  /** Waves opened, waves fully defeated, and the opening time of the next. */
  wave: number;
  cleared: number;
  next: number;
  /** Enemies that came out of the portal. */
  spawned: number;
  /** Shared by all defenders, 0..100. */
  energy: number;
  /** The wall. */
  hp: number;
  max: number;
  freezeUntil: number;
  /** Barrier points of each lane. */
  barriers: number[];
  /** In joining order, the host first. */
  units: BreachDefender[];
  enemies: BreachEnemy[];
  /** Oldest first. */
  effects: BreachEffect[];
  /** Enemies of the open wave still behind the portal; never leaves the host. */
  schedule: BreachArrival[];
  kills: number;
  /** Last enemy id given. */
  serial: number;
}

export interface DefenseResult {
  at: number;
  won: boolean;
  tier: number;
  /** Waves paid. */
  completed: number;
  skipped: number;
  damage: number;
  kills: number;
  loot: { food?: number; metal?: number; cores?: number; tickets?: number };
  /** First full win of the difficulty. */
  first: boolean;
}

export interface DefenseRecord {
  /** Most waves completed in one run, by difficulty. */
  best: number[];
  /** Play time from which the commander may open a breach. */
  ready: number;
  /** Newest first. */
  history: DefenseResult[];
}

export interface BreachMarker {
  id: string;
  tile: number;
  host: string;
  wave: number;
  tier: number;
  hp: number;
  max: number;
  /** Defenders. */
  count: number;
}

export interface BreachView {
  record: DefenseRecord;
  live?: Omit<Breach, 'schedule'>;
}
