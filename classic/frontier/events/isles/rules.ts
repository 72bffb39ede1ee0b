import { inTurn } from '../../../../shared/arithmetic.ts';
import { faction as allianceOf, teamOf } from '../../ground/lookups.ts';
import { tell } from '../../ground/messages.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { BranchId } from '../../ground/vocabulary.ts';
import { idleRoster, selectRoster } from '../../progression/specialists/rules.ts';
import { sideOf } from '../../ground/sides.ts';
import { isRecord, isWhole } from '../../../../shared/input-checks.ts';
import {
  ABILITIES,
  APART,
  BEACONS,
  CAPTAINS,
  CLAIM,
  COOLDOWN,
  EDGES,
  EFFECTS,
  HOME,
  LENGTH,
  LOBBY,
  MAX_EVENTS,
  MAX_SEATS,
  MOST_TROOPS,
  POINTS,
  SIGNS,
  SITES,
  SPIRE,
  STORM,
  STORM_STAY,
  WORTH,
} from './tables.ts';
import type {
  StormAbility,
  StormChoice,
  StormCommand,
  StormEvent,
  StormGroup,
  StormKit,
  StormOwner,
  StormPace,
  StormRound,
  StormSeat,
  StormSide,
  StormSite,
  StormState,
} from './records.ts';

/** Each island's neighbours, in the order of the crossings. */
export const NEIGHBOURS: readonly (readonly number[])[] = POINTS.map((_, k) =>
  EDGES.flatMap(([a, b]) => (a === k ? [b] : b === k ? [a] : [])),
);

/** The first shortest way found from each island to each; how long the crossings are plays no part. */
const ROUTES = POINTS.map((_, from) => {
  const ways: number[][] = [];
  ways[from] = [from];
  const queue = [from];
  for (const at of queue) {
    for (const next of NEIGHBOURS[at]!) {
      if (ways[next]) continue;
      ways[next] = [...ways[at]!, next];
      queue.push(next);
    }
  }
  return ways;
});

/** The islands from one to another, both included. */
export function route(a: number, b: number): readonly number[] {
  return ROUTES[a]?.[b] ?? [];
}

/** The island that the storm strikes at a match second. */
export function lightning(r: Pick<StormRound, 'rotation' | 't'>, t = r.t): number {
  return inTurn(STORM, r.rotation + Math.min(3, Math.floor(t / STORM_STAY)));
}

/** Points a second that an island is worth. */
export function value(r: Pick<StormRound, 'rotation' | 't'>, k: number, t = r.t): number {
  if (!SITES.includes(k)) return 0;
  if (k === lightning(r, t)) return WORTH.storm;
  return k === SPIRE ? WORTH.spire : WORTH.island;
}

/** The world's Storm Isles, created when absent. */
export function pool(w: Pick<World, 'isles'>): StormState {
  return (w.isles ??= { serial: 0, live: null, awards: [], history: [], table: [], archives: [] });
}

/** Reads an `isles` command from the wire; null when it is malformed. */
export function command(a: unknown): StormCommand | null {
  if (!isRecord(a)) return null;
  const { op, id, season, army, side, pace, enabled, tile, k, skill } = a;
  // Who names no captain takes the first.
  const captain = a.captain ?? 0;
  if (!isWhole(season, 1, 1e9) || !isWhole(id, 0, 1e9)) return null;
  const call = { type: 'isles', op, id, season };
  const read = (ok: boolean, fields: object = {}) => (ok ? ({ ...call, ...fields } as StormCommand) : null);
  const group = isWhole(k, 0, 1);
  switch (op) {
    case 'join': {
      const paced = pace === undefined || pace === 'calm' || pace === 'normal';
      const fields = pace === undefined ? { army, side, captain } : { army, side, captain, pace };
      return read(isWhole(army, 0, 2) && isWhole(side, 0, 1) && isWhole(captain, 0, 4) && paced, fields);
    }
    case 'leave':
      return read(true);
    case 'ready':
    case 'auto':
      return read(typeof enabled === 'boolean', { enabled });
    case 'ping':
      return read(SITES.includes(tile as number), { tile });
    case 'go':
      return read(group && isWhole(tile, 0, POINTS.length - 1), { k, tile });
    case 'cast':
      return read(group && ABILITIES.includes(skill as StormAbility), { k, skill });
    default:
      return null;
  }
}

export function order(w: World, p: Commander, raw: unknown, s: EngineServices): boolean {
  const a = command(raw);
  const state = pool(w);
  // The season and the serial show which match the player saw.
  if (!a || a.season !== w.season || a.id !== state.serial || p.bot) return false;
  if (a.op === 'join') return enroll(w, p, a, s);
  const r = state.live;
  const x = r?.seats.find((seat) => seat.id === p.id);
  if (!r || !x) return false;
  if (r.phase === 'lobby') return lobbyOrder(w, r, x, a);
  return r.phase === 'play' && playOrder(r, x, a);
}

function lobbyOrder(w: World, r: StormRound, x: StormSeat, a: StormCommand): boolean {
  if (a.op === 'leave') {
    r.seats = r.seats.filter((seat) => seat !== x);
    r.seats.forEach((seat, index) => {
      seat.index = index;
    });
    if (!r.seats.length) pool(w).live = null;
  } else if (a.op === 'ready' && a.enabled !== x.ready) x.ready = a.enabled;
  else return false;
  if (r.seats.length && r.seats.every((seat) => seat.ready)) start(r, w.time);
  return true;
}

function playOrder(r: StormRound, x: StormSeat, a: StormCommand): boolean {
  if (a.op === 'auto') {
    if (a.enabled === x.auto) return false;
    x.auto = a.enabled;
    x.pilot = a.enabled;
    x.next = r.t;
    return true;
  }
  if (a.op === 'ping') {
    if (x.ping > r.t) return false;
    x.ping = r.t + 8;
    r.pings[x.side] = { tile: a.tile, seat: x.index, end: r.t + 22 };
    return true;
  }
  if (a.op !== 'cast' && a.op !== 'go') return false;
  const u = r.units[2 * x.index + a.k]!;
  if (a.op === 'cast') {
    if (!cast(r, x, u, a.skill)) return false;
  } else {
    if (a.tile === HOME[1 - x.side] || a.tile === u.goal) return false;
    u.goal = a.tile;
    depart(r, u);
  }
  takeOver(r, x);
  return true;
}

/** A manual order takes the ships back from the pilot. Orders in quick succession count as one. */
function takeOver(r: StormRound, x: StormSeat): void {
  x.auto = false;
  x.pilot = false;
  x.offline = null;
  if (x.last + APART > r.t) return;
  x.orders += 1;
  x.last = r.t;
}

/** What a formation brings. The match borrows troops for show: none leave the city, cadets fill a small group. */
function kit(p: Commander, army: number, s: EngineServices): StormChoice {
  const count = Math.min(MOST_TROOPS, p.troops);
  const heroes = [...teamOf(p, army)];
  const raw = count > 0 ? s.strength(p, army, count, selectRoster(p, idleRoster(p, []), army, count)) : 0;
  return {
    army,
    heroes,
    branches: heroes.map((id) => s.heroes[id]!.branch),
    count: Math.max(count, 10),
    cadets: Math.max(0, 10 - count),
    rating: Math.round(Math.min(122, Math.max(94, 94 + 5 * Math.log2(1 + raw / 25)))),
  };
}

/** The kits that a commander's three formations make. */
export function options(p: Commander, s: EngineServices): StormChoice[] {
  return [0, 1, 2].map((army) => kit(p, army, s));
}

/** The side that an alliance already took in the lobby: its members never fight each other. */
export function forcedSide(r: StormRound, p: Commander): StormSide | null {
  const faction = sideOf(p);
  return r.seats.find((x) => x.faction === faction)?.side ?? null;
}

type JoinCommand = Extract<StormCommand, { op: 'join' }>;

function enroll(w: World, p: Commander, a: JoinCommand, s: EngineServices): boolean {
  const state = pool(w);
  const captain = teamOf(p, a.army)[a.captain];
  if (captain === undefined) return false;
  let r = state.live;
  if (!r || r.phase === 'result') {
    if (w.left < LOBBY + LENGTH + 2) return false;
    state.serial += 1;
    r = openLobby(w, state.serial, a.pace ?? 'normal');
    state.live = r;
    invite(w, p);
  }
  if (r.phase !== 'lobby' || r.seats.length >= MAX_SEATS || r.seats.some((x) => x.id === p.id)) return false;
  if ((forcedSide(r, p) ?? a.side) !== a.side) return false;
  r.seats.push({
    ...newSeat(r.seats.length, a.side, { ...kit(p, a.army, s), captain: a.captain, branch: s.heroes[captain]!.branch }),
    id: p.id,
    name: p.name,
    faction: sideOf(p),
    banner: allianceOf(w, p.alliance)?.name ?? p.name,
  });
  return true;
}

/** Everybody may join, on either side. */
function invite(w: World, p: Commander): void {
  const en = `${p.name} opens the Storm Isles · ${LOBBY} s to join`;
  for (const q of w.players) {
    // Whoever changes sides leaves, and opens them once more.
    const isNews = q.notice?.en !== en || w.time - q.notice.at >= LOBBY;
    if (q !== p && isNews) tell(w, q, `${p.name} ouvre les Îles de l’Orage · ${LOBBY} s pour rejoindre`, en);
  }
}

function openLobby(w: World, id: number, pace: StormPace): StormRound {
  return {
    id,
    season: w.season,
    phase: 'lobby',
    start: w.time,
    end: w.time + LOBBY,
    t: 0,
    scores: [0, 0],
    seats: [],
    units: [],
    sites: POINTS.map((_, k) => newSite(k)),
    pings: [null, null],
    events: [],
    rotation: (id + w.season) % STORM.length,
    pace,
    rookie: -1,
  };
}

function newSite(k: number): StormSite {
  const owner = HOME.indexOf(k) as StormOwner;
  return { owner, charge: owner === -1 ? 0 : SIGNS[owner] * CLAIM, contested: false, held: [0, 0] };
}

/** A place for a computer captain; a human's adds who he is. */
function newSeat(index: number, side: StormSide, kit: StormKit): StormSeat {
  return {
    index,
    id: null,
    name: '',
    bot: false,
    side,
    ready: false,
    auto: false,
    pilot: false,
    offline: null,
    next: 0,
    ping: 0,
    cool: 0,
    orders: 0,
    last: -100,
    captures: 0,
    held: 0,
    hits: 0,
    repairs: 0,
    revivals: 0,
    kit,
  };
}

/** A group docked at its port. */
export function newGroup(seat: number, k: number, side: StormSide, goal: number = HOME[side]): StormGroup {
  return {
    seat,
    k,
    side,
    at: HOME[side],
    to: null,
    goal,
    start: 0,
    end: 0,
    hp: 100,
    back: 0,
    ward: 0,
    rally: 0,
    heal: 0,
    hit: 0,
  };
}

const CAPTAIN_BRANCHES: readonly BranchId[] = ['guard', 'assault', 'scout'];

/** Starts play: computer captains as strong as the humans fill both sides, and the humans' ships set sail. */
export function start(r: StormRound, now: number): void {
  const humans = [0, 1].map((side) => r.seats.filter((x) => x.side === side).length);
  if (r.pace === 'calm' && !humans.every(Boolean)) r.rookie = humans[0] ? 1 : 0;
  const size = Math.max(2, ...humans);
  const rating = Math.round(r.seats.reduce((sum, x) => sum + x.kit.rating, 0) / r.seats.length);
  for (const side of [0, 1] as const) {
    for (let j = humans[side]!; j < size; j++) {
      const branch = inTurn(CAPTAIN_BRANCHES, j + r.id);
      const captain = newSeat(r.seats.length, side, { rating, branch });
      r.seats.push({ ...captain, name: CAPTAINS[j]!, bot: true, pilot: true });
    }
  }
  r.phase = 'play';
  r.start = now;
  r.end = now + LENGTH;
  r.units = r.seats.flatMap((x) => [0, 1].map((k) => newGroup(x.index, k, x.side)));
  for (const u of r.units) {
    if (seatOf(r, u).bot) continue;
    u.goal = BEACONS[u.side] + u.k;
    depart(r, u);
  }
}

/** How many of two islands a side owns without a fight. */
export function secured(r: StormRound, islands: readonly number[], side: StormSide): number {
  return islands.filter((k) => r.sites[k]!.owner === side && !r.sites[k]!.contested).length;
}

const isLong = (a: number, b: number) => (a === 1 && b === 4) || (a === 2 && b === 5);

/** Whose group it is. */
export const seatOf = (r: Pick<StormRound, 'seats'>, u: Pick<StormGroup, 'seat'>): StormSeat => r.seats[u.seat]!;

/** Sends a docked group on the next crossing toward its goal. */
export function depart(r: StormRound, u: StormGroup): void {
  if (u.to !== null || u.hp <= 0 || u.at === u.goal) return;
  const next = route(u.at, u.goal)[1]!;
  const scout = seatOf(r, u).kit.branch === 'scout' ? 1 : 0;
  const length = isLong(Math.min(u.at, next), Math.max(u.at, next)) ? 7 : 4;
  u.start = r.t;
  u.end = r.t + Math.max(2, length + u.k - secured(r, BEACONS, u.side) - scout);
  u.to = next;
}

export function logEvent(r: StormRound, type: StormEvent['type'], tile: number, side: StormOwner): void {
  r.events = [{ type, tile, side, t: r.t }, ...r.events].slice(0, MAX_EVENTS);
}

/** Repairs a group, and credits the seat that did it. */
export function heal(r: StormRound, u: StormGroup, amount: number, by?: StormSeat): void {
  const gain = Math.min(100 - u.hp, amount);
  if (gain <= 0) return;
  u.hp += gain;
  u.heal = r.t + 2;
  if (by) by.repairs += gain;
}

export const isDocked = (u: Pick<StormGroup, 'hp' | 'to' | 'at'>, k: number): boolean =>
  u.hp > 0 && u.to === null && u.at === k;

/** Casts an ability from one of a seat's groups over its side's ships at that island. */
export function cast(r: StormRound, x: StormSeat, u: StormGroup, skill: StormAbility): boolean {
  if (!SITES.includes(u.at) || !isDocked(u, u.at) || x.cool > r.t) return false;
  const friends = r.units.filter((v) => v.side === x.side && isDocked(v, u.at));
  if (skill === 'restore') {
    if (friends.every((v) => v.hp >= 100)) return false;
    for (const v of friends) heal(r, v, EFFECTS.restore[x.kit.branch === 'guard' ? 'guard' : 'others'], x);
  } else {
    const end = r.t + 1 + EFFECTS.lasts[skill === 'rally' && x.kit.branch === 'assault' ? 'assault' : 'others'];
    for (const v of friends) v[skill] = Math.max(v[skill], end);
  }
  x.cool = r.t + COOLDOWN;
  logEvent(r, skill, u.at, x.side);
  return true;
}
