/*
 * Carries out the commander's progression commands: crafting, speeding up work, army doctrines,
 * specialist drills and hero training. `progressionOrder` picks a handler by the command's type
 * and returns whether the command was applied. The handlers test their conditions first, then take
 * the price, then change the commander, so a refusal has nothing to undo. Timed work is stored
 * with a start and an end in the world's time. `donate` stands apart: it moves soldiers between
 * two commanders and refuses nothing.
 */
import { owns } from '../ground/lookups.ts';
import type { Order } from '../engine/commands.ts';
import type { Commander, World } from '../ground/records.ts';
import type { EngineServices } from '../engine/services.ts';
import { ACCELERATION, acceleration, accelerationMinutes, projects } from './construction-crews.ts';
import { chooseCharter } from './eras/rules.ts';
import { bestMastery, mentorQuote, talentAvailable } from './hero-mastery/rules.ts';
import { RESPEC_CORES } from './hero-mastery/tables.ts';
import { refineryCost } from './refinery-and-vault.ts';
import { equip, forgeCost } from './relic-forge/rules.ts';
import {
  adjust,
  drillOffer,
  idleRoster,
  isBranch,
  lowestGrade,
  size,
  type SpecialistRoster,
  take,
} from './specialists/rules.ts';
import { fastQuote, fastTask } from './timed-tasks.ts';

/**
 * The switch below has no default, so under strict null checks a name added here without a case
 * there fails to compile.
 */
type ProgressionOrder = Order<
  | 'charter'
  | 'equipRelic'
  | 'forge'
  | 'refine'
  | 'accelerate'
  | 'fastProject'
  | 'doctrine'
  | 'drill'
  | 'promote'
  | 'convert'
  | 'retrain'
  | 'mentor'
  | 'talent'
  | 'respec'
>;

/** Applies one of the progression commands. A refusal changes nothing; only a payment leaves a notice. */
export function progressionOrder(w: World, p: Commander, command: ProgressionOrder, services: EngineServices): boolean {
  // Heroes in the field may not learn, forget or be mentored. The three cases test this before
  // they call their handler, which does not test it again.
  const isAway = (id: string) => services.inField(w, p).includes(id);
  switch (command.type) {
    case 'charter':
      return chooseCharter(w, p, command.id);
    case 'equipRelic':
      return equip(p, command.hero, command.id, services.inField(w, p));
    case 'forge':
      return forge(w, p, command.id, services);
    case 'refine':
      return refine(w, p, services);
    case 'accelerate':
      return accelerate(w, p, command.id, services);
    case 'fastProject':
      return fastProject(w, p, command, services);
    case 'doctrine':
      return setDoctrine(w, p, command.id, command.army, services);
    // The four drills share one handler, which passes the type on to `drillOffer`.
    case 'drill':
    case 'promote':
    case 'convert':
    case 'retrain':
      return drill(w, p, command, services);
    case 'mentor':
      return !isAway(command.id) && mentor(p, command.id, command.count);
    case 'talent':
      return !isAway(command.hero) && learnTalent(p, command.hero, command.id, services);
    case 'respec':
      return !isAway(command.hero) && forgetTalents(p, command.hero);
  }
}

function forge(w: World, p: Commander, id: string, services: EngineServices): boolean {
  const cost = forgeCost(p, id);
  // One relic is forged at a time. These tests must come before `pay`, which takes the price as
  // soon as it agrees.
  if (!cost || p.forging || p.buildings.workshop < cost.shop || bestMastery(p) < cost.rank) return false;
  if (!services.pay(w, p, cost)) return false;
  p.forging = { id, level: cost.level, start: w.time, end: w.time + cost.seconds };
  return true;
}

function refine(w: World, p: Commander, services: EngineServices): boolean {
  const cost = refineryCost(p);
  // `pay` stands last in the condition, so a refinery that is already running costs nothing.
  if (!cost || p.refining || !services.pay(w, p, cost)) return false;
  p.refining = { start: w.time, end: w.time + cost.seconds, yield: cost.yield };
  return true;
}

function accelerate(w: World, p: Commander, id: string, services: EngineServices): boolean {
  const job = projects(p).find((project) => project.id === id);
  // Work that is due can no longer be shortened, so no cores are spent on it.
  if (!job || job.end <= w.time) return false;
  const cost = acceleration(job, w.time);
  if (p.cores < cost) return false;
  p.cores -= cost;
  // The minutes have to be computed before the next line moves `end`, because the function
  // receives the job itself.
  job.paidMinutes = (job.paidMinutes ?? 0) + accelerationMinutes(job, w.time);
  // Stops at the current time: with 120 seconds left and a step of 300, the job ends now and not
  // 180 seconds in the past.
  job.end = Math.max(w.time, job.end - ACCELERATION);
  // Lets work that has just become due finish within the same command.
  services.complete(w, p, w.time);
  return true;
}

function fastProject(w: World, p: Commander, command: Order<'fastProject'>, services: EngineServices): boolean {
  const quote = fastQuote(p, command.kind, w.time, command.minutes);
  const running = fastTask(p, command.kind);
  // The command repeats the id of the quote that the player saw. A quote that has changed since
  // then is refused, so a repeated tap does not buy twice.
  if (!quote || !running || command.id !== quote.id || p.cores < quote.cost) return false;
  const { task } = running;
  p.cores -= quote.cost;
  task.paidMinutes = (task.paidMinutes ?? 0) + quote.minutes;
  task.end = Math.max(w.time, task.end - quote.seconds);
  services.complete(w, p, w.time);
  return true;
}

function setDoctrine(w: World, p: Commander, id: string, army: number, services: EngineServices): boolean {
  // Guards the index: with three armies, 3 is refused and no fourth doctrine appears.
  if (!(army in p.doctrines)) return false;
  // `balanced` is tested apart from the branches. Choosing the doctrine already in place counts as
  // a refusal.
  if (!p.buildings.command || (id !== 'balanced' && !isBranch(id)) || p.doctrines[army] === id) return false;
  // An army keeps its doctrine while it is deployed; the others can still change theirs.
  if (services.deployments(w, p.id).some((deployment) => deployment.army === army)) return false;
  p.doctrines[army] = id;
  return true;
}

function drill(
  w: World,
  p: Commander,
  command: Order<'drill' | 'promote' | 'convert' | 'retrain'>,
  services: EngineServices,
): boolean {
  const { type, id, count } = command;
  // `from` exists on a retrain command alone.
  const from = type === 'retrain' ? command.from : undefined;
  // Deployments are taken into account, so that the offer is made from specialists who are at
  // home.
  const idle = idleRoster(p, services.deployments(w, p.id));
  const offer = drillOffer(p, id, type, idle, services.free(w, p), services.cap(p), count, from);
  // The offer is both the price and the content of the drill, so what is paid for is exactly what
  // gets stored below.
  if (!offer || !services.pay(w, p, offer)) return false;
  p.drills.push({ ...offer, start: w.time, end: w.time + offer.seconds });
  return true;
}

function mentor(p: Commander, hero: string, limit: number): boolean {
  // `limit` caps the request; the quote decides which shards are used and what they yield.
  const quote = mentorQuote(p, hero, limit);
  if (!quote || !p.buildings.academyhall) return false;
  // Relies on the quote naming heroes whose shards the commander has; a missing entry would turn
  // into NaN.
  for (const [id, shards] of quote.used) p.shards[id]! -= shards;
  p.experience[hero] = (p.experience[hero] ?? 0) + quote.xp;
  return true;
}

function learnTalent(p: Commander, hero: string, id: string, services: EngineServices): boolean {
  if (!talentAvailable(p, hero, id)) return false;
  // The list is created with the hero's first talent.
  (p.talents[hero] ??= []).push(id);
  services.progress(p, 'hero');
  return true;
}

function forgetTalents(p: Commander, hero: string): boolean {
  // An absent or empty list is refused, so that no cores are paid for forgetting nothing.
  if (!owns(p, hero) || !p.talents[hero]?.length || p.cores < RESPEC_CORES) return false;
  p.cores -= RESPEC_CORES;
  // Removes the whole entry, after which `learnTalent` starts a new list.
  delete p.talents[hero];
  return true;
}

/** Moves soldiers to an ally. Specialists go only for the part that idle recruits cannot cover, lowest grades first. */
export function donate(p: Commander, ally: Commander, idle: SpecialistRoster, available: number, count: number): void {
  // `available` counts recruits and specialists together: 8 available with 5 specialists leave 3
  // recruits. The caller must keep `count` within `available`, since nothing here tests it.
  const recruits = Math.max(0, available - size(idle));
  const specialists = take(idle, Math.max(0, count - recruits), lowestGrade);
  adjust(p.regiments, specialists, -1);
  adjust(ally.regiments, specialists);
  // `troops` includes the specialists, so it moves by the whole count, while `regiments` moves by
  // the specialists alone.
  p.troops -= count;
  ally.troops += count;
}
