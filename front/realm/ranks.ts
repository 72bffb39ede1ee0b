import type { Orders } from './subject.ts';

/** The pantheon of all worlds: one line a table, with the row's type; `commonTables` holds their checks. */
export interface CommonTables {}

export const orders: Orders = {};
