import { MIN_TROOPS } from '../../progression/sorties/tables.ts';
import { hostile } from '../../battles/rally/columns.ts';
import { dispatch, type Rally } from '../../battles/rally/rules.ts';
import { canSend, free } from '../../numbers/armies.ts';
import { ally, player } from '../../ground/lookups.ts';
import { report } from '../../ground/messages.ts';
import type { Commander, Tile, World } from '../../ground/records.ts';
import { personality } from '../../numbers/rivals/pacing.ts';
import type { Personality } from '../../numbers/rivals/tables.ts';

/** What a computer commander can do for its allies; part of its public record. */
export interface BotStatus {
  personality: Personality;
  independent: boolean;
  /** Free troops. */
  available: number;
  /** Play times from which it helps again. */
  guardReady: number;
  rallyReady: number;
  canGuard: boolean;
  canRally: boolean;
}

/** The armies that computer commanders attack and guard with. */
export const RAID_ARMY = 0;
export const GUARD_ARMY = 2;

const LEAST_HELP = 8;
/** Play seconds before an ally can be asked again. */
const RALLY_REST = 75;
const GUARD_REST = 60;
/** Play seconds that a human is spared after a rally that somebody asked for. */
const RESPITE = 240;

export const underAttack = (w: Pick<World, 'rallies'>, p: Pick<Commander, 'home'>): boolean =>
  w.rallies.some(({ tile }) => tile === p.home);

/** A share of a rival's free troops, but never too few to leave. */
export const contribution = (available: number, share: number): number =>
  Math.max(MIN_TROOPS, Math.floor(available * share));

export function botStatus(w: World, p: Commander): BotStatus {
  const available = free(w, p);
  const able = available >= LEAST_HELP && !underAttack(w, p);
  return {
    personality: personality(p),
    independent: !!p.independent,
    available,
    guardReady: p.guardReady,
    rallyReady: p.rallyReady,
    canGuard: able && w.time >= p.guardReady && canSend(w, p, GUARD_ARMY),
    canRally: able && w.time >= p.rallyReady && canSend(w, p, RAID_ARMY),
  };
}

/** The computer allies who can take part in a rally, most troops first. */
function raiders(w: World, p: Commander): Commander[] {
  return w.bots
    .filter((bot) => ally(p, bot))
    .map((bot) => ({ bot, status: botStatus(w, bot) }))
    .filter(({ status }) => status.canRally)
    .sort((a, b) => b.status.available - a.status.available)
    .map(({ bot }) => bot);
}

const attackable = (w: World, p: Commander, target: Commander | null | undefined): target is Commander =>
  hostile(w, p, target) &&
  (!!target.bot || (!target.resting && target.raidsAfter <= w.time)) &&
  !underAttack(w, target);

/** Whether a human may have its computer allies attack this commander. */
export const canDelegate = (w: World, p: Commander, target: Commander | null | undefined): target is Commander =>
  attackable(w, p, target) && w.bots.some((bot) => ally(p, bot) && botStatus(w, bot).canRally);

/** The computer ally with most troops leads a rally against the headquarters on this tile; the others are asked to join. */
export function requestRally(w: World, p: Commander, tile: Tile | null | undefined): boolean {
  const target = tile && player(w, tile.owner);
  if (!target || target.home !== tile.id || !attackable(w, p, target)) return false;
  const [leader, ...others] = raiders(w, p);
  if (!leader) return false;
  const count = contribution(free(w, leader), 0.65);
  if (!dispatch(w, leader, { type: 'rally', tile: tile.id, count }, RAID_ARMY)) return false;
  const rally = w.rallies.at(-1)!;
  rally.requester = p.id;
  leader.rallyReady = w.time + RALLY_REST;
  for (const bot of others) askBot(w, p, bot, rally);
  if (!target.bot) {
    target.lastRaid = w.time;
    target.raidsAfter = w.time + RESPITE;
  }
  report(
    w,
    p,
    `${leader.name} mène le rassemblement contre ${target.name}. Rejoins-le avant le départ.`,
    `${leader.name} is leading a rally against ${target.name}. Join before departure.`,
  );
  return true;
}

/** Asks a computer ally to join this rally or, without one, to guard the asker's headquarters. */
export function askBot(w: World, p: Commander, q: Commander | null | undefined, rally: Rally | null = null): boolean {
  if (!q || !ally(p, q)) return false;
  const { available, canGuard, canRally } = botStatus(w, q);
  if (!(rally ? canRally : canGuard)) return false;
  const count = contribution(available, rally ? (q.alliance === 'ash' ? 0.67 : 0.56) : 0.48);
  if (rally) {
    if (!dispatch(w, q, { type: 'joinRally', id: rally.id, count }, RAID_ARMY)) return false;
    q.rallyReady = w.time + RALLY_REST;
  } else {
    if (!dispatch(w, q, { type: 'reinforce', tile: p.home, count }, GUARD_ARMY)) return false;
    q.guardReady = w.time + GUARD_REST;
    w.marches.at(-1)!.requested = true;
  }
  report(
    w,
    p,
    `${q.name} engage ${count} soldats ${rally ? 'dans le rassemblement.' : 'pour défendre ton QG.'}`,
    `${q.name} commits ${count} troops ${rally ? 'to the rally.' : 'to defend your HQ.'}`,
  );
  return true;
}
