import { DAY, HOUR, MINUTE, WEEK } from '../../shared/milliseconds.ts';
import { game, type Realm } from './record.ts';

export { DAY, HOUR, MINUTE, WEEK };
export { WEEKS as WEEKS_IN_SEASON } from '../war/tables.ts';

/** Days since the game began, from 0. They change at 00:00 UTC. */
export const dayAt = (realm: Realm, time: number): number => Math.floor((time - game(realm).start) / DAY);

export const dayStart = (realm: Realm, time: number): number => game(realm).start + dayAt(realm, time) * DAY;

/** 1 "Lundi" to 7 "Dimanche": the game's first day is its first Monday, whatever the real weekday. */
export const weekday = (realm: Realm, time: number): number => (dayAt(realm, time) % 7) + 1;

/** Weeks since the game began, from 0. */
export const weekAt = (realm: Realm, time: number): number => Math.floor(dayAt(realm, time) / 7);

export const weekStart = (realm: Realm, time: number): number => game(realm).start + weekAt(realm, time) * WEEK;

/** Whether `time` is the first moment of a day, or of a week: for the hooks that run every hour. */
export const isNewDay = (realm: Realm, time: number): boolean => (time - game(realm).start) % DAY === 0;
export const isNewWeek = (realm: Realm, time: number): boolean => (time - game(realm).start) % WEEK === 0;
