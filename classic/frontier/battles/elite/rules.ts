import type { Commander } from '../../ground/records.ts';
import { credit, type Loot } from '../expedition/progress.ts';
import type { ExpeditionRun } from '../expedition/rules.ts';
import type { LaneBattle, LaneEvent, LaneObject } from '../lane/rules.ts';
import { STAGES } from '../expedition/tables.ts';
import { FALL, PAIR_SECONDS } from '../lane/tables.ts';
import * as powers from '../powers/rules.ts';
import { NAMES, TROPHY_MEDALS } from './tables.ts';

/** Medals of the elite runs, and the trophy beside the headquarters. */
export interface EliteRecord {
  /** Best medals of each of the 60 stages, 0 to 3. */
  medals: number[];
  /** The region whose trophy is shown, or −1. */
  display: number;
}

/** An obstacle that runs down the road between two gate pairs. */
export interface Hazard {
  /** 0 to 2. */
  i: number;
  /** Its look, 0 to 5. */
  kind: number;
  x: number;
  y: number;
  /** The lane where it strikes, and how far to both sides. */
  end: number;
  radius: number;
  /** Seconds to the impact. */
  left: number;
}

/** What a road with charged gates and hazards adds to a run. */
export interface EliteRoad {
  /** Three hazards, wider strips, harsher losses, and no automatic dodging. */
  elite: boolean;
  /** Charged gates crossed, hazards that struck, hazards resolved: 0 to 3 each. */
  charged: number;
  hits: number;
  passed: number;
  obstacle: Hazard | null;
  /** The last event, for the screen. */
  flash: { kind: 'charge' | 'impact' | 'evade'; x: number; at: number } | null;
}

/** Ordinary stages have charged gates from here on, and one hazard from there. */
const FIRST_ROAD = 3;
const FIRST_HAZARD = 6;
const LAST_HAZARD = 2;

const HAZARD_AT = 3.32;
const HAZARD_SECONDS = 2.5;
const MOVING = [1, 2, 5];
/** A gate charges while the squad stands within this distance. */
const CHARGE_REACH = 0.19;

export function fresh(p: Commander): EliteRecord {
  p.elite ??= { medals: Array.from({ length: STAGES }, () => 0), display: -1 };
  return p.elite;
}

export function total(d: EliteRecord, region: number): number {
  let medals = 0;
  for (let i = 10 * region; i < 10 * region + 10; i += 1) medals += d.medals[i]!;
  return medals;
}

export function earned(d: EliteRecord, region: number): boolean {
  return (
    Number.isInteger(region) &&
    region >= 0 &&
    region < NAMES.length &&
    d.medals[10 * region + 9]! > 0 &&
    total(d, region) >= TROPHY_MEDALS
  );
}

/** Shows the trophy of an earned region, or none with −1. */
export function display(p: Commander, region: number): boolean {
  const d = fresh(p);
  if (region !== -1 && !earned(d, region)) return false;
  d.display = region;
  return true;
}

/** Gives a run its road. The first ordinary stages stay without. */
export function configure(b: LaneBattle, elite: boolean): LaneBattle {
  const run = b.expedition!;
  if (!elite && run.stage < FIRST_ROAD) return b;
  run.road = { elite, charged: 0, hits: 0, passed: 0, obstacle: null, flash: null };
  for (const event of b.events) {
    if (event.kind === 'gate') {
      event.charge = 0;
      event.goal = elite ? 1.42 + 0.06 * run.region : 1.05;
      event.upgrade = upgradeOf(event, run.region);
    } else if (elite) {
      event.hp = Math.ceil((event.hp ?? 0) * (event.kind === 'boss' ? 2.15 : 1.8));
      if (event.kind === 'enemy') event.speed = (event.speed ?? FALL) * 1.14;
    }
  }
  return b;
}

function upgradeOf(gate: LaneEvent, region: number): string {
  const value = gate.value ?? '';
  if (value.startsWith('×')) return '×3';
  if (value.startsWith('+')) return `+${2 * Number(value.slice(1))}`;
  return `+${8 + 6 * region}`;
}

/** The hazard in flight at battle time `t`. */
export function obstacle(run: ExpeditionRun, t: number): Hazard | null {
  const { road, stage, region } = run;
  if (!road || (!road.elite && stage < FIRST_HAZARD)) return null;
  const i = Math.floor(t / PAIR_SECONDS);
  const age = t - PAIR_SECONDS * i - HAZARD_AT;
  if (i > LAST_HAZARD || (!road.elite && i !== 1)) return null;
  if (age < 0 || age > HAZARD_SECONDS || road.passed > i) return null;

  const side = (stage + 3 * i) % 2 === 1 ? 1 : -1;
  const kind = region === 5 ? (stage + 2 * i) % 6 : region;
  const flight = road.elite ? 1.84 : 2.18;
  const way = Math.min(1, age / flight);
  let x = 0.5 + 0.24 * side;
  let end = x;
  if (road.elite && (stage + i) % 4 === 0) {
    x = 0.5;
    end = 0.5;
  } else if (MOVING.includes(kind)) {
    x = 0.5 + side * 0.25 * Math.cos(Math.PI * way);
    end = 0.5 - 0.25 * side;
  }
  return {
    i,
    kind,
    x,
    y: 0.04 + 0.78 * way,
    end,
    radius: road.elite ? 0.23 : 0.19,
    left: Math.max(0, flight - age),
  };
}

/** Charges the gates in front of the squad and resolves the hazard that has landed. */
export function roadTick(b: LaneBattle, dt: number): void {
  const run = b.expedition;
  const road = run?.road;
  if (!run || !road) return;
  for (const gate of b.objects) charge(b, road, gate, dt);

  const hazard = obstacle(run, b.t);
  road.obstacle = hazard;
  if (!hazard || hazard.left > 1e-7) return;
  road.passed = hazard.i + 1;
  road.obstacle = null;
  const struck = Math.abs(b.x - hazard.end) < hazard.radius;
  if (struck) {
    road.hits += 1;
    powers.absorb(b, Math.ceil(b.count * (road.elite ? 0.25 : 0.12)), 'hazard');
  }
  road.flash = { kind: struck ? 'impact' : 'evade', x: hazard.end, at: b.t };
}

function charge(b: LaneBattle, road: EliteRoad, gate: LaneObject, dt: number): void {
  if (gate.goal === undefined || gate.charged) return;
  if (Math.abs(gate.x - b.x) > CHARGE_REACH) return;
  gate.charge = Math.min(gate.goal, (gate.charge ?? 0) + dt);
  if (gate.charge < gate.goal) return;
  gate.charged = true;
  gate.value = gate.upgrade!;
  road.flash = { kind: 'charge', x: gate.x, at: b.t };
}

/** Steers away from a hazard about to land; on an elite road the player must. */
export function autopilot(b: LaneBattle): void {
  const road = b.expedition?.road;
  const hazard = road?.obstacle;
  if (!hazard || road.elite || hazard.left >= 0.7) return;
  if (Math.abs(b.aim - hazard.end) < hazard.radius) b.aim = hazard.end >= 0.5 ? 0.2 : 0.8;
}

/** One medal for the victory, one for two charged gates, one for no hazard taken. */
export function medals(run: ExpeditionRun): number {
  return 1 + Number(run.road!.charged >= 2) + Number(run.road!.hits === 0);
}

/** Ends an elite run: better medals pay, and may earn the region's trophy. */
export function settle(p: Commander, b: LaneBattle, won: boolean): Loot {
  const d = fresh(p);
  const run = b.expedition!;
  const { region, stage } = run;
  const old = d.medals[stage - 1]!;
  const before = earned(d, region);
  run.medals = won ? medals(run) : 0;
  if (run.medals <= old) return {};
  d.medals[stage - 1] = run.medals;
  const loot = { cores: (run.medals - old) * (2 + region), tickets: old === 0 ? 1 : 0 };
  if (!before && earned(d, region)) {
    run.trophy = region;
    loot.tickets += 4;
    if (d.display === -1) d.display = region;
  }
  credit(p, loot);
  return loot;
}
