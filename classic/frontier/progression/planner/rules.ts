import type { Leader } from '../../numbers/armies.ts';
import type { Order } from '../../engine/commands.ts';
import type { Commander, Cost, World } from '../../ground/records.ts';
import { type BuildJob, builders, canBuild, projects, startProject } from '../construction-crews.ts';
import { isWhole } from '../../../../shared/input-checks.ts';

/** One prepaid upgrade waiting for a crew. */
export interface PlanEntry {
  id: string;
  /** The level it brings the building to. */
  level: number;
  food: number;
  metal: number;
}

export interface ConstructionPlan {
  /** Counts every change of the queue, so that a tap on an older view is refused. */
  revision: number;
  queue: PlanEntry[];
}

/** Price of the next level that can be reserved. */
export interface PlanQuote extends Cost {
  id: string;
  level: number;
  /** Headquarters, district and supporting buildings suffice once everything reserved is built. */
  allowed: boolean;
}

type PathBlock = '' | 'land' | 'space' | 'cost';

export interface PathStep {
  id: string;
  level: number;
  food: number;
  metal: number;
  /** The highest district that the path needs up to this step. */
  land: number;
  /** What stops the path here or before; empty for a step that can be reserved. */
  blocked: PathBlock;
}

export interface PlanPath {
  /** Projected level of the target building before the path. */
  from: number;
  list: PathStep[];
  /** The steps at the front of `list` that can be reserved now. */
  batch: PlanEntry[];
  total: { food: number; metal: number };
  /** Price of `batch`. */
  pay: { food: number; metal: number };
  blocked: PathBlock;
  land: number;
  /** Names what the player saw; the host refuses a path that has changed since. */
  stamp: string;
}

/** The engine's building price: the cost of the next level on a commander-shaped record, null at the top. */
type BuildPrice = (p: Leader, id: string) => Cost | null;

const TOP_LEVEL = 25;
const MOST_PLACES = 12;

export function fresh(p: Pick<Commander, 'plan'>): ConstructionPlan {
  return (p.plan ??= { revision: 0, queue: [] });
}

/** Reservations that the plan can hold. */
export const capacity = (p: { buildings: { bureau?: number } }): number =>
  Math.min(MOST_PLACES, 3 + Math.floor((p.buildings.bureau ?? 0) / 2));

const placed = (p: Leader, id: string): boolean => Object.hasOwn(p.buildings, id) && Object.hasOwn(p.layout, id);

/** A copy of the town as it will stand once running jobs and the given reservations are built. */
function future(p: Leader, entries: PlanEntry[]): Leader {
  const buildings = { ...p.buildings };
  for (const job of projects(p)) buildings[job.id]!++;
  for (const { id, level } of entries) buildings[id] = Math.max(buildings[id]!, level);
  return { ...p, buildings };
}

const queueOf = (p: Leader): PlanEntry[] => p.plan?.queue ?? [];

/** Whether a cost's buildings and district stand, on the record that it was priced for. */
const allows = (p: Leader, hq: number, cost: Cost): boolean =>
  hq >= cost.hq && p.land >= (cost.land ?? 1) && (cost.requires ?? []).every((need) => need.have >= need.level);

/** Price of reserving a building's next level; null at the top and for a building without a place. */
export function quote(p: Leader, id: string, price: BuildPrice): PlanQuote | null {
  if (!placed(p, id)) return null;
  const projected = future(p, queueOf(p));
  const cost = price(projected, id);
  return cost && { ...cost, id, level: projected.buildings[id]! + 1, allowed: allows(p, projected.buildings.hq, cost) };
}

/** Everything that brings a building to a level, prerequisites first; null when something cannot be built. */
export function pathTo(p: Leader, id: string, level: number, price: BuildPrice): PlanPath | null {
  if (!placed(p, id) || !isWhole(level, 1, TOP_LEVEL)) return null;
  const projected = future(p, queueOf(p));
  const levels = projected.buildings;
  const from = levels[id]!;
  const hq = levels.hq;
  const room = capacity(p) - queueOf(p).length;
  const list: PathStep[] = [];
  const batch: PlanEntry[] = [];
  const total = { food: 0, metal: 0 };
  let pay = { food: 0, metal: 0 };
  let land = p.land;
  let blocked: PathBlock = '';

  /** The first reason stays: only the steps before it can be reserved. */
  const step = (building: string, { food, metal, land: district = 1 }: Cost): void => {
    levels[building]!++;
    land = Math.max(land, district);
    total.food += food;
    total.metal += metal;
    if (!blocked) {
      if (land > p.land) blocked = 'land';
      else if (batch.length >= room) blocked = 'space';
      else if (total.food > p.food || total.metal > p.metal) blocked = 'cost';
    }
    const entry = { id: building, level: levels[building]!, food, metal };
    list.push({ ...entry, land, blocked });
    if (blocked) return;
    batch.push(entry);
    pay = { ...total };
  };

  const reach = (building: string, goal: number): boolean => {
    if (!placed(p, building)) return false;
    while (levels[building]! < goal) {
      const needs = price(projected, building);
      const before = list.length;
      if (!needs || (needs.hq > levels.hq && !reach('hq', needs.hq))) return false;
      if (!(needs.requires ?? []).every((need) => reach(need.id, need.level))) return false;
      // What was built on the way may make this step quicker.
      const cost = list.length === before ? needs : price(projected, building);
      if (!cost) return false;
      step(building, cost);
    }
    return true;
  };

  if (!reach(id, level)) return null;
  return {
    from,
    list,
    batch,
    total,
    pay,
    blocked,
    land,
    stamp: [from, hq, batch.length, pay.food, pay.metal].join('.'),
  };
}

/**
 * The reservations that go when one is cancelled: all that were possible only thanks to it. A priority move may have
 * put a dependent ahead of its prerequisite, so the search goes both ways until nothing more depends. A level never
 * stays without the reserved level below it.
 */
export function removal(p: Leader, index: number, price: BuildPrice): number[] {
  const queue = queueOf(p);
  if (!queue[index]) return [];
  const full = future(p, queue).buildings;
  const needs = queue.map((entry) => needsOf(p, entry, price));
  const dropped = new Set<PlanEntry>();
  const drop = ({ id, level }: PlanEntry): void => {
    for (const entry of queue) if (entry.id === id && entry.level >= level) dropped.add(entry);
  };
  drop(queue[index]);
  for (let size = 0; size < dropped.size;) {
    size = dropped.size;
    const kept = future(
      p,
      queue.filter((entry) => !dropped.has(entry)),
    ).buildings;
    const lost = (need: Need): boolean => full[need.id]! >= need.level && kept[need.id]! < need.level;
    for (const [i, entry] of queue.entries()) if (!dropped.has(entry) && needs[i]!.some(lost)) drop(entry);
  }
  return queue.flatMap((entry, i) => (dropped.has(entry) ? [i] : []));
}

type Need = Pick<PlanEntry, 'id' | 'level'>;

/** The buildings that a reservation asks for. */
function needsOf(p: Leader, { id, level }: PlanEntry, price: BuildPrice): Need[] {
  const cost = price({ ...p, buildings: { ...p.buildings, [id]: level - 1 } }, id);
  return cost ? [{ id: 'hq', level: cost.hq }, ...(cost.requires ?? [])] : [];
}

/** Lets free crews start the reservations whose turn has come, at play time `time`. */
export function pump(p: Leader, time: number, price: BuildPrice): void {
  const plan = p.plan;
  if (!plan || plan.queue.length === 0 || projects(p).length >= builders(p)) return;
  for (let i = 0; i < plan.queue.length;) {
    const { id, level } = plan.queue[i]!;
    const cost = p.buildings[id] === level - 1 && canBuild(p, id) ? price(p, id) : null;
    if (!cost || !allows(p, p.buildings.hq, cost)) {
      i++;
      continue;
    }
    plan.queue.splice(i, 1);
    plan.revision++;
    startProject({ time }, p, id, cost.seconds);
  }
}

type PlanOrder = Order<'planPath' | 'planAdd' | 'planCancel' | 'planFirst'>;

export function order(w: World, p: Commander, command: PlanOrder, price: BuildPrice): boolean {
  const plan = fresh(p);
  if (command.revision !== plan.revision || !apply(p, plan, command, price)) return false;
  plan.revision++;
  pump(p, w.time, price);
  return true;
}

function apply(p: Commander, plan: ConstructionPlan, command: PlanOrder, price: BuildPrice): boolean {
  switch (command.type) {
    case 'planPath':
      return reservePath(p, plan, pathTo(p, command.id, command.level, price), command.stamp);
    case 'planAdd':
      return reserve(p, plan, quote(p, command.id, price), command.level);
    case 'planCancel':
      return cancel(p, plan, removal(p, command.index, price));
    case 'planFirst':
      return moveFirst(plan, plan.queue[command.index]);
  }
}

function reservePath(p: Commander, plan: ConstructionPlan, path: PlanPath | null, stamp: unknown): boolean {
  if (!path || path.batch.length === 0 || path.stamp !== stamp) return false;
  p.food -= path.pay.food;
  p.metal -= path.pay.metal;
  plan.queue.push(...path.batch);
  return true;
}

function reserve(p: Commander, plan: ConstructionPlan, offer: PlanQuote | null, seen: number): boolean {
  if (!offer?.allowed || offer.level !== seen || plan.queue.length >= capacity(p)) return false;
  const { id, level, food, metal } = offer;
  if (p.food < food || p.metal < metal) return false;
  p.food -= food;
  p.metal -= metal;
  plan.queue.push({ id, level, food, metal });
  return true;
}

function cancel(p: Commander, plan: ConstructionPlan, indices: number[]): boolean {
  if (indices.length === 0) return false;
  for (const i of indices.toReversed()) {
    const { food, metal } = plan.queue.splice(i, 1)[0]!;
    p.food += food;
    p.metal += metal;
  }
  return true;
}

/** Moves a reservation to the front, with the lower levels of its building that it builds on. */
function moveFirst(plan: ConstructionPlan, chosen: PlanEntry | undefined): boolean {
  if (!chosen) return false;
  const leads = (entry: PlanEntry): boolean => entry.id === chosen.id && entry.level <= chosen.level;
  plan.queue = [...plan.queue.filter(leads), ...plan.queue.filter((entry) => !leads(entry))];
  return true;
}

export function check(p: Commander, price: BuildPrice): void {
  const { revision, queue } = fresh(p);
  if (!isWhole(revision, 0) || !Array.isArray(queue) || queue.length > capacity(p) || !queueHolds(p, queue, price)) {
    throw new Error('Invalid construction plan');
  }
}

function queueHolds(p: Commander, queue: PlanEntry[], price: BuildPrice): boolean {
  const projected = future(p, []);
  const levels = projected.buildings;
  const hq = queue.reduce((most, entry) => (entry?.id === 'hq' ? Math.max(most, entry.level) : most), levels.hq);
  return queue.every((entry) => {
    if (typeof entry?.id !== 'string' || !placed(p, entry.id) || entry.level !== levels[entry.id]! + 1) return false;
    const cost = price(projected, entry.id);
    if (!cost || cost.hq > hq || (cost.land ?? 1) > p.land) return false;
    // Prices may have changed since the reservation.
    if (!isWhole(entry.food, 0, Math.ceil(2 * cost.food)) || !isWhole(entry.metal, 0, Math.ceil(2 * cost.metal))) {
      return false;
    }
    levels[entry.id]!++;
    return true;
  });
}

const FORECAST_PASSES = 20;

/** When each reserved or running level will be done, by "building:level", without later speed-ups or help. */
export function forecast(p: Leader, time: number, price: BuildPrice): Map<string, number> {
  const town: Leader = {
    ...p,
    buildings: { ...p.buildings },
    otherJobs: [...p.otherJobs],
    plan: { revision: 0, queue: [...queueOf(p)] },
  };
  const done = new Map<string, number>();
  let now = time;
  for (let pass = 0; pass < FORECAST_PASSES; pass++) {
    pump(town, now, price);
    const jobs = projects(town);
    if (jobs.length === 0) break;
    now = Math.max(now, Math.min(...jobs.map((job) => job.end)));
    const running: BuildJob[] = [];
    for (const job of jobs) {
      if (job.end > now) running.push(job);
      else done.set(`${job.id}:${++town.buildings[job.id]!}`, now);
    }
    town.job = running.shift() ?? null;
    town.otherJobs = running;
  }
  return done;
}
