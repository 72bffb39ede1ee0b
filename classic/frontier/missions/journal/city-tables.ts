import {
  type Chapter,
  CHAPTERS as STORY,
  type Festival,
  FESTIVALS as CALENDAR,
  type GoalKind,
  type Honor,
  type JournalRuleSet,
  RENOWN as STANDARD,
  type RenownRates,
  type Target,
} from './tables.ts';

/** Harvests on the main front's map that stand for the resources a chapter asks of gatherers. */
const HARVESTS: Readonly<Record<number, number>> = { 25: 1, 150: 3, 500: 6, 1800: 12, 4500: 25 };

/** Chapters that lose their titans take another name. */
const NAMES: Readonly<Record<number, { fr: string; en: string }>> = {
  8: { fr: 'La route des éclaireurs', en: 'Scout trail' },
  13: { fr: 'Les sentiers de la Varrow', en: 'Varrow trails' },
  21: { fr: 'Les guides de la Varrow', en: 'Varrow guides' },
};

/** What a goal of the campaign board becomes on the main front's map. */
function cityGoal([kind, target]: Target): Target {
  switch (kind) {
    case 'capture':
    case 'territory':
      return ['exploredWorld', target];
    case 'gathered':
      return ['harvestedWorld', HARVESTS[target] ?? 1];
    case 'elite':
      return ['expedition', target];
    case 'titan':
      return ['roadWin', 5];
    case 'slay':
      return ['roadWin', 10 * target];
    default:
      return [kind, target];
  }
}

const CHAPTERS: readonly Chapter[] = STORY.map((chapter, index) => ({
  ...chapter,
  ...NAMES[index],
  goals: [cityGoal(chapter.goals[0]), cityGoal(chapter.goals[1]), cityGoal(chapter.goals[2])],
}));

// The last daily task pays a ticket in both sets.
const DAILY: readonly Target[] = [
  ['works', 1],
  ['trained', 8],
  ['roadWin', 1],
  ['harvestedWorld', 1],
  ['upgrades', 2],
  ['studied', 1],
  ['helpedWorld', 1],
  ['contracts', 1],
];

const WEEKLY: readonly Target[] = [
  ['works', 7],
  ['trained', 75],
  ['roadWin', 7],
  ['harvestedWorld', 5],
  ['upgrades', 12],
  ['studied', 4],
  ['recruits', 4],
  ['wonWorld', 1],
  ['contracts', 5],
  ['helpedWorld', 3],
];

/** Rows 0 to 8 stand for the same rows of the standard set, whose ranks a journal keeps; the last row is new. */
const HONORS: readonly Honor[] = [
  ['helpedWorld', [1, 3, 10, 25, 60]],
  ['wonWorld', [1, 5, 15, 40, 100]],
  ['roadWin', [1, 5, 20, 60, 150]],
  ['exploredWorld', [1, 10, 40, 100, 250]],
  ['harvestedWorld', [1, 5, 15, 45, 120]],
  ['expedition', [1, 3, 8, 15, 30]],
  ['contracts', [1, 3, 10, 25, 60]],
  ['trained', [10, 50, 150, 300, 800]],
  ['promoted', [5, 25, 100, 300, 800]],
  ['joinedWorld', [1]],
];

const FESTIVAL_POINTS: readonly Festival['points'][] = [
  { works: 45, forgeDone: 40, charter: 12, studied: 55, trained: 2, exploredWorld: 12 },
  { harvestedWorld: 65, exploredWorld: 15, contracts: 45, roadWin: 25 },
  { upgrades: 28, roadWin: 35, recruits: 26 },
  { exploredWorld: 25, wonWorld: 95, roadWin: 30 },
  { trained: 4, promoted: 3, studied: 45, roadWin: 20 },
  { helpedWorld: 65, joinedWorld: 70, wonWorld: 90, harvestedWorld: 40, trained: 2 },
];

const FESTIVALS: readonly Festival[] = CALENDAR.map((festival, row) => ({
  ...festival,
  points: FESTIVAL_POINTS[row] ?? {},
}));

const SHARED_ACTIVITIES = [
  'works',
  'studied',
  'trained',
  'promoted',
  'upgrades',
  'contracts',
  'forgeDone',
  'expedition',
] as const satisfies readonly GoalKind[];

const RENOWN: RenownRates = {
  ...Object.fromEntries(SHARED_ACTIVITIES.map((kind) => [kind, STANDARD[kind]])),
  exploredWorld: [15, 1200],
  harvestedWorld: [40, 800],
  roadWin: [18, 900],
  wonWorld: [85, 850],
  helpedWorld: [30, 600],
  joinedWorld: [50, 50],
};

/** The journal of a city played from the main front. Indices match the standard set, so progress carries over. */
export const CITY_RULES: JournalRuleSet = {
  CHAPTERS,
  DAILY,
  WEEKLY,
  HONORS,
  FESTIVALS,
  RENOWN,
  POOLS: [['works', 'studied'], ['roadWin'], ['trained', 'upgrades', 'recruits']],
};

/** Progress that the main front reports. */
export const WORLD_KINDS: readonly GoalKind[] = [
  'exploredWorld',
  'harvestedWorld',
  'wonWorld',
  'helpedWorld',
  'joinedWorld',
];
