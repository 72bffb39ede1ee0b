import { INFIRMARY, KIT_GAINS, TURBO } from '../trail/tables.ts';
import { isFoe } from '../../ground/lane-combat.ts';
import type { World } from '../../ground/records.ts';
import { type Captain, factor } from '../../events/laurels/rules.ts';
import type { CasualtyOutcome } from '../../progression/clinic/rules.ts';
import type { SpecialistRoster } from '../../progression/specialists/rules.ts';
import type { PairCast, UnitPlan } from '../../progression/prestige/rules.ts';
import type { SpecialistUnit, VeteranCast } from '../../progression/veterans/rules.ts';
import type { RelaySignal } from '../../missions/journeys/rules.ts';
import type { BattleDrone } from '../../progression/drone/rules.ts';
import { drops, type ExpeditionRun, motion, rate } from '../expedition/rules.ts';
import { absorb, autoCast, haste, type LaneCast, type LaneImpact, type PowersView } from '../powers/rules.ts';
import { cross, type GateStep, type RoadLog } from '../road/rules.ts';
import { huntMotion, type HuntRecord } from '../titan/rules.ts';
import { lvl, protection, squadFor } from '../../numbers/armies.ts';
import { player } from '../../ground/lookups.ts';
import { heroSkill } from '../../progression/hero-mastery/rules.ts';
import * as prestige from '../../progression/prestige/rules.ts';
import * as veterans from '../../progression/veterans/rules.ts';
import { collect } from '../trail/rules.ts';
import * as drone from '../../progression/drone/rules.ts';
import { roadTick } from '../elite/rules.ts';
import { finish } from './finish.ts';
import { hit } from './hit.ts';
import { gateBonus, lanePower, spawn, squadPower, type SquadPower, type Team } from './power.ts';
import { autopilot } from './steering.ts';
import { CONTACT, FALL, GUARDIAN_FALL, HEAL_SECONDS, HEAVY_POWER, MOST_TROOPS, SLIDE } from './tables.ts';

type LaneObjectKind = 'gate' | 'enemy' | 'boss';

/** What gates and columns of the solo fronts carry beside the common fields. */
interface RoadTraits {
  /** The lane a column swings around; with `at` it names the column. */
  origin?: number;
  /** Fall per second; 0.26 when absent. */
  speed?: number;
  /** Swing speed of a column that changes lanes. */
  weave?: number;
  /** The column changes lanes. */
  veer?: boolean;
  /** The stronger gate of its pair. */
  rich?: boolean;
  /** Crossing it brings a rescue crew home. */
  beacon?: boolean;
  /** Crossing it takes a crate of the breakthrough run. */
  crate?: boolean;
  /** Seconds that the squad stood in front of the gate, the seconds needed, and the value they earn. */
  charge?: number;
  goal?: number;
  upgrade?: string;
  charged?: boolean;
}

/** An object that is still to come, in ascending order of `at`. */
export interface LaneEvent extends RoadTraits {
  /** Battle time at which it appears. */
  at: number;
  kind: LaneObjectKind;
  x: number;
  /** A gate's sign and number. */
  value?: string;
  /** Strength of a column or guardian. */
  hp?: number;
}

/** A gate, enemy column or guardian on the road. */
export interface LaneObject extends RoadTraits {
  at: number;
  kind: LaneObjectKind;
  /** 0 (left) to 1 (right). */
  x: number;
  /** 0.02 where it appears, 0.82 at the contact line. */
  y: number;
  /** A gate's sign and number, else empty. */
  value: string;
  hp: number;
  maxHp: number;
}

/** A real-time battle of one army on its own road. Times are battle time unless said otherwise. */
export interface LaneBattle {
  /** The commander. */
  id: string;
  /** Commander id, "#" and the army. */
  key: string;
  /** Play time at which the march was ordered that brought it; absent from runs, which are fought from home. */
  ordered?: number;
  army: number;
  /** The commander's own troops engaged; these are what comes home. */
  regular: number;
  /** The specialists among them; casualties leave it in place. */
  roster: SpecialistRoster;
  /** The autopilot steers from here on. */
  manualUntil: number;
  /** The contested sector; the home sector for the solo fronts. */
  tile: number;
  /** The column's position across the road, and where it is heading, 0 to 1. */
  x: number;
  aim: number;
  /** Troops in the lane, gate gains and allied support included. */
  count: number;
  /** `regular` at launch, the most that can be lost. */
  initial: number;
  /** Play time from which the squad burst may fire; the only field on the world's clock. */
  burstReady: number;
  burstAt: number | null;
  t: number;
  /** Time limit in seconds. */
  duration: number;
  /** Difficulty. */
  power: number;
  objects: LaneObject[];
  events: LaneEvent[];
  nextShot: number;
  nextHeal: number;
  /** Troops lost on the road so far. */
  loss: number;
  shot: { x: number; y: number; at: number } | null;
  autoPowers: boolean;

  /** From when each hero may cast again. */
  cooldowns?: Record<string, number>;
  /** From when any hero may cast. */
  skillLock?: number;
  /** Shield points that take losses first, 0 to 999. */
  barrier?: number;
  /** Percent, and the end of its effect. */
  fury?: number;
  furyUntil?: number;
  haste?: number;
  hasteUntil?: number;
  cast?: LaneCast;
  impacts?: LaneImpact[];
  /** Useful casts per hero, 1 to 99. */
  journeyCasts?: Record<string, number>;
  signal?: RelaySignal;
  /** When automatic powers look again. */
  nextCastCheck?: number;
  roadLog?: RoadLog;

  /** Computer commanders: next look at the road, the gate pair last judged, and whether they misjudged it. */
  lookAt?: number;
  gateAt?: string;
  misread?: boolean;

  outcome?: CasualtyOutcome;
  captain?: Captain;
  specialists?: SpecialistUnit[];
  veteranCast?: VeteranCast;
  unitPlan?: UnitPlan;
  pairCast?: PairCast;
  drone?: BattleDrone;
  titan?: HuntRecord;
  expedition?: ExpeditionRun;
}

/** A battle as every seat sees it. */
export interface LaneBattleView extends PowersView {
  id: string;
  key: string;
  army: number;
  regular: number;
  tile: number;
  x: number;
  aim: number;
  count: number;
  t: number;
  duration: number;
  power: number;
  objects: LaneObject[];
  shot: LaneBattle['shot'];
  burstReady: number;
  burstAt: number | null;
  manualUntil: number;
  /** The autopilot steers. */
  auto: boolean;
  /** The army's heroes, in their order. */
  heroes: string[];
  /** Specialists as [unit, troops]. */
  corps: [string, number][];
  /** Extra share of a gate's gain, 0 without the hero Sylva. */
  gateBonus: number;
  drone?: BattleDrone;
  /** Prestige level of each branch present at the highest grade. */
  insignia?: number[];
  pairCast?: PairCast;
  specialists?: SpecialistUnit[];
  veteranCast?: VeteranCast;
  captain?: Captain;
  /** The last gate crossed. */
  crossing?: GateStep;
  expedition?: ExpeditionRun;
  titan?: HuntRecord;
}

/** Shots count in full on foes within this distance of the column. */
const AIM = 0.23;
const GUARDIAN_AIM = 0.32;
const SHOT_SECONDS = 0.19;

/** Advances one battle by `dt` seconds; may end it. */
export function fight(w: World, b: LaneBattle, dt: number): void {
  const p = player(w, b.id);
  if (!p) return;
  const team = squadFor(p, b.army);
  if (b.t >= b.manualUntil) autopilot(w, b, team);
  b.t += dt;
  b.x += Math.max(-SLIDE * dt, Math.min(SLIDE * dt, b.aim - b.x));
  spawn(b);
  if (b.expedition) {
    drops(b);
    roadTick(b, dt);
    if (b.count <= 0) return finish(w, b, false);
  }

  act(w, b, team);
  const result = advance(w, b, team, dt);
  if (result !== null) return finish(w, b, result);
  b.objects = b.objects.filter((o) => o.y < CONTACT && (o.kind === 'gate' || o.hp > 0));
  if (b.expedition) b.expedition.stars = rate(b);
  if (b.t >= b.duration) finish(w, b, false);
}

/** Everything the column does by itself, each at its own time. */
function act(w: World, b: LaneBattle, team: Team): void {
  let known: SquadPower | undefined;
  const power = (): number => lanePower(b, team, (known ??= squadPower(b, team)));

  if (b.unitPlan && b.unitPlan.pairs.length > 0 && !b.pairCast) prestige.road(w, b, power(), hit);
  if (b.specialists?.some((unit) => unit.ready <= b.t)) veterans.pulse(w, b, team, power(), hit);
  if (b.drone && b.drone.ready <= b.t) drone.pulse(w, b, team, power(), hit);
  if (b.autoPowers && b.t >= (b.nextCastCheck ?? 0)) {
    autoCast(w, b, team, (hero) => power() * heroSkill(team, hero), hit);
  }
  if (b.t >= b.nextHeal) heal(b, team);
  if (b.t >= b.nextShot) shoot(w, b, team, power);
}

function heal(b: LaneBattle, team: Team): void {
  const heroes = 2 * lvl(team, 'iris') + 3 * lvl(team, 'sol') + 2 * lvl(team, 'patch');
  b.count = Math.min(MOST_TROOPS, b.count + KIT_GAINS.infirmary * kitRank(b, INFIRMARY) + Math.round(heroes));
  b.nextHeal += HEAL_SECONDS;
}

/** Level of a breakthrough kit; 0 outside that run. */
function kitRank(b: LaneBattle, kit: number): number {
  return b.expedition?.trail?.ranks[kit] ?? 0;
}

/** Shoots the nearest foe, one in line with the column first; some heroes let the others feel it too. */
function shoot(w: World, b: LaneBattle, team: Team, power: () => number): void {
  const foes = b.objects.filter(isFoe);
  if (foes.length === 0) return;
  const inLine = (o: LaneObject): boolean => Math.abs(o.x - b.x) <= (o.kind === 'boss' ? GUARDIAN_AIM : AIM);
  const aligned = foes.filter(inLine);
  const target = nearest(aligned.length > 0 ? aligned : foes);
  const damage =
    power() *
    0.24 *
    (aligned.length > 0 ? 1 : Math.min(1, 0.27 + 0.09 * lvl(team, 'sky') + 0.06 * lvl(team, 'nimbus')));
  const { x, y } = target;
  const spread = Math.min(0.8, 0.12 * lvl(team, 'volt') + 0.11 * lvl(team, 'prism'));
  for (const foe of foes) {
    const share = foe !== target ? spread : foe.kind === 'boss' ? siegecraft(team) : 1;
    hit(w, b, foe, Math.max(0, Math.round(damage * share)));
  }
  b.shot = { x, y, at: b.t };
  b.nextShot = b.t + shotInterval(b, team);
}

/** The foe nearest to the column; the later one of two at the same height. */
function nearest(foes: LaneObject[]): LaneObject {
  return foes.reduce((best, o) => (o.y >= best.y ? o : best));
}

/** What heroes add against a guardian. */
function siegecraft(team: Team): number {
  return 1 + 0.17 * lvl(team, 'atlas') + 0.14 * lvl(team, 'titan') + 0.18 * lvl(team, 'cinder');
}

function shotInterval(b: LaneBattle, team: Team): number {
  return Math.max(
    0.05,
    SHOT_SECONDS /
      factor(b, 'scout') /
      haste(b) /
      (1 + (KIT_GAINS.turbo / 100) * kitRank(b, TURBO)) /
      (1 + 0.09 * lvl(team, 'axel') + 0.06 * lvl(team, 'spark')),
  );
}

/** Moves the road; answers how the battle ended, or null while it goes on. */
function advance(w: World, b: LaneBattle, team: Team, dt: number): boolean | null {
  for (const o of b.objects) {
    if (b.titan && o.kind === 'boss') {
      huntMotion(w, b, o);
      if (b.count <= 0) return false;
      continue;
    }
    if (o.kind === 'boss' && o.hp <= 0) return true;
    if (b.expedition) {
      motion(b, o, dt);
      if (b.count <= 0) return false;
    } else {
      fall(b, o, dt);
    }
    if (o.y < CONTACT) continue;
    if (o.kind === 'boss') return false;
    if (o.kind === 'gate') {
      if (b.x < 0.5 === o.x < 0.5) enter(b, team, o);
    } else if (o.hp > 0) {
      collide(b, team, o);
      if (b.count <= 0) return false;
    }
  }
  return null;
}

function fall(b: LaneBattle, o: LaneObject, dt: number): void {
  if (o.kind !== 'boss') {
    o.y += dt * FALL;
    return;
  }
  o.y += dt * GUARDIAN_FALL;
  if (b.power >= HEAVY_POWER) o.x = 0.5 + 0.33 * Math.sin((b.t - o.at) * 1.15);
}

/** Crosses a gate and counts what a run asks for. */
function enter(b: LaneBattle, team: Team, gate: LaneObject): void {
  cross(b, gate, gateBonus(team));
  const run = b.expedition;
  if (!run) return;
  if (gate.crate) collect(run);
  if (gate.charged && run.road) run.road.charged += 1;
  if (gate.rich) run.gates += 1;
  if (gate.beacon) run.beacons += 1;
}

function collide(b: LaneBattle, team: Team, foe: LaneObject): void {
  const shelter = 1 + 0.14 * lvl(team, 'bram');
  absorb(b, Math.min(b.count, Math.ceil((0.36 * foe.hp) / shelter / protection(team))));
}
