import type { Habit, Orders, View } from './subject.ts';

/** Tables of this subject: one line each, with the row's type; `tables` holds their checks. */
export interface Tables {}

export const orders: Orders = {};

export const view: View = { social: () => ({ rooms: [], blocked: [] }) };

export const habits: readonly Habit[] = [];
