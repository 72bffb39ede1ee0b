import { isSetback } from '../../ground/siege-orders.ts';
import { type Checks, text, whole } from '../checks.ts';
import { insert, listBy, remove, type Row } from '../record.ts';
import type { Scene, View } from '../subject.ts';

/** A line about a player's own marches. */
interface News extends Row {
  player: number;
  at: number;
  text: string;
}

export interface Tables {
  news: News;
}

export const tables: Checks<Tables> = { news: { player: whole, at: whole, text } };

const KEPT = 20;

/** Tells a player what became of an army; simulated commanders don't read. */
export function tell({ world, time }: Scene, player: number, line: string): void {
  if (!world.commanders[player]?.account) return;
  const own = listBy(world, 'news', 'player', player);
  // Sieges that are called off again and again push nothing else out.
  const same = isSetback(line) ? own.find((entry) => entry.text === line) : undefined;
  const former = same ?? (own.length < KEPT ? undefined : own[0]);
  if (former) remove(world, 'news', former.id);
  insert(world, 'news', { player, at: time, text: line });
}

/** Each commander once, however many detachments they have there. */
export function tellAll(scene: Scene, armies: readonly { player: number }[], line: string): void {
  for (const player of new Set(armies.map((army) => army.player))) tell(scene, player, line);
}

export const view: View = {
  world: ({ world, me }) => ({
    reports: listBy(world, 'news', 'player', me.id)
      .toReversed()
      .map(({ at, text: line }) => ({ at, text: line })),
  }),
};
