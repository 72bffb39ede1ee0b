/*
 * Drives the live match by the world clock and settles it when play is over. Play runs in whole
 * seconds: groups return or arrive and heal, seats plan, groups depart, and then the islands are
 * worked one by one through fire, capture and score. The steps share one round object, changed in
 * place, so their order is part of the rules. At the end the round becomes a history report, and
 * prizes and standings are written to the longer-lived season state, which can be emptied
 * separately for a new season.
 */
import { inTurn } from '../../../../shared/arithmetic.ts';
import { seatOnline } from '../../alliance/command-post/presence.ts';
import { pick } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { bot } from './pilot.ts';
import { depart, heal, isDocked, lightning, logEvent, newGroup, pool, seatOf, secured, start, value } from './rules.ts';
import {
  CLAIM,
  DOCKS,
  EFFECTS,
  ELIGIBLE,
  EPSILON,
  HEALING,
  HOME,
  LENGTH,
  LIMIT,
  MAX_HISTORY,
  PATIENCE,
  PRIZES,
  PULLING,
  RESULT,
  SIGNS,
  SITES,
  STORM_STAY,
  SUNK,
} from './tables.ts';
import type { StormGroup, StormOwner, StormRound, StormRow, StormSeat, StormSide, StormState } from './records.ts';

/** Moves the live match through lobby, play and result. A long step may start, play and finish it in one call. */
export function tick(w: World, s: EngineServices): void {
  const r = w.isles?.live;
  if (!r) return;
  // The small margin lets a clock that is a rounding error short of a boundary still count as
  // having reached it.
  const now = w.time + EPSILON;
  // The planned end of the lobby is passed on, not the present time, so a late call does not shift
  // the moment given to start.
  if (r.phase === 'lobby' && now >= r.end) start(r, r.end);
  if (r.phase === 'play') {
    // With start 100 and t 4, the next second falls due at 105. After a long gap the loop catches
    // up second by second, but never past LENGTH.
    while (r.t < LENGTH && now >= r.start + r.t + 1) second(w, r);
    if (r.t >= LENGTH) finish(w, r, s);
  }
  if (r.phase === 'result' && now >= r.end) w.isles.live = null;
}

/** One second of play. The order of its steps decides who arrives, fights, captures and scores. */
function second(w: World, r: StormRound): void {
  r.t += 1;
  // r.t has just gone up, so r.t - 1 counts the seconds from zero: a storm is logged in the very
  // first second and again after every STORM_STAY. The -1 stands where other events name a side.
  if ((r.t - 1) % STORM_STAY === 0) logEvent(r, 'storm', lightning(r, r.t - 1), -1);
  r.units.forEach((u, i) => {
    // A sunk group comes back as a new object in the same slot, keeping its seat, side and goal.
    // References to the old object go stale, which is why the healing step below reads the slot
    // again.
    if (u.hp <= 0 && u.back <= r.t) r.units[i] = newGroup(u.seat, u.k, u.side, u.goal);
    else if (u.to !== null && u.end <= r.t) {
      u.at = u.to;
      u.to = null;
    }
    restAtDock(r, r.units[i]!);
  });
  // The first to plan claims the best islands, so the turn goes round.
  for (let i = 0; i < r.seats.length; i++) plan(w, r, inTurn(r.seats, i + r.t));
  for (const u of r.units) depart(r, u);
  for (const k of SITES) {
    // These lists are built before the shooting, so they still contain groups that sink in this
    // second. Capture therefore filters by hp again.
    const docked = (side: StormSide) => r.units.filter((u) => u.side === side && isDocked(u, k));
    const sides = [docked(0), docked(1)] as const;
    impact(r, sides);
    capture(r, k, sides);
    scoreSite(r, k);
  }
}

/**
 * Away from the home port a group heals only if it was not struck in the second before. A hit in
 * second 10 sets hit to 11, so second 11 gives nothing and second 12 heals again unless second 11
 * brought another hit.
 */
function restAtDock(r: StormRound, u: StormGroup): void {
  if (!isDocked(u, u.at)) return;
  if (u.at === HOME[u.side]) heal(r, u, HEALING.port);
  else if (u.hit < r.t) heal(r, u, HEALING.dock * secured(r, DOCKS, u.side));
}

function plan(w: World, r: StormRound, x: StormSeat): void {
  // For a seat with an id, offline keeps the second in which the absence was first noticed, and
  // PATIENCE counts from there. Any answer but an explicit false clears it, which hands control
  // back unless auto is set. Seats without an id keep the pilot flag they have.
  if (x.id !== null) {
    x.offline = seatOnline(w, x.id) === false ? (x.offline ?? r.t) : null;
    x.pilot = x.auto || (x.offline !== null && r.t - x.offline >= PATIENCE);
  }
  if (x.pilot) bot(r, x);
}

/** The groups that lie at an island, by side. */
type Sides = readonly [StormGroup[], StormGroup[]];

/** Both sides at an island fire at once: whoever sinks has still dealt its full share. */
function impact(r: StormRound, [first, second]: Sides): void {
  const fire = (groups: StormGroup[]) => groups.reduce((sum, u) => sum + firepower(r, u), 0);
  // Both totals are summed before any damage is applied; summing the second one later would leave
  // out what sunk groups should still deal.
  const camps = [
    { allies: first, rivals: second, hostile: fire(second) },
    { allies: second, rivals: first, hostile: fire(first) },
  ];
  for (const { allies, rivals, hostile } of camps) {
    if (rivals.length && allies.length) {
      let total = 0;
      const each = hostile / allies.length;
      // The credit is the damage really taken, not the fire sent, shared evenly among the rival
      // groups: 30 points dealt by two groups give 15 to each group's seat.
      for (const u of allies) total += suffer(r, u, each);
      for (const v of rivals) seatOf(r, v).hits += total / rivals.length;
    }
    // This counts group-seconds, with or without a rival present, so a seat with two groups afloat
    // here gains 2. The total later decides whether the seat is eligible for a prize.
    for (const u of allies) if (u.hp > 0) seatOf(r, u).held += 1;
  }
}

/**
 * The rating is a percentage: with k 0 and rating 110 a group fires 13.2, before any rally still
 * running raises it.
 */
const firepower = (r: StormRound, u: StormGroup) =>
  (((u.k === 0 ? 12 : 9) * seatOf(r, u).kit.rating) / 100) * (u.rally > r.t ? (100 + EFFECTS.rally) / 100 : 1);

function suffer(r: StormRound, u: StormGroup, fire: number): number {
  // Fire of 10 on a group with k 1 and no ward gives 8.8, rounded to 9. The next line keeps the
  // loss to at least 1 and at most the hp left, so hp stops at exactly zero.
  const hurt = Math.round(fire * (u.ward > r.t ? (100 - EFFECTS.ward) / 100 : 1) * (u.k === 1 ? 0.88 : 1));
  const dealt = Math.min(u.hp, Math.max(1, hurt));
  u.hp -= dealt;
  u.hit = r.t + 1;
  if (u.hp <= 0) {
    Object.assign(u, { back: r.t + SUNK, ward: 0, rally: 0, heal: 0 });
    // Counted at the sinking, so a group still waiting to return when the match ends is included.
    seatOf(r, u).revivals += 1;
  }
  return dealt;
}

/** A side alone at an island pulls its charge: to zero to free it, to the full to take it. */
function capture(r: StormRound, k: number, sides: Sides): void {
  const site = r.sites[k]!;
  const afloat = (side: StormSide) => sides[side].filter((u) => u.hp > 0);
  const [first, second] = [afloat(0), afloat(1)];
  // The flag is stored because scoreSite reads it right afterwards; capture has to run first in
  // the same second.
  site.contested = first.length > 0 && second.length > 0;
  if (site.contested || (!first.length && !second.length)) return;
  const side: StormSide = first.length ? 0 : 1;
  const present = side ? second : first;
  const old = site.owner;
  // Groups beyond PULLING add no speed, though they still share in the credit for a capture.
  const pull = SIGNS[side] * Math.min(PULLING, present.length);
  site.charge = Math.min(CLAIM, Math.max(-CLAIM, site.charge + pull));
  // The owner keeps the island until the charge reaches or crosses zero. If CLAIM were 10 and the
  // pull 3, the charge would read 7, 4, 1, -2 and the island would be free in the fourth second,
  // then -5, -8, -10 and taken in the seventh. The exact comparison below works because the charge
  // is clamped to CLAIM.
  if (old !== -1 && site.charge * SIGNS[old] <= 0) site.owner = -1;
  if (site.charge * SIGNS[side] === CLAIM) site.owner = side;
  if (site.owner === side && old !== side) {
    for (const u of present) seatOf(r, u).captures += 1;
    logEvent(r, 'capture', k, side);
  } else if (old !== -1 && site.owner === -1) logEvent(r, 'lost', k, old);
}

function scoreSite(r: StormRound, k: number): void {
  const { owner, contested, held } = r.sites[k]!;
  // An owned island scores even with nobody there, but not while both sides are afloat at it.
  if (owner === -1 || contested) return;
  r.scores[owner] += value(r, k, r.t - 1);
  held[owner] += 1;
}

type Result = keyof typeof PRIZES;

/** Ends the match: prizes, reports, standings and its entry in the history. */
function finish(w: World, r: StormRound, s: EngineServices): void {
  const state = pool(w);
  r.phase = 'result';
  // The end is reckoned from the start of the match, so after a very late call the result phase
  // may already be over and tick clears the match at once.
  r.end = r.start + LENGTH + RESULT;
  const [azure, coral] = r.scores;
  const winner: StormOwner = azure === coral ? -1 : azure > coral ? 0 : 1;
  const counted = new Set<string>();
  const rows = r.seats.map((x) => {
    const row = rowOf(x);
    const p = x.id === null ? undefined : pick(w.players, x.id);
    // Computer seats and commanders who can no longer be found keep the plain row, without id,
    // eligibility or prize.
    if (!p) return row;
    const result: Result = winner === -1 ? 'draw' : winner === x.side ? 'win' : 'loss';
    const eligible = x.orders >= ELIGIBLE.orders && x.held >= ELIGIBLE.held;
    const prize = eligible ? award(w, state, p, result, s) : null;
    // A faction enters the standings once a match, through its first seat that receives a prize.
    // If none of its seats does, the match does not count for it.
    if (prize && !counted.has(x.faction!)) {
      counted.add(x.faction!);
      recordBanner(state, x, result);
    }
    const scores = r.scores.join(' / ');
    s.report(w, p, `Îles de l’Orage · ${scores} · Ouvre ton bilan`, `Storm Isles · ${scores} · Open your report`);
    return { ...row, id: p.id, orders: x.orders, eligible, prize };
  });
  const { id, season } = r;
  // The pairs are copied so that the report shares no arrays with the round.
  const held = r.sites.map((site): [number, number] => [...site.held]);
  const report = { id, season, winner, scores: [azure, coral] as [number, number], held, rows };
  state.history = [report, ...state.history].slice(0, MAX_HISTORY);
}

function rowOf(x: StormSeat): StormRow {
  const { index, name, side, bot: computer, ready, captures, held, hits, repairs, revivals } = x;
  return { index, name, side, bot: computer, ready, captures, held, hits: Math.round(hits), repairs, revivals };
}

/** Pays a commander, unless the season's prizes are used up. */
function award(w: World, state: StormState, p: Commander, result: Result, s: EngineServices): StormRow['prize'] {
  let entry = pick(state.awards, p.id);
  if (entry && entry.n >= LIMIT) return null;
  if (!entry) {
    entry = { id: p.id, n: 0 };
    state.awards.push(entry);
  }
  entry.n += 1;
  const prize = PRIZES[result];
  p.cores += prize.cores;
  p.tickets += prize.tickets;
  s.score(w, p, prize.score);
  // A copy goes into the report, so the shared prize table cannot be changed through it.
  return { ...prize };
}

/** Counts a match in the season's standings; only a banner's first three do. */
function recordBanner(state: StormState, x: StormSeat, result: Result): void {
  const id = x.faction!;
  let row = pick(state.table, id);
  if (row && row.games >= LIMIT) return;
  if (!row) {
    row = { id, name: x.banner!, solo: id.startsWith('solo:'), games: 0, wins: 0, draws: 0, points: 0 };
    state.table.push(row);
  }
  row.games += 1;
  if (result === 'win') row.wins += 1;
  if (result === 'draw') row.draws += 1;
  // A win is worth 3 points, a draw 2 and a loss 1: one of each makes 3 + 2 + 1 = 6.
  row.points = row.games + 2 * row.wins + row.draws;
  state.table.sort((a, b) => b.points - a.points || b.wins - a.wins);
}

/** Clears match, prizes and standings for a new season; the old standings are kept. */
export function fresh(w: World): void {
  const state = pool(w);
  if (state.table.length) {
    state.archives = [{ season: w.season, table: state.table }, ...state.archives].slice(0, MAX_HISTORY);
  }
  state.live = null;
  state.awards = [];
  // A new array is needed here: the archive holds the old one, and emptying that in place would
  // wipe the archived standings. The match history is left as it is.
  state.table = [];
}
