import { inTurn } from '../../../../shared/arithmetic.ts';
import { shelter } from '../../ground/lane-combat.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { SpecialistRoster } from '../../progression/specialists/rules.ts';
import type { EliteRoad } from '../elite/rules.ts';
import type { TrailLeg } from '../trail/rules.ts';
import type { LaneBattle, LaneEvent, LaneObject } from '../lane/rules.ts';
import {
  FRONTS,
  GOAL_TEXTS,
  LONGEST_RUN,
  SPECIALTY,
  STAGE_BRANCHES,
  STAGE_NAMES,
  STAGE_TYPES,
  type StageType,
  SWIFT,
} from './tables.ts';
import * as powers from '../powers/rules.ts';
import { CONTACT, FALL, MOST_TROOPS, PAIR_SECONDS, freshBattle } from '../lane/tables.ts';

/** One stage of the solo fronts; everything follows from its number. */
export interface StageRecord {
  /** 1 to 60. */
  stage: number;
  /** The front, 0 to 5. */
  region: number;
  /** The front's final stage. */
  boss: boolean;
  fr: string;
  en: string;
  /** The third star's objective; "trail" on a breakthrough leg. */
  type: StageType | 'trail';
  goalFr: string;
  goalEn: string;
  /** Difficulty. */
  power: number;
  /** The troop branch that fights best here. */
  branch: string;
  /** Headquarters level needed. */
  minimum: number;
  /** Troops needed at the end for the second star. */
  keep: number;
}

/** What turns a lane battle into a run of the solo fronts. Times are battle time. */
export interface ExpeditionRun extends StageRecord {
  /** Starred gates and beacon gates crossed. */
  gates: number;
  beacons: number;
  /** Guardian strikes resolved. */
  strikes: number;
  /** Live rating, 1 to 3; 0 after a defeat. */
  stars: number;
  /** The announced strike: its lane, and the seconds left. */
  warning: { x: number; left: number } | null;
  /** The guardian's shield is up. */
  armored: boolean;
  /** Damage factor of the favoured branch, 1 to 1.35. */
  bonus: number;
  /** The supply crate that is falling. */
  drop?: { i: number; x: number; y: number; kind: number } | null;
  /** The crates caught. */
  picked?: number[];
  pickup?: { kind: number; x: number; at: number };
  /** Times the guardian has regrouped, and until when it does. */
  phase?: number;
  regroup?: number;
  /** Charged gates and hazards. */
  road?: EliteRoad;
  /** Result of an elite run: its medals, and the region whose trophy it earned. */
  medals?: number;
  trophy?: number;
  /** A leg of the breakthrough run. */
  trail?: TrailLeg;
  /** The district that this run rescues. */
  site?: number;
}

const FINAL_POSITION = 9;
const FAST_FALL = 0.32;
const WEAVE = 1.6;
/** Strikes and crates reach this far to both sides. */
const REACH = 0.19;

const FIRST_STRIKE = 2.6;
const STRIKE_EVERY = 2.9;
const WARNING_SECONDS = 1.35;

/** Shares of its strength at which a final guardian stops and regroups. */
const PHASES = [0.66, 0.32];
const REGROUP_SECONDS = 1.1;

const FIRST_CRATE = 3.25;
const CRATE_SECONDS = 2.7;
const CRATE_FALL = 0.32;
const CRATE_BUFF = 35;
const CRATE_BUFF_SECONDS = 4;

export function level(stage: number): StageRecord {
  const position = (stage - 1) % 10;
  const region = Math.floor((stage - 1) / 10);
  const boss = position === FINAL_POSITION;
  const type = STAGE_TYPES[position]!;
  const name = boss ? FRONTS[region]!.guardian : STAGE_NAMES[position]!;
  return {
    stage,
    region,
    boss,
    fr: name.fr,
    en: name.en,
    type,
    goalFr: GOAL_TEXTS[type].fr,
    goalEn: GOAL_TEXTS[type].en,
    power: Math.round((6 + 0.7 * stage) * 1.087 ** (stage - 1) * (boss ? 1.24 : 1)),
    branch: inTurn(STAGE_BRANCHES, stage - 1),
    minimum: Math.max(1, Math.floor((stage - 1) / 3)),
    keep: Math.round(20 * 1.055 ** (stage - 1)),
  };
}

/** Builds the battle of a stage, not yet in the world. The stage number alone decides the road. */
export function frontBattle(
  w: World,
  p: Commander,
  army: number,
  key: string,
  regular: number,
  roster: SpecialistRoster,
  stage: number,
): LaneBattle {
  const front = level(stage);
  return {
    ...freshBattle(w.time),
    id: p.id,
    key,
    army,
    regular,
    roster,
    tile: p.home,
    count: regular,
    initial: regular,
    duration: LONGEST_RUN,
    power: front.power,
    events: roadOf(front),
    expedition: {
      ...front,
      gates: 0,
      beacons: 0,
      strikes: 0,
      stars: 1,
      warning: null,
      armored: false,
      bonus: 1 + ((SPECIALTY / 100) * troopsOf(roster, front.branch)) / regular,
    },
  };
}

function troopsOf(roster: SpecialistRoster, branch: string): number {
  let troops = 0;
  for (const [unit, count] of Object.entries(roster)) if (unit.startsWith(branch)) troops += count;
  return troops;
}

function roadOf(front: StageRecord): LaneEvent[] {
  const { stage, region, boss, power } = front;
  const position = (stage - 1) % 10;
  const columns = 2 + Number(position >= 4 || region >= 2) + Number(boss || region >= 4);
  const events: LaneEvent[] = [];
  for (let pair = 0; pair < 3; pair += 1) {
    const at = PAIR_SECONDS * pair;
    const turn = (7 * stage + 3 * pair + Math.floor(stage / 3) + pair * position) % 5;
    const rich = turn < 2 ? 0.25 : 0.75;
    const poor = 1 - rich;
    events.push({ at, kind: 'gate', x: rich, value: richGate(region, position, pair), rich: true });
    events.push({
      at,
      kind: 'gate',
      x: poor,
      value: poorGate(region, position, pair),
      rich: false,
      ...(front.type === 'rescue' && pair !== 1 && { beacon: true }),
    });
    const lanes = [rich, poor, 0.5, rich];
    for (let k = 0; k < columns; k += 1) {
      events.push({
        at: at + 1.65 + 0.91 * k,
        kind: 'enemy',
        x: lanes[k]!,
        origin: lanes[k],
        hp: Math.ceil(power * (0.9 + 0.33 * pair + 0.1 * k)),
        speed: region === 1 || region === 5 ? FAST_FALL : FALL,
        veer: region === 2 || region === 5,
      });
    }
  }
  events.push({ at: 18, kind: 'boss', x: 0.5, hp: Math.ceil((boss ? 28 : 17) * power) });
  return events;
}

function richGate(region: number, position: number, pair: number): string {
  if (pair === 1 || (pair === 2 && position % 2 === 1)) return '×2';
  return `+${Math.ceil((12 + 4 * pair) * (1 + region))}`;
}

function poorGate(region: number, position: number, pair: number): string {
  if (pair === 1) return `+${5 + region}`;
  if (position < 2) return '−4';
  return pair === 2 ? '÷2' : `+${3 + region}`;
}

/** Moves one object of a run by `dt` seconds; the guardian also strikes. */
export function motion(b: LaneBattle, o: LaneObject, dt: number): void {
  const run = b.expedition!;
  if (o.kind === 'boss') {
    moveGuardian(b, run, o);
    return;
  }
  if (o.veer) {
    const origin = o.origin ?? o.x;
    o.x = 0.5 + (origin - 0.5) * Math.cos((b.t - o.at) * (o.weave ?? WEAVE));
  }
  o.y += dt * (o.speed ?? FALL);
}

/** A guardian stays above the contact line; it never ends a run by arriving. */
function moveGuardian(b: LaneBattle, run: ExpeditionRun, o: LaneObject): void {
  const { region } = run;
  const age = b.t - o.at;
  o.y = Math.min(0.28, 0.03 + 0.19 * age);
  o.x = 0.5 + (0.17 + 0.025 * region) * Math.sin(age * (0.8 + 0.14 * region));
  const shield = age % 4;
  run.armored = (run.regroup ?? 0) > b.t || ((region === 3 || region === 5) && shield >= 1.9 && shield < 3.4);
  if (run.boss || region >= 4) strike(b, run, age);
}

/** The strike hits the lane where the squad stood when it was announced. */
function strike(b: LaneBattle, run: ExpeditionRun, age: number): void {
  const due = FIRST_STRIKE + STRIKE_EVERY * run.strikes;
  if (age < due - WARNING_SECONDS) return;
  run.warning ??= { x: b.x, left: 0 };
  run.warning.left = Math.max(0, due - age);
  if (age < due) return;
  if (Math.abs(b.x - run.warning.x) < REACH) powers.absorb(b, Math.ceil(0.34 * b.count), 'boss');
  run.warning = null;
  run.strikes += 1;
}

/** How much of a hit a final guardian lets through: it stops exactly at each phase, then regroups. */
export function guardianDamage(b: LaneBattle, o: LaneObject, amount: number): number {
  const run = b.expedition!;
  if (o.kind !== 'boss' || !run.boss) return amount;
  if ((run.regroup ?? 0) > b.t) return 0;
  const phase = run.phase ?? 0;
  if (phase >= PHASES.length) return amount;
  const threshold = Math.ceil(o.maxHp * PHASES[phase]!);
  if (o.hp - amount > threshold) return amount;
  run.phase = phase + 1;
  run.regroup = b.t + REGROUP_SECONDS;
  run.armored = true;
  callColumns(b, Math.ceil(b.power * (0.55 + 0.2 * phase)));
  return o.hp - threshold;
}

function callColumns(b: LaneBattle, hp: number): void {
  const at = b.t + 0.1;
  const columns = [0.24, 0.76].map((x): LaneEvent => ({
    at,
    kind: 'enemy',
    x,
    origin: x,
    hp,
    speed: 0.33,
    veer: false,
  }));
  const next = b.events.findIndex((event) => event.at > at);
  b.events.splice(next < 0 ? b.events.length : next, 0, ...columns);
}

/** Lets the two supply crates of a run fall, and hands them over at the contact line. */
export function drops(b: LaneBattle): void {
  const run = b.expedition!;
  run.drop = null;
  for (let i = 0; i < 2; i += 1) {
    const age = b.t - (FIRST_CRATE + PAIR_SECONDS * i);
    if (age < 0 || age > CRATE_SECONDS || run.picked?.includes(i)) continue;
    const x = (run.stage + i) % 2 === 1 ? 0.28 : 0.72;
    const y = 0.03 + CRATE_FALL * age;
    const kind = (run.stage + 2 * i) % 4;
    if (y < CONTACT) {
      run.drop = { i, x, y, kind };
    } else if (Math.abs(b.x - x) < REACH) {
      (run.picked ??= []).push(i);
      run.pickup = { kind, x, at: b.t };
      open(b, kind);
    }
    return;
  }
}

function open(b: LaneBattle, kind: number): void {
  const share = Math.ceil(0.12 * b.count);
  if (kind === 0) boost(b, 'fury');
  else if (kind === 1) shelter(b, share + 2);
  else if (kind === 2) b.count = Math.min(MOST_TROOPS, b.count + share + 3);
  else boost(b, 'haste');
}

/** A crate's buff prolongs a stronger one that still runs, and never weakens it. */
function boost(b: LaneBattle, buff: 'fury' | 'haste'): void {
  const end = b[`${buff}Until`] ?? 0;
  if (b.t >= end || (b[buff] ?? 0) < CRATE_BUFF) b[buff] = CRATE_BUFF;
  b[`${buff}Until`] = Math.max(end, b.t + CRATE_BUFF_SECONDS);
}

/** The stars that a win would earn now, 1 to 3. */
export function rate(b: LaneBattle): number {
  const run = b.expedition!;
  return 1 + Number(b.count >= run.keep) + Number(objectiveMet(b, run));
}

function objectiveMet(b: LaneBattle, run: ExpeditionRun): boolean {
  switch (run.type) {
    case 'gates':
      return run.gates === 3;
    case 'rescue':
      return run.beacons === 2;
    case 'swift':
      return b.t < SWIFT;
    case 'clean':
      return b.loss === 0;
    default:
      return false;
  }
}
