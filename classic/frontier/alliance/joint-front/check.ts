/*
 * Validates the joint-offensive board of a world and answers with one boolean, which `check` in
 * rules.ts turns into an error. Lookups of sides and commanders are built first, then predicates
 * build on one another: the leg check feeds the pair check, which the invitation and result checks
 * both extend. The board is read, not changed.
 */
import { everyone, factions } from '../../ground/lookups.ts';
import type { World } from '../../ground/records.ts';
import { objectiveTile } from '../../ground/geography.ts';
import { fields, isDistinct, isNumber, isWhole } from '../../../../shared/input-checks.ts';
import type { JointInvitation, JointLeg, JointResult } from './rules.ts';
import { HISTORY, REST, SKIP_LIMIT, WAR_POINTS, WINDOW } from './tables.ts';

/** Rounding that saved times may carry. */
const TOLERANCE = 0.001;
const ID = /^joint\d{1,16}$/;

/** The load check of a joint board. */
export function soundBoard(w: World): boolean {
  const { active, history, next } = w.tarrowen.joint;
  const sides = new Set(factions(w).map(({ id }) => id));
  const commanders = new Map(everyone(w).map((p) => [p.id, p]));
  const past = (time: unknown) => isNumber(time, 0) && time <= w.time;
  const left = (count: unknown) => count === undefined || count === null || isWhole(count, 0, w.tiles.length);
  // The `has` test is needed because an unknown id also passes the bot test, as `undefined !==
  // true`.
  const people = (ids: unknown) =>
    Array.isArray(ids) &&
    ids.length <= SKIP_LIMIT &&
    ids.every((id) => commanders.get(id)?.bot !== true && commanders.has(id));

  const soundLeg = (leg: JointLeg, bot: boolean) => {
    const p = commanders.get(leg.id);
    return (
      p !== undefined &&
      (p.bot === true) === bot &&
      isWhole(leg.tile, 0, w.tiles.length - 1) &&
      isWhole(leg.army, 0, 2) &&
      ['moving', 'won', 'lost', 'withdrawn'].includes(leg.state) &&
      (leg.warPoints === undefined || WAR_POINTS.includes(leg.warPoints as never))
    );
  };
  // The lead must be a computer and the wing a human, on two different tiles; a null wing means
  // that nobody joined.
  const soundPair = ({ id, side, goal, before, lead, wing }: JointInvitation | JointResult) =>
    typeof id === 'string' &&
    ID.test(id) &&
    sides.has(side) &&
    isWhole(goal, 0) &&
    objectiveTile(w.tiles[goal]) &&
    left(before) &&
    soundLeg(lead, true) &&
    (wing === null || (soundLeg(wing, false) && wing.tile !== lead.tile));

  // Unlike a result, an open invitation needs its lead to be still in the inviting alliance. A
  // wing must stand on the offered target.
  const soundInvitation = (pair: JointInvitation) =>
    soundPair(pair) &&
    commanders.get(pair.lead.id)?.alliance === pair.side &&
    (pair.regional === undefined || typeof pair.regional === 'boolean') &&
    isWhole(pair.target, 0, w.tiles.length - 1) &&
    pair.target !== pair.lead.tile &&
    (!pair.wing || pair.wing.tile === pair.target) &&
    past(pair.start) &&
    isNumber(pair.end, 0) &&
    Math.abs(pair.end - pair.start - WINDOW) <= TOLERANCE &&
    typeof pair.parallel === 'boolean' &&
    people(pair.skip);

  // With a null wing, `wing?.state` is undefined and passes, and `held` may reach 1 instead of 2.
  // A follow-up may still be moving.
  const soundResult = (result: JointResult) =>
    soundPair(result) &&
    result.lead.state !== 'moving' &&
    result.wing?.state !== 'moving' &&
    past(result.at) &&
    left(result.after) &&
    (result.silent === undefined || people(result.silent)) &&
    (result.follow === undefined ||
      (result.wing !== null &&
        soundLeg(result.follow, true) &&
        past(result.updated) &&
        result.updated! >= result.at)) &&
    isWhole(result.held, 0, result.wing ? 2 : 1) &&
    [result.reached, result.open, result.posts].every((flag) => typeof flag === 'boolean');

  // Sides must differ among open invitations because lookups take the first match. Ids must differ
  // across both lists because a concluded pair keeps its id in the history.
  return (
    Array.isArray(active) &&
    active.length <= sides.size &&
    Array.isArray(history) &&
    history.length <= HISTORY &&
    fields(next) === next &&
    Object.entries(next).every(
      ([id, time]) => sides.has(id) && isNumber(time, 0) && time <= w.time + REST + TOLERANCE,
    ) &&
    active.every(soundInvitation) &&
    isDistinct(active.map(({ side }) => side)) &&
    history.every(soundResult) &&
    isDistinct([...active, ...history].map(({ id }) => id))
  );
}
