/*
 * Counts the marked encounters of a whole world against a weekly goal, and grants a gold boost
 * during the week after a success. A week's row is created by the hourly step or by the first
 * counted intervention, whichever comes first, and its goal stays fixed from then on. The view
 * combines that row with the chapter texts, which are derived from the week number and not stored.
 */
import { inTurn } from '../../../shared/arithmetic.ts';
import { BOOST } from '../../ground/encounters.ts';
import type { EncounterKind, WeeklyObjective } from '../../snapshot.ts';
import { PAST } from '../../war/tables.ts';
import { type Checks, whole } from '../checks.ts';
import { WEEK, weekAt, WEEKS_IN_SEASON, weekStart } from '../clock.ts';
import { plays } from '../people/commanders.ts';
import { edit, insert, list, type Realm, remove, type Row, type World } from '../record.ts';
import type { Scene, View } from '../subject.ts';
import { seasonOf } from '../war/records.ts';
import { CHAPTERS, type Chapter } from './objective-tables.ts';

/** What a world did together in a week, under the week's number and one. */
interface Quest extends Row {
  progress: number;
  goal: number;
}

export interface Tables {
  quests: Quest;
}

export const tables: Checks<Tables> = { quests: { progress: whole, goal: whole } };

const SMALLEST_GOAL = 10;
/** Interventions that a week can expect of simulated commanders, at most, and of each person: it takes both. */
const SIMULATED = 1.3;
const SIMULATED_MOST = 165;
const PERSON = 12;

const chapterOf = (week: number): Chapter => inTurn(CHAPTERS, week);
const questOf = (world: World, week: number): Readonly<Quest> | undefined => world.quests[week + 1];
const isWon = (quest: Readonly<Quest> | undefined): boolean => !!quest && quest.progress >= quest.goal;

/** The goal follows the people who play in the week's first hour. */
function newQuest(world: World, week: number, time: number): Quest {
  const active = list(world, 'commanders').filter((row) => plays(world, row, time));
  const people = active.filter(({ account }) => account).length;
  // With 200 simulated commanders and 5 people active, 1.3 × 200 = 260 is capped at 165, and 5 ×
  // 12 = 60 brings the goal to 225. Two simulated commanders alone give 2.6, which the smallest
  // goal lifts to 10.
  const expected = Math.min(SIMULATED_MOST, SIMULATED * (active.length - people)) + PERSON * people;
  return { id: week + 1, progress: 0, goal: Math.max(SMALLEST_GOAL, Math.round(expected)) };
}

function begin(world: World, week: number, time: number): void {
  // Repeated calls in a week must leave the row alone, or progress would return to zero.
  if (questOf(world, week)) return;
  insert(world, 'quests', newQuest(world, week, time));
  // Ids run one ahead of weeks, so this id belongs to the week just before the oldest one that the
  // history shows.
  remove(world, 'quests', week - PAST);
}

export function hour({ realm, world, time }: Scene): void {
  begin(world, weekAt(realm, time), time);
}

export const isFeatured = (realm: Realm, time: number, kind: EncounterKind): boolean =>
  chapterOf(weekAt(realm, time)).kinds.includes(kind);

/** Gold that each marked encounter pays more, when the week before was a success. */
export const boost = ({ realm, world, time }: Scene): number =>
  isWon(questOf(world, weekAt(realm, time) - 1)) ? BOOST : 0;

/** Somebody has taken part in a marked encounter. */
export function countIntervention({ realm, world, time }: Scene): void {
  const week = weekAt(realm, time);
  // An intervention can come before the hourly step of a new week, and the edit below needs the
  // row.
  begin(world, week, time);
  edit(world, 'quests', week + 1).progress += 1;
}

function chapter({ realm, world, time }: Scene): WeeklyObjective {
  const week = weekAt(realm, time);
  // Before the row exists, the view shows a provisional goal without storing it; the stored one
  // may differ if other commanders are active by then.
  const quest = questOf(world, week) ?? newQuest(world, week, time);
  const { name, task, ending } = chapterOf(week);
  // Newest first, leaving out weeks before the world's first and weeks without a row.
  const past = Array.from({ length: PAST }, (_, i) => week - 1 - i).filter((n) => n >= 0 && questOf(world, n));
  return {
    season: seasonOf(week),
    week: (week % WEEKS_IN_SEASON) + 1,
    name,
    task,
    progress: quest.progress,
    goal: quest.goal,
    won: isWon(quest),
    ending,
    end: weekStart(realm, time) + WEEK,
    boost: isWon(questOf(world, week - 1)),
    history: past.map((n) => {
      const old = questOf(world, n)!;
      const { name: title, ending: close } = chapterOf(n);
      return {
        season: seasonOf(n),
        name: title,
        progress: old.progress,
        goal: old.goal,
        ending: isWon(old) ? close : '',
      };
    }),
  };
}

export const view: View = { world: (look) => ({ chapter: chapter(look) }) };
