/*
 * Runs the tower climbs, in which a copied squad fights three times in a row and keeps its wounds.
 * An order starts a climb with its first fight, tick settles a fight once it is decided, and after
 * a win the run rests until a boon opens the next fight. A loss or an order ends the climb without
 * pay, and the third win pays sparks. The state lies in p.spire: run is null without a climb, and
 * run.live is null during a rest. Offers, rivals and rewards are computed from house, floor, round
 * and team, so screens can show them beforehand.
 */
import { inTurn } from '../../../../shared/arithmetic.ts';
import {
  BOON,
  type BoonId,
  CYCLE,
  DAILY_BONUSES,
  DAILY_DUST,
  FLOORS,
  HOUSES,
  RECOVERY,
  ROUNDS,
  SHIELDS,
} from './tables.ts';
import { day } from '../../ground/lookups.ts';
import { tell } from '../../ground/messages.ts';
import type { Commander, World } from '../../ground/records.ts';
import * as heirlooms from '../../progression/heirlooms/rules.ts';
import { BONDS } from '../../progression/paragons/tables.ts';
import { frame, lineup, opponent, play } from '../league/engine.ts';
import { STAGES, TICKS_PER_SECOND } from '../league/tables.ts';
import { isWhole } from '../../../../shared/input-checks.ts';
import type { ArenaFighter, ArenaFrame, ArenaMatch, ArenaOrder, ArenaServices } from '../league/records.ts';

/** What clearing a floor pays, in heirloom sparks. */
export interface TowerReward {
  /** The floor was not cleared before. */
  first: boolean;
  /** Fighters of the run that belong to the house. */
  kin: number;
  /** Sparks of the daily bonus in it. */
  daily: number;
  /**
   * The whole payment, with kin and daily already included.
   */
  dust: number;
}

/** A climb: three fights in a row on one floor. */
export interface TowerRun {
  /**
   * Orders during a rest must name this key, so one meant for an earlier climb is refused.
   */
  key: string;
  house: number;
  floor: number;
  /** Fights won so far. */
  round: number;
  /** Boons chosen so far. */
  picks: BoonId[];
  /** The commander's fighters with their health; boons change them for the rest of the run. */
  team: ArenaFighter[];
  /**
   * Null while the squad rests between two fights.
   */
  live: ArenaMatch | null;
}

export interface TowerRecord {
  /** Highest floor cleared in each house. */
  cleared: number[];
  run: TowerRun | null;
  /** The three newest finished fights, newest first. */
  archive: ArenaMatch[];
  /** Calendar day of the last daily reset, and the bonuses used on it. */
  day: number;
  bonuses: number;
  /** Floors cleared in all. */
  wins: number;
}

/**
 * The fields are optional because an order may lack them; start and order check each before use.
 */
interface TowerOrder extends ArenaOrder {
  type: string;
  army?: number;
  house?: number;
  floor?: number;
  round?: number;
  boon?: string;
}

export const ARCHIVED = 3;

/**
 * Rivals need no other service, so a screen can pass the hero table alone.
 */
type Heroes = Pick<ArenaServices, 'heroes'>;

/**
 * Returns the commander's record and creates it on first use. Day -1 matches no calendar day, so
 * all daily bonuses are open.
 */
export function fresh(p: Pick<Commander, 'spire'>): TowerRecord {
  return (p.spire ??= {
    cleared: Array.from({ length: HOUSES }, () => 0),
    run: null,
    archive: [],
    day: -1,
    bonuses: 0,
    wins: 0,
  });
}

/** Daily bonuses left today. */
export function daily(w: Pick<World, 'clock'>, d: Pick<TowerRecord, 'day' | 'bonuses'>): number {
  // A count from another day is ignored here; clearFloor resets the stored one.
  return d.day === day(w) ? DAILY_BONUSES - d.bonuses : DAILY_BONUSES;
}

export const fallen = (u: ArenaFighter) => u.current === 0;

/** The three boons on offer between two fights; the first one heals. */
export function choices({ team, house, floor, round }: TowerRun): BoonId[] {
  // Nothing is random: the same rest gives the same offer on the screen, in the order and after a
  // reload.
  const k = house * 7 + floor * 3 + round * 5;
  return [team.some(fallen) ? 'return' : 'camp', inTurn(CYCLE, k), inTurn(CYCLE, k + 1)];
}

/**
 * Floor 3 of house 4 gives 1 + floor(5.6 + 1.52) = 8; the last floor of the last house gives 29.
 */
const stageOf = (house: number, floor: number) => Math.min(STAGES, 1 + Math.floor((floor - 1) * 2.8 + house * 0.38));

/** The rivals of a fight: heroes of the house and of a guest house, with the house's trait. */
export function rivals(house: number, floor: number, round: number, s: Heroes): ArenaFighter[] {
  // Two rivals on floor 1, three from floor 2, four from floor 5 and five from floor 8.
  const count = Math.min(5, 2 + Math.floor((floor + 1) / 3));
  // The offset runs from 1 to 9, so among ten houses the guest is never the house itself.
  const guest = (house + 1 + ((floor - 1 + round) % 9)) % HOUSES;
  const ids = [...BONDS[house]!.heroes, ...BONDS[guest]!.heroes];
  const roster = Array.from({ length: count }, (_, i) => inTurn(ids, i + round));
  const scale = (0.56 + 0.09 * round + 0.015 * house) * (floor >= 9 ? 1.12 : 1);
  const team = opponent(stageOf(house, floor), s, roster);
  // Health is scaled before the trait, because opening shields are a share of the final health.
  team.forEach((u, slot) => {
    u.hp = Math.round(u.hp * scale * (house === 2 || house === 9 ? 1.2 : 1));
    u.attack = Math.round(u.attack * scale);
    applyTrait(u, slot, house, round);
  });
  return team;
}

/**
 * Changes the fighter in place. The first two slots are the front, and the giant stands in slot 0
 * of the last fight alone.
 */
function applyTrait(u: ArenaFighter, slot: number, house: number, round: number): void {
  const front = slot < 2;
  if (house === 0 && front) u.openShield = Math.ceil((SHIELDS.front / 100) * u.hp);
  if (house === 6) u.openShield = Math.ceil((SHIELDS.everyone / 100) * u.hp);
  if (house === 1) u.openEnergy = 55;
  if (house === 3 || house === 9) u.skill = Math.round(u.skill * 1.25);
  if (house === 4 && slot === 0 && round === ROUNDS - 1) {
    u.hp *= 2;
    u.attack = Math.round(u.attack * 1.4);
  }
  if (house === 5 || (house === 8 && front)) u.tempo -= 2;
  if (house === 7 && !front) u.attack = Math.round(u.attack * 1.4);
}

/** What clearing the run's floor now would pay. */
export function reward(
  w: Pick<World, 'clock'>,
  p: { spire: Pick<TowerRecord, 'cleared' | 'day' | 'bonuses'> },
  run: Pick<TowerRun, 'house' | 'floor' | 'team'>,
): TowerReward {
  const first = run.floor > p.spire.cleared[run.house]!;
  const kin = run.team.filter((u) => BONDS[run.house]!.heroes.includes(u.id)).length;
  const bonus = daily(w, p.spire) > 0 ? DAILY_DUST : 0;
  // A replay of floor 8 with two kin and no bonus pays 1 + 2 + 2 = 5. Fallen fighters count as kin
  // too.
  return { first, kin, daily: bonus, dust: (first ? 12 : 1 + Math.floor(run.floor / 4)) + kin + bonus };
}

function heal(u: ArenaFighter, part: number): void {
  u.current = Math.min(u.hp, u.current! + Math.ceil(part * u.hp));
}

/** Fallen fighters gain nothing, but for the one whom `return` brings back. */
function applyBoon(team: ArenaFighter[], boon: BoonId): void {
  // Taken before the revival, so the fighter brought back does not also get the smaller heal of
  // the others.
  const standing = team.filter((u) => !fallen(u));
  if (boon === 'return') {
    const revived = team.find(fallen);
    if (revived) heal(revived, BOON.return.revive / 100);
  }
  for (const u of standing) {
    if (boon === 'camp') heal(u, BOON.camp / 100);
    if (boon === 'return') heal(u, BOON.return.heal / 100);
    if (boon === 'charge') u.openEnergy = Math.min(100, (u.openEnergy ?? 0) + BOON.charge);
    if (boon === 'aegis') u.openShield = (u.openShield ?? 0) + Math.ceil((BOON.aegis / 100) * u.hp);
    if (boon === 'speed') u.tempo = Math.max(5, u.tempo - 3);
    if (boon === 'power') u.attack = Math.round(u.attack * (1 + BOON.power / 100));
  }
}

/**
 * Opens the next fight. The team is copied, so the match keeps the fighters as they entered, and
 * the save check compares that copy with the run.
 */
function begin(w: World, p: Commander, run: TowerRun, s: Heroes): void {
  const { house, floor, round } = run;
  w.serial += 1;
  run.live = {
    id: `spire${w.serial}`,
    spire: true,
    house,
    floor,
    round,
    ids: [p.id, null],
    names: [p.name, ''],
    stage: stageOf(house, floor),
    start: w.time,
    teams: [run.team.map((u) => ({ ...u })), rivals(house, floor, round, s)],
    log: [],
  };
}

export function order(w: World, p: Commander, a: TowerOrder, s: ArenaServices): boolean {
  const record = fresh(p);
  const { run } = record;
  if (a.type === 'spirePlay') return play(w, p, run?.live, a);
  if (a.type === 'spireStart') return !run && start(w, p, a, s);
  // From here on a resting climb is required, so no boon can be taken during a fight.
  if (!run || run.live || a.id !== run.key) return false;
  if (a.type === 'spireEnd') {
    record.run = null;
    return true;
  }
  const boon = choices(run).find((id) => id === a.boon);
  // The round ties the order to one rest: sent twice, the second finds a live fight or a later
  // round.
  if (a.type !== 'spireNext' || a.round !== run.round || !boon) return false;
  // The boon has to come before begin, which copies the team into the match.
  applyBoon(run.team, boon);
  run.picks.push(boon);
  begin(w, p, run, s);
  return true;
}

function start(w: World, p: Commander, { army, house, floor }: TowerOrder, s: ArenaServices): boolean {
  const record = fresh(p);
  if (!isWhole(army, 0, 2) || !isWhole(house, 0, HOUSES - 1) || !isWhole(floor, 1, FLOORS)) return false;
  // Cleared floors may be climbed again, but just one new floor is open.
  if (floor > record.cleared[house]! + 1) return false;
  const team = lineup(p, army, s).map((u) => ({ ...u, current: u.hp }));
  if (!team.length) return false;
  // The climb and its fight each take a serial: from 7 come climb8 and spire9.
  w.serial += 1;
  record.run = { key: `climb${w.serial}`, house, floor, round: 0, picks: [], team, live: null };
  begin(w, p, record.run, s);
  return true;
}

/** Settles decided tower fights. */
export function tick(w: World): void {
  for (const p of w.players) {
    const run = p.spire?.run;
    if (!run?.live) continue;
    // The small addition keeps a rounding error in the seconds from leaving the count just below a
    // whole tick.
    const f = frame(run.live, (w.time - run.live.start) * TICKS_PER_SECOND + 1e-6);
    if (f.winner !== null) settle(w, p, run, run.live, f);
  }
}

function settle(w: World, p: Commander, run: TowerRun, fight: ArenaMatch, f: ArenaFrame): void {
  const record = fresh(p);
  fight.end = f.tick;
  fight.winner = f.winner!;
  // Cleared before anything else can end the climb, so the next tick cannot settle this fight
  // again.
  run.live = null;
  record.archive = [fight, ...record.archive].slice(0, ARCHIVED);
  // Side 0 is the commander; any other result ends the climb.
  if (f.winner !== 0) {
    record.run = null;
    return;
  }
  run.round += 1;
  if (run.round === ROUNDS) {
    clearFloor(w, p, run, fight);
    return;
  }
  for (const u of f.units) {
    if (u.side !== 0) continue;
    // Survivors regain a share of their full health, capped at it. The fallen stay at 0 until a
    // boon revives them.
    run.team[u.slot]!.current = u.hp > 0 ? Math.min(u.max, u.hp + Math.ceil(RECOVERY * u.max)) : 0;
  }
}

function clearFloor(w: World, p: Commander, run: TowerRun, fight: ArenaMatch): void {
  const record = fresh(p);
  // Computed before cleared rises, or the floor would no longer count as new.
  const prize = reward(w, { spire: record }, run);
  if (record.day !== day(w)) {
    record.day = day(w);
    record.bonuses = 0;
  }
  if (prize.daily) record.bonuses += 1;
  // The maximum keeps a replay of a low floor from closing higher ones.
  record.cleared[run.house] = Math.max(record.cleared[run.house]!, run.floor);
  record.wins += 1;
  record.run = null;
  // The fight already lies in the archive, so the prize shows there too.
  fight.prize = prize;
  heirlooms.fresh(p).dust += prize.dust;
  tell(w, p, `Étage terminé · +${prize.dust} éclats`, `Tower floor cleared · +${prize.dust} sparks`);
}
