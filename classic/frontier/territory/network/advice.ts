import { tileOf } from '../../ground/lookups.ts';
import type { CityWarPublicView } from '../../alliance/city-war/view.ts';
import type { PactSource } from '../../alliance/embassy/pacts.ts';
import type { Commander, Realm, Tile } from '../../ground/records.ts';
import { neighbours } from '../../ground/geography.ts';
import { type CrownHold, sectorPoints, tooLate } from '../season/rules.ts';
import { sideOf } from '../../ground/sides.ts';
import { follow, holder, holds, landOf, roads, ruling, type SupplyNetwork } from './rules.ts';

interface RouteAdvice {
  /** The objective site. */
  tile: number;
  /** From a linked tile of the side to the site. */
  path: number[];
}

export interface RoadAdvice {
  kind: 'road';
  /** First capture of the way. */
  tile: number;
  goal: number;
  path: number[];
  /** Captures on the way. */
  steps: number;
  /** The goal is owned, but cut off. */
  reconnect: boolean;
  /** The goal is the side's chosen objective. */
  pinned: boolean;
}

/** The capture that adds most network points: what it links, and what it takes from the rival. */
interface IncomeAdvice {
  kind: 'income';
  tile: number;
  gain: number;
  loss: number;
  /** Own sectors that it links again. */
  recovered: number;
}

type LifelineAdvice =
  /** A capture that gives capital and cities a second link, and the tile whose loss it covers. */
  | { kind: 'bypass'; tile: number; cut: number }
  /** The loss of this tile breaks the links, and no single capture covers it. */
  | { kind: 'protect'; tile: number };

/** What a side could do next: hold a city under attack, capture, or keep an eye on a tile. */
export type MoveAdvice =
  | { kind: 'defend'; tile: number }
  | RoadAdvice
  | LifelineAdvice
  | IncomeAdvice
  | { kind: 'watch'; tile: number };

type Board = Pick<Realm, 'tiles' | 'w'>;

/** A phone's snapshot, as the advice reads it: its tiles carry their defense. */
export type AdvisedRealm = Pick<Realm, 'time' | 'left' | 'season' | 'w'> & {
  tiles: (Tile & { power: number })[];
  tarrowen?: (NonNullable<PactSource['tarrowen']> & { hold: CrownHold | null }) | null;
  cities?: Pick<CityWarPublicView, 'wars'> | null;
};

type AdvisedSeat = Pick<Commander, 'id' | 'alliance' | 'home'> & { targets: readonly number[] };

/** The site that a side should go for: the chosen one, else the core, else the nearest. */
export function advice(
  w: Board & PactSource,
  net: SupplyNetwork,
  side: string,
  chosen?: number | null,
): RouteAdvice | undefined {
  if (!net.teams.has(side)) return undefined;
  const ways = roads(w, net, side);
  const rank = (tile: number) => (tile === chosen ? 0 : tileOf(w, tile).kind === 'core' ? 1 : 2);
  return net.sites
    .filter((site) => !holds(w, net, side, site))
    .map((tile) => ({ tile, path: follow(ways, tile) }))
    .filter(({ path }) => path.length >= 2)
    .sort((a, b) => rank(a.tile) - rank(b.tile) || a.path.length - b.path.length)[0];
}

export function nextMove(
  w: AdvisedRealm,
  net: SupplyNetwork,
  p: AdvisedSeat,
  chosen?: number | null,
): MoveAdvice | undefined {
  const side = sideOf(p);
  const team = net.teams.get(side);
  if (!team) return undefined;
  const attacked = w.cities?.wars.find(({ defense, tile }) => defense === side && holds(w, net, side, tile));
  if (attacked) return { kind: 'defend', tile: attacked.tile };

  const ready = ruling(net, team);
  const late = tooLate(w, side);
  const targets = new Set(p.targets);
  const road = nextRoad(w, net, side, targets, chosen, ready || late);
  if (road) return road;
  const lifeguard = ready && !late ? lifeline(w, net, side, targets) : undefined;
  if (lifeguard) return lifeguard;
  const core = net.sites.find((site) => tileOf(w, site).kind === 'core');
  const watched = (ready ? core : (chosen ?? core)) ?? p.home;
  return networkOpportunity(w, net, p) ?? { kind: 'watch', tile: watched };
}

function nextRoad(
  w: AdvisedRealm,
  net: SupplyNetwork,
  side: string,
  targets: ReadonlySet<number>,
  chosen: number | null | undefined,
  chosenOnly: boolean,
): RoadAdvice | undefined {
  const ways = roads(w, net, side, targets);
  const options: RoadAdvice[] = [];
  for (const goal of net.sites) {
    const pinned = goal === chosen;
    if (holds(w, net, side, goal) || (chosenOnly && !pinned)) continue;
    const path = follow(ways, goal);
    const captures = path.filter((tile) => holder(net, w.tiles[tile]) !== side);
    if (!captures.length) continue;
    const reconnect = holder(net, w.tiles[goal]) === side;
    options.push({ kind: 'road', tile: captures[0]!, goal, path, steps: captures.length, reconnect, pinned });
  }
  const crownOpen = net.teams.get(side)!.cities >= net.need;
  const rank = ({ goal, pinned }: RoadAdvice) => (pinned ? 0 : crownOpen && tileOf(w, goal).kind === 'core' ? 1 : 2);
  const power = ({ tile }: RoadAdvice) => tileOf(w, tile).power;
  return options.sort((a, b) => rank(a) - rank(b) || a.steps - b.steps || power(a) - power(b))[0];
}

/** The capture that adds most to the side's network income, counting what it costs the rival. */
export function networkOpportunity(
  w: AdvisedRealm,
  net: SupplyNetwork,
  p: AdvisedSeat,
  rival?: string | null,
): IncomeAdvice | undefined {
  const side = sideOf(p);
  const beside = neighbours(w.w);
  const own = (id: number) => holder(net, w.tiles[id]) === side;
  let best: IncomeAdvice | undefined;
  for (const tile of p.targets) {
    const linked = spread(beside, [tile], (id) => own(id) && !net.linked.has(id));
    // A captured sector starts again at level 1.
    let gain = sectorPoints(w, { ...tileOf(w, tile), level: 1 });
    for (const id of linked) if (id !== tile) gain += sectorPoints(w, tileOf(w, id));
    const loss = rival && holds(w, net, rival, tile) ? rivalLoss(w, net, rival, tile) : 0;
    const worth = gain + loss - (best ? best.gain + best.loss : -1);
    if (worth < 0 || (worth === 0 && tileOf(w, tile).power >= tileOf(w, best!.tile).power)) continue;
    best = { kind: 'income', tile, gain, loss, recovered: linked.size - 1 };
  }
  return best;
}

/** Network points that the rival loses with a tile: its own, and those of everything behind it. */
function rivalLoss(w: AdvisedRealm, net: SupplyNetwork, rival: string, tile: number): number {
  const land = landOf(w, net, rival);
  const homes = land.filter((id) => tileOf(w, id).kind === 'base');
  const reached = spread(neighbours(w.w), homes, (id) => id !== tile && holder(net, w.tiles[id]) === rival);
  let loss = 0;
  for (const id of land) if (!reached.has(id)) loss += sectorPoints(w, tileOf(w, id));
  return loss;
}

/** Every tile that can be reached from the starts, which always belong to the result, in the order found. */
function spread(beside: Int16Array, starts: readonly number[], passable: (id: number) => boolean): Set<number> {
  const reached = new Set(starts);
  // A set is walked to its end, tiles added on the way included.
  for (const id of reached) {
    for (let i = 4 * id; i < 4 * id + 4; i++) {
      const other = beside[i]!;
      if (other >= 0 && !reached.has(other) && passable(other)) reached.add(other);
    }
  }
  return reached;
}

const UNSEEN = -2;
const HOME = -1;

/** The weakest tile between the capital, the needed cities and their headquarters, and a capture that covers it. */
export function lifeline(
  w: Board,
  net: SupplyNetwork,
  side: string,
  targets: ReadonlySet<number>,
): LifelineAdvice | undefined {
  const beside = neighbours(w.w);
  const own = (id: number) => holder(net, w.tiles[id]) === side;
  const homes = landOf(w, net, side).filter((id) => tileOf(w, id).kind === 'base');

  /** The tile before each tile on its way from a headquarters, without entering `skip`. */
  const reach = (skip: number): Int16Array => {
    const before = new Int16Array(w.tiles.length).fill(UNSEEN);
    const queue = [...homes];
    for (const home of homes) before[home] = HOME;
    for (const id of queue) {
      for (let i = 4 * id; i < 4 * id + 4; i++) {
        const other = beside[i]!;
        if (other < 0 || other === skip || before[other] !== UNSEEN || !own(other)) continue;
        before[other] = id;
        queue.push(other);
      }
    }
    return before;
  };

  const whole = reach(-1);
  const sites = net.sites.filter((site) => whole[site] !== UNSEEN);
  const core = sites.find((site) => tileOf(w, site).kind === 'core');
  const cities = sites.filter((site) => tileOf(w, site).kind === 'city');
  const critical = new Set<number>();
  for (const goal of [...(core === undefined ? [] : [core]), ...cities.slice(0, net.need)]) {
    for (let id = whole[goal]!; id >= 0 && whole[id] !== HOME; id = whole[id]!) critical.add(id);
  }

  let weak: number | undefined;
  for (const cut of critical) {
    const left = reach(cut);
    const coreLeft = core !== undefined && left[core] !== UNSEEN;
    const missing = net.need - cities.filter((city) => left[city] !== UNSEEN).length;
    if (coreLeft && missing <= 0) continue;
    weak ??= cut;
    for (const tile of targets) {
      if (!touches(beside, tile, left)) continue;
      const gathered = spread(beside, [tile], (id) => id !== cut && left[id] === UNSEEN && own(id));
      const regained = [...gathered].filter((id) => tileOf(w, id).kind === 'city').length;
      const coreBack = coreLeft || (core !== undefined && gathered.has(core));
      if (coreBack && regained >= missing) return { kind: 'bypass', tile, cut };
    }
  }
  return weak === undefined ? undefined : { kind: 'protect', tile: weak };
}

function touches(beside: Int16Array, tile: number, before: Int16Array): boolean {
  for (let i = 4 * tile; i < 4 * tile + 4; i++) if (beside[i]! >= 0 && before[beside[i]!] !== UNSEEN) return true;
  return false;
}
