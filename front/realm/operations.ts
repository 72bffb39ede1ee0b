import type { DeskOrders, View } from './subject.ts';

/** Journal of operations and versions of the game's content: `commonTables` holds their checks. */
export interface CommonTables {}

export const deskOrders: DeskOrders = {};

export const view: View = {};
