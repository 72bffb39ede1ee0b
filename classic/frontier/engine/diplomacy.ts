/*
 * Sets up the diplomatic state of a world and verifies it on load. upgradeDiplomacy overwrites
 * rallies, reports and rivals with fresh ones, while checkDiplomacy changes nothing and throws one
 * error for whatever is wrong. The check runs from the general to the particular: lists and
 * factions, then commanders and bots, then rallies, then marches. Rallies and marches are checked
 * against each other, so neither a rally without its leader's column nor a rally column without a
 * rally gets through.
 */
import type { March } from '../battles/march/rules.ts';
import { contingent } from '../battles/rally/columns.ts';
import type { Rally } from '../battles/rally/rules.ts';
import { isDistinct, isNumber } from '../../../shared/input-checks.ts';
import { ally, everyone, factions, pick, player, tileOf } from '../ground/lookups.ts';
import type { Commander, World } from '../ground/records.ts';
import { placeRivals } from './rivals/placement.ts';
import { modes, MOST_LEVEL, profiles, RIVAL_BUILDINGS, settlers } from '../numbers/rivals/tables.ts';

const COUNCIL_INTERVAL = 2;
const RAID_RESPITE = 180;

/** Introduces rallies, reports and rivals: in a new world, and in a save older than version 4. */
export function upgradeDiplomacy(w: World): void {
  // Existing rallies, reports and bots are replaced, not merged, so a world that already has them
  // would lose them here.
  w.version = 4;
  w.rallies = [];
  w.nextCouncil = w.time + COUNCIL_INTERVAL;
  for (const p of w.players) {
    p.reports = [];
    p.shieldUntil = 0;
    p.raidsAfter = w.time + RAID_RESPITE;
  }
  w.bots = [];
  w.botAlliances = [];
  // Comes last, because the rivals go into the lists that were just emptied.
  placeRivals(w);
}

const MOST_BOTS = 12;
/** Rounding that a saved time may carry. */
const TOLERANCE = 0.00001;

/**
 * Object.hasOwn keeps inherited names out: 'toString' in a save is no key, although reading it
 * from the table would yield a function.
 */
const isKey = (table: object, key: unknown): boolean => typeof key === 'string' && Object.hasOwn(table, key);

/** Load check of commanders, rivals, rallies and marches. Throws "Invalid Varrow diplomacy". */
export function checkDiplomacy(w: World): void {
  // The order matters, since && stops at the first failure: the three lists are known to be arrays
  // before the later checks call filter, map or every on them.
  const sound =
    (w.welcomeRestart === undefined || isNumber(w.welcomeRestart, 0, w.time)) &&
    [w.bots, w.botAlliances, w.rallies].every(Array.isArray) &&
    Number.isFinite(w.nextCouncil) &&
    soundFactions(w) &&
    isDistinct(everyone(w).map(({ id }) => id)) &&
    everyone(w).every((p) => soundCommander(w, p)) &&
    w.bots.every((bot) => soundBot(w, bot)) &&
    isDistinct(w.rallies.map(({ id }) => id)) &&
    w.rallies.every((rally) => soundRally(w, rally)) &&
    w.marches.every((march) => soundMarch(w, march));
  if (!sound) throw new Error('Invalid Varrow diplomacy');
}

/**
 * Rival alliances come as a pair or not at all, with two bots each. Two alliances therefore need
 * exactly 4 dependent bots, which leaves room for 8 independent ones under the limit of 12;
 * without alliances every bot must be independent.
 */
function soundFactions(w: World): boolean {
  const independent = w.bots.filter((bot) => bot.independent);
  const count = w.botAlliances.length;
  return (
    w.bots.length <= MOST_BOTS &&
    (count === 0 || count === 2) &&
    w.bots.length - independent.length === 2 * count &&
    isKey(modes, w.rivalMode) &&
    isDistinct(independent.map(({ name }) => name)) &&
    isDistinct(factions(w).map(({ id }) => id)) &&
    w.players.every((p) => !p.bot) &&
    w.botAlliances.every(({ bot, nextRaid, leader }) => bot && Number.isFinite(nextRaid) && !!pick(w.bots, leader))
  );
}

/**
 * The link between commander and home must hold from both ends: p.home names a tile, and that tile
 * is a base owned by p. An index off the board gives undefined and fails.
 */
function soundCommander(w: World, p: Commander): boolean {
  const home = w.tiles[p.home];
  return (
    Array.isArray(p.reports) &&
    Number.isFinite(p.shieldUntil) &&
    Number.isFinite(p.raidsAfter) &&
    (p.leaveAsked === null || isNumber(p.leaveAsked, 0, w.time)) &&
    isNumber(p.boundUntil, 0) &&
    (p.enlistedAt === undefined || isNumber(p.enlistedAt, 0, w.time + TOLERANCE)) &&
    home?.owner === p.id &&
    home.kind === 'base'
  );
}

/**
 * An independent bot needs a known settler's name and may be without an alliance or in one of
 * w.alliances. Any other bot must belong to one of w.botAlliances.
 */
function soundBot(w: World, bot: Commander): boolean {
  const { buildingOrder: order, nextBuild, nextVisit, alliance } = bot;
  const free = (time: unknown) => time === undefined || Number.isFinite(time);
  const member = bot.independent
    ? settlers.some(({ name }) => name === bot.name) && (!alliance || !!pick(w.alliances, alliance))
    : !!pick(w.botAlliances, alliance);
  // Without an order nextBuild may be absent; with one it must be a finite time. The level must
  // still be below MOST_LEVEL, and a missing level fails too, because undefined < n is false.
  const builds =
    !order ||
    (Number.isFinite(nextBuild) &&
      (order === 'hq' || RIVAL_BUILDINGS.some((id) => id === order)) &&
      bot.buildings[order]! < MOST_LEVEL);
  return (
    bot.bot === true &&
    isKey(profiles, bot.personality) &&
    member &&
    builds &&
    free(nextBuild) &&
    free(nextVisit) &&
    [bot.nextGrowth, bot.nextExpansion, bot.growth].every(Number.isFinite)
  );
}

/** The kind of a rally's columns in each of its phases. */
const COLUMN_KINDS = { forming: 'rally', march: 'siege', siege: 'assault' };

/**
 * The target tile must be the home of a commander who is not the leader's ally. Each column has to
 * match the rally in kind, tile and exact end, so one that arrives 1 later is refused. isKey comes
 * before the columns because the phase is then used to look up their kind.
 */
function soundRally(w: World, rally: Rally): boolean {
  const leader = player(w, rally.leader);
  const target = player(w, w.tiles[rally.tile]?.owner);
  const columns = contingent(w, rally);
  return (
    !!leader &&
    rally.alliance === leader.alliance &&
    target?.home === rally.tile &&
    !ally(leader, target) &&
    isKey(COLUMN_KINDS, rally.phase) &&
    Number.isFinite(rally.start) &&
    Number.isFinite(rally.end) &&
    columns.some(({ id }) => id === leader.id) &&
    columns.every(
      ({ id, kind, tile, end }) =>
        kind === COLUMN_KINDS[rally.phase] && tile === rally.tile && end === rally.end && ally(player(w, id), leader),
    )
  );
}

/**
 * Taken from COLUMN_KINDS, so a new phase there also makes its kind of column need a rally here.
 */
const RALLY_KINDS: readonly string[] = Object.values(COLUMN_KINDS);
const GUARD_KINDS: readonly string[] = ['guard', 'reinforce'];
const OTHER_KINDS =
  'attack hunt signal survey breach bastion convoy freight intercept gather harvest return cityWait cityMarch cityFight'.split(
    ' ',
  );

/**
 * Invasions are accepted before the lookup, so 'ai' need not be a commander. A kind found in none
 * of the three lists falls through to the last line and is refused.
 */
function soundMarch(w: World, march: March): boolean {
  const { id, kind, rallyId, power, count, regular } = march;
  if (kind === 'invasion' && id === 'ai') return true;
  const p = player(w, id);
  if (!p) return false;
  if (OTHER_KINDS.includes(kind)) return rallyId === undefined;
  // Rally columns and guards need a positive whole power, and their count must equal regular. The
  // kinds accepted above skip this test.
  if (!Number.isSafeInteger(power) || power! <= 0 || count !== regular) return false;
  if (RALLY_KINDS.includes(kind)) return w.rallies.some((rally) => rally.id === rallyId);
  const host = player(w, tileOf(w, march.tile).owner);
  // A guard may only go to the home of an ally other than its sender.
  const visits = host?.home === march.tile && host !== p && ally(host, p);
  return GUARD_KINDS.includes(kind) && rallyId === undefined && visits;
}
