import type { Habit, Orders, View } from './subject.ts';

/** Tables of this subject: one line each, with the row's type; `tables` holds their checks. */
export interface Tables {}

/** What both sides of a war share, such as the pairing of worlds. */
export interface CommonTables {}

export const orders: Orders = {};

export const view: View = {};

export const habits: readonly Habit[] = [];
