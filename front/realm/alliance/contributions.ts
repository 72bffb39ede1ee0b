import { CONQUEST } from '../../ground/tarrowen.ts';
import { MOST_WEIGHT } from '../../social/rules.ts';
import { between, type Checks, listOf, nullable, recordOf, shape, since, whole } from '../checks.ts';
import { DAY, dayAt, dayStart } from '../clock.ts';
import { edit, insert, list, read, type Realm, remove, type Row, type World } from '../record.ts';
import type { Scene } from '../subject.ts';
import { factsAt } from '../map/lands.ts';
import { chronicleOf, note } from './chronicle.ts';

/** What an exclusion takes from a member. */
interface Place {
  alliance: number;
  rank: number;
  since: number;
  days: Record<string, number>;
  /** Whoever is a member again by then has it back. */
  until: number;
}

/** What a commander did for alliances, under the commander's number; made with the first deed. */
export interface Standing extends Row {
  /** In all, also for former alliances. */
  points: number;
  /** For the present alliance, by day; only the latest days. */
  days: Record<string, number>;
  /** When they entered the present alliance, and when they last walked out of one. */
  since: number;
  left: number;
  /** Day of the last call for help, counted from 1. */
  asked: number;
  /** When their last team left for the relay. */
  worked: number;
  /** Whom they helped lately, and on which day. */
  helped: Record<string, number>;
  /** When they excluded members of long standing, within a day, and planned operations, within an hour. */
  excluded: number[];
  planned: number[];
  /** Lost by the last exclusion, until they join an alliance. */
  lost: Place | null;
}

export interface Tables {
  standings: Standing;
}

export const tables: Checks<Tables> = {
  standings: {
    points: whole,
    days: recordOf(whole),
    since: whole,
    left: whole,
    asked: whole,
    worked: whole,
    helped: recordOf(whole),
    excluded: since(listOf(whole), []),
    planned: since(listOf(whole), []),
    lost: since(
      nullable(
        shape<Place>({ alliance: whole, rank: between(1, 4), since: whole, days: recordOf(whole), until: whole }),
      ),
      null,
    ),
  },
};

/** Days of play that weigh in the income, the present one included. */
export const WEIGHED_DAYS = 7;

const NONE: Readonly<Standing> = {
  id: 0,
  points: 0,
  days: {},
  since: 0,
  left: 0,
  asked: 0,
  worked: 0,
  helped: {},
  excluded: [],
  planned: [],
  lost: null,
};

export const standingOf = (world: World, player: number): Readonly<Standing> => world.standings[player] ?? NONE;

export const editStanding = (world: World, player: number): Standing =>
  world.standings[player]
    ? edit(world, 'standings', player)
    : insert(world, 'standings', { ...structuredClone(NONE), id: player });

/** Books what a commander did for the common cause. */
export function contribute({ realm, world, time }: Scene, player: number, points: number): void {
  if (points <= 0) return;
  const row = editStanding(world, player);
  row.points += points;
  if (!world.commanders[player]?.alliance) return;
  const today = dayAt(realm, time);
  row.days = lately(row.days, today);
  row.days[today] = (row.days[today] ?? 0) + points;
}

const lately = (days: Readonly<Record<string, number>>, today: number): Record<string, number> =>
  Object.fromEntries(Object.entries(days).filter(([day]) => Number(day) > today - WEIGHED_DAYS));

/** Share in the income by contribution; 0 without a useful deed lately. */
export function weightOf(realm: Realm, world: World, player: number, time: number): number {
  const first = dayAt(realm, time) - WEIGHED_DAYS;
  let sum = 0;
  for (const [day, points] of Object.entries(standingOf(world, player).days)) if (Number(day) > first) sum += points;
  return Math.min(MOST_WEIGHT, sum);
}

/** When the last deed stops counting. */
export function eligibleUntil(realm: Realm, world: World, player: number, time: number): number {
  const days = Object.keys(standingOf(world, player).days).map(Number);
  const last = Math.max(-1, ...days);
  return last < 0 ? 0 : dayStart(realm, time) + (last - dayAt(realm, time) + WEIGHED_DAYS) * DAY;
}

/** A siege has given a land to an alliance: points for whoever fought, a line for both sides. */
export function conquered(scene: Scene, sector: number, former: number, players: readonly number[]): void {
  const { world } = scene;
  const name = factsAt(world, sector).name;
  const winner = read(world, 'lands', sector).owner;
  for (const player of new Set(players)) contribute(scene, player, CONQUEST);
  note(scene, winner, `Secteur ${sector} conquis · ${name}`);
  if (former) note(scene, former, `Secteur ${sector} perdu · ${name} · ${world.alliances[winner]?.name ?? ''}`);
}

/** Lands that an alliance has lost since then, as its journal tells, the latest at the end. */
export const lostSince = (world: World, alliance: number, since: number): number[] =>
  chronicleOf(world, alliance).flatMap(({ at, text: line }) => {
    const sector = at > since && /^Secteur (\d+) perdu/.exec(line)?.[1];
    return sector ? [Number(sector)] : [];
  });

/** Standings without their commander go. */
export function mend({ world }: Scene): void {
  for (const { id } of list(world, 'standings')) if (!world.commanders[id]) remove(world, 'standings', id);
}
