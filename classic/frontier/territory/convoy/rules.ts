import { MIN_TROOPS } from '../../progression/sorties/tables.ts';
import type { March } from '../../battles/march/rules.ts';
import { everyone, factions, player, tileOf } from '../../ground/lookups.ts';
import type { Alliance, Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { SpecialistRoster } from '../../progression/specialists/rules.ts';
import { credit, memberOf, sideName, sideOf } from '../../ground/sides.ts';
import { MAX_FORTIFICATION } from '../../numbers/economy/tables.ts';
import { NEUTRAL } from '../season/tables.ts';
import { convoyPoint, convoyUnitPoint, nearest } from './path.ts';
import {
  ARRIVAL_MARGIN,
  COUNCIL_EVERY,
  COUNCIL_MARGIN,
  DELIVERY_LIMIT,
  FIRST_COUNCIL,
  JOURNEY,
  LOADING,
  LOADS,
  OWNER_LEAD,
  PRIZE_POINTS,
  relief,
} from './tables.ts';

/** The running supply convoy; times in play seconds. */
export interface SupplyConvoy {
  id: string;
  /** The sponsoring side, or `neutral` once it has no member left. */
  owner: string;
  /** The side's name at the start. */
  name: string;
  /** The sponsor's headquarters. */
  from: number;
  /** The city it travels to. */
  tile: number;
  /** Row of `LOADS`. */
  load: number;
  start: number;
  depart: number;
  end: number;
  /** When the computers next think of escorts. */
  think: number;
}

export interface ConvoyDelivery {
  at: number;
  owner: string;
  /** Name of the winning side. */
  name: string;
  tile: number;
  /** The sponsoring side won. */
  delivered: boolean;
  /** The city gained a level. */
  fortified: boolean;
  /** Nobody won. */
  unclaimed?: true;
}

export interface ConvoyStanding {
  id: string;
  name: string;
  /** Influence. */
  points: number;
}

interface ConvoyQuote {
  arrival: number;
  influence: number;
  roster: SpecialistRoster;
}

/** Without a city the race is put off by this long. */
const NO_CITY = 600;
/** The city of a side's last convoy counts as this many tiles farther away. */
const SAME_CITY = 8;

/** Opens the next convoy, for the side whose last one is longest ago. */
export function startConvoy(w: World): void {
  const state = w.tarrowen;
  const cities = w.tiles.filter(({ kind }) => kind === 'city');
  if (!cities.length) {
    state.nextConvoy = w.time + NO_CITY;
    return;
  }
  const latest = (side: string) => state.deliveries.find(({ owner }) => owner === side);
  const since = (side: string) => latest(side)?.at ?? -1;
  const owner = [...new Set(everyone(w).map((p) => sideOf(p)))].sort((a, b) => since(a) - since(b))[0]!;
  const sponsor = memberOf(w, owner).sort(
    (a, b) => Number(a.bot ?? false) - Number(b.bot ?? false) || a.score - b.score,
  )[0]!;
  const home = tileOf(w, sponsor.home);
  const last = latest(owner)?.tile;
  const distance = ({ id, x, y }: (typeof cities)[number]) =>
    Math.hypot(x - home.x, y - home.y) + (id === last ? SAME_CITY : 0);
  const city = cities.reduce((best, tile) => (distance(tile) < distance(best) ? tile : best));

  const serial = (state.serial ?? 0) + 1;
  state.serial = serial;
  state.convoy = {
    id: `supply-${w.season}-${serial}`,
    owner,
    name: sideName(w, owner),
    from: home.id,
    tile: city.id,
    load: (serial - 1) % LOADS.length,
    start: w.time,
    depart: w.time + LOADING,
    end: w.time + JOURNEY,
    think: w.time + FIRST_COUNCIL,
  };
  // Six to nine minutes from start to start.
  state.nextConvoy = w.time + 360 + ((serial * 47) % 181);
}

/** The escorts, in the order in which they were sent. */
export function convoyUnits(w: Pick<World, 'marches'>, c: Pick<SupplyConvoy, 'id'>): March[] {
  return w.marches.filter((m) => m.kind === 'convoy' && m.convoyId === c.id);
}

/** What sending these troops now would give: strong armies that join early count most. */
export function convoyQuote(w: World, p: Commander, army: number, count: number, s: EngineServices): ConvoyQuote {
  const c = w.tarrowen.convoy!;
  const roster = s.rosterFor(w, p, army, count);
  const meeting = nearest(w, convoyPoint(w, c, w.time + 3));
  const arrival = w.time + s.travelTime(w, p, p.home, meeting, army, roster, count);
  const power = Math.max(1, s.strength(p, army, count, roster));
  const early = (c.end - arrival) / (c.end - c.start);
  return { arrival, influence: Math.max(1, Math.round(12 * Math.sqrt(power) * early)), roster };
}

/** An escort that arrives later than this comes too late. */
export const inTime = (c: SupplyConvoy, arrival: number): boolean => arrival < c.end - ARRIVAL_MARGIN;

export function dispatchConvoy(
  w: World,
  p: Commander,
  { id, army, count }: { id?: unknown; army?: unknown; count?: unknown },
  s: EngineServices,
): boolean {
  const c = w.tarrowen.convoy;
  if (!c || c.id !== id || !Number.isInteger(count) || !Number.isInteger(army)) return false;
  const [unit, troops] = [army as number, count as number];
  if (troops < MIN_TROOPS || troops > s.free(w, p) || !s.canSend(w, p, unit)) return false;
  if (convoyUnits(w, c).some((m) => m.id === p.id)) return false;
  const { arrival, influence, roster } = convoyQuote(w, p, unit, troops, s);
  if (!inTime(c, arrival)) return false;

  s.march(w, p, p.home, c.tile, 'convoy', unit, troops, null, roster);
  Object.assign(w.marches.at(-1)!, {
    convoyId: c.id,
    escort: sideOf(p) === c.owner,
    arrival,
    end: c.end,
    influence,
  });
  return true;
}

/** Turns an escort home from where it is. */
export function recallConvoy(w: World, m: March, s: Pick<EngineServices, 'player' | 'travelTime'>): boolean {
  const p = s.player(w, m.id);
  const c = w.tarrowen.convoy;
  if (!p || !c || m.kind !== 'convoy' || m.convoyId !== c.id) return false;
  const { x, y } = convoyUnitPoint(w, c, m, w.time);
  m.kind = 'return';
  m.from = nearest(w, { x, y });
  m.tile = p.home;
  m.start = w.time;
  m.end = w.time + s.travelTime(w, p, m.from, m.tile, m.army, m.roster, m.regular);
  m.returnX = x;
  m.returnY = y;
  delete m.convoyId;
  delete m.escort;
  delete m.arrival;
  delete m.influence;
  return true;
}

/** Influence of the sides, the leader first. The owner's lead wins ties, then whoever sent an escort first. */
export function convoyStandings(w: World, c: SupplyConvoy): ConvoyStanding[] {
  const rows: ConvoyStanding[] = [{ id: c.owner, name: c.name, points: c.owner === NEUTRAL ? 0 : OWNER_LEAD }];
  for (const m of convoyUnits(w, c)) {
    const side = sideOf(player(w, m.id));
    if (!side) continue;
    let row = rows.find(({ id }) => id === side);
    if (!row) {
      row = { id: side, name: sideName(w, side), points: 0 };
      rows.push(row);
    }
    row.points += m.influence!;
  }
  return rows.sort((a, b) => b.points - a.points);
}

/** Delivers the convoy to the city, pays its escorts and sends them home. */
export function resolveConvoy(w: World, s: EngineServices): void {
  const state = w.tarrowen;
  const c = state.convoy!;
  const winner = convoyStandings(w, c)[0]!;
  const units = convoyUnits(w, c);
  const won = (m: March) => sideOf(player(w, m.id)) === winner.id;
  const victors = units.filter(won).length;
  for (const m of units) payEscort(w, c, m, won(m) ? victors : 0, s);

  const city = tileOf(w, c.tile);
  const fortified = victors > 0 && city.level < MAX_FORTIFICATION && sideOf(player(w, city.owner)) === winner.id;
  if (fortified) city.level++;
  const unclaimed = winner.id === NEUTRAL;
  state.deliveries.unshift({
    at: w.time,
    owner: c.owner,
    name: winner.name,
    tile: c.tile,
    delivered: !unclaimed && winner.id === c.owner,
    fortified,
    ...(unclaimed && { unclaimed }),
  });
  state.deliveries.length = Math.min(state.deliveries.length, DELIVERY_LIMIT);
  state.convoy = null;
}

/** Relief for every escort, more for small headquarters; the `victors` also share cargo and points. */
function payEscort(w: World, c: SupplyConvoy, m: March, victors: number, s: EngineServices): void {
  const p = player(w, m.id);
  if (!p) return;
  const load = LOADS[c.load]!;
  const share = (n: number) => (victors ? Math.floor(n / victors) : 0);
  const help = relief(p.buildings.hq);
  const food = help + share(load.food);
  const metal = help + share(load.metal);
  const cores = share(load.cores);
  p.food += food;
  p.metal += metal;
  p.cores += cores;
  if (victors) {
    credit(w, p, 'convoys', 1);
    p.tickets++;
    s.score(w, p, share(PRIZE_POINTS));
  }
  if (!p.bot) {
    s.report(
      w,
      p,
      `${victors ? 'Convoi remporté' : 'Convoi perdu'} · +${food} vivres, +${metal} métal, +${cores} cristaux${victors ? ', +1 billet' : ''}`,
      `${victors ? 'Convoy won' : 'Convoy lost'} · +${food} food, +${metal} metal, +${cores} crystals${victors ? ', +1 ticket' : ''}`,
    );
  }
  recallConvoy(w, m, s);
}

/** The army that the computers send, and the least troops that must be at home. */
const ESCORT_ARMY = 2;
const ESCORT_TROOPS = 16;
const LARGEST_ESCORT = 42;
/** Share of the free troops, by what the convoy is to the alliance. */
const SHARES = { owner: 0.4, rival: 0.36, neighbour: 0.23 } as const;
const NEIGHBOURHOOD = 8;

/** The computer alliances send escorts. */
export function convoyCouncil(w: World, s: EngineServices): void {
  const c = w.tarrowen.convoy!;
  c.think = w.time + COUNCIL_EVERY;
  if (w.time > c.end - COUNCIL_MARGIN) return;
  for (const alliance of factions(w)) if (alliance.bot) escort(w, c, alliance, s);
}

function escort(w: World, c: SupplyConvoy, alliance: Alliance, s: EngineServices): void {
  const members = memberOf(w, alliance.id);
  const units = convoyUnits(w, c);
  if (members.some((p) => units.some((m) => m.id === p.id))) return;
  const convoy = convoyPoint(w, c, w.time);
  let nearestMember: Commander | undefined;
  let distance = Infinity;
  for (const p of members) {
    if (!p.bot || s.free(w, p) < ESCORT_TROOPS || !s.canSend(w, p, ESCORT_ARMY)) continue;
    if (w.rallies.some(({ tile }) => tile === p.home)) continue;
    const { x, y } = tileOf(w, p.home);
    const d = Math.hypot(x + 0.5 - convoy.x, y + 0.5 - convoy.y);
    if (d >= distance) continue;
    nearestMember = p;
    distance = d;
  }
  if (!nearestMember) return;
  const role = alliance.id === c.owner ? 'owner' : alliance.war?.id === c.owner ? 'rival' : 'neighbour';
  if (role === 'neighbour' && distance > NEIGHBOURHOOD) return;
  const troops = Math.floor(s.free(w, nearestMember) * SHARES[role]);
  const count = Math.max(MIN_TROOPS, Math.min(LARGEST_ESCORT, troops));
  dispatchConvoy(w, nearestMember, { id: c.id, army: ESCORT_ARMY, count }, s);
}
