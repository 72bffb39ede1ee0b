/*
 * Validates what the world keeps of Storm Isles and throws the same error at the first broken
 * rule. The standings, awards and reports come first, then the live round if there is one: its
 * clock, its seats and its board, in that order, because the later steps rely on fields that the
 * earlier ones have checked. Some missing fields get a default just before they are tested, so the
 * state is changed as well as read.
 */
import { faction, pick } from '../../ground/lookups.ts';
import type { World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { isDistinct, isList, isNumber, isRecord, isWhole } from '../../../../shared/input-checks.ts';
import { NEIGHBOURS, pool } from './rules.ts';
import {
  ABILITIES,
  CLAIM,
  EPSILON,
  HOME,
  LENGTH,
  LIMIT,
  LOBBY,
  MAX_EVENTS,
  MAX_HISTORY,
  MAX_SEATS,
  MAX_TABLE,
  POINTS,
  RESULT,
  SITES,
} from './tables.ts';
import type { StormGroup, StormReport, StormRound, StormRow, StormSeat, StormStanding, StormState } from './records.ts';

/**
 * Fails on every falsy value, not just false, so a length or a looked-up player can be demanded
 * directly: an empty list gives 0 and throws. As an assertion it also narrows types for the lines
 * that follow.
 */
function demand(ok: unknown): asserts ok {
  if (!ok) throw new Error('Invalid Storm Isles match');
}

const isNatural = (n: unknown): n is number => isWhole(n, 0, 1e9);

const isAmount = (n: unknown) => isNumber(n, 0);

const isText = (text: unknown) => typeof text === 'string' && text.length > 0 && text.length <= 100;

const isSide = (side: unknown) => isWhole(side, 0, 1);

const isOwner = (owner: unknown) => isWhole(owner, -1, 1);

/**
 * The 2 given to isList is a limit, so the exact length is tested apart.
 */
const isPair = (pair: unknown) => isList(pair, 2) && pair.length === 2 && pair.every(isNatural);

const areBooleans = (...flags: unknown[]) => flags.every((flag) => typeof flag === 'boolean');

/**
 * Ports count as islands here, 0 to 6, while SITES holds only 1 to 5.
 */
const isIsland = (k: unknown) => isWhole(k, 0, POINTS.length - 1);

/** Checks the saved Storm Isles, and fills what older saves lack. */
export function check(w: World, s: Pick<EngineServices, 'heroes'>): void {
  const state = pool(w);
  // Only these two lists get a default; a missing serial, awards or history fails below.
  state.table ??= [];
  state.archives ??= [];
  checkTable(state.table);
  demand(isList(state.archives, MAX_HISTORY) && state.archives.every(isRecord));
  demand(isDistinct(state.archives.map((entry) => entry.season)));
  for (const entry of state.archives) {
    // An archive belongs to a past season. In season 1 the range would be 1 to 0, so no entry can
    // pass.
    demand(isWhole(entry.season, 1, w.season - 1));
    checkTable(entry.table);
  }
  demand(isNatural(state.serial) && isList(state.awards, MAX_SEATS) && state.awards.every(isRecord));
  demand(isDistinct(state.awards.map((entry) => entry.id)));
  for (const entry of state.awards) demand(pick(w.players, entry.id) && isWhole(entry.n, 1, LIMIT));
  demand(isList(state.history, MAX_HISTORY) && state.history.every(isRecord));
  demand(isDistinct(state.history.map((report) => report.id)));
  for (const report of state.history) checkReport(w, state, report);
  // Null means that no round is on; undefined does not stop here and fails the record test.
  if (state.live === null) return;
  const r = state.live;
  demand(isRecord(r));
  checkRound(w, state, r);
  checkSeats(w, r, s);
  checkBoard(r);
}

function checkTable(table: StormStanding[]): void {
  demand(isList(table, MAX_TABLE) && table.every(isRecord) && isDistinct(table.map((row) => row.id)));
  for (const { id, name, solo, games, wins, draws, points } of table) {
    demand(isText(id) && isText(name) && areBooleans(solo));
    // Draws share what the wins leave: with 3 games and 2 wins, at most 1 draw.
    demand(isWhole(games, 1, LIMIT) && isWhole(wins, 0, games) && isWhole(draws, 0, games - wins));
    // A win is worth 3, a draw 2 and a loss 1: three games with one win and one draw give 3 + 2 +
    // 1 = 6.
    demand(points === games + 2 * wins + draws);
  }
}

function checkReport(w: World, state: StormState, report: StormReport): void {
  const { id, season, winner, scores, held, rows } = report;
  demand(isWhole(id, 1, state.serial) && isWhole(season, 1, w.season) && isOwner(winner) && isPair(scores));
  demand(isList(held, POINTS.length) && held.length === POINTS.length && held.every(isPair));
  // Play takes 4 to 16 seats, as checkSeats demands, and a report has one row for each.
  demand(isList(rows, 2 * MAX_SEATS) && rows.length >= 4);
  rows.forEach((row, i) => checkRow(w, row, i));
}

function checkRow(w: World, row: StormRow, i: number): void {
  demand(isRecord(row) && row.index === i && isText(row.name) && isSide(row.side));
  demand(areBooleans(row.bot, row.ready));
  demand([row.captures, row.held, row.hits, row.repairs, row.revivals].every(isNatural));
  // The rest concerns human commanders; nothing below is asked of a bot's row.
  if (row.bot) return;
  demand(pick(w.players, row.id) && isNatural(row.orders) && areBooleans(row.eligible));
  const { prize } = row;
  demand(prize === null || (isRecord(prize) && [prize.cores, prize.score, prize.tickets].every(isNatural)));
}

/**
 * Seconds between start and end in each phase. The result keeps the start of play, so its end lies
 * 180 + 30 = 210 s after it. The keys double as the list of phases that checkRound accepts.
 */
const SPANS = { lobby: LOBBY, play: LENGTH, result: LENGTH + RESULT };

function checkRound(w: World, state: StormState, r: StormRound): void {
  r.pace ??= 'normal';
  r.rookie ??= -1;
  demand((r.pace === 'normal' || r.pace === 'calm') && isOwner(r.rookie));
  demand(Object.hasOwn(SPANS, r.phase) && r.id === state.serial && r.season === w.season);
  // The present must lie between start and end; EPSILON absorbs rounding at both borders.
  demand(isAmount(r.start) && r.start <= w.time + EPSILON && isAmount(r.end) && r.end >= w.time - EPSILON);
  demand(Math.abs(r.end - r.start - SPANS[r.phase]) <= EPSILON);
  demand(isWhole(r.t, 0, LENGTH) && (r.phase !== 'lobby' || r.t === 0));
  // The last second and the result go together: a round in play at t 180 fails, and so does a
  // result at 179.
  demand((r.phase === 'result') === (r.t === LENGTH));
  demand(r.phase !== 'result' || state.history[0]?.id === r.id);
  demand(isPair(r.scores) && isWhole(r.rotation, 0, 3));
}

function checkSeats(w: World, r: StormRound, s: Pick<EngineServices, 'heroes'>): void {
  const lobby = r.phase === 'lobby';
  demand(isList(r.seats, 2 * MAX_SEATS) && r.seats.length);
  r.seats.forEach((x, i) => {
    // Groups and pings find their seat by its position in the list, so the index must equal it.
    demand(isRecord(x) && x.index === i && isText(x.name) && isSide(x.side) && isRecord(x.kit));
    demand(areBooleans(x.bot, x.ready, x.auto, x.pilot) && isWhole(x.kit.rating, 94, 122));
    demand((x.offline === null || isNatural(x.offline)) && isWhole(x.last, -100, LENGTH));
    const { next, ping, cool, orders, captures, held, hits, repairs, revivals } = x;
    demand([next, ping, cool, orders, captures, held, hits, repairs, revivals].every(isAmount));
    if (x.bot) checkCaptain(x, lobby);
    else checkHuman(w, x, s);
  });
  const humans = r.seats.filter((x) => !x.bot);
  demand(humans.length && isDistinct(humans.map((x) => x.id)));
  // A rookie side has no humans, and exists only in a calm round that has left the lobby; -1
  // stands for none.
  if (r.rookie !== -1) demand(!lobby && r.pace === 'calm' && humans.every((x) => x.side !== r.rookie));
  if (lobby) return;
  // Sides are even once play begins: of 6 seats, 3 must be on side 0. A lobby may be lopsided,
  // hence the return above.
  demand(r.seats.length >= 4 && 2 * r.seats.filter((x) => x.side === 0).length === r.seats.length);
}

/**
 * A bot takes a seat only after the lobby and has no player id. Its branch is kept from the save,
 * whereas checkHuman derives a human's from the heroes.
 */
function checkCaptain(x: StormSeat, lobby: boolean): void {
  demand(!lobby && x.id === null);
  x.kit.branch ??= 'guard';
  demand(['assault', 'guard', 'scout'].includes(x.kit.branch));
}

function checkHuman(w: World, x: StormSeat, s: Pick<EngineServices, 'heroes'>): void {
  const { kit } = x;
  demand(pick(w.players, x.id) && isText(x.faction));
  demand(isWhole(kit.army, 0, 2) && isWhole(kit.count, 10, 120) && isWhole(kit.cadets, 0, 10));
  const { heroes } = kit;
  demand(isList(heroes, 5) && heroes.length && isDistinct(heroes));
  // Own keys only, so an inherited name such as toString is refused and the lookups below find an
  // entry.
  demand(heroes.every((id) => Object.hasOwn(s.heroes, id)));
  // Without a banner the seat takes its faction's name, or its own name if no faction is found.
  x.banner ??= faction(w, x.faction)?.name ?? x.name;
  kit.captain ??= 0;
  demand(isText(x.banner) && isWhole(kit.captain, 0, heroes.length - 1));
  // Branches are taken afresh from the hero tables, whatever the save holds. The captain is a
  // position in the list, not a hero id, and that hero's branch becomes the seat's.
  kit.branches = heroes.map((id) => s.heroes[id]!.branch);
  kit.branch = kit.branches[kit.captain]!;
}

const EVENT_TYPES: readonly string[] = ['capture', 'lost', 'storm', ...ABILITIES];

function checkBoard(r: StormRound): void {
  demand(isList(r.sites, POINTS.length) && r.sites.length === POINTS.length);
  r.sites.forEach((site, k) => {
    demand(isRecord(site) && isOwner(site.owner) && isWhole(site.charge, -CLAIM, CLAIM));
    demand(areBooleans(site.contested) && isPair(site.held));
    // HOME lists the ports by side, so the position found is the side that must own the island: 6
    // gives 1. Islands that are no port give -1 and pass.
    const port = HOME.indexOf(k);
    demand(port === -1 || site.owner === port);
  });
  demand(isList(r.pings, 2) && r.pings.length === 2);
  r.pings.forEach((signal, side) => {
    if (signal === null) return;
    demand(isRecord(signal) && SITES.includes(signal.tile) && isNatural(signal.end));
    demand(r.seats[signal.seat]?.side === side);
  });
  demand(isList(r.events, MAX_EVENTS));
  for (const e of r.events) {
    demand(isRecord(e) && EVENT_TYPES.includes(e.type) && SITES.includes(e.tile));
    demand(isOwner(e.side) && isWhole(e.t, 0, r.t));
  }
  // Each seat has two groups, but none before play begins: 4 seats make 8 units.
  const groups = r.phase === 'lobby' ? 0 : 2 * r.seats.length;
  demand(isList(r.units, groups) && r.units.length === groups);
  r.units.forEach((u, i) => checkGroup(r, u, i));
}

/**
 * Units lie in pairs by seat, so the place in the list fixes both seat and k: unit 5 is k 1 of
 * seat 2.
 */
function checkGroup(r: StormRound, u: StormGroup, i: number): void {
  const seat = Math.floor(i / 2);
  demand(isRecord(u) && u.seat === seat && u.k === i % 2 && u.side === r.seats[seat]!.side);
  const enemyPort = HOME[1 - u.side];
  demand(isIsland(u.at) && isIsland(u.goal) && u.at !== enemyPort && u.goal !== enemyPort);
  demand(isWhole(u.hp, 0, 100) && [u.start, u.end, u.back, u.ward, u.rally, u.heal, u.hit].every(isNatural));
  if (u.to === null) return;
  // Only a group with life left crosses, and only to a direct neighbour. The end is exclusive:
  // once t reaches it, the crossing must already be closed.
  demand(u.hp > 0 && NEIGHBOURS[u.at]!.includes(u.to) && u.to !== enemyPort && u.start <= r.t && r.t < u.end);
}
