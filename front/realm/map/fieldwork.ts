import type { Habit, Orders, View } from '../subject.ts';

/** Tables of this subject: one line each, with the row's type; `tables` holds their checks. */
export interface Tables {}

export const orders: Orders = {};

export const view: View = {
  world: () => ({
    pins: [],
    field: { explored: [], harvested: [], remaining: 0, helped: [], helpLeft: 0 },
    move: { reason: 'Bientôt.', remaining: 0, until: 0 },
  }),
};

export const habits: readonly Habit[] = [];
