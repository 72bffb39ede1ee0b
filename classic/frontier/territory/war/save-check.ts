/*
 * Checks at load time that saved wars are well formed and agree with the alliances and the map.
 * soundWars compares the wars with each other and goes down through war, side and plan; one false
 * on the way rejects them all. It changes the world in one point, the bonus that soundSide fills
 * in.
 */
import { isDistinct, isWhole } from '../../../../shared/input-checks.ts';
import { faction, factions } from '../../ground/lookups.ts';
import type { World } from '../../ground/records.ts';
import { PLAN_POINTS, PLANS, PULSE_EVERY, WAR_LENGTH } from '../season/tables.ts';
import type { AllianceWar, WarPlan, WarSide } from './plans.ts';

/** Rounding that saved times may carry. */
const TOLERANCE = 0.001;

/** A list of ids without repetition. */
export const distinctTexts = (list: unknown): boolean =>
  Array.isArray(list) && list.every((entry) => typeof entry === 'string' && entry !== '') && isDistinct(list);

/** The wars' part of the load check. Fills a missing bonus. */
export function soundWars(w: World): boolean {
  const { wars } = w.tarrowen;
  const fighting = wars.flatMap((war) => (Array.isArray(war?.sides) ? war.sides.map((side) => side?.id) : []));
  // An alliance may stand in one war at most, and one that is marked as at war must be found in
  // the list. soundSide checks the opposite direction.
  return (
    new Set(fighting).size === fighting.length &&
    wars.every((war) => soundWar(w, war)) &&
    factions(w).every(({ id, war }) => !war || fighting.includes(id))
  );
}

function soundWar(w: World, war: AllianceWar | null): boolean {
  if (!war || ![war.start, war.end, war.next].every(Number.isFinite)) return false;
  const { start, end, next, front, sides } = war;
  // The due time may lie one pulse beyond the end, since the last pulse still moves it on.
  return (
    start >= 0 &&
    start <= w.time &&
    end >= start &&
    end <= start + WAR_LENGTH + TOLERANCE &&
    next >= start &&
    next <= end + PULSE_EVERY + TOLERANCE &&
    (front === null || (Number.isInteger(front) && w.tiles[front]?.kind === 'city')) &&
    Array.isArray(sides) &&
    sides.length === 2 &&
    sides.every((side, i) => soundSide(w, war, side, sides[1 - i]?.id ?? ''))
  );
}

function soundSide(w: World, { end }: AllianceWar, side: WarSide | null, enemy: string): boolean {
  if (!side) return false;
  // Has to precede the destructuring, or the sum below would meet undefined and become NaN.
  side.bonus ??= 0;
  const { id, land, sieges, control, bonus, total, plan } = side;
  const alliance = faction(w, id);
  // Points are whole numbers, so the total can be compared exactly with its parts. A bonus must go
  // with a completed plan, and a completed plan with its bonus.
  return (
    alliance?.war?.id === enemy &&
    alliance.war.end === end &&
    [land, sieges, control, total].every((points) => isWhole(points, 0)) &&
    bonus === (plan?.done ? PLAN_POINTS : 0) &&
    total === land + sieges + control + bonus &&
    distinctTiles(w, side.taken) &&
    distinctTexts(side.bases) &&
    distinctTexts(side.active) &&
    (plan === undefined || soundPlan(w, plan))
  );
}

function distinctTiles(w: World, list: unknown): boolean {
  // Ids are indexes into w.tiles, so the highest valid one is its length less one.
  return Array.isArray(list) && list.every((id) => isWhole(id, 0, w.tiles.length - 1)) && isDistinct(list);
}

function soundPlan(w: World, plan: WarPlan | null): boolean {
  if (!plan) return false;
  const { id, need, joined, members, tiles, since, done } = plan;
  return (
    Object.hasOwn(PLANS, id) &&
    (need === 1 || need === 2) &&
    typeof done === 'boolean' &&
    distinctTexts(joined) &&
    distinctTexts(members) &&
    distinctTiles(w, tiles) &&
    (since === null || (Number.isFinite(since) && since <= w.time))
  );
}
