import type { Commander, World } from '../../ground/records.ts';
import { type Resources, worldHarvest } from '../../numbers/economy/income.ts';
import * as astrolabe from '../../progression/astrolabe/rules.ts';
import * as drone from '../../progression/drone/rules.ts';
import { CITY_RULES, WORLD_KINDS } from './city-tables.ts';
import { add, fresh, missionEvent, order, record, sync } from './rules.ts';
import type { GoalKind } from './tables.ts';

/**
 * What a deed on the main front's map stands for on a campaign's board, which such a city has not. Residents, champions,
 * astrolabe, fairs and drone go on asking for the latter.
 */
const BOARD_DEEDS: Readonly<Record<string, readonly GoalKind[]>> = {
  wonWorld: ['capture', 'siegeWin'],
  alliedWorld: ['teamWin'],
  solvedWorld: ['signals'],
  struckWorld: ['titan'],
  felledWorld: ['slay'],
  treatedWorld: ['healed'],
};

/** Damage that a point of the main front's raid stands for. */
const RAID_POINT = 10;

const inCity = (kind: string): boolean => CITY_RULES.POOLS.some((pool) => pool.some((goal) => goal === kind));

/** Switches a human's journal to the tables of a city played from the main front. Runs once. */
export function useWorldJournal(w: World, p: Commander | null | undefined): void {
  if (!p || p.bot || p.journal?.shared) return;
  fresh(w, p);
  const journal = p.journal!;
  // What is finished is paid by the rules it was finished under.
  order(w, p, { type: 'missionReward', id: 'all' });
  journal.shared = true;
  journal.honors.push(0);
  journal.life.roadWin = journal.life.expedition ?? 0;
  if (journal.contract && !inCity(journal.contract.kind)) {
    journal.contract = null;
    journal.retry = 0;
  }
  if (journal.lastContract && !inCity(journal.lastContract.kind)) journal.lastContract = null;
}

/** Counts progress that the main front reports; `historical` imports a total from before the journal. */
export function worldProgress(w: World, p: Commander, kind: string, n: number, historical = false): void {
  const goal = WORLD_KINDS.find((entry) => entry === kind);
  const { journal } = p;
  if (!journal?.shared || !goal || !Number.isSafeInteger(n) || n < 1) throw new Error('Invalid world mission');
  if (goal === 'joinedWorld') {
    if (journal.life.joinedWorld) return;
    n = 1;
  }
  if (historical) {
    add(journal.life, goal, n);
    return;
  }
  sync(w, p);
  record(w, p, journal, goal, n);
  if (goal !== 'harvestedWorld') return;
  const challenge = p.events.find(({ id }) => id === 'guard' || id === 'elite');
  if (challenge) challenge.progress = Math.min(challenge.goal, challenge.progress + n);
}

/** Counts something that the commander did on the main front's map. */
export function worldDeed(w: World, p: Commander, deed: string, times = 1): void {
  if (WORLD_KINDS.some((kind) => kind === deed)) worldProgress(w, p, deed, times);
  for (const goal of BOARD_DEEDS[deed] ?? []) missionEvent(w, p, goal, goal === 'titan' ? RAID_POINT * times : times);
  if (deed !== 'wonWorld') return;
  // A sector of the board brings this with its loot.
  p.wins += times;
  astrolabe.record(w, p, 'lands', times);
  drone.salvage(p, 'capture', times);
}

/** Counts a harvest on the main front's map, and tells what of it comes home with all that the city adds to its loads. */
export function worldLoad(w: World, p: Commander, { food = 0, metal = 0 }: Partial<Resources>): Resources {
  const load = worldHarvest(p, { food, metal });
  missionEvent(w, p, 'gathered', load.food + load.metal);
  return load;
}
