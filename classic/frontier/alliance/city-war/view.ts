import { everyone, player } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { objectiveTile } from '../../ground/geography.ts';
import { sideOf } from '../../ground/sides.ts';
import { frontBonus } from '../command-post/fronts.ts';
import { isDistinct, isNumber, isTime, isWhole } from '../../ground/input-checks.ts';
import { ballot, force, sides } from './battle.ts';
import { campOf, columnsOf, connected, isColumn } from './columns.ts';
import { initCities, nextCall } from './rules.ts';
import type { Camp, CityAward, CityColumn, CityOffensive, CityResult, CityTurn } from './rules.ts';
import {
  CALL_MARGIN,
  COOLDOWN_LIMIT,
  LOG_LIMIT,
  MOVES,
  PAID_LIMIT,
  SEAT_LIMIT,
  SMALLEST_COLUMN,
  TURNS,
  WALL,
  WAR_LIMIT,
  phases,
} from './tables.ts';

export interface CityWarRow extends Pick<
  CityOffensive,
  'id' | 'leader' | 'tile' | 'start' | 'end' | 'phase' | 'turns' | 'fort' | 'attack' | 'defense' | 'wallBonus'
> {
  /** The attack's road to the city is open. */
  connected: boolean;
  /** Columns in each camp. */
  attackers: number;
  defenders: number;
  /** Base power of attack and defense, during the fight only. */
  power?: number;
  guard?: number;
}

export interface CityWarPublicView {
  log: Omit<CityResult, 'awards'>[];
  wars: CityWarRow[];
}

export interface CityOrders {
  id: string;
  camp: Camp;
  joined: boolean;
  members: { id: string; army: number; power: number; count: number }[];
  power: number;
  postBonus: number;
  /** The camp's currently decided move. */
  vote: number | null;
  votes: { id: string; choice: number }[];
  /** The viewer's reserve is used. */
  spent: boolean;
  boost: string[];
}

export interface CityChoice {
  army: number;
  count: number;
  power: number;
  /** Tile and seconds from home. */
  travel: [tile: number, seconds: number][];
}

export interface CityWarPrivateView {
  /** Running offensives that concern the viewer. */
  orders: CityOrders[];
  /** Play time before which he cannot call, or 0. */
  cooldown: number;
  /** Objectives that he may call on now. */
  sites: number[];
  choices: CityChoice[];
  results: (CityAward & { operation: string })[];
  /** Cities for which he received the support reward this season. */
  paid: number[];
}

/** What everybody may see. Votes, reserves and the strength of single columns stay private. */
export function citiesView(w: World, _s: EngineServices): CityWarPublicView {
  return {
    log: w.cityFront.log.map(({ awards: _awards, ...result }) => result),
    wars: w.cityFront.wars.map((war) => {
      const { id, leader, tile, start, end, phase, turns, fort, attack, defense, wallBonus } = war;
      const attackers = columnsOf(w, war, 'attack');
      const defenders = columnsOf(w, war, 'defense');
      return {
        id,
        leader,
        tile,
        start,
        end,
        phase,
        turns,
        fort,
        attack,
        defense,
        wallBonus,
        connected: phase === 'fight' || connected(w, war),
        attackers: attackers.length,
        defenders: defenders.length,
        ...(phase === 'fight' ? sides(war, attackers, defenders) : {}),
      };
    }),
  };
}

/** What one commander may see. `border` spares the search for his capture targets to callers that have them. */
export function citiesPrivate(
  w: World,
  p: Commander,
  s: EngineServices,
  border?: readonly number[],
): CityWarPrivateView {
  const { wars, log, paid } = w.cityFront;
  const cooldown = nextCall(w, p);
  const side = sideOf(p);
  const mayCall = cooldown <= w.time && w.left >= CALL_MARGIN && !wars.some(({ attack }) => attack === side);
  const sites = mayCall ? (border ?? s.targets(w, p)).filter((tile) => objectiveTile(w.tiles[tile])) : [];
  const orders: CityOrders[] = [];
  const goals = [...sites];
  for (const war of wars) {
    const camp = campOf(war, p);
    if (!camp) continue;
    orders.push(campView(w, p, war, camp));
    if (war.phase === 'forming' || (war.phase === 'march' && camp === 'defense')) goals.push(war.tile);
  }
  return {
    orders,
    cooldown,
    sites,
    choices: goals.length ? choices(w, p, goals, s) : [],
    results: log.flatMap(({ id, awards = [] }) =>
      awards.filter((award) => award.id === p.id).map((award) => ({ ...award, operation: id })),
    ),
    paid: paid.filter(({ id }) => id === p.id).map(({ tile }) => tile),
  };
}

/** An offensive from inside one camp: its votes and reserves, never the other's. */
function campView(w: World, p: Commander, war: CityOffensive, camp: Camp): CityOrders {
  const members = columnsOf(w, war, camp);
  const committed = (id: string) => members.some((column) => column.id === id);
  return {
    id: war.id,
    camp,
    joined: committed(p.id),
    members: members.map(({ id, army, power, count }) => ({ id, army, power, count })),
    power: force(members),
    postBonus: war.phase === 'fight' ? (war.outposts?.[camp] ?? 0) : frontBonus(w, sideOf(p), war.tile),
    vote: ballot(war, members),
    votes: war.votes.filter(({ id }) => committed(id)),
    spent: war.spent.includes(p.id),
    boost: war.boost.filter(committed),
  };
}

/** Formations that the commander could commit now, with their way to each goal. */
function choices(w: World, p: Commander, goals: readonly number[], s: EngineServices): CityChoice[] {
  const free = s.free(w, p);
  if (free < SMALLEST_COLUMN) return [];
  const counts = new Set([SMALLEST_COLUMN, Math.max(SMALLEST_COLUMN, Math.floor(free / 2)), free]);
  const list: CityChoice[] = [];
  for (const army of [0, 1, 2]) {
    if (!s.canSend(w, p, army)) continue;
    for (const count of counts) {
      const roster = s.rosterFor(w, p, army, count);
      list.push({
        army,
        count,
        power: s.strength(p, army, count, roster),
        travel: goals.map((tile) => [tile, s.travelTime(w, p, p.home, tile, army, roster, count)]),
      });
    }
  }
  return list;
}

/** The city front's load check. Creates a missing front and what older offensives lack. */
export function validateCities(w: World, _s: EngineServices): void {
  if (!w.cityFront) initCities(w);
  if (!soundFront(w) || !soundMarches(w) || !w.cityFront.wars.every((war) => soundOffensive(w, war))) {
    throw new Error('Invalid city offensive');
  }
}

const isObjective = (w: World, tile: unknown) => isWhole(tile, 0) && objectiveTile(w.tiles[tile]);

function soundFront(w: World): boolean {
  const { nextBot, wars, paid, cooldowns, log } = w.cityFront;
  const known = new Set(everyone(w).map(({ id }) => id));
  return (
    isNumber(nextBot, 0) &&
    Array.isArray(wars) &&
    wars.length <= WAR_LIMIT &&
    wars.every(({ id, tile }) => typeof id === 'string' && isObjective(w, tile)) &&
    isDistinct(wars.map(({ id }) => id)) &&
    isDistinct(wars.map(({ tile }) => tile)) &&
    isDistinct(wars.map(({ attack }) => attack)) &&
    Array.isArray(paid) &&
    paid.length <= PAID_LIMIT &&
    paid.every(({ id, tile }) => known.has(id) && isObjective(w, tile)) &&
    isDistinct(paid.map(({ id, tile }) => `${tile} ${id}`)) &&
    Array.isArray(cooldowns) &&
    cooldowns.length <= COOLDOWN_LIMIT &&
    cooldowns.every(
      ({ id, until, seats }) =>
        typeof id === 'string' &&
        isNumber(until, 0) &&
        (seats === undefined ||
          (Array.isArray(seats) &&
            seats.length <= SEAT_LIMIT &&
            isDistinct(seats) &&
            seats.every((seat) => known.has(seat)))),
    ) &&
    Array.isArray(log) &&
    log.length <= LOG_LIMIT &&
    log.every(soundResult)
  );
}

function soundTurns(turns: CityTurn[]): boolean {
  return (
    Array.isArray(turns) &&
    turns.length <= TURNS &&
    turns.every(
      ({ a, d, attackPower, defensePower, influence }) =>
        isWhole(a, 0, MOVES - 1) &&
        isWhole(d, 0, MOVES - 1) &&
        isNumber(attackPower, 0) &&
        isNumber(defensePower, 0) &&
        isWhole(influence, 0, 100),
    )
  );
}

function soundResult({ season, tile, turns, result, awards }: CityResult): boolean {
  return (
    Number.isInteger(season) &&
    Number.isInteger(tile) &&
    soundTurns(turns) &&
    ['cut', 'short', 'attack', 'defense'].includes(result) &&
    (awards === undefined || (Array.isArray(awards) && awards.length <= SEAT_LIMIT && awards.every(soundAward)))
  );
}

function soundAward({ id, dead, wounded, victory, bonus, claim, loot }: CityAward): boolean {
  return (
    typeof id === 'string' &&
    isNumber(dead, 0) &&
    isNumber(wounded, 0) &&
    [victory, bonus, claim].every((flag) => typeof flag === 'boolean') &&
    (loot === undefined || loot === null || [loot.food, loot.metal, loot.cores].every(isTime))
  );
}

/** A march is a column exactly when it names a running offensive. */
function soundMarches(w: World): boolean {
  const running = new Set(w.cityFront.wars.map(({ id }) => id));
  return w.marches.every((m) => (isColumn(m) ? running.has(m.cityId ?? '') : m.cityId === undefined));
}

function soundOffensive(w: World, war: CityOffensive): boolean {
  const tile = w.tiles[war.tile];
  war.spent ??= [];
  war.boost ??= [];
  war.wallBonus ??= WALL * (tile.level - 1);
  const { phase, votes, spent, boost, outposts, fallback, turns } = war;
  const columns = columnsOf(w, war);
  const attackers = columnsOf(w, war, 'attack');
  const committed = (id: string) => columns.some((column) => column.id === id);
  const fight = phase === 'fight';
  const owner = player(w, tile.owner);
  const isMove = (choice: unknown) => isWhole(choice, 0, MOVES - 1);
  return (
    (outposts === undefined || (fight && [outposts.attack, outposts.defense].every((n) => n === 0 || n === 15))) &&
    isWhole(war.wallBonus, 0, 4 * WALL) &&
    [spent, boost].every((list) => Array.isArray(list) && list.length <= SEAT_LIMIT && list.every(committed)) &&
    isDistinct([...spent, ...boost]) &&
    Object.hasOwn(phases, phase) &&
    [war.start, war.end, war.think, war.fort].every(isTime) &&
    war.end > war.start &&
    tile.owner === war.owner &&
    war.defense === (sideOf(owner) ?? 'neutral') &&
    war.attack !== war.defense &&
    attackers.some(({ id }) => id === war.leader) &&
    (phase === 'forming' || attackers.length >= 2) &&
    soundTurns(turns) &&
    turns.length < TURNS &&
    Array.isArray(votes) &&
    votes.length <= SEAT_LIMIT &&
    isDistinct(votes.map(({ id }) => id)) &&
    votes.every(({ id, choice }) => committed(id) && isMove(choice)) &&
    (fight
      ? Array.isArray(fallback) && fallback.length === 2 && fallback.every(isMove)
      : !turns.length && !votes.length) &&
    columns.every((column) => soundColumn(w, war, column))
  );
}

function soundColumn(w: World, war: CityOffensive, column: CityColumn): boolean {
  const p = player(w, column.id);
  return (
    p !== undefined &&
    campOf(war, p) === column.citySide &&
    column.tile === war.tile &&
    column.kind === phases[war.phase] &&
    column.end === war.end &&
    column.from === (war.phase === 'fight' ? war.tile : p.home) &&
    isNumber(column.start, 0) &&
    column.start < column.end &&
    isWhole(column.power, 1) &&
    isWhole(column.regular, SMALLEST_COLUMN) &&
    column.count === column.regular
  );
}
