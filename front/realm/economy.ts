/*
 * Shows an economy at rest: the view reads the calendar, the seat's timer setting and the city's
 * building levels, and fills most other fields with fixed or empty values. It has no orders or
 * habits, so nothing here changes the realm.
 */
import type { EconomyState } from '../snapshot.ts';
import { dayAt, DAY, WEEKS_IN_SEASON } from './clock.ts';
import type { Habit, Look, Orders, View } from './subject.ts';

/** Tables of this subject: one line each, with the row's type; `tables` holds their checks. */
export interface Tables {}

const SEASON_DAYS = 7 * WEEKS_IN_SEASON;

function economy({ realm, world, me, time }: Look): EconomyState {
  // Seasons count from 1 and their days from 0. With seasons of 42 days, day 41 is the last of
  // season 1, and day 42 becomes season 2, day 0.
  const day = dayAt(realm, time);
  const levels = world.cities[me.id]?.note.buildings ?? {};
  // Without a city, or for a building it lacks, the level is 0.
  const level = (id: string): number => levels[id] ?? 0;
  return {
    season: Math.floor(day / SEASON_DAYS) + 1,
    day: day % SEASON_DAYS,
    themes: [{ id: 'ember', name: 'Braise', hue: 36 }],
    theme: 'ember',
    roles: [],
    role: 0,
    talents: [],
    rank: 0,
    talentAt: 0,
    switchAt: 0,
    missions: [],
    ready: 0,
    board: {
      event: { name: '', story: '', relic: '' },
      difficulties: [],
      choice: null,
      done: false,
      orders: [],
      claimed: [],
    },
    field: { progress: 0, activity: 0, studies: [], level: 1, title: '', nextXP: 1, minutes: 0 },
    relics: [],
    xp: 0,
    catchup: false,
    fastTimers: realm.common.seats[me.account].fast,
    levels: {
      tech: level('tech'),
      hq: level('hq'),
      mill: level('mill'),
      barracks: level('barracks'),
      hospital: level('hospital'),
      foundry: level('foundry'),
      lab: level('lab'),
    },
    project: null,
    projects: [],
    total: 0,
    commandXP: 0,
    level: 0,
    premium: false,
    stars: 0,
    until: time + DAY,
    offers: [],
    receipts: [],
    spent: 0,
  };
}

export const orders: Orders = {};

export const view: View = { economy };

export const habits: readonly Habit[] = [];
