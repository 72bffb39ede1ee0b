import { tenth } from '../../../shared/arithmetic.ts';
import { mix } from '../../../shared/random-stream.ts';
import {
  advance,
  capital,
  COOPERATION,
  doseFor,
  FINAL,
  ids,
  mandate,
  percent,
  type SpreadSite,
  type SpreadState,
  treat,
  WAVE,
} from '../../outbreak/rules.ts';
import type { Outbreak, OutbreakReceipt } from '../../snapshot.ts';
import { announce } from '../chat/rooms.ts';
import { type Checks, listOf, number, shape, since, type Test, whole } from '../checks.ts';
import { DAY, dayAt, weekAt, weekday, weekStart } from '../clock.ts';
import { edit, insert, list, remove, type Row, type World } from '../record.ts';
import type { Scene } from '../subject.ts';
import { isMember, type War } from './records.ts';

/** This week's infection of a world: its sites, and the world as a whole. One row, number 1. */
export interface Infection extends Row, SpreadState {
  week: number;
  /**
   * Grows when forecasts must be looked at again. Small changes don't count: on a busy evening somebody treats a site
   * every few seconds, and nobody could give an order that he has thought about.
   */
  revision: number;
  /** The sites' levels at that moment, in their order. */
  revised: number[];
  /** Last week's priority site, or 0. */
  previous: number;
  /**
   * Reference members. Until Friday whoever did anything last week, for they will be back; on Saturday those who have
   * played this week. 0 before the first full hour.
   */
  base: number;
  /** Percent of the whole world; then its sum over the hours until Friday night, and their number. */
  level: number;
  sum: number;
  hours: number;
  /** Orders of the containment carried out this week, and Sunday's repairs. */
  operations: number;
  repairs: number;
  /** Who did which job where today: site, job, commander. Two commanders a job and site say all that counts. */
  day: number;
  jobs: [site: number, kind: number, player: number][];
}

export interface Tables {
  infections: Infection;
}

const isJob = (value: unknown): value is Infection['jobs'][number] => listOf(whole)(value) && value.length === 3;
const isSite: Test<SpreadSite> = shape<SpreadSite>({ id: whole, level: number, sealed: whole, shield: whole });

export const tables: Checks<Tables> = {
  infections: {
    week: whole,
    revision: whole,
    revised: since(listOf(number), []),
    previous: whole,
    base: whole,
    level: number,
    sum: number,
    hours: whole,
    operations: whole,
    repairs: whole,
    day: whole,
    jobs: listOf(isJob),
    wave: whole,
    mine: whole,
    village: whole,
    sites: (value): value is SpreadSite[] => listOf(isSite)(value) && value.length === ids.length,
  },
};

const ONLY = 1;
const CONTAINMENT_DAYS = 5;
/** Where a world's infection stands on Monday; Sunday's repairs, one a member, take this much away. */
const FIRST_LEVEL = 30;
const REPAIRED = 6;
/** Of the middle, of those around it, and of the rim. */
const FIRST_SITES = [52, 28, 10];
/** Points an hour at the start of an infection; sick sites feed it, and a world that is ill can't fall much iller. */
const GROWTH = 2;
/** Points that one order of each member would take off the world. */
const RELIEF = 20;
/** Points that a site may move before forecasts must be looked at again. */
const UNNOTICED = 5;
/** What 750 gold of an alliance calm. */
const CALM = 5;

/** The sites on Monday, the same in every world: the middle first, the rim hardly touched. */
function firstSites(week: number): SpreadSite[] {
  return ids.map((id, i) => {
    const far = Math.abs((id % 25) - (capital % 25)) + Math.abs(Math.floor(id / 25) - Math.floor(capital / 25));
    const level = FIRST_SITES[far]! + (mix(week * ids.length + i + 1) % 9);
    return { id, level, sealed: 0, shield: 0 };
  });
}

/** How many have played the war since the beginning of a week. */
const members = (world: World, since: Pick<War, 'week' | 'start'>, least?: number): number =>
  Math.max(1, list(world, 'commanders').filter((row) => isMember(world, row, since, least)).length);

export const infected = (world: World): Readonly<Infection> | undefined => world.infections[ONLY];

/** In a world's first minutes only simulated commanders count, or each newcomer's first order would move all forecasts. */
export const baseOf = (world: World): number => infected(world)?.base || members(world, { week: Infinity, start: 0 });

/** Percent of the world that is infected; alliances earn less by it. */
export const infectionOf = (world: World): number => infected(world)?.level ?? 0;

function begin({ realm, world, time }: Scene): void {
  const week = weekAt(realm, time);
  const old = infected(world);
  if (old?.week === week) return;
  if (old) remove(world, 'infections', ONLY);
  const repaired = old ? Math.min(1, old.repairs / Math.max(1, old.base)) : 0;
  const row = insert(world, 'infections', {
    id: ONLY,
    week,
    revision: 0,
    revised: [],
    previous: old ? mandate(old) : 0,
    base: 0,
    level: FIRST_LEVEL - REPAIRED * repaired,
    sum: 0,
    hours: 0,
    operations: 0,
    repairs: 0,
    day: dayAt(realm, time),
    jobs: [],
    wave: 0,
    mine: 0,
    village: 0,
    sites: firstSites(week),
  });
  // A world that begins in the middle of a week finds the waves of the days before.
  const due = Math.min(FINAL, Math.floor((time - weekStart(realm, time)) / WAVE));
  while (row.wave < due) advance(row);
  revise(row);
}

function revise(row: Infection): void {
  row.revision += 1;
  row.revised = row.sites.map(({ level }) => level);
}

export const fresh = begin;
export const mend = begin;

/**
 * Saturday is for those who have played this week, whenever they signed up, and not for those whom Monday expected. They
 * are counted only now: orders, boss and forecasts keep one measure all week.
 */
function countMembers(scene: Scene): void {
  const { realm, world, time } = scene;
  const { week, base } = infected(world)!;
  const now = members(world, { week, start: weekStart(realm, time) });
  if (now === base) return;
  edit(world, 'infections', ONLY).base = now;
  // The score is measured by it, and moves.
  announce(scene, `Les combattants de la semaine sont comptés. Effectif de référence · ${base} → ${now}.`);
}

export function hour(scene: Scene): void {
  const { realm, world, time } = scene;
  const old = infected(world);
  // Saturday's first moment closes the containment, so that its last wave still counts.
  if (old?.week === weekAt(realm, time) && time - weekStart(realm, time) <= CONTAINMENT_DAYS * DAY) {
    const row = edit(world, 'infections', ONLY);
    const due = Math.min(FINAL, Math.floor((time - weekStart(realm, time)) / WAVE));
    for (; row.wave < due; revise(row)) advance(row);
    const sick = row.sites.reduce((sum, { level }) => sum + level, 0) / row.sites.length;
    row.level = percent(row.level + GROWTH * (0.5 + sick / 100) * (1 - row.level / 100));
    row.sum += row.level;
    row.hours += 1;
    if (time - weekStart(realm, time) === CONTAINMENT_DAYS * DAY) countMembers(scene);
  }
  begin(scene);
  const { week, base } = infected(world)!;
  if (!base) edit(world, 'infections', ONLY).base = members(world, { week: week - 1, start: time }, 1);
}

/** An administrator tries how the worlds cope. */
export function infect(world: World, level: number): void {
  edit(world, 'infections', ONLY).level = percent(level);
}

/** An alliance pays to calm the whole world's infection, once a day. */
export function stabilize({ world }: Scene): void {
  const row = edit(world, 'infections', ONLY);
  row.level = percent(row.level - CALM);
}

/** A job today by somebody else on this site, other than this one. */
const isLinked = ({ jobs }: Readonly<Infection>, site: number, kind: number, player: number): boolean =>
  jobs.some(([where, what, who]) => where === site && what !== kind && who !== player);

const jobsOf = (row: Readonly<Infection>, day: number): Readonly<Infection> =>
  row.day === day ? row : { ...row, jobs: [] };

/** Where help is needed most. */
export const targetOf = ({ sites }: Readonly<SpreadState>): number =>
  sites.reduce((worst, site) => (site.level > worst.level ? site : worst)).id;

export const revisionOf = ({ week, revision }: Readonly<Infection>): string => `${week + 1}-${revision}`;

/** One order of the containment: on its site, and on the world's infection. `strength` weighs the latter. */
export function intervene(
  { realm, world, time }: Scene,
  player: number,
  { site, kind, priority, strength }: { site: number; kind: number; priority: number; strength: number },
): OutbreakReceipt {
  const day = dayAt(realm, time);
  const base = baseOf(world);
  const row = edit(world, 'infections', ONLY);
  if (row.day !== day) Object.assign(row, { day, jobs: [] });
  const linked = isLinked(row, site, kind, player);
  const place = row.sites.find(({ id }) => id === site)!;
  const { level: before, sealed, shield } = place;
  const majority = mandate(row);
  const isFirst = !row.jobs.some(([where, what]) => where === site && what === kind);
  treat(row, place, kind, doseFor(base), linked, weekday(realm, time) === 1 && site === row.previous, priority);
  if (row.jobs.filter(([where, what, who]) => where === site && what === kind && who !== player).length < 2) {
    row.jobs.push([site, kind, player]);
  }
  row.operations += 1;
  const isBarred = place.sealed > sealed || place.shield > shield;
  const moved = Math.abs(place.level - (row.revised[ids.indexOf(site)] ?? 0));
  if (isFirst || isBarred || moved >= UNNOTICED || mandate(row) !== majority) revise(row);
  relieve(world, base, strength * (linked ? 1 + COOPERATION / 100 : 1));
  return { sector: site, kind, before, after: place.level, linked, priority, at: time };
}

/** Takes the part of one member off the world's infection. */
export function relieve(world: World, base: number, strength: number): void {
  const row = edit(world, 'infections', ONLY);
  row.level = percent(row.level - (RELIEF * strength) / base);
}

export function repair(world: World): void {
  edit(world, 'infections', ONLY).repairs += 1;
}

/** The outbreak as one commander sees it; who treated a site is nobody's business. */
export function outbreakFor(
  { realm, world, time }: Scene,
  player: number,
  vote: number,
  last: OutbreakReceipt | undefined,
): Outbreak | undefined {
  const found = infected(world);
  if (!found) return undefined;
  const day = dayAt(realm, time);
  const row = jobsOf(found, day);
  const { wave, mine, village, previous, sites } = row;
  const next: SpreadState = { wave, mine, village, sites: sites.map((site) => ({ ...site })) };
  advance(next);
  return {
    revision: revisionOf(row),
    wave,
    nextAt: wave < FINAL ? weekStart(realm, time) + (wave + 1) * WAVE : 0,
    target: targetOf(row),
    dose: doseFor(baseOf(world)),
    mine,
    village,
    vote,
    choice: weekday(realm, time) > 3 ? mandate(row) : 0,
    previous,
    ...(last && { last }),
    sites: sites.map(({ id, level, sealed, shield }, i) => ({
      id,
      level: tenth(level),
      exact: level,
      next: next.sites[i]!.level,
      links: [0, 1, 2].map((kind) => isLinked(row, id, kind, player)),
      sealed: sealed > wave,
      shield: shield > wave,
      sealEnd: sealed,
      shieldEnd: shield,
    })),
  };
}
