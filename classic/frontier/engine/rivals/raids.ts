import { MIN_TROOPS } from '../../progression/sorties/tables.ts';
import { hostile, strength } from '../../battles/rally/columns.ts';
import { baseDefense } from '../../battles/rally/defense.ts';
import { dispatch } from '../../battles/rally/rules.ts';
import { canSend, free, rosterFor } from '../../numbers/armies.ts';
import { cooperation } from '../../numbers/cohesion.ts';
import { everyone, tileOf } from '../../ground/lookups.ts';
import { rand } from '../../../../shared/random-stream.ts';
import type { Alliance, Commander, World } from '../../ground/records.ts';
import { learning, mode, welcomeEnd } from '../../numbers/rivals/pacing.ts';
import { contribution, RAID_ARMY, underAttack } from './support.ts';

/** A raider and its troops. */
type Raider = [bot: Commander, count: number];

const LEAST_READY = 6;
/** Play seconds until a faction that found no raid tries again. */
const RETRY = 15;
/** Play seconds after the beginner period in which raids stay small. */
const EASING = 1800;

/** One faction plans a joint raid on a hostile headquarters. */
export function raidCouncil(w: World, faction: Alliance, members: readonly Commander[]): void {
  if ((faction.nextRaid ?? 0) > w.time) return;
  const ready = members.filter(
    (bot) =>
      bot.rallyReady <= w.time && !underAttack(w, bot) && free(w, bot) >= LEAST_READY && canSend(w, bot, RAID_ARMY),
  );
  faction.nextRaid = w.time + RETRY;
  if (ready.length < 2) return;

  const fraction = faction.id === 'ash' ? 0.57 : 0.49;
  for (const target of enemies(w, faction, ready[0]!)) {
    const [leader, ...others] = patrol(w, ready, fraction, openingRaid(w, target));
    if (!leader) continue;
    raid(w, faction, leader, others, target);
    return;
  }
}

/** The headquarters worth a raid, the most tempting first. Every one takes a draw. */
function enemies(w: World, faction: Alliance, captain: Commander): Commander[] {
  const home = tileOf(w, captain.home);
  return everyone(w)
    .filter((q) => {
      const spared = !q.bot && (q.resting || q.raidsAfter > w.time || learning(w, q));
      return !spared && hostile(w, captain, q) && !underAttack(w, q);
    })
    .map((q) => {
      const { x, y } = tileOf(w, q.home);
      const war = q.alliance && q.alliance === faction.war?.id ? 80 : 0;
      const distance = Math.abs(x - home.x) + Math.abs(y - home.y);
      return { q, appeal: war + Math.min(25, q.score / 160) - 0.7 * distance + 55 * rand(w) };
    })
    .sort((a, b) => b.appeal - a.appeal)
    .map(({ q }) => q);
}

function raid(w: World, faction: Alliance, [captain, count]: Raider, others: Raider[], target: Commander): void {
  if (!dispatch(w, captain, { type: 'rally', tile: target.home, count }, RAID_ARMY)) return;
  const { id } = w.rallies.at(-1)!;
  for (const [bot, troops] of others) dispatch(w, bot, { type: 'joinRally', id, count: troops }, RAID_ARMY);
  const { rest, delay } = mode(w);
  if (!target.bot) {
    target.lastRaid = w.time;
    target.raidsAfter = w.time + rest;
  }
  faction.nextRaid = w.time + Math.round((360 + 200 * rand(w)) * delay);
}

/** The power a raid on this commander may bring: 0 forbids it, infinity sets no limit. */
export function openingRaid(w: World, q: Commander): number {
  if (q.bot) return Infinity;
  if (learning(w, q)) return 0;
  const parts = { walls: 0, troops: 0 };
  baseDefense(w, q, parts);
  const home = parts.walls + parts.troops + 0.9 * (q.troops - free(w, q));
  const easing = w.time - welcomeEnd(w, q) < EASING;
  const ratio = (q.lastRaid === undefined ? 0.68 : easing ? 0.85 : 1.06) + (w.rivalMode === 'lively' ? 0.12 : 0);
  return Math.floor(Math.max(28, home) * ratio);
}

/** The raiding group that stays within the limit: two raiders, else one, else nobody. */
export function patrol(w: World, ready: readonly Commander[], fraction: number, limit: number): Raider[] {
  const normal = ready.map((bot): Raider => [bot, contribution(free(w, bot), fraction)]);
  if (limit === Infinity) return normal;
  if (limit <= 0) return [];
  for (const size of ready.length > 1 ? [2, 1] : [1]) {
    // Two commanders strengthen each other; the whole must stay within the limit.
    const scale = size === 1 ? 1 : 1.1 + cooperation(w, ready[0]!);
    const share = Math.floor(limit / scale / size);
    const group = normal.slice(0, size).map(([bot, most]): Raider => [bot, fitting(w, bot, most, share)]);
    if (group.every(([, count]) => count >= MIN_TROOPS)) return group;
  }
  return [];
}

/** The most troops, up to `most`, whose strength stays within the share; less than 5 when none do. */
function fitting(w: World, bot: Commander, most: number, share: number): number {
  let low = MIN_TROOPS - 1;
  let high = most;
  while (low < high) {
    const count = Math.ceil((low + high) / 2);
    if (strength(bot, RAID_ARMY, count, rosterFor(w, bot, RAID_ARMY, count)) <= share) low = count;
    else high = count - 1;
  }
  return low;
}
