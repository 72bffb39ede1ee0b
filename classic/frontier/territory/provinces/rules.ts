/*
 * Runs the provinces: commands from commanders come in through `order`, and `pulse` pays, advances
 * work and edicts, and gives the computer governors their turns. Both work on the one pool kept in
 * the world, and a site's governor is whoever owns its tile. Places in the site list decide who
 * gets a slot, so code that moves, adds or removes sites changes what runs. Computer governors go
 * through `order` too and meet the same checks as humans. `changed` has to run before a tile gets
 * a new owner.
 */
import { player, tileOf } from '../../ground/lookups.ts';
import type { Commander, Tile, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { network, type SupplyNetwork } from '../network/rules.ts';
import { objectiveTile } from '../../ground/geography.ts';
import { EPS } from '../season/tables.ts';
import { board, cost, fresh, limit, operating, pool, type ProvinceBoard, type ProvinceSite, rank } from './board.ts';
import {
  ACADEMY,
  BOT_FOOD,
  BOT_METAL,
  BOT_TURN,
  EDICT_COST,
  EDICT_PULSES,
  EDICT_REST,
  FESTIVAL,
  GOVERNOR_HQ,
  INFLUENCE_LIMIT,
  MARKET,
  SWAP_REST,
  edicts,
  types,
} from './tables.ts';

export { board, cost, fresh, limit, pool, rank } from './board.ts';
export type { BoardSite, GovernorRecord, ProvinceBoard, ProvincePool, ProvinceSite } from './board.ts';
export { edicts, thresholds, types } from './tables.ts';

/**
 * The fields stay `unknown` until a handler compares them with the site or tests them against a
 * table.
 */
type ProvinceCommand = { type: string; tile?: unknown } & Partial<
  Record<'kind' | 'level' | 'working' | 'replace', unknown>
>;

/** To be called before a tile changes its owner: work and edicts stop, a finished building goes with the land. */
export function changed(w: World, { id }: Pick<Tile, 'id'>): void {
  // Read directly and not through `pool`, so a capture does not create the record in a world
  // without provinces.
  const provinces = w.provinces;
  if (!provinces) return;
  const { sites, laws, locks } = provinces;
  const law = laws.findIndex(({ tile }) => tile === id);
  if (law >= 0) {
    // The rest goes on counting in the lock. Without it a recaptured city could take a new edict
    // at once.
    locks.push({ tile: id, cool: laws[law]!.cool });
    laws.splice(law, 1);
  }
  const index = sites.findIndex(({ tile }) => tile === id);
  if (index < 0) return;
  const site = sites.splice(index, 1)[0]!;
  site.left = 0;
  // At the end of the list it never takes a slot from the new owner's own provinces.
  if (site.level > 0) sites.push(site);
}

/** Handles the four province commands. A command that no longer fits the site does nothing. */
export function order(w: World, p: Commander, command: ProvinceCommand, s: EngineServices): boolean {
  const tile = w.tiles[command.tile as number];
  if (!tile || tile.kind === 'base' || tile.owner !== p.id || p.buildings.hq < GOVERNOR_HQ) return false;
  if (s.busy(w, tile.id)) return false;
  // Retiring comes before the test of the network, so a site that is cut off can still be given
  // up.
  if (command.type === 'provinceRetire') return retire(w, tile, command);
  if (!network(w).linked.has(tile.id)) return false;
  if (command.type === 'provinceLaw') return enact(w, p, tile, command);
  if (command.type === 'provinceSwap') return swap(w, p, tile, command, s);
  return command.type === 'provinceBuild' && build(w, p, tile, command);
}

/**
 * A tile has at most one site, as `build` adds one only where this finds none.
 */
const siteOn = (w: World, tile: number): ProvinceSite | undefined => pool(w).sites.find((site) => site.tile === tile);

/** Drops the work of a built site, or the whole site. Nothing is refunded. */
function retire(w: World, tile: Tile, { kind, level, working }: ProvinceCommand): boolean {
  const site = siteOn(w, tile.id);
  if (!site || site.kind !== kind || site.level !== level) return false;
  // Without `working` this test is skipped. With it, an order given while work was going on no
  // longer counts once the work has ended.
  if (working !== undefined && working !== site.left > 0) return false;
  const { sites } = pool(w);
  // A built site under work loses just the work. An idle one, or one still at level 0, leaves the
  // list.
  if (site.level > 0 && site.left > 0) site.left = 0;
  else sites.splice(sites.indexOf(site), 1);
  return true;
}

function enact(w: World, p: Commander, tile: Tile, { kind }: ProvinceCommand): boolean {
  const governor = fresh(p);
  if (!objectiveTile(tile) || !isRow(kind, edicts) || governor.influence < EDICT_COST || closed(w, tile.id))
    return false;
  governor.influence -= EDICT_COST;
  governor.mandates++;
  // Both counters start together: `left` is the number of paying pulses, and `cool` keeps the city
  // closed until it reaches 0.
  pool(w).laws.push({ tile: tile.id, kind, left: EDICT_PULSES, cool: EDICT_REST });
  return true;
}

/** The city has an edict, or still rests from one. */
function closed(w: World, id: number): boolean {
  const { laws, locks } = pool(w);
  return laws.some(({ tile }) => tile === id) || locks.some(({ tile }) => tile === id);
}

/** Gives a reserve site the slot of an operating one. */
function swap(w: World, p: Commander, tile: Tile, { replace }: ProvinceCommand, s: EngineServices): boolean {
  const governor = fresh(p);
  const other = w.tiles[replace as number];
  if ((governor.swapAfter ?? 0) > w.time || other?.owner !== p.id || s.busy(w, other.id)) return false;
  const reserve = siteOn(w, tile.id);
  const active = siteOn(w, other.id);
  // Sites with work get their slots before list order is looked at, so trading places with one
  // would not hand over its slot.
  if (!reserve || !active || reserve.left || active.left) return false;
  const running = operating(w);
  if (running.has(reserve) || !running.has(active)) return false;
  const { sites } = pool(w);
  // The two trade places in the list, and `operating` then gives the slot to the other. With two
  // slots, A, B, C becomes C, B, A when C replaces A.
  const [from, to] = [sites.indexOf(reserve), sites.indexOf(active)];
  sites[from] = active;
  sites[to] = reserve;
  governor.swapAfter = w.time + SWAP_REST;
  return true;
}

/** Starts a new site, or the next level of one; a commander has one construction at a time. */
function build(w: World, p: Commander, tile: Tile, { kind, level }: ProvinceCommand): boolean {
  const site = siteOn(w, tile.id);
  // `level` is the level that the site has now, 0 for a new one, so an order repeated after the
  // level rose is refused.
  if (objectiveTile(tile) || !isRow(kind, types) || level !== (site?.level ?? 0)) return false;
  if (site && (site.kind !== kind || !operating(w).has(site))) return false;
  const price = cost(level as number);
  const own = sitesOf(w, p);
  // There is no price from the last level on. Reserves count towards the limit for a new site, and
  // work on one site blocks building on all others of the commander.
  if (!price || rank(p) < price.rank || (!site && own.length >= limit(p)) || own.some(({ left }) => left > 0))
    return false;
  // Both stocks are tested before either is reduced, so a refusal costs nothing.
  if (p.food < price.food || p.metal < price.metal) return false;
  p.food -= price.food;
  p.metal -= price.metal;
  if (site) site.left = price.pulses;
  else pool(w).sites.push({ tile: tile.id, kind, level: 0, left: price.pulses });
  return true;
}

/**
 * Whole numbers pass if the table has such a row; a string such as "0" is refused although it
 * would index the array.
 */
export const isRow = (kind: unknown, table: readonly unknown[]): kind is number =>
  Number.isInteger(kind) && table[kind as number] !== undefined;

const sitesOf = (w: World, p: Commander): ProvinceSite[] =>
  pool(w).sites.filter(({ tile }) => tileOf(w, tile).owner === p.id);

/** The provinces' share of a network payment. */
export function pulse(w: World, s: EngineServices, net: SupplyNetwork): void {
  const provinces = pool(w);
  // Locks run down even when there are no sites or edicts left, so a closed city opens again in
  // any case.
  for (const lock of provinces.locks) lock.cool--;
  provinces.locks = provinces.locks.filter(({ cool }) => cool > 0);
  if (provinces.sites.length || provinces.laws.length) {
    // The amounts are fixed before anything changes: a level finished in this pulse pays from the
    // next one on.
    const view = board(w, net);
    // Experience rises once per commander, however many sites paid, and only after all of them
    // have. Every site of his thus sees the same value in the test for cores.
    for (const p of produce(w, view, s)) {
      p.governor.xp++;
      p.governor.influence = Math.min(INFLUENCE_LIMIT, p.governor.influence + 1);
    }
    payEdicts(w, view, s);
    for (const law of provinces.laws) {
      // Counted down after the payment, so an edict with 1 left still pays. At 0 it stays on the
      // list without paying until `cool` runs out.
      if (law.left > 0) law.left--;
      law.cool--;
    }
    provinces.laws = provinces.laws.filter(({ cool }) => cool > 0);
  }
  // `EPS` lets a turn count as due when the time falls short of it by a rounding error.
  if (w.time + EPS >= provinces.nextBot) govern(w, s, net);
}

/** Lets every operating, linked site pay and build. Answers the commanders to whom one paid. */
function produce(w: World, { sites }: ProvinceBoard, s: EngineServices): Set<Commander> {
  const active = new Set<Commander>();
  // The board shows the sites in list order.
  pool(w).sites.forEach((site, i) => {
    // Pairing by index holds only while the loop neither adds, removes nor moves sites.
    const { linked, reserve, amount } = sites[i]!;
    const p = player(w, tileOf(w, site.tile).owner);
    if (!p || !linked || reserve) return;
    // A site of level 0 has the amount 0, so building alone does not make its owner active.
    if (amount) {
      const { yields } = types[site.kind]!;
      if (yields === 'points') s.score(w, p, amount);
      else if (yields !== 'cores' || p.governor.xp % 4 === 0) p[yields] += amount;
      active.add(p);
    }
    if (!site.left) return;
    // Work advances only for linked sites with a slot; for the others it stands still.
    site.left--;
    if (site.left) return;
    site.level++;
    p.governor.finished++;
    const { fr, en } = types[site.kind]!;
    if (!p.bot) s.report(w, p, `${fr} · Niveau ${site.level}`, `${en} · Level ${site.level}`);
  });
  return active;
}

/** Equal edicts of one zone pay once. */
function payEdicts(w: World, { laws }: ProvinceBoard, s: EngineServices): void {
  const paid = new Set<string>();
  const once = (kind: number, id: string) => {
    // Each commander belongs to one zone, so kind and commander are enough to tell equal edicts of
    // a zone apart from those elsewhere.
    const key = `${kind} ${id}`;
    if (paid.has(key)) return false;
    paid.add(key);
    return true;
  };
  for (const { tile, kind, left, members } of laws) {
    // Skips edicts that merely rest and cities that are joined to no headquarters.
    if (!left || !members.length) continue;
    if (kind === 2) {
      const owner = player(w, tileOf(w, tile).owner);
      // A festival pays the city's owner, not every member. The first member stands for the whole
      // zone, so a second festival there pays nothing, even to another owner.
      if (owner && once(kind, members[0]!)) s.score(w, owner, FESTIVAL);
      continue;
    }
    for (const id of members) {
      const p = player(w, id);
      if (!p || !once(kind, id)) continue;
      if (kind === 1) p.cores += ACADEMY;
      else {
        p.food += MARKET;
        p.metal += MARKET;
      }
    }
  }
}

/** One turn of the computer governors. */
function govern(w: World, s: EngineServices, net: SupplyNetwork): void {
  pool(w).nextBot = w.time + BOT_TURN;
  for (const p of w.bots) {
    if (p.buildings.hq < GOVERNOR_HQ) continue;
    const land = w.tiles.filter(({ id, kind, owner }) => owner === p.id && kind !== 'base' && net.linked.has(id));
    const city = land.find((tile) => objectiveTile(tile) && !closed(w, tile.id));
    // The kind follows from the headquarters' tile and the season: with three edicts, tile 10 in
    // season 1 gives 11 % 3 = 2. Too little influence just makes the order fail.
    if (city) order(w, p, { type: 'provinceLaw', tile: city.id, kind: (p.home + w.season) % edicts.length }, s);
    relink(w, p, net, s);
    if (p.food >= BOT_FOOD && p.metal >= BOT_METAL) develop(w, p, land, s);
  }
}

/** Puts a linked reserve in the place of a province that is cut off. */
function relink(w: World, p: Commander, net: SupplyNetwork, s: EngineServices): void {
  const own = sitesOf(w, p);
  // Without more sites than slots there is no reserve to bring in.
  if (own.length <= limit(p)) return;
  const running = operating(w);
  // Sites with work are passed over, since `swap` would refuse them.
  const cut = own.find((site) => running.has(site) && !site.left && !net.linked.has(site.tile));
  const reserve = own.find((site) => !running.has(site) && net.linked.has(site.tile));
  if (cut && reserve) order(w, p, { type: 'provinceSwap', tile: reserve.tile, replace: cut.tile }, s);
}

function develop(w: World, p: Commander, land: readonly Tile[], s: EngineServices): void {
  const own = sitesOf(w, p);
  const open = land.filter((tile) => !objectiveTile(tile) && !own.some((site) => site.tile === tile.id));
  const suited = (tile: Tile) => types.findIndex(({ terrain }) => terrain.includes(tile.kind));
  // Suited ground comes first; failing that, the first free sector is taken.
  const tile = open.find((candidate) => suited(candidate) >= 0) ?? open[0];
  if (tile) {
    // On unsuited ground the number of own sites picks the row, so the kinds take turns.
    const kind = suited(tile) >= 0 ? suited(tile) : own.length % types.length;
    if (order(w, p, { type: 'provinceBuild', tile: tile.id, kind, level: 0 }, s)) return;
  }
  // Reached when no new site could be started, for instance at the limit. Own sites are then tried
  // in list order, and the first accepted order ends the turn.
  for (const { tile: id, kind, level } of own) {
    if (order(w, p, { type: 'provinceBuild', tile: id, kind, level }, s)) return;
  }
}
