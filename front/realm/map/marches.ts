import type { Habit, Orders, View } from '../subject.ts';

/** Tables of this subject: one line each, with the row's type; `tables` holds their checks. */
export interface Tables {}

export const orders: Orders = {};

export const view: View = { world: () => ({ armies: [], rallies: [], battles: [], reports: [] }) };

export const habits: readonly Habit[] = [];
