import { inTurn } from '../../../../shared/arithmetic.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { ContractOffer, Counts, JournalPeriod, OperationsJournal, SeasonTrack } from './records.ts';
import { day } from '../../ground/lookups.ts';
import { CITY_RULES } from './city-tables.ts';
import {
  chapterPrize,
  chestPrize,
  chestSteps,
  CONTRACT_GOALS,
  CONTRACT_SECONDS,
  EVENT_SECONDS,
  eventPrize,
  eventSteps,
  honorPrize,
  type JournalRuleSet,
  type Prize,
  prize,
  STANDARD_RULES,
  type Target,
  taskPrize,
} from './tables.ts';

/** A reward that can be claimed; computed when needed, never stored. */
export interface ClaimRow {
  id: string;
  done: boolean;
  reward: Prize;
  /** Of daily and weekly tasks. */
  goal?: Target;
}

/** A chapter, or a step of an honor. */
interface MilestoneRow extends ClaimRow {
  /** Row of the honor; absent for a chapter. */
  honor?: number;
}

export const journalRules = (journal: { shared?: boolean }): JournalRuleSet =>
  journal.shared ? CITY_RULES : STANDARD_RULES;

export const freshTrack = (season: number): SeasonTrack => ({ season, points: 0, paid: 0, activity: {} });

/** Weeks begin on Monday at midnight UTC; day 0 was a Thursday. */
export const weekOf = (today: number): number => Math.floor((today + 3) / 7);
/** The Monday after a day. */
export const weekEnd = (today: number): number => 7 * (weekOf(today) + 1) - 3;

/** Festival round; the margin keeps a boundary reached by small steps inside the new round. */
export const roundOf = (w: Pick<World, 'time'>): number => Math.floor((w.time + 1e-8) / EVENT_SECONDS);

const sum = (levels: Record<string, number>): number => Object.values(levels).reduce((total, n) => total + n, 0);
const standing = (levels: Record<string, number>): number => Object.values(levels).filter((n) => n > 0).length;

/** Sectors held besides the headquarters. */
export const territory = (w: Pick<World, 'tiles'>, p: Pick<Commander, 'id' | 'home'>): number =>
  w.tiles.reduce((held, tile) => held + (tile.owner === p.id && tile.id !== p.home ? 1 : 0), 0);

/** Goals measured on the commander as it stands. */
export const live = (w: World, p: Commander) => ({
  hq: p.buildings.hq,
  lab: p.buildings.lab,
  sites: standing(p.buildings),
  research: sum(p.research),
  heroes: standing(p.heroes),
  levels: sum(p.heroes),
  best: Math.max(...Object.values(p.heroes)),
  gear: sum(p.gear) + sum(p.armor) + sum(p.scanner),
  territory: territory(w, p),
});

/** What chapters and honors are measured against. */
export function totals(w: World, p: Commander, journal: OperationsJournal): Counts {
  const now = live(w, p);
  return { ...journal.life, ...now, territory: Math.max(now.territory, journal.life.territory ?? 0) };
}

const met = (counts: Counts, [kind, target]: Target): boolean => (counts[kind] ?? 0) >= target;

/** The day's tasks, then its activity chests. */
export function dailyRows(journal: Pick<OperationsJournal, 'day' | 'shared'>): ClaimRow[] {
  const { id, counts } = journal.day;
  const tasks: ClaimRow[] = journalRules(journal).DAILY.map((goal, i) => ({
    id: `day:${id}:${i}`,
    goal,
    done: met(counts, goal),
    reward: taskPrize('day', i),
  }));
  const finished = tasks.filter((task) => task.done).length;
  const chests = chestSteps.map((step, i) => ({
    id: `chest:${id}:${i}`,
    done: finished >= step,
    reward: chestPrize(i),
  }));
  return [...tasks, ...chests];
}

export function weeklyRows(journal: Pick<OperationsJournal, 'week' | 'shared'>): ClaimRow[] {
  const { id, counts } = journal.week;
  return journalRules(journal).WEEKLY.map((goal, i) => ({
    id: `week:${id}:${i}`,
    goal,
    done: met(counts, goal),
    reward: taskPrize('week', i),
  }));
}

/** The personal chests of the festival round. */
export function festivalRows({ event: { id, counts } }: { event: JournalPeriod }): ClaimRow[] {
  const points = counts.points ?? 0;
  return eventSteps.map((step, i) => ({ id: `event:${id}:${i}`, done: points >= step, reward: eventPrize(i) }));
}

/** The current chapter, and the next step of every honor that has one. */
export function milestoneRows(journal: OperationsJournal, counts: Counts): MilestoneRow[] {
  const { CHAPTERS, HONORS } = journalRules(journal);
  const rows: MilestoneRow[] = [];
  const index = journal.chapter;
  if (index < CHAPTERS.length) {
    const done = CHAPTERS[index]!.goals.every((goal) => met(counts, goal));
    rows.push({ id: `chapter:${index}`, done, reward: chapterPrize(index) });
  }
  HONORS.forEach(([kind, steps], honor) => {
    const rank = journal.honors[honor]!;
    if (rank >= steps.length) return;
    const done = met(counts, [kind, steps[rank]!]);
    rows.push({ id: `honor:${honor}:${rank}`, honor, done, reward: honorPrize(rank) });
  });
  return rows;
}

/** One contract from each pool; they change with every contract accepted and every day. */
export function contractOffers(w: World, p: Commander, journal: OperationsJournal): ContractOffer[] {
  const level = Math.min(5, 1 + Math.floor(p.buildings.hq / 6));
  return journalRules(journal).POOLS.map((pool, i) => {
    const kind = inTurn(pool, journal.serial + day(w) + i);
    const combat = i === 1;
    const factor = combat ? level * 1.4 : level;
    return {
      id: `take:${journal.serial}:${kind}`,
      kind,
      goal: Math.ceil((CONTRACT_GOALS[kind] ?? 1) * (1 + (level - 1) * 0.3)),
      seconds: CONTRACT_SECONDS,
      reward: prize(Math.round(60 * factor), Math.round(70 * factor), Math.ceil(5 * factor), combat ? 1 : 0),
    };
  });
}
