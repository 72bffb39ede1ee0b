import { type PactSource, protectedPair } from '../../alliance/embassy/pacts.ts';
import { busyTiles } from '../../numbers/armies.ts';
import { everyone, tileOf } from '../../ground/lookups.ts';
import type { Commander, Realm, World } from '../../ground/records.ts';
import { neighbours, objectiveTile, regionOf } from '../../ground/geography.ts';
import { sideOf } from '../../ground/sides.ts';

/** A side's share of the supply network. */
export interface NetworkTeam {
  id: string;
  /** Linked sectors, cities and the core included; headquarters never count. */
  land: number;
  /** Owned sectors that are not linked. */
  cut: number;
  /** Linked cities. */
  cities: number;
  /** Linked sectors in each outer region. */
  regions: [number, number, number, number];
  /** The core is held and linked. */
  capital: boolean;
}

/** Which sectors a chain of their side's land joins to a headquarters. Shared between callers: read only. */
export interface SupplyNetwork {
  /** Side of every commander. */
  readonly sides: ReadonlyMap<string, string>;
  /** Linked tiles of all sides, headquarters included, in the order in which they were found. */
  readonly linked: ReadonlySet<number>;
  /** By side, in the order of their first commanders. */
  readonly teams: ReadonlyMap<string, Readonly<NetworkTeam>>;
  /** Every city and the core, whoever owns them. */
  readonly sites: readonly number[];
  /** Owned sectors that are not linked. */
  readonly isolated: readonly number[];
  /** Linked cities that a side needs to claim the capital. */
  readonly need: number;
}

/** No side needs more cities than these for the capital. */
const NEEDED_CITIES = 2;

type Land = Pick<Realm, 'tiles' | 'w' | 'h' | 'players' | 'bots'>;

/** A computed network, with the map and the memberships that it was computed from. */
interface Survey {
  owners: (string | null)[];
  kinds: string[];
  members: (string | number | null)[];
  net: SupplyNetwork;
}

/** The latest survey of each board. Ownership changes seldom, and comparing it is far cheaper than a new survey. */
const surveys = new WeakMap<object, Survey>();

export function network(w: Land): SupplyNetwork {
  const known = surveys.get(w.tiles);
  if (known && current(known, w)) return known.net;
  const members: Survey['members'] = [];
  for (const p of everyone(w)) members.push(p.id, p.alliance, p.home);
  const survey = {
    owners: w.tiles.map(({ owner }) => owner),
    kinds: w.tiles.map(({ kind }) => kind),
    members,
    net: explore(w),
  };
  surveys.set(w.tiles, survey);
  return survey.net;
}

function current({ owners, kinds, members }: Survey, w: Land): boolean {
  const { tiles } = w;
  if (tiles.length !== owners.length) return false;
  for (let i = 0; i < tiles.length; i++) {
    const tile = tiles[i]!;
    if (tile.owner !== owners[i] || tile.kind !== kinds[i]) return false;
  }
  let i = 0;
  for (const list of [w.players, w.bots ?? []]) {
    for (const p of list) {
      if (p.id !== members[i] || p.alliance !== members[i + 1] || p.home !== members[i + 2]) return false;
      i += 3;
    }
  }
  return i === members.length;
}

function explore(w: Land): SupplyNetwork {
  const { tiles } = w;
  const sides = new Map<string, string>();
  const teams = new Map<string, NetworkTeam>();
  const camps = new Map<string, NetworkTeam>();
  const linked = new Uint8Array(tiles.length);
  const found = new Int16Array(tiles.length);
  let last = 0;

  for (const p of everyone(w)) {
    const id = sideOf(p);
    let team = teams.get(id);
    if (!team) {
      team = { id, land: 0, cut: 0, cities: 0, regions: [0, 0, 0, 0], capital: false };
      teams.set(id, team);
    }
    sides.set(p.id, id);
    camps.set(p.id, team);
    if (tiles[p.home]?.owner === p.id && !linked[p.home]) {
      linked[p.home] = 1;
      found[last++] = p.home;
    }
  }

  const holders = tiles.map(({ owner }) => (owner === null ? undefined : camps.get(owner)));
  const beside = neighbours(w.w);
  for (let next = 0; next < last; next++) {
    const id = found[next]!;
    for (let i = 4 * id; i < 4 * id + 4; i++) {
      const other = beside[i]!;
      if (other < 0 || linked[other] || holders[other] !== holders[id]) continue;
      linked[other] = 1;
      found[last++] = other;
    }
  }

  const sites: number[] = [];
  const isolated: number[] = [];
  let cities = 0;
  for (let id = 0; id < tiles.length; id++) {
    const tile = tiles[id]!;
    if (objectiveTile(tile)) sites.push(id);
    if (tile.kind === 'city') cities++;
    const team = holders[id];
    if (!team || tile.kind === 'base') continue;
    if (!linked[id]) {
      team.cut++;
      isolated.push(id);
      continue;
    }
    team.land++;
    if (tile.kind === 'core') {
      team.capital = true;
      continue;
    }
    team.regions[regionOf(w, tile)]!++;
    if (tile.kind === 'city') team.cities++;
  }

  return {
    sides,
    linked: new Set(found.subarray(0, last)),
    teams,
    sites,
    isolated,
    need: Math.min(NEEDED_CITIES, cities),
  };
}

/** The linked tiles of all sides. */
export const supplied = (w: Land): ReadonlySet<number> => network(w).linked;

/** Side of a tile's owner; the Varrow and empty land have none. */
export function holder(net: SupplyNetwork, tile: { owner: string | null } | undefined): string | undefined {
  return tile?.owner ? net.sides.get(tile.owner) : undefined;
}

const lands = new WeakMap<SupplyNetwork, Map<string, number[]>>();
const NO_LAND: readonly number[] = [];

/** Linked tiles of a side, headquarters included, in the order in which they were found. Read only. */
export function landOf(w: Pick<Realm, 'tiles'>, net: SupplyNetwork, side: string): readonly number[] {
  let land = lands.get(net);
  if (!land) {
    land = new Map();
    for (const id of net.linked) {
      const owner = holder(net, w.tiles[id])!;
      const list = land.get(owner);
      if (list) list.push(id);
      else land.set(owner, [id]);
    }
    lands.set(net, land);
  }
  return land.get(side) ?? NO_LAND;
}

/** The tile is land of that side and linked. */
export const holds = (w: Pick<Realm, 'tiles'>, net: SupplyNetwork, side: string, tile: number): boolean =>
  net.linked.has(tile) && holder(net, w.tiles[tile]) === side;

/** The team is on the capital with the cities that it takes. */
export const ruling = (net: SupplyNetwork, team: Readonly<NetworkTeam> | undefined): boolean =>
  team !== undefined && team.capital && team.cities >= net.need;

/** The commander's legal capture border: an attack is accepted on these tiles only. */
export function tarrowenTargets(
  w: Land & PactSource & Pick<World, 'marches' | 'battles'>,
  p: Pick<Commander, 'id' | 'alliance'>,
  net: SupplyNetwork = network(w),
): number[] {
  const side = sideOf(p);
  const locked = (net.teams.get(side)?.cities ?? 0) < net.need;
  const busy = busyTiles(w);
  const beside = neighbours(w.w);
  const seen = new Uint8Array(w.tiles.length);
  const targets: number[] = [];
  for (const id of landOf(w, net, side)) {
    for (let i = 4 * id; i < 4 * id + 4; i++) {
      const other = beside[i]!;
      if (other < 0 || seen[other]) continue;
      seen[other] = 1;
      const tile = tileOf(w, other);
      if (tile.kind === 'base' || busy.has(other) || (locked && tile.kind === 'core')) continue;
      const owner = holder(net, tile);
      if (owner !== side && !protectedPair(w, side, owner)) targets.push(other);
    }
  }
  return targets;
}

/** The shortest ways from a side's linked land to every tile, counted in captures. */
interface Roads {
  captures: Int16Array;
  /** The tile before each tile; −1 at a start and where no way leads. */
  before: Int16Array;
}

/** Captures to a tile that no way leads to. */
export const UNREACHED = 32767;

/** What crossing a tile takes: a capture, nothing, or it cannot be crossed. */
const OPEN = 0;
const OWN = 1;
const CLOSED = 2;

/** What a side may cross: its own land freely, headquarters, pact partners and a locked core never. */
function ground(w: Pick<Realm, 'tiles'> & PactSource, net: SupplyNetwork, side: string): Uint8Array {
  const locked = (net.teams.get(side)?.cities ?? 0) < net.need;
  const stances = new Map<string | null, number>();
  const out = new Uint8Array(w.tiles.length);
  for (let id = 0; id < out.length; id++) {
    const tile = tileOf(w, id);
    let stance = stances.get(tile.owner);
    if (stance === undefined) {
      const owner = holder(net, tile);
      stance = owner === side ? OWN : protectedPair(w, side, owner) ? CLOSED : OPEN;
      stances.set(tile.owner, stance);
    }
    const shut = tile.kind === 'base' || (locked && tile.kind === 'core' && stance !== OWN);
    out[id] = shut ? CLOSED : stance;
  }
  return out;
}

/**
 * Searches all ways of a side at once. Its own land costs nothing, linked or not, so that cut land is a shortcut.
 * `first` limits the captures that may start a way.
 */
export function roads(
  w: Pick<Realm, 'tiles' | 'w'> & PactSource,
  net: SupplyNetwork,
  side: string,
  first?: ReadonlySet<number>,
): Roads {
  const size = w.tiles.length;
  const captures = new Int16Array(size).fill(UNREACHED);
  const before = new Int16Array(size).fill(-1);
  const land = ground(w, net, side);
  const beside = neighbours(w.w);
  // A tile is queued at most twice, at either end.
  const queue = new Int16Array(4 * size + 1);
  let front = 2 * size;
  let back = front;
  for (const id of landOf(w, net, side)) {
    captures[id] = 0;
    queue[back++] = id;
  }
  while (front < back) {
    const id = queue[front++]!;
    const here = captures[id]!;
    for (let i = 4 * id; i < 4 * id + 4; i++) {
      const other = beside[i]!;
      if (other < 0 || land[other] === CLOSED) continue;
      const cost = land[other] === OWN ? 0 : 1;
      if (here + cost >= captures[other]!) continue;
      if (here === 0 && cost === 1 && first && !first.has(other)) continue;
      captures[other] = here + cost;
      before[other] = id;
      if (cost) queue[back++] = other;
      else queue[--front] = other;
    }
  }
  return { captures, before };
}

/** The way to a tile, from the linked tile where it starts; empty when none leads there. */
export function follow({ captures, before }: Roads, goal: number): number[] {
  if (!(captures[goal]! < UNREACHED)) return [];
  const path = [];
  for (let id = goal; id >= 0; id = before[id]!) path.push(id);
  return path.reverse();
}

export function routeTo(
  w: Pick<Realm, 'tiles' | 'w'> & PactSource,
  net: SupplyNetwork,
  side: string,
  goal: number,
  first?: ReadonlySet<number>,
): number[] {
  return net.teams.has(side) && w.tiles[goal] ? follow(roads(w, net, side, first), goal) : [];
}
