import { FOCUS_GAINS } from '../../progression/astrolabe/tables.ts';
import { BUILDING_GAINS, HERO_GAINS, SPECIALTY_GAINS } from '../../ground/gains.ts';
import type { Commander, Tile, World } from '../../ground/records.ts';
import { radarArrive, type RadarSignal } from '../../missions/radar/rules.ts';
import { type SpecialistRoster, unitStats } from '../../progression/specialists/rules.ts';
import { gatherYield, mineYield } from '../../numbers/economy/income.ts';
import { keyOf, lvl, rosterFor, squadFor, support } from '../../numbers/armies.ts';
import { ally, player, teamOf, tileOf } from '../../ground/lookups.ts';
import { renew, tell } from '../../ground/messages.ts';
import { station } from '../../events/breach/rules.ts';
import { missionEvent } from '../../missions/journal/rules.ts';
import * as astrolabe from '../../progression/astrolabe/rules.ts';
import { awardExperience, mobility } from '../../progression/hero-mastery/rules.ts';
import * as plaza from '../../progression/plaza/rules.ts';
import * as research from '../../progression/research/rules.ts';
import * as residents from '../../progression/residents/rules.ts';
import * as urban from '../../progression/urban/rules.ts';
import { roadFactor } from '../../territory/passages/rules.ts';
import { captureAI } from '../../territory/reclaim.ts';
import * as withdrawals from '../../territory/withdrawals.ts';
import { projectLevel } from '../../ground/sides.ts';
import * as drone from '../../progression/drone/rules.ts';
import { fieldServices } from '../field-services.ts';
import { launch } from '../lane/launch.ts';
import { PROJECT_GAINS } from '../../territory/season/tables.ts';
import { HARVEST, REQUESTED_GUARD } from './tables.ts';

export type MarchKind =
  | 'attack'
  | 'gather'
  | 'harvest'
  | 'return'
  | 'reinforce'
  | 'guard'
  | 'rally'
  | 'siege'
  | 'assault'
  | 'hunt'
  | 'signal'
  | 'survey'
  | 'breach'
  | 'bastion'
  | 'convoy'
  | 'freight'
  | 'intercept'
  | 'cityWait'
  | 'cityMarch'
  | 'cityFight'
  | 'invasion';

interface Cargo {
  food: number;
  metal: number;
}

/** A detachment on its way, or waiting on a sector. Times are play time. */
export interface March {
  /** The commander, or "ai" for an invasion. */
  id: string;
  /** Commander id, "#" and the army; an invasion has its target instead. */
  key: string;
  /** 0 to 2; absent on invasions. */
  army: number;
  /** The commander's own troops carried; these are what comes home. */
  regular: number;
  from: number;
  tile: number;
  start: number;
  end: number;
  /** When its commander sent it; absent from what left before this was noted. */
  ordered?: number;
  kind: MarchKind;
  /** Troops shown and fighting: an attack adds the support of allies. */
  count: number;
  cargo: Cargo | null;
  /** The specialists among `regular`. */
  roster: SpecialistRoster;

  /** Siege strength of guards, rally contingents and city columns. */
  power?: number;
  /** A computer ally sent this guard because a human asked. */
  requested?: boolean;
  rallyId?: string;
  /** The hunted titan. */
  hunt?: string;
  /** Radar signal that the march studies. */
  signal?: RadarSignal;
  /** The breach that it defends. */
  breach?: string;
  /** Road freight and its interception. */
  truck?: string;
  grade?: number;
  carrier?: string;
  contact?: number;
  /** Escort of the season convoy. */
  convoyId?: string;
  escort?: boolean;
  arrival?: number;
  influence?: number;
  returnX?: number;
  returnY?: number;
  /** Column of a city offensive. */
  cityId?: string;
  citySide?: string;
}

/** A guard stays until it is recalled; the save holds no infinity. */
export const FOR_GOOD = Number.MAX_SAFE_INTEGER;

const SLOWEST = 9;
const FASTEST = 1;

/** Seconds of a journey between two sectors, at least 1. */
export function travelTime(
  w: World,
  p: Commander,
  from: number,
  tile: number,
  army: number,
  roster: SpecialistRoster,
  count: number,
): number {
  const a = tileOf(w, from);
  const b = tileOf(w, tile);
  const distance = Math.hypot(a.x - b.x, a.y - b.y);
  const roads = 1 - PROJECT_GAINS.march * projectLevel(w, p, 'roads');
  const base = ((2.8 + 0.48 * distance) / speed(p, army, roster, count)) * roads;
  const journey = Math.max(FASTEST, Math.min(SLOWEST, base));
  return Math.max(FASTEST, journey * roadFactor(w, tile));
}

function speed(p: Commander, army: number, roster: SpecialistRoster, count: number): number {
  const team = squadFor(p, army);
  const air = Object.entries(roster).some(([unit, count]) => unit.startsWith('air') && count > 0);
  return (
    urban.rate(p, 'speed') *
    (astrolabe.enabled(p, 'flight') ? 1 + FOCUS_GAINS.flight / 100 : 1) *
    (1 + plaza.bonus(p, 'speed') / 100) *
    drone.travel(p, army) *
    (residents.factor(p, 'garage') + (air ? residents.rate(p, 'hangar') : 0)) *
    research.policy(p, 'express') *
    (1 + research.gain(p, 'routing')) *
    unitStats(p, army, roster, count).speed *
    (1 + mobility(team)) *
    (1 +
      research.gain(p, 'logistics') +
      (BUILDING_GAINS.garage / 100) * p.buildings.garage +
      (HERO_GAINS.orion / 100) * lvl(team, 'orion') +
      0.06 * lvl(team, 'saffron')) *
    (p.specialty === 'marshal' ? 1 + SPECIALTY_GAINS.marshal.speed / 100 : 1)
  );
}

/** Sends a detachment. The caller has checked that it may leave; extra fields go on the last march of the list. */
export function march(
  w: World,
  p: Commander,
  from: number,
  tile: number,
  kind: MarchKind,
  army: number,
  regular: number,
  cargo: Cargo | null = null,
  roster: SpecialistRoster | null = null,
): true {
  const specialists = roster ?? rosterFor(w, p, army, regular);
  w.marches.push({
    id: p.id,
    key: keyOf(p.id, army),
    army,
    regular,
    from,
    tile,
    start: w.time,
    end: w.time + travelTime(w, p, from, tile, army, specialists, regular),
    ordered: w.time,
    kind,
    count: regular + (kind === 'attack' ? support(w, p) : 0),
    cargo,
    roster: specialists,
  });
  return true;
}

/** Sends an arrived detachment home with what it carries. */
function turnHome(w: World, p: Commander, m: March, cargo: Cargo | null = null): void {
  march(w, p, m.tile, p.home, 'return', m.army, m.regular, cargo, m.roster);
}

/** Takes a due march off the board and lets it do what it came for. */
export function arrive(w: World, m: March): void {
  w.marches = w.marches.filter((other) => other !== m);
  const tile = tileOf(w, m.tile);
  if (m.kind === 'invasion') {
    captureAI(w, tile);
    return;
  }
  const p = player(w, m.id);
  if (!p) return;
  switch (m.kind) {
    case 'return':
      if (m.cargo) unload(w, p, m, m.cargo);
      return;
    case 'breach':
      station(w, m);
      return;
    case 'signal':
    case 'survey':
      radarArrive(w, p, m, { ...fieldServices, march });
      return;
    case 'hunt':
      if (w.titan.active && w.titan.id === m.hunt) launch(w, p, tile, m);
      else turnHome(w, p, m);
      return;
    case 'guard':
      turnHome(w, p, m);
      return;
    case 'reinforce':
      standGuard(w, p, m, tile);
      return;
    case 'gather':
      harvest(w, p, m, tile);
      return;
    case 'harvest':
      // Or the next gatherers would arrive before anybody else could contest the sector.
      withdrawals.note(w, p, m.tile, true);
      turnHome(w, p, m, m.cargo);
      return;
    default:
      if (ally(p, player(w, tile.owner))) turnHome(w, p, m);
      else launch(w, p, tile, m);
  }
}

function unload(w: World, p: Commander, m: March, { food, metal }: Cargo): void {
  p.food += food;
  p.metal += metal;
  const total = food + metal;
  if (total > 0) {
    awardExperience(p, teamOf(p, m.army), Math.min(16, Math.floor(total / 10)));
    missionEvent(w, p, 'gathered', total);
  }
  tell(
    w,
    p,
    `Collecte livrée · +${food} vivres · +${metal} métal`,
    `Cargo delivered · +${food} food · +${metal} metal`,
  );
}

function standGuard(w: World, p: Commander, m: March, tile: Tile): void {
  const host = player(w, tile.owner);
  if (!host || !ally(p, host)) {
    turnHome(w, p, m);
    return;
  }
  w.marches.push({
    ...m,
    kind: 'guard',
    from: m.tile,
    start: w.time,
    end: m.requested ? w.time + REQUESTED_GUARD : FOR_GOOD,
  });
  // A line for each army: the last to arrive would hide those that stand there already.
  renew(
    w,
    host,
    `guard ${m.key}`,
    `${p.name} · ${m.regular} renforts arrivés`,
    `${p.name} · ${m.regular} reinforcements arrived`,
  );
}

function harvest(w: World, p: Commander, m: March, tile: Tile): void {
  const team = squadFor(p, m.army);
  const units = unitStats(p, m.army, m.roster, m.regular).yield;
  const bonus = drone.gather(p, m.army) * units;
  const mine = tile.kind === 'mine';
  const load = Math.floor(m.regular * (mine ? mineYield(team) : gatherYield(team)) * bonus);
  w.marches.push({
    ...m,
    kind: 'harvest',
    from: m.tile,
    start: w.time,
    end: w.time + HARVEST,
    cargo: mine ? { food: 0, metal: load } : { food: load, metal: 0 },
  });
}
