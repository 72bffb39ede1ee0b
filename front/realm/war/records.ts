import type { OutbreakReceipt, RoundDeployment, WarWorld } from '../../snapshot.ts';
import { OBJECTIVES } from '../../war/rules.ts';
import { ENLISTED, ROUNDS } from '../../war/tables.ts';
import {
  between,
  type Checks,
  flag,
  listOf,
  number,
  optional,
  pairOf,
  shape,
  since,
  type Test,
  text,
  whole,
} from '../checks.ts';
import { isLent, type Lent } from '../city/city.ts';
import { DAY, weekAt, WEEKS_IN_SEASON } from '../clock.ts';
import type { Commander } from '../people/commanders.ts';
import { edit, insert, list, type Realm, type Row, type World } from '../record.ts';

/** A week's war between two worlds. Both read the same row, so both tell the same. */
export interface War extends Row {
  /** Weeks since the game began. */
  week: number;
  start: number;
  /** The worlds' numbers, the smaller first; 0 is the echo. */
  low: number;
  high: number;
  /** Decides a perfect tie. Nobody may see it before Saturday. */
  seed: string;
  /** Who won the containment and invades; −1 until Friday night. */
  invader: number;
  tied: boolean;
  /** Saturday's rounds begun, up to 4; 5 once the last one is closed. */
  rounds: number;
  /** The invader's entry objective by round. */
  entry: number[];
  /** The echo as Friday night and each closed round have left it. */
  echo?: WarWorld;
  ending?: Ending;
}

/** How a week ended; in `sides` the smaller world comes first. */
export interface Ending {
  /** −1 when nobody fought. */
  winner: number;
  sides: [WarWorld, WarWorld];
  /** Who did most in either world, or an empty name. */
  heroes: [string, string];
}

/** What a world does together in a war week. One row, number 1. */
export interface Campaign extends Row {
  week: number;
  /** Power by 4 × round + objective. */
  effort: number[];
  /** Votes for relay and gate, by 2 × round + choice. */
  entries: number[];
  /** Blows against the week's boss. */
  hits: number;
  /** Part of the season's technology that is studied. */
  study: number;
  /** It is known for the rest of the season, however many join the world. */
  learned: boolean;
  story: [number, number];
  legacy: [number, number];
  relics: { season: number; name: string }[];
  /** The legacy that the last season left, as its place in the table; −1 for none. */
  heritage: number;
}

/** A commander's part in the war, under the commander's number; made with the first deed. */
export interface Fighter extends Row {
  season: number;
  /** Contributions of the season. */
  total: number;
  week: number;
  /** Participations of the week. */
  count: number;
  /** Once a week: story, legacy, study, repair. */
  done: string[];
  /** Votes for the entry by round; −1 for none. */
  entries: number[];
  /** The site that the commander voted for on Wednesday, or 0. */
  vote: number;
  deployments: RoundDeployment[];
  /** The last order of the containment. */
  last?: OutbreakReceipt;
  /** Day of the last operation, and what was done on it: the three jobs, 3 for the boss. */
  day: number;
  today: number[];
  /** The last two weeks that were paid, newest first. */
  past: Spoils[];
  /** Weeks paid in all, and their gold. */
  wars: number;
  gold: number;
}

interface Spoils {
  week: number;
  global: number;
  team: number;
  personal: number;
  deployments: RoundDeployment[];
}

/** Soldiers who wait for their round: they have left the city already. */
interface Reserve extends Row {
  player: number;
  week: number;
  slot: number;
  choice: number;
  lent: Lent;
}

export interface Tables {
  campaigns: Campaign;
  fighters: Fighter;
  reserves: Reserve;
}

export interface CommonTables {
  wars: War;
}

const objective = between(0, OBJECTIVES - 1);
const isDeployment: Test<RoundDeployment> = shape<RoundDeployment>({
  slot: between(0, ROUNDS - 1),
  choice: objective,
  power: whole,
  units: whole,
});
const isSide: Test<WarWorld> = shape<WarWorld>({
  id: whole,
  name: text,
  score: number,
  battle: whole,
  infection: number,
  average: number,
  completion: number,
  base: whole,
  effort: listOf(whole),
});

export const commonTables: Checks<CommonTables> = {
  wars: {
    week: whole,
    start: whole,
    low: whole,
    high: whole,
    seed: text,
    invader: between(-1, Number.MAX_SAFE_INTEGER),
    tied: flag,
    rounds: between(0, ROUNDS + 1),
    entry: listOf(objective),
    echo: optional(isSide),
    ending: optional(
      shape<Ending>({
        winner: between(-1, Number.MAX_SAFE_INTEGER),
        sides: pairOf(isSide),
        heroes: pairOf(text),
      }),
    ),
  },
};

export const tables: Checks<Tables> = {
  campaigns: {
    week: whole,
    effort: listOf(whole),
    entries: listOf(whole),
    hits: whole,
    study: whole,
    learned: since(flag, false),
    story: pairOf(whole),
    legacy: pairOf(whole),
    relics: listOf(shape<Campaign['relics'][number]>({ season: whole, name: text })),
    heritage: between(-1, 99),
  },
  fighters: {
    season: whole,
    total: whole,
    week: whole,
    count: whole,
    done: listOf(text),
    entries: listOf(between(-1, 1)),
    vote: whole,
    deployments: listOf(isDeployment),
    last: optional(
      shape<OutbreakReceipt>({
        sector: whole,
        kind: whole,
        before: number,
        after: number,
        linked: flag,
        priority: whole,
        at: whole,
      }),
    ),
    day: whole,
    today: listOf(whole),
    past: listOf(
      shape<Spoils>({ week: whole, global: whole, team: whole, personal: whole, deployments: listOf(isDeployment) }),
    ),
    wars: whole,
    gold: whole,
  },
  reserves: { player: whole, week: whole, slot: between(0, ROUNDS - 1), choice: objective, lent: isLent },
};

export const ONLY = 1;

export const seasonOf = (week: number): number => Math.floor(week / WEEKS_IN_SEASON) + 1;

const NOVICE: Readonly<Fighter> = {
  id: 0,
  season: 0,
  total: 0,
  // Neither a week nor a day: `present` fills in lists of its own.
  week: -1,
  count: 0,
  done: [],
  entries: [],
  vote: 0,
  deployments: [],
  day: -1,
  today: [],
  past: [],
  wars: 0,
  gold: 0,
};

/** Nothing of a former week, season or day. */
function present(row: Readonly<Fighter>, week: number, day: number): Fighter {
  const now = { ...row, past: [...row.past] };
  if (row.week !== week)
    Object.assign(now, { week, count: 0, done: [], vote: 0, deployments: [], entries: [-1, -1, -1, -1] });
  if (row.season !== seasonOf(week)) Object.assign(now, { season: seasonOf(week), total: 0 });
  if (row.day !== day) Object.assign(now, { day, today: [] });
  return now;
}

/** A commander's part as it stands now; days are counted from 0. */
export const fighterAt = (world: World, player: number, week: number, day: number): Readonly<Fighter> =>
  present(world.fighters[player] ?? NOVICE, week, day);

export function editFighter(world: World, player: number, week: number, day: number): Fighter {
  if (!world.fighters[player]) {
    return insert(world, 'fighters', { ...present(NOVICE, week, day), id: player });
  }
  const row = edit(world, 'fighters', player);
  return Object.assign(row, present(row, week, day));
}

const FRIDAY = 4 * DAY;

/**
 * Whether somebody has played the war since the beginning of a week, and was there before its Friday: accounts made for
 * Saturday are none. Only operations and blows at the boss tell: votes and lessons are given in passing, and Saturday's
 * soldiers come when the size is settled.
 */
export function isMember(
  world: World,
  { id, account, behaviour, joined }: Readonly<Commander>,
  { week, start }: Pick<War, 'week' | 'start'>,
  least = ENLISTED,
): boolean {
  if (!account) return behaviour !== 'inactive';
  const row = world.fighters[id];
  if (!row || row.week < week || joined >= start + FRIDAY) return false;
  return row.count - row.done.length - row.deployments.length >= least;
}

/** The war that a world fights in a week. */
export const warOf = (realm: Realm, world: number, week: number): Readonly<War> | undefined =>
  list(realm.common, 'wars').find((war) => war.week === week && (war.low === world || war.high === world));

export const warNow = (realm: Realm, world: number, time: number): Readonly<War> | undefined =>
  warOf(realm, world, weekAt(realm, time));
