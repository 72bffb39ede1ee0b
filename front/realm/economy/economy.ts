/*
 * Joins expeditions and shop into one subject: tables, orders and views are merged, the shop's
 * entry winning where both use a name, and the habits follow one another.
 */
import type { EconomyState } from '../../snapshot.ts';
import type { Checks } from '../checks.ts';
import { list, remove } from '../record.ts';
import type { Habit, Look, Orders, Scene, View } from '../subject.ts';
import * as expeditions from './expeditions.ts';
import * as shop from './shop.ts';
import * as ventures from './ventures.ts';

export { type CommonTables, commonTables } from './content.ts';

export interface Tables extends ventures.Tables, shop.Tables {}

export const tables: Checks<Tables> = { ...ventures.tables, ...shop.tables };

export const orders: Orders = { ...expeditions.orders, ...shop.orders };

export const habits: readonly Habit[] = [...expeditions.habits, ...shop.habits];

export const view: View = {
  economy: (look: Look): EconomyState => ({ ...expeditions.expeditions(look), ...shop.shop(look) }),
};

export function mend({ world }: Scene): void {
  for (const table of ['ventures', 'bags'] as const) {
    // A row in either table bears its commander's id, so it goes once no commander has that id.
    for (const { id } of list(world, table)) if (!world.commanders[id]) remove(world, table, id);
  }
}
