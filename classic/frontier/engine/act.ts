import * as room from '../alliance/room/rules.ts';
import { missionEvent } from '../missions/journal/rules.ts';
import { pick } from '../ground/lookups.ts';
import type { Order } from './commands.ts';
import type { World } from '../ground/records.ts';
import { services } from './services.ts';

/** Looking something up or setting a preference wakes nobody and counts as no deed. */
const QUIET = new Set(['seasonReview', 'jointDismiss', 'sortieSize']);

/** Applies a validated command for one human seat; the host calls it between ticks. */
export function act(w: World, id: string, command: Order): boolean {
  const seat = pick(w.players, id);
  if (!seat || typeof command !== 'object' || command === null) return false;
  if (command.type === 'roomPost' || command.type === 'roomRead' || command.type === 'roomAction')
    return room.order(w, seat, command, services);
  if (!services.orders(w, seat, { ...command })) return false;
  if (QUIET.has(command.type)) return true;
  if (seat.resting && command.type !== 'replay') delete seat.resting;
  if (command.type !== 'missionReward') missionEvent(w, seat, 'order', 1, command);
  return true;
}
