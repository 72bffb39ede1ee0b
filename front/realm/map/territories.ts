import { between, type Checks, whole } from '../checks.ts';
import { listBy, type Row, type World } from '../record.ts';
import type { Habit, Orders, View } from '../subject.ts';

/** One of the 500 sectors; its name, region, resource and rate follow from its number. */
export interface Land extends Row {
  /** Alliance, or 0. */
  owner: number;
  /** Fortification, 0 to 5. */
  level: number;
  /** When it last changed hands, or 0. */
  taken: number;
}

export interface Tables {
  lands: Land;
}

export const tables: Checks<Tables> = { lands: { owner: whole, level: between(0, 5), taken: whole } };

export const LANDS = 500;

/** The lands of an alliance, in the order of their numbers. */
export const landsOf = (world: World, alliance: number): readonly Readonly<Land>[] =>
  listBy(world, 'lands', 'owner', alliance);

export const orders: Orders = {};

export const view: View = {};

export const habits: readonly Habit[] = [];
