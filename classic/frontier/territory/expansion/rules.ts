import { MIN_TROOPS } from '../../progression/sorties/tables.ts';
import { suggestCity } from '../../alliance/city-war/rivals.ts';
import { jointCity, postPriority } from '../../alliance/command-post/fronts.ts';
import {
  awaitingPair,
  followMarch,
  followPlan,
  heldForPartner,
  invite,
  jointPlan,
} from '../../alliance/joint-front/rules.ts';
import { faction, near, player, theme, tileOf } from '../../ground/lookups.ts';
import type { Alliance, Commander, Tile, World } from '../../ground/records.ts';
import { mode, sheltered, style } from '../../numbers/rivals/pacing.ts';
import { modes } from '../../numbers/rivals/tables.ts';
import type { EngineServices } from '../../engine/services.ts';
import { advice } from '../network/advice.ts';
import { holder, network, type SupplyNetwork, tarrowenTargets } from '../network/rules.ts';
import { pathAdvice } from '../passages/rules.ts';
import { matchesPriority, priorityOf, seasonalSites } from '../season/rules.ts';
import { neighbours, objectiveTile, regionOf } from '../../ground/geography.ts';
import { sideOf, warOf } from '../../ground/sides.ts';
import { IRON_TIDE } from '../season/tables.ts';
import * as withdrawals from '../withdrawals.ts';
import { EXPANSION, type Pace, WORTH } from './tables.ts';

/** The army that expands, and the least troops at home for it. */
const ARMY = 1;
const TROOPS = 12;
/** Share of the free troops that marches. */
const SHARES = { settler: 0.68, sector: 0.63, site: 0.84 } as const;
/** Until then the two computer alliances do not measure themselves against each other. */
const EARLY = 1800;
/** An alliance asks again this soon while one of its pairs is out. */
const PAIR_PAUSE = 3;

const isPace = (id: unknown): id is Pace => typeof id === 'string' && Object.hasOwn(EXPANSION, id);

/** Chooses the pace of the computer commanders. For the host. */
export function setExpansion(w: Pick<World, 'expansion'>, id: unknown): boolean {
  if (!isPace(id)) return false;
  w.expansion = id;
  return true;
}

/** One expansion turn of a computer commander. The order of its random draws is part of the rule. */
export function botExpansion(w: World, p: Commander, s: EngineServices): void {
  if (w.time < (p.nextExpansion ?? 0) || s.free(w, p) < TROOPS || !s.canSend(w, p, ARMY)) return;
  if (p.alliance) expandAlliance(w, p, p.alliance, s);
  else settle(w, p, s);
}

const isOpen = (w: World, p: Commander, tile: Tile) => !sheltered(w, tile) && !withdrawals.waits(w, p, tile.id);

/** An independent takes a few weak free sectors around its headquarters, and stops. */
function settle(w: World, p: Commander, s: EngineServices): void {
  const { miss, choice } = style(p);
  const delay = mode(w).delay * style(p).delay;
  p.nextExpansion = w.time + (125 + 100 * s.rand(w)) * delay * EXPANSION[w.expansion].delay;
  if (s.rand(w) < miss) return;
  const net = network(w);
  const team = net.teams.get(sideOf(p));
  if (!team || team.land >= 3 + p.buildings.hq) return;
  const options = tarrowenTargets(w, p, net)
    .map((id) => tileOf(w, id))
    .filter((tile) => !objectiveTile(tile) && (tile.owner === null || tile.owner === 'ai') && isOpen(w, p, tile))
    .map((tile) => ({ tile, defense: s.defense(w, tile) }))
    .sort((a, b) => a.defense - b.defense);
  if (!options.length) return;
  const pick = Math.floor(s.rand(w) * Math.min(choice, options.length));
  s.march(w, p, p.home, options[pick]!.tile.id, 'attack', ARMY, Math.floor(SHARES.settler * s.free(w, p)));
}

function expandAlliance(w: World, p: Commander, side: string, s: EngineServices): void {
  if (awaitingPair(w, side)) {
    p.nextExpansion = w.time + PAIR_PAUSE;
    return;
  }
  const alliance = faction(w, side);
  const net = network(w);
  const team = net.teams.get(side);
  if (!alliance || !team) return;
  const lead = team.capital ? 50 : team.cities >= 2 ? 20 : 0;
  const wait = (alliance.war ? 69 : 117) + lead + Math.floor(40 * s.rand(w));
  p.nextExpansion = Math.round(w.time + wait * pace(w, p, alliance));

  const candidates = tarrowenTargets(w, p, net)
    .map((id) => tileOf(w, id))
    .filter((tile) => isOpen(w, p, tile));
  if (!candidates.length) return;

  const shared = jointCity(w, side);
  const call = shared && !shared.building && candidates.find(({ id }) => id === shared.tile);
  if (call && suggestCity(w, p, call, s)) return;

  const war = warOf(w.tarrowen.wars, side);
  const goal = war?.front ?? alliance.objective;
  // The second tile of a way is its first capture.
  const primary = advice(w, net, side, goal)?.path[1];
  const allowed = mayTake(w, p, alliance, net, primary);
  const valid = candidates.filter(
    (tile) => tile.id !== shared?.tile && !heldForPartner(w, side, tile.id) && !guarded(w, tile) && allowed(tile),
  );
  const value = appraiser(w, p, alliance, net, primary, s);
  const worth = new Map(valid.map((tile) => [tile, value(tile)]));
  valid.sort((a, b) => worth.get(b)! - worth.get(a)!);
  misjudge(w, p, valid, s);

  const ids = valid.map(({ id }) => id);
  const next = followPlan(w, p, net, ids, goal);
  const pair = next ? null : jointPlan(w, p, net, ids, goal);
  const target = w.tiles[next?.tile ?? pair?.tile ?? ids[0] ?? -1];
  if (!target || suggestCity(w, p, target, s)) return;
  const share = objectiveTile(target) ? SHARES.site : SHARES.sector;
  const count = Math.max(MIN_TROOPS, Math.ceil(share * s.free(w, p)));
  s.march(w, p, p.home, target.id, 'attack', ARMY, count);
  if (pair) invite(w, p, pair, ARMY, s);
  if (next) followMarch(w, p, next, ARMY, s);
}

/** Factor on an alliance member's waiting time: whoever falls behind the other computer alliance acts more often. */
function pace(w: World, p: Commander, alliance: Alliance): number {
  const late = w.time >= EARLY;
  const other = late ? w.botAlliances.find(({ id }) => id !== alliance.id) : undefined;
  const margin = other ? (alliance.score - other.score) / Math.max(4000, alliance.score, other.score) : 0;
  const patrol = late && alliance.id === 'frost' ? 0.92 : 1;
  const rivalry = 1 + Math.max(-0.26, Math.min(0.26, 1.65 * margin));
  return mode(w).delay * style(p).delay * patrol * rivalry * EXPANSION[w.expansion].delay;
}

/** A sector beside the headquarters of a human who recovers from a raid; cities are open all the same. */
function guarded(w: World, tile: Tile): boolean {
  const owner = objectiveTile(tile) ? undefined : player(w, tile.owner);
  return owner !== undefined && !owner.bot && owner.raidsAfter > w.time && near(tile, tileOf(w, owner.home));
}

/** Linked sectors that a computer alliance may hold beyond a typical human side. */
const CUSHIONS = new Map([
  [modes.learn, 8],
  [modes.social, 14],
  [modes.lively, 20],
]);
const FAR_AHEAD = 4;

/** Keeps the computers in sight of the humans: at their limit they only take objectives and the enemy's land. */
function mayTake(
  w: World,
  p: Commander,
  alliance: Alliance,
  net: SupplyNetwork,
  primary: number | undefined,
): (tile: Tile) => boolean {
  const held = w.players.map((human) => net.teams.get(sideOf(human))?.land ?? 0).sort((a, b) => a - b);
  const typical = held[Math.floor((held.length - 1) / 2)] ?? 0;
  const { hq } = p.buildings;
  const limit = Math.min(8 + 3 * hq, typical + CUSHIONS.get(mode(w))! + Math.min(5, hq));
  const { land } = net.teams.get(alliance.id)!;
  if (land < limit) return () => true;
  const ahead = land >= limit + FAR_AHEAD && mode(w) === modes.learn;
  const enemy = alliance.war?.id;
  return (tile) =>
    (!ahead && (tile.id === primary || objectiveTile(tile))) || (enemy !== undefined && holder(net, tile) === enemy);
}

/** What each sector is worth to the commander. */
function appraiser(
  w: World,
  p: Commander,
  alliance: Alliance,
  net: SupplyNetwork,
  primary: number | undefined,
  s: EngineServices,
): (tile: Tile) => number {
  const side = alliance.id;
  const war = warOf(w.tarrowen.wars, side);
  const plan = war?.sides.find(({ id }) => id === side)?.plan;
  const advancing = plan?.id === 'advance' && !plan.done && war!.front !== null;
  const region = advancing ? regionOf(w, tileOf(w, war!.front!)) : undefined;
  const priority = priorityOf(w);
  const seeking = theme(w) !== IRON_TIDE && seasonalSites(w, p, net) < priority.cap;
  const seasonal = pathAdvice(w, net, side);
  const home = tileOf(w, p.home);
  const beside = neighbours(w.w);
  const reconnects = (id: number) => {
    for (let i = 4 * id; i < 4 * id + 4; i++) {
      const other = beside[i]!;
      if (other >= 0 && !net.linked.has(other) && holder(net, tileOf(w, other)) === side) return true;
    }
    return false;
  };
  return (tile) =>
    postPriority(w, side, tile.id) +
    seasonal(tile) +
    (tile.id === primary ? WORTH.primary : 0) +
    (objectiveTile(tile) ? WORTH.site : 0) +
    (alliance.war && holder(net, tile) === alliance.war.id ? WORTH.enemy : 0) +
    (reconnects(tile.id) ? WORTH.reconnection : 0) +
    (advancing && regionOf(w, tile) === region ? WORTH.region : 0) +
    (seeking && matchesPriority(priority, tile) ? WORTH.priority : 0) +
    (tile.kind === 'farm' || tile.kind === 'mine' ? WORTH.resource : 0) -
    (Math.abs(tile.x - home.x) + Math.abs(tile.y - home.y)) -
    WORTH.defense * s.defense(w, tile);
}

/** Now and then a commander prefers one of the next best sectors. */
function misjudge(w: World, p: Commander, valid: Tile[], s: EngineServices): void {
  const { miss, choice } = style(p);
  if (valid.length < 2 || s.rand(w) >= miss) return;
  const index = 1 + Math.floor(s.rand(w) * Math.min(choice - 1, valid.length - 1));
  valid.unshift(...valid.splice(index, 1));
}
