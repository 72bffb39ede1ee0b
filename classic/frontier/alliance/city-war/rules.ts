import { MIN_TROOPS } from '../../progression/sorties/tables.ts';
import type { March } from '../../battles/march/rules.ts';
import { objectiveTile, sectorName } from '../../ground/geography.ts';
import { player } from '../../ground/lookups.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { sideOf } from '../../ground/sides.ts';
import { EPS } from '../../territory/season/tables.ts';
import * as withdrawals from '../../territory/withdrawals.ts';
import { isWhole } from '../../../../shared/input-checks.ts';
import { beginTurn, fortify, resolveTurn } from './battle.ts';
import { campOf, cancel, columnsOf, connected, people, release } from './columns.ts';
import { BOT_START, CALL_MARGIN, CALL_REST, FIRST_THOUGHT, MOVES, MUSTER, phases } from './tables.ts';

export type Phase = keyof typeof phases;
export type Camp = 'attack' | 'defense';

/** A resolved battle phase. */
export interface CityTurn {
  /** Moves of attack and defense. */
  a: number;
  d: number;
  /** Power after reserves, outposts, walls and counter. */
  attackPower: number;
  defensePower: number;
  /** Control points of the attack, of 100. */
  influence: number;
  /** Commanders whose reserve counted. */
  attackBoost: number;
  defenseBoost: number;
}

/** A running offensive on a city or the capital; times in play seconds. */
export interface CityOffensive {
  id: string;
  /** Always owns an attacking column. */
  leader: string;
  tile: number;
  /** The tile's owner at the call. */
  owner: string | null;
  /** Sides; a city that belongs to no commander is defended by `neutral`. */
  attack: string;
  defense: string;
  /** Bounds of the current phase. */
  start: number;
  end: number;
  phase: Phase;
  turns: CityTurn[];
  votes: { id: string; choice: number }[];
  /** Commanders whose reserve fights in this phase, and those who have none left. */
  boost: string[];
  spent: string[];
  /** When the computers look at this muster again. */
  think: number;
  /** Strength of the garrison. */
  fort: number;
  /** Percent that the walls add to defending columns. */
  wallBonus: number;
  /** City boosts of the camps in percent, frozen at contact. */
  outposts?: Record<Camp, number>;
  /** Moves of a camp without votes. */
  fallback?: [number, number];
}

/** What a human commander got out of an offensive. */
export interface CityAward {
  id: string;
  dead: number;
  wounded: number;
  victory: boolean;
  /** The support reward was paid. */
  bonus: boolean;
  /** He led the capture. */
  claim: boolean;
  loot: { food: number; metal: number; cores: number } | null;
}

export interface CityResult {
  id: string;
  season: number;
  tile: number;
  result: 'attack' | 'defense' | 'cut' | 'short';
  turns: CityTurn[];
  /** Names of the sides. */
  attack: string | null;
  defense: string | null;
  awards: CityAward[];
}

/** All city offensives of the world. */
export interface CityFront {
  wars: CityOffensive[];
  /** Support rewards paid this season. */
  paid: { id: string; tile: number }[];
  /** Sides that called, with everybody who joined their attack. */
  cooldowns: { id: string; until: number; seats?: string[] }[];
  /** Newest first; kept across seasons. */
  log: CityResult[];
  /** Earliest next computer call, and the alliance of the last one. */
  nextBot: number;
  lastBot?: string;
}

/** A march that waits, travels and fights for an offensive. */
export type CityColumn = March & { cityId: string; citySide: Camp; power: number };

type CityCommand =
  | { type: 'cityCall'; tile: number; army: number; count: number }
  | { type: 'cityJoin'; id: string; army: number; count: number }
  | { type: 'cityTactic'; id: string; round: number; choice: number }
  | { type: 'cityReserve'; id: string; round: number; enabled: boolean };

export function order(w: World, p: Commander, command: CityCommand, s: EngineServices): boolean {
  if (command.type === 'cityCall') return call(w, p, command.tile, command.army, command.count, s) !== null;
  const war = w.cityFront.wars.find(({ id }) => id === command.id);
  if (!war) return false;
  if (command.type === 'cityJoin') return commit(w, p, war, command.army, command.count, s);
  // Votes and reserves address the running phase; one that comes late is void.
  if (war.phase !== 'fight' || war.end <= w.time || command.round !== war.turns.length) return false;
  if (!columnsOf(w, war).some(({ id }) => id === p.id)) return false;
  return command.type === 'cityTactic' ? vote(war, p, command.choice) : holdReserve(war, p, command.enabled);
}

function vote(war: CityOffensive, p: Commander, choice: number): boolean {
  if (!isWhole(choice, 0, MOVES - 1)) return false;
  war.votes = [...war.votes.filter(({ id }) => id !== p.id), { id: p.id, choice }];
  return true;
}

/** Commits the commander's reserve to this phase, or withdraws it unspent. */
function holdReserve(war: CityOffensive, p: Commander, enabled: boolean): boolean {
  if (typeof enabled !== 'boolean' || war.spent.includes(p.id)) return false;
  war.boost = war.boost.filter((id) => id !== p.id);
  if (enabled) war.boost.push(p.id);
  return true;
}

/** Play time until which the commander cannot call, or 0. It follows him to another alliance. */
export function nextCall(w: World, p: Commander): number {
  const side = sideOf(p);
  let until = 0;
  for (const rest of w.cityFront.cooldowns) {
    if (rest.id === side || rest.seats?.includes(p.id)) until = Math.max(until, rest.until);
  }
  return until;
}

function ready(w: World, p: Commander, army: number, count: number, s: EngineServices): boolean {
  return isWhole(count, MIN_TROOPS, s.free(w, p)) && s.canSend(w, p, army);
}

/** Opens an offensive with the caller's first column. */
export function call(
  w: World,
  p: Commander,
  tile: number,
  army: number,
  count: number,
  s: EngineServices,
): CityOffensive | null {
  const front = w.cityFront;
  const city = isWhole(tile, 0) ? w.tiles[tile] : undefined;
  if (!city || !objectiveTile(city) || w.left < CALL_MARGIN || !ready(w, p, army, count, s)) return null;
  const attack = sideOf(p);
  if (front.wars.some((other) => other.attack === attack || other.tile === tile)) return null;
  if (nextCall(w, p) > w.time || withdrawals.waits(w, p, tile) || !s.targets(w, p).includes(tile)) return null;

  const war: CityOffensive = {
    id: `city${++w.serial}`,
    leader: p.id,
    tile,
    owner: city.owner,
    attack,
    defense: sideOf(player(w, city.owner)) ?? 'neutral',
    start: w.time,
    end: w.time + MUSTER,
    phase: 'forming',
    turns: [],
    votes: [],
    boost: [],
    spent: [],
    think: w.time + FIRST_THOUGHT,
    fort: 0,
    wallBonus: 0,
  };
  fortify(w, war, s);
  if (!commit(w, p, war, army, count, s)) return null;
  front.wars.push(war);
  front.cooldowns = front.cooldowns.filter(({ until }) => until > w.time);
  front.cooldowns.push({ id: attack, until: w.time + CALL_REST, seats: [p.id] });

  const sector = sectorName(tile, w.w);
  for (const ally of people(w, war)) {
    if (ally.bot) continue;
    const [fr, en] =
      campOf(war, ally) === 'attack'
        ? ['Mobilisation alliée', 'Allied muster']
        : ['Défense demandée', 'Defense requested'];
    s.report(w, ally, `${fr} · ${sector} · ${MUSTER} s`, `${en} · ${sector} · ${MUSTER} s`);
  }
  return war;
}

/** Commits a formation to the muster. During the approach only defenders may still come, if they arrive in time. */
export function commit(
  w: World,
  p: Commander,
  war: CityOffensive,
  army: number,
  count: number,
  s: EngineServices,
): boolean {
  const camp = campOf(war, p);
  if (!camp || war.phase === 'fight' || war.end <= w.time || !ready(w, p, army, count, s)) return false;
  const roster = s.rosterFor(w, p, army, count);
  if (war.phase === 'march') {
    const arrival = w.time + s.travelTime(w, p, p.home, war.tile, army, roster, count);
    if (camp === 'attack' || arrival > war.end + EPS) return false;
  }
  s.march(w, p, p.home, war.tile, phases[war.phase], army, count, null, roster);
  Object.assign(w.marches.at(-1)!, {
    cityId: war.id,
    citySide: camp,
    end: war.end,
    power: Math.max(1, s.strength(p, army, count, roster)),
  });
  if (camp === 'attack') {
    const rest = w.cityFront.cooldowns.find(({ id, until }) => id === war.attack && until > w.time);
    if (rest && !rest.seats?.includes(p.id)) rest.seats = [...(rest.seats ?? []), p.id];
  }
  return true;
}

/** The muster is over: everybody leaves at once and arrives with the slowest column. */
function depart(w: World, war: CityOffensive, s: EngineServices): void {
  if (columnsOf(w, war, 'attack').length < 2) {
    cancel(w, war, 'short', s);
    return;
  }
  if (!connected(w, war)) {
    cancel(w, war, 'cut', s);
    return;
  }
  const columns = columnsOf(w, war);
  const journeys = columns.map(({ id, from, army, roster, count }) =>
    s.travelTime(w, player(w, id)!, from, war.tile, army, roster, count),
  );
  war.phase = 'march';
  war.start = w.time;
  war.end = w.time + Math.max(...journeys);
  for (const column of columns) {
    column.kind = phases.march;
    column.start = war.start;
    column.end = war.end;
  }
}

/** Recalls a column that has not reached the city. */
export function recallCity(w: World, column: March, s: EngineServices): boolean {
  const war = w.cityFront.wars.find(({ id }) => id === column.cityId);
  if (!war || war.phase === 'fight') return false;
  release(w, column, s);
  if (column.citySide === 'attack') withdrawals.note(w, player(w, column.id)!, war.tile, true);
  const attackers = columnsOf(w, war, 'attack');
  // A muster may still find its second formation.
  if (attackers.length < (war.phase === 'march' ? 2 : 1)) cancel(w, war, 'short', s);
  else if (!attackers.some(({ id }) => id === war.leader)) war.leader = attackers[0]!.id;
  return true;
}

/** Moves every offensive through its phases. Runs in every slice. */
export function tick(w: World, s: EngineServices): void {
  if (!w.cityFront.wars.length) return;
  for (const war of w.cityFront.wars) {
    // The city may still be fortified until contact.
    if (war.phase !== 'fight') fortify(w, war, s);
    if (war.end > w.time + EPS) continue;
    if (war.phase === 'forming') depart(w, war, s);
    else if (war.phase === 'march') beginTurn(w, war, s);
    else resolveTurn(w, war, s);
  }
}

/** Starts a season's city front; the log of results stays. */
export function fresh(w: World): void {
  const log = w.cityFront?.log ?? [];
  w.cityFront = { wars: [], paid: [], cooldowns: [], log, nextBot: w.time + BOT_START };
}
