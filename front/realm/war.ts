import type { WarState, WarWorld } from '../snapshot.ts';
import { DAY, HOUR, isNewWeek, weekAt, weekday, WEEKS_IN_SEASON, weekStart } from './clock.ts';
import { pairWorlds, rivalOf } from './pairing.ts';
import { list, type World } from './record.ts';
import type { Habit, Look, Orders, Stage, View } from './subject.ts';

/** Tables of this subject: one line each, with the row's type; `tables` holds their checks. */
export interface Tables {}

/** What both sides of a war share; `commonTables` holds the checks. */
export interface CommonTables {}

const PHASES = ['Confinement', 'Confinement', 'Confinement', 'Confinement', 'Confinement', 'Invasion', 'Bilan'];
const OBJECTIVES = ['Relais', 'Porte', 'Fort', 'Capitale'];

/** A new week finds new rivals. */
export function hourTogether({ realm, time }: Stage): void {
  if (isNewWeek(realm, time)) pairWorlds(realm, weekAt(realm, time));
}

const side = (world: World | undefined): WarWorld => ({
  id: world?.id ?? 0,
  name: world?.about[1].name ?? 'L’écho',
  score: 0,
  battle: 0,
  infection: 0,
  average: 0,
  completion: 0,
  base: Math.max(1, world ? list(world, 'commanders').filter(({ behaviour }) => behaviour !== 'inactive').length : 1),
  effort: Array<number>(16).fill(0),
});

function war({ realm, world, time }: Look): WarState {
  const start = weekStart(realm, time);
  const day = weekday(realm, time);
  const week = weekAt(realm, time);
  return {
    start,
    day,
    season: Math.floor(week / WEEKS_IN_SEASON) + 1,
    week: (week % WEEKS_IN_SEASON) + 1,
    window: day === 6 ? Math.floor((time - start - 5 * DAY) / (6 * HOUR)) : 0,
    role: '',
    entry: [],
    objectives: OBJECTIVES,
    self: side(world),
    enemy: side(rivalOf(realm, world)),
    phase: PHASES[day - 1],
    nextAt: start + (day < 6 ? 5 : day) * DAY,
    now: time,
    story: '',
    chapter: '',
    title: '',
    status: '',
    journal: [],
    previous: '',
    replay: false,
    count: 0,
    powers: [],
    troops: 0,
    available: 0,
    roundRevision: '',
    plans: [],
    actions: [],
    technology: '',
    gold: 0,
    history: [],
    leaders: [],
    relics: [],
    occupation: [],
    draw: { legacy: true, commitment: '', seed: '', tied: false, selected: 0, proof: '' },
  };
}

export const orders: Orders = {};

export const view: View = { war };

export const habits: readonly Habit[] = [];
