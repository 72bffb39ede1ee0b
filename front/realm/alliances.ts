import { type Checks, text, whole } from './checks.ts';
import type { Commander } from './commanders.ts';
import { listBy, type Row, type World } from './record.ts';
import type { Habit, Orders, View } from './subject.ts';

/** Its members are the commanders that name it; who has rank 5 leads. */
export interface Alliance extends Row {
  name: string;
  tag: string;
  badge: string;
  /** # and six hexadecimal digits, or empty. */
  color: string;
  /** Headquarters, 1 to 50. */
  level: number;
  gold: number;
  founded: number;
}

export interface Tables {
  alliances: Alliance;
}

export const tables: Checks<Tables> = {
  alliances: { name: text, tag: text, badge: text, color: text, level: whole, gold: whole, founded: whole },
};

export const MAX_MEMBERS = 100;

/** In the order of their numbers. */
export const members = (world: World, alliance: number): readonly Readonly<Commander>[] =>
  listBy(world, 'commanders', 'alliance', alliance);

export const leader = (world: World, alliance: number): Readonly<Commander> | undefined =>
  members(world, alliance).find((member) => member.rank === 5);

export const orders: Orders = {};

export const view: View = {};

export const habits: readonly Habit[] = [];
