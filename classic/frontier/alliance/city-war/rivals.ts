import { MIN_TROOPS } from '../../progression/sorties/tables.ts';
import { faction, player, tileOf } from '../../ground/lookups.ts';
import type { Commander, Tile, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { objectiveTile } from '../../ground/geography.ts';
import { sideOf } from '../../ground/sides.ts';
import { safe } from '../joint-front/roads.ts';
import { campOf, columnsOf, isColumn } from './columns.ts';
import { call, type CityOffensive, commit } from './rules.ts';
import { BOT_EVERY, BOT_SPREAD, BOT_TURN, THINK_EVERY } from './tables.ts';

/** Troops a computer needs at home to take part, and the share of its army that a caller's group keeps free. */
const AVAILABLE = 14;
const PRESENT = 0.43;
/** Share of its free troops that a computer commits; more when its alliance trails. */
const COMMITMENT = 0.59;
const FROST_COMMITMENT = 0.75;
const MOST_COMMITMENT = 0.86;
/** What a second computer defender sends of that. */
const SECOND_DEFENDER = 0.49;
const FORTIFY_STOCK = { food: 100, metal: 160 };

interface Formation {
  army: number;
  count: number;
}

/** The formation that a computer commander would commit now, or null. */
function botArmy(w: World, p: Commander, s: EngineServices): Formation | null {
  const free = s.free(w, p);
  if (free < AVAILABLE || w.rallies.some(({ tile }) => tile === p.home)) return null;
  if (w.marches.some((m) => m.id === p.id && isColumn(m))) return null;
  const count = Math.max(MIN_TROOPS, Math.floor(free * commitment(w, p)));
  let army: number | null = null;
  let best = 0;
  for (const candidate of [0, 1, 2]) {
    if (!s.canSend(w, p, candidate)) continue;
    const strength = s.strength(p, candidate, count, s.rosterFor(w, p, candidate, count));
    if (strength <= best) continue;
    army = candidate;
    best = strength;
  }
  return army === null ? null : { army, count };
}

function commitment(w: World, p: Commander): number {
  const alliance = faction(w, p.alliance);
  // An independent has no standing to catch up with.
  if (!alliance) return COMMITMENT;
  const best = Math.max(1, ...w.botAlliances.map(({ score }) => score));
  const base = alliance.id === 'frost' ? FROST_COMMITMENT : COMMITMENT;
  return Math.min(MOST_COMMITMENT, base + Math.max(0, 1 - alliance.score / best));
}

/** Opens an offensive of two computer commanders in place of an ordinary expansion move. */
export function suggestCity(w: World, p: Commander, tile: Tile, s: EngineServices): boolean {
  const front = w.cityFront;
  if (!objectiveTile(tile) || w.time < front.nextBot || !p.alliance) return false;
  if (front.lastBot === p.alliance && w.time < front.nextBot + BOT_TURN) return false;
  if (front.wars.some(({ attack }) => attack === sideOf(p)) || !safe(w, tile.id)) return false;

  const group: { member: Commander; formation: Formation }[] = [];
  for (const member of w.bots) {
    const formation = member.alliance === p.alliance ? botArmy(w, member, s) : null;
    if (formation) group.push({ member, formation });
  }
  const own = group.find(({ member }) => member === p);
  const second = group.find(({ member }) => member !== p);
  if (!own || !second || group.some(({ member }) => s.free(w, member) < PRESENT * member.troops)) return false;
  const war = call(w, p, tile.id, own.formation.army, own.formation.count, s);
  if (!war) return false;
  commit(w, second.member, war, second.formation.army, second.formation.count, s);
  front.lastBot = p.alliance;
  front.nextBot = w.time + BOT_EVERY + Math.floor(BOT_SPREAD * s.rand(w));
  return true;
}

/** Computer commanders fortify a city under muster and join the musters that concern them. */
export function cityCouncil(w: World, s: EngineServices): void {
  for (const war of w.cityFront.wars) {
    if (war.phase !== 'forming' || war.think > w.time) continue;
    war.think = w.time + THINK_EVERY;
    const owner = player(w, war.owner);
    if (owner?.bot) fortifyCity(w, owner, war.tile, s);
    for (const p of w.bots) {
      const camp = campOf(war, p);
      if (camp === 'attack') joinAttack(w, p, war, s);
      else if (camp === 'defense') joinDefense(w, p, war, owner, s);
    }
  }
}

function fortifyCity(w: World, owner: Commander, tile: number, s: EngineServices): void {
  const level = owner.alliance === 'frost' ? 3 : 2;
  if (owner.food < FORTIFY_STOCK.food || owner.metal < FORTIFY_STOCK.metal || tileOf(w, tile).level >= level) return;
  s.orders(w, owner, { type: 'fortify', tile });
}

/** Computers only complete a human's call to the two formations that it needs. */
function joinAttack(w: World, p: Commander, war: CityOffensive, s: EngineServices): void {
  if (!safe(w, war.tile)) return;
  if (!player(w, war.leader)?.bot && columnsOf(w, war, 'attack').length >= 2) return;
  const formation = botArmy(w, p, s);
  if (formation) commit(w, p, war, formation.army, formation.count, s);
}

/** A second computer defends only where no human takes part, and with fewer troops. */
function joinDefense(
  w: World,
  p: Commander,
  war: CityOffensive,
  owner: Commander | undefined,
  s: EngineServices,
): void {
  const defenders = columnsOf(w, war, 'defense').map(({ id }) => player(w, id));
  const second = defenders.some((defender) => defender?.bot);
  const computersOnly = player(w, war.leader)?.bot && owner?.bot && defenders.every((defender) => defender?.bot);
  if (second && !computersOnly) return;
  const formation = botArmy(w, p, s);
  if (!formation) return;
  const count = second ? Math.max(MIN_TROOPS, Math.floor(formation.count * SECOND_DEFENDER)) : formation.count;
  commit(w, p, war, formation.army, count, s);
}
