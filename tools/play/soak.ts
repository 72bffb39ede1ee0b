/**
 * The long run: a full board on which eight seats send random commands through the end of a season. Every game minute a
 * copy is loaded as after a restart; it must load, and play on exactly like the original.
 */
import assert from 'node:assert/strict';
import { setPresence } from '../../classic/frontier/alliance/command-post/presence.ts';
import { COMMAND_TYPES } from '../../classic/frontier/engine/commands.ts';
import { migrate } from '../../classic/frontier/engine/migrate.ts';
import type { World } from '../../classic/frontier/ground/records.ts';
import { view, wall, type SeatPrivate, type SeatView } from '../../classic/frontier/engine/snapshots.ts';
import { tick } from '../../classic/frontier/engine/world-step.ts';
import { connected, play, send, settledBoard, START, supply, type Played } from './board.ts';
import { dice } from './dice.ts';
import { randomCommand } from './player.ts';

interface Soak {
  played: Played;
  /** Command types that nobody ever got through. */
  missing: string[];
  /** Seasons seen, the first one included. */
  seasons: number;
  /** Kilobytes of the save by game hour, without the atlas: it fills up through three seasons. */
  sizes: number[];
}

const clone = (w: World): World => JSON.parse(JSON.stringify(w)) as World;

/** The world as a restarted host would have it. */
function reload(w: World): World {
  const copy = migrate(clone(w), START);
  setPresence(copy, connected(copy));
  return copy;
}

/** Plays original and copy for ten seconds with the same commands; afterwards they must be the same world. */
function compare(w: World, seed: number): void {
  const worlds = [reload(w), reload(w)];
  // The first one has been through one load, like the second; then one of them goes through another in its middle.
  for (let second = 0; second < 10; second++) {
    const d = dice(seed + second);
    const shared = wall(worlds[0]!);
    const commands = worlds[0]!.players.map(({ id }) => {
      const seat = view(worlds[0]!, id, shared) as SeatView & { me: SeatPrivate };
      return [id, randomCommand(seat, d)] as const;
    });
    wall(worlds[1]!);
    for (const { id } of worlds[1]!.players) view(worlds[1]!, id);
    for (const world of worlds) {
      for (const [id, raw] of commands) send(world, id, structuredClone(raw));
      tick(world, 1);
    }
    if (second === 4) worlds[1] = reload(worlds[1]!);
  }
  assert.deepEqual(migrate(clone(worlds[1]!), START), migrate(clone(worlds[0]!), START));
}

export function soak(seed: number, minutes: number, left?: number, tell?: (line: string) => void): Soak {
  const d = dice(seed);
  const played: Played = { accepted: new Map(), sent: 0 };
  const w = settledBoard(seed, d, played);
  if (left) w.left = left;
  const first = w.season;
  const sizes: number[] = [];
  for (let minute = 0; minute < minutes; minute++) {
    for (const p of w.players) supply(p);
    play(w, d, 60, played);
    compare(w, seed * 1000 + minute);
    if (minute % 60 === 0) {
      sizes.push(Math.round(JSON.stringify({ ...w, chronicle: [] }).length / 1024));
      tell?.(`hour ${minute / 60}: season ${w.season}, save ${sizes.at(-1)} KB, ${played.sent} commands`);
    }
  }
  return {
    played,
    missing: COMMAND_TYPES.filter((type) => !played.accepted.has(type)),
    seasons: w.season - first + 1,
    sizes,
  };
}
