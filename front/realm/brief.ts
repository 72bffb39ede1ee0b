import type { Orders, View } from './subject.ts';

/** Tables of this subject: one line each, with the row's type; `tables` holds their checks. */
export interface Tables {}

export const orders: Orders = {};

export const view: View = {
  brief: ({ world, me, time }) => ({
    pending: false,
    revision: 0,
    base: {
      at: time,
      gold: world.purses[me.id].gold,
      merit: world.purses[me.id].merit,
      week: 0,
      infection: 0,
      alliance: world.alliances[me.alliance]?.name ?? '',
      land: 0,
    },
    gains: [],
    income: [],
    rewards: { n: 0, gold: 0 },
  }),
};
