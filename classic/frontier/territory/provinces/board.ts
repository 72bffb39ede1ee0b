import { everyone, player, tileOf } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import { holder, type SupplyNetwork } from '../network/rules.ts';
import { neighbours, objectiveTile } from '../../ground/geography.ts';
import { COSTS, FIRST_BOT_TURN, type ProvinceCost, thresholds, types, YIELD_GAINS } from './tables.ts';

/** A commander as governor; it outlasts the seasons. */
export interface GovernorRecord {
  xp: number;
  /** 0 to 120. */
  influence: number;
  /** Edicts issued and construction levels finished, ever. */
  mandates: number;
  finished: number;
  /** Play time before which no province can be swapped. */
  swapAfter?: number;
}

export interface ProvinceSite {
  tile: number;
  /** Row of `types`. */
  kind: number;
  /** 0 while first under construction, to 3. */
  level: number;
  /** Pulses of work left; 0 without work. */
  left: number;
}

interface ProvinceEdict {
  /** A city or the core. */
  tile: number;
  /** Row of `edicts`. */
  kind: number;
  /** Pulses on which it still pays. */
  left: number;
  /** Pulses until the city may take another. */
  cool: number;
}

/** A city whose edict was cut short by a capture. */
interface ProvinceLock {
  tile: number;
  cool: number;
}

/** The provinces of one season. */
export interface ProvincePool {
  /** Earlier sites take their owners' slots first. */
  sites: ProvinceSite[];
  laws: ProvinceEdict[];
  locks: ProvinceLock[];
  /** Next turn of the computer governors. */
  nextBot: number;
}

export interface BoardSite extends ProvinceSite {
  linked: boolean;
  /** Without a slot: it keeps its level and does nothing. */
  reserve: boolean;
  /** It stands on matching terrain; beside a city; number of other kinds beside it. */
  match: boolean;
  city: boolean;
  variety: number;
  /** What it pays at a pulse. */
  amount: number;
}

export interface ProvinceBoard {
  sites: BoardSite[];
  /** Each with the commanders whom it supports. */
  laws: (ProvinceEdict & { members: string[] })[];
  locks: ProvinceLock[];
}

export function fresh(p: Pick<Commander, 'governor'>): GovernorRecord {
  p.governor ??= { xp: 0, influence: 0, mandates: 0, finished: 0 };
  return p.governor;
}

/** Governor rank, 1 to 7. */
export function rank(p: Pick<Commander, 'governor'>): number {
  const { xp } = p.governor;
  let reached = 0;
  while (reached < thresholds.length && thresholds[reached]! <= xp) reached++;
  return reached;
}

/** Provinces that a commander can run at once. */
export const limit = (p: Pick<Commander, 'governor'>): number => 1 + rank(p);

export function pool(w: Pick<World, 'time' | 'provinces'>): ProvincePool {
  w.provinces ??= { sites: [], laws: [], locks: [], nextBot: w.time + FIRST_BOT_TURN };
  w.provinces.locks ??= [];
  return w.provinces;
}

/** Price of the next level; none from the last. */
export const cost = (level: number): ProvinceCost | undefined => COSTS[level];

/** The sites that have one of their owner's slots: those with work first, then in list order. */
export function operating(w: World): Set<ProvinceSite> {
  const { sites } = pool(w);
  const slots = new Map<string, number>();
  const out = new Set<ProvinceSite>();
  for (const working of [true, false]) {
    for (const site of sites) {
      if (site.left > 0 !== working) continue;
      const p = player(w, tileOf(w, site.tile).owner);
      const free = p && (slots.get(p.id) ?? limit(p));
      if (!free) continue;
      slots.set(p.id, free - 1);
      out.add(site);
    }
  }
  return out;
}

interface Zones {
  /** Zone of every tile, −1 outside all of them. */
  zone: Int16Array;
  /** Commanders whose headquarters lie in each zone. */
  members: string[][];
}

/** The lands that are joined to a headquarters; allied headquarters with a common border share one. */
function zones(w: World, net: SupplyNetwork): Zones {
  const { tiles } = w;
  const zone = new Int16Array(tiles.length).fill(-1);
  const members: string[][] = [];
  const beside = neighbours(w.w);
  for (const p of everyone(w)) {
    const known = zone[p.home]!;
    if (known >= 0) {
      members[known]!.push(p.id);
      continue;
    }
    const number = members.length;
    members.push([p.id]);
    const side = net.sides.get(p.id);
    const queue = [p.home];
    zone[p.home] = number;
    for (const id of queue) {
      for (let i = 4 * id; i < 4 * id + 4; i++) {
        const other = beside[i]!;
        if (other < 0 || zone[other]! >= 0 || holder(net, tiles[other]) !== side) continue;
        zone[other] = number;
        queue.push(other);
      }
    }
  }
  return { zone, members };
}

export function board(w: World, net: SupplyNetwork): ProvinceBoard {
  const { sites, laws, locks } = pool(w);
  if (!sites.length && !laws.length) return { sites: [], laws: [], locks };
  const { zone, members } = zones(w, net);
  const running = operating(w);
  const built = new Map<number, number>();
  for (const site of running) if (site.level > 0) built.set(site.tile, site.kind);
  const beside = neighbours(w.w);

  const boardSite = (site: ProvinceSite): BoardSite => {
    const { tile, kind, level, left } = site;
    const { terrain, base } = types[kind]!;
    const linked = zone[tile]! >= 0;
    const reserve = !running.has(site);
    const match = terrain.includes(tileOf(w, tile).kind);
    let city = false;
    const kinds = new Set<number>();
    for (let i = 4 * tile; linked && i < 4 * tile + 4; i++) {
      const other = beside[i]!;
      if (other < 0 || zone[other] !== zone[tile]) continue;
      city ||= objectiveTile(w.tiles[other]);
      const neighbour = built.get(other);
      if (neighbour !== undefined && neighbour !== kind) kinds.add(neighbour);
    }
    const percent =
      100 +
      (match ? YIELD_GAINS.terrain : 0) +
      (city ? YIELD_GAINS.city : 0) +
      YIELD_GAINS.variety * Math.min(2, kinds.size);
    const works = linked && !reserve && level > 0;
    const amount = works ? Math.max(1, Math.round((base * level * percent) / 100)) : 0;
    // Field by field: fields added to a spread record cost far more, and every snapshot carries the board.
    return { tile, kind, level, left, linked, reserve, match, city, variety: kinds.size, amount };
  };
  return {
    sites: sites.map(boardSite),
    laws: laws.map((law) => ({ ...law, members: members[zone[law.tile]!] ?? [] })),
    locks,
  };
}
