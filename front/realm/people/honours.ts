import { type Checks, whole } from '../checks.ts';
import { edit, insert, list, remove, type Row, type World } from '../record.ts';
import type { Scene } from '../subject.ts';

/** What a commander has done for others since they joined, under the commander's number; made with the first deed. */
interface Honours extends Row {
  /** Operations against the outbreak. */
  containment: number;
  /** Calls answered and cities supplied. */
  support: number;
}

export interface Tables {
  honours: Honours;
}

export const tables: Checks<Tables> = { honours: { containment: whole, support: whole } };

export function honour(world: World, player: number, deed: 'containment' | 'support'): void {
  if (!world.honours[player]) insert(world, 'honours', { id: player, containment: 0, support: 0 });
  edit(world, 'honours', player)[deed] += 1;
}

export function mend({ world }: Scene): void {
  for (const { id } of list(world, 'honours')) if (!world.commanders[id]) remove(world, 'honours', id);
}
