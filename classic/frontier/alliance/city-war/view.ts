import { MIN_TROOPS } from '../../progression/sorties/tables.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { objectiveTile } from '../../ground/geography.ts';
import { sideOf } from '../../ground/sides.ts';
import * as withdrawals from '../../territory/withdrawals.ts';
import { frontBonus } from '../command-post/fronts.ts';
import { ballot, force, sides } from './battle.ts';
import { campOf, columnsOf, connected } from './columns.ts';
import { type Camp, type CityAward, type CityOffensive, type CityResult, nextCall } from './rules.ts';
import { CALL_MARGIN } from './tables.ts';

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
export function wall(w: World, _s: EngineServices): CityWarPublicView {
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
export function view(w: World, p: Commander, s: EngineServices, border?: readonly number[]): CityWarPrivateView {
  const { wars, log, paid } = w.cityFront;
  const cooldown = nextCall(w, p);
  const side = sideOf(p);
  const mayCall = cooldown <= w.time && w.left >= CALL_MARGIN && !wars.some(({ attack }) => attack === side);
  const open = (tile: number) => objectiveTile(w.tiles[tile]) && !withdrawals.waits(w, p, tile);
  const sites = mayCall ? (border ?? s.targets(w, p)).filter(open) : [];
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
  if (free < MIN_TROOPS) return [];
  const counts = new Set([MIN_TROOPS, Math.max(MIN_TROOPS, Math.floor(free / 2)), free]);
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
