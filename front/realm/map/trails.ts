import { neighbours } from '../../ground/campaign-route.ts';
import { type Checks, whole } from '../checks.ts';
import { edit, insert, list, remove, type Row, type World } from '../record.ts';
import type { Scene, View } from '../subject.ts';

/** An open fast trail, under its sector's number: new marches there take half the time. */
interface Trail extends Row {
  until: number;
}

export interface Tables {
  trails: Trail;
}

export const tables: Checks<Tables> = { trails: { until: whole } };

export const isTrailOpen = (world: World, sector: number, time: number): boolean =>
  (world.trails[sector]?.until ?? 0) > time;

/** Opens the trails to a sector and to those beside it, or keeps them open for longer. */
export function openTrails(world: World, around: number, until: number): void {
  for (const id of [around, ...neighbours(around)]) {
    const trail = world.trails[id];
    if (!trail) insert(world, 'trails', { id, until });
    else if (trail.until < until) edit(world, 'trails', id).until = until;
  }
}

export function hour({ world, time }: Scene): void {
  for (const { id, until } of list(world, 'trails')) if (until <= time) remove(world, 'trails', id);
}

export const view: View = {
  world: ({ world, time }) => ({
    trails: list(world, 'trails')
      .filter(({ until }) => until > time)
      .map(({ id, until }) => ({ sector: id, until })),
  }),
};
