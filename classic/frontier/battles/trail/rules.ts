import {
  CRATES_FOR,
  ELITE_LEG,
  ESCORT,
  GARAGE_LEVELS,
  GUARDIAN_CRATES,
  GUARDIAN_EVERY,
  INDUCTION,
  INFIRMARY,
  KIT_GAINS,
  kits,
  MOST_POWER,
  PLATING,
  REACTOR,
  TURBO,
} from './tables.ts';
import type { Order } from '../../engine/commands.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { type ExpeditionRun, frontBattle } from '../expedition/rules.ts';
import type { LaneBattle, LaneEvent } from '../lane/rules.ts';
import type { FieldServices } from '../field-services.ts';
import { credit, type Loot } from '../expedition/progress.ts';
import { isWhole } from '../../../../shared/input-checks.ts';
import { keyOf } from '../../numbers/armies.ts';
import * as sorties from '../../progression/sorties/rules.ts';
import * as elite from '../elite/rules.ts';
import { SEASON_SECONDS_NEEDED } from '../expedition/tables.ts';
import { MOST_TROOPS, PAIR_SECONDS } from '../lane/tables.ts';

/** What a cargo is worth once it is home. */
export interface CargoValue {
  crates: number;
  scrap: number;
  cores: number;
  tickets: number;
}

/** An open run between home and the next leg. */
interface TrailRun {
  /** Legs cleared, crates on board, and how often each kit was chosen. */
  legs: number;
  cargo: number;
  boost: number[];
}

/** A commander's breakthrough: its open run, and what stays from all runs. */
export interface TrailRecord {
  /** Rises with every accepted command and every leg that ends; a command must name it. */
  revision: number;
  /** Most legs ever cleared in one run. */
  best: number;
  /** The season of `record`, the most legs cleared in it. */
  season: number;
  record: number;
  /** Parts for the garage, and the lasting level of each kit, 0 to 12. */
  scrap: number;
  garage: number[];
  run: TrailRun | null;
  /** The last cargo brought home. */
  last: (CargoValue & { legs: number; loss: boolean }) | null;
}

/** What makes an expedition run a leg of the breakthrough. */
export interface TrailLeg {
  leg: number;
  /** The kit chosen for it. */
  index: number;
  /** Crates taken on the road, 0 to 3. */
  boxes: number;
  /** Level of each kit on this leg. */
  ranks: number[];
}

interface TrailRoute {
  leg: number;
  stage: number;
  region: number;
  boss: boolean;
  power: number;
}

const zeros = (): number[] => kits.map(() => 0);

export function fresh(): TrailRecord {
  return {
    revision: 0,
    best: 0,
    season: 0,
    record: 0,
    scrap: 0,
    garage: zeros(),
    run: null,
    last: null,
  };
}

/** Parts for the next garage level. */
export function cost(garageLevel: number): number | null {
  return garageLevel >= GARAGE_LEVELS ? null : 4 + 2 * garageLevel + garageLevel ** 2;
}

export function preview(cargo: number, loss = false): CargoValue {
  const crates = loss ? Math.floor(cargo / 2) : cargo;
  return {
    crates,
    scrap: crates,
    cores: Math.floor(crates / CRATES_FOR.core),
    tickets: Math.floor(crates / CRATES_FOR.ticket),
  };
}

/** The three kits offered for the next leg. */
export function choices(w: Pick<World, 'season'>, d: TrailRecord): number[] {
  const legs = d.run?.legs ?? 0;
  const first = (w.season + 5 * legs) % 6;
  const odd = legs % 2;
  return [first, (first + 2 + odd) % 6, (first + 4 + odd) % 6];
}

export function route(w: Pick<World, 'season'>, d: TrailRecord): TrailRoute {
  const leg = (d.run?.legs ?? 0) + 1;
  const boss = leg % GUARDIAN_EVERY === 0;
  const region = (w.season - 1 + leg - 1) % 6;
  return {
    leg,
    stage: 10 * region + (boss ? 10 : 3 + (leg % 7)),
    region,
    boss,
    power: Math.min(MOST_POWER, Math.ceil(9 * 1.24 ** (leg - 1) * (boss ? 1.15 : 1))),
  };
}

/** This season's deepest runs, the deepest first. */
export function ranking(w: World): { id: string; record: number }[] {
  return w.players
    .map((p) => ({ id: p.id, record: p.trail?.season === w.season ? p.trail.record : 0 }))
    .sort((a, b) => b.record - a.record);
}

export function describe(run: ExpeditionRun): Pick<ExpeditionRun, 'type' | 'fr' | 'en' | 'goalFr' | 'goalEn'> {
  const { leg, boxes } = run.trail!;
  return {
    type: 'trail',
    fr: `Percée ${leg}`,
    en: `Breakthrough ${leg}`,
    goalFr: `Coffres pris · ${boxes}/3`,
    goalEn: `Crates taken · ${boxes}/3`,
  };
}

type TrailOrder = Order<'trailGo' | 'trailBuy' | 'trailBank'>;

/** Handles `trailGo`, `trailBuy` and `trailBank`. */
export function order(w: World, p: Commander, command: TrailOrder, s: EngineServices): boolean {
  const d = p.trail ?? fresh();
  if (command.revision !== d.revision || liveLegs(w, p) > 0) return false;
  if (!carryOut(w, p, d, command, s)) return false;
  p.trail = d;
  d.revision += 1;
  return true;
}

function carryOut(w: World, p: Commander, d: TrailRecord, command: TrailOrder, s: EngineServices): boolean {
  switch (command.type) {
    case 'trailBank':
      if (!d.run || d.run.legs < 1) return false;
      cashOut(w, p, d, false, s);
      return true;
    case 'trailBuy':
      return buy(d, command.index);
    case 'trailGo':
      return depart(w, p, d, command, s);
  }
}

function buy(d: TrailRecord, index: unknown): boolean {
  if (!isWhole(index, 0, kits.length - 1)) return false;
  const kit = index as number;
  const price = cost(d.garage[kit]!);
  if (price === null || d.scrap < price) return false;
  d.scrap -= price;
  d.garage[kit]! += 1;
  return true;
}

function depart(w: World, p: Commander, d: TrailRecord, command: Order<'trailGo'>, s: EngineServices): boolean {
  const { index, army } = command;
  if (!isWhole(army, 0, 2) || !choices(w, d).includes(index)) return false;
  if (p.front.stars.length === 0 || w.left < SEASON_SECONDS_NEEDED) return false;
  const { count } = sorties.size(p, army, s.free(w, p));
  if (!count || !s.canSend(w, p, army)) return false;
  if (w.battles.some((b) => b.id === p.id && b.expedition)) return false;

  const plan = route(w, d);
  const run = (d.run ??= { legs: 0, cargo: 0, boost: zeros() });
  run.boost[index]! += 1;
  const ranks = run.boost.map((boost, i) => boost + d.garage[i]!);
  const roster = s.rosterFor(w, p, army, count);
  const b = frontBattle(w, p, army, keyOf(p.id, army), count, roster, plan.stage);
  s.launchTrail(w, p, equip(b, plan, { leg: plan.leg, index, boxes: 0, ranks }));
  return true;
}

/** Turns the battle of a stage into a leg: its own power, the kits' bonuses and the chosen challenge. */
function equip(b: LaneBattle, plan: TrailRoute, trail: TrailLeg): LaneBattle {
  elite.configure(b, false);
  const run = b.expedition!;
  const { ranks, index } = trail;
  const scale = plan.power / run.power;
  run.trail = trail;
  Object.assign(run, describe(run));
  run.power = plan.power;
  run.road!.elite = trail.leg >= ELITE_LEG;
  run.bonus *= 1 + (KIT_GAINS.reactor / 100) * ranks[REACTOR]!;
  b.power = plan.power;
  b.count = Math.min(MOST_TROOPS, b.count + KIT_GAINS.escort * ranks[ESCORT]!);
  b.barrier = Math.min(MOST_TROOPS, KIT_GAINS.plating * ranks[PLATING]!);
  if (index === INDUCTION) b.duration = 27;
  for (const event of b.events) {
    if (event.kind === 'gate') equipGate(event, trail);
    else equipFoe(event, index, scale);
  }
  return b;
}

function equipGate(gate: LaneEvent, { leg, index, ranks }: TrailLeg): void {
  gate.beacon = false;
  gate.goal = Math.max(0.27, gate.goal! / (1 + (KIT_GAINS.induction / 100) * ranks[INDUCTION]!));
  if (!gate.rich) {
    gate.crate = true;
    // Its charge upgrade stays the one of its former value.
    if (index === INFIRMARY) gate.value = '÷2';
  }
  if ((leg + Math.floor(gate.at / PAIR_SECONDS) + index) % 2 === 1) gate.x = 1 - gate.x;
}

function equipFoe(foe: LaneEvent, kit: number, scale: number): void {
  const boss = foe.kind === 'boss';
  const tougher = boss ? (kit === REACTOR ? 1.4 : 1) : kit === PLATING ? 1.35 : 1;
  foe.hp = Math.max(1, Math.ceil(foe.hp! * scale * tougher));
  if (boss) return;
  if (kit === ESCORT) foe.speed = foe.speed! * 1.18;
  if (kit === TURBO) {
    foe.veer = true;
    foe.weave = 2.35;
  }
}

/** One more crate taken on the road. */
export function collect(run: ExpeditionRun): void {
  run.trail!.boxes += 1;
  Object.assign(run, describe(run));
}

/** Ends a leg: a win adds crates to the cargo, a loss brings half of it home. */
export function settle(w: World, p: Commander, b: LaneBattle, won: boolean, s: FieldServices): Loot {
  const d = p.trail!;
  d.revision += 1;
  if (!won) return cashOut(w, p, d, true, s);
  const run = d.run!;
  const { boxes, leg } = b.expedition!.trail!;
  run.legs += 1;
  run.cargo += 1 + boxes + (leg % GUARDIAN_EVERY === 0 ? GUARDIAN_CRATES : 0);
  d.best = Math.max(d.best, run.legs);
  if (d.season !== w.season) {
    d.record = 0;
    d.season = w.season;
  }
  d.record = Math.max(d.record, run.legs);
  return {};
}

function cashOut(w: World, p: Commander, d: TrailRecord, loss: boolean, s: Pick<FieldServices, 'report'>): Loot {
  const run = d.run!;
  const value = preview(run.cargo, loss);
  const { scrap, cores, tickets } = value;
  d.scrap += scrap;
  credit(p, { cores, tickets });
  d.last = { ...value, legs: run.legs, loss };
  d.run = null;
  s.report(
    w,
    p,
    `${loss ? 'Repli' : 'Retour'} · ${scrap} pièces, ${cores} cristaux, ${tickets} billets`,
    `${loss ? 'Withdrawal' : 'Return'} · ${scrap} parts, ${cores} crystals, ${tickets} tickets`,
  );
  return value;
}

function liveLegs(w: World, p: Commander): number {
  let legs = 0;
  for (const b of w.battles) if (b.id === p.id && b.expedition?.trail) legs += 1;
  return legs;
}
