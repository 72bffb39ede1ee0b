/*
 * Decides whether the city offensives of a campaign can be loaded, and throws one error for
 * whatever does not hold. The front's lists are checked first, then the link between marches and
 * offensives, then each offensive with its columns. The later steps rely on what the earlier ones
 * proved. The conditions mirror what the rules produce, so a change to a phase, a limit or a
 * column's fields has to be matched here or valid campaigns stop loading.
 */
import { MIN_TROOPS } from '../../progression/sorties/tables.ts';
import { everyone, player, tileOf } from '../../ground/lookups.ts';
import type { World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { objectiveTile } from '../../ground/geography.ts';
import { sideOf } from '../../ground/sides.ts';
import { isDistinct, isNumber, isTime, isWhole } from '../../../../shared/input-checks.ts';
import { campOf, columnsOf, isColumn } from './columns.ts';
import { type CityAward, type CityColumn, type CityOffensive, type CityResult, type CityTurn, fresh } from './rules.ts';
import { COOLDOWN_LIMIT, LOG_LIMIT, MOVES, PAID_LIMIT, SEAT_LIMIT, TURNS, WALL, WAR_LIMIT, phases } from './tables.ts';

/** The city front's load check. Creates a missing front and what older offensives lack. */
export function check(w: World, _s: EngineServices): void {
  if (!w.cityFront) fresh(w);
  // The order matters: the last two checks walk the wars and look up their tiles, which soundFront
  // must first have found to be a list with usable tiles.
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

/**
 * Serves running offensives and logged results alike, so it allows the full number of turns;
 * soundOffensive narrows that.
 */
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

/**
 * The log outlives its season, so the tile is only tested as an integer and not looked up on the
 * present map. Entries without awards are accepted.
 */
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
  // Works in both directions: a column needs its offensive, and any other march must have no
  // cityId at all.
  const running = new Set(w.cityFront.wars.map(({ id }) => id));
  return w.marches.every((m) => (isColumn(m) ? running.has(m.cityId ?? '') : m.cityId === undefined));
}

function soundOffensive(w: World, war: CityOffensive): boolean {
  const tile = tileOf(w, war.tile);
  // These defaults must be set before the fields are read out below, or the checks would see
  // undefined lists.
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

/**
 * Columns share the phase and the end of their offensive, since commit and depart give them the
 * same arrival. They start from home until contact and are placed at the city during the fight.
 * The power is at least 1, the floor that commit sets.
 */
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
    isWhole(column.regular, MIN_TROOPS) &&
    column.count === column.regular
  );
}
