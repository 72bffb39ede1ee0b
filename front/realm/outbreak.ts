import type { World } from './record.ts';
import type { Habit, Orders, Scene, View } from './subject.ts';

/** Tables of this subject: one line each, with the row's type; `tables` holds their checks. */
export interface Tables {}

/** Percent of the world that is infected; alliances earn less by it. */
export const infectionOf = (_: World): number => 0;

/** An alliance pays to calm the whole world's infection, once a day. */
export function stabilize(_: Scene): void {}

export const orders: Orders = {};

export const view: View = {};

export const habits: readonly Habit[] = [];
