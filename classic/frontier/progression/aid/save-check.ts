/*
 * Validates a commander's wounded, treatment and help requests as found in a save, and throws a
 * single error whichever part is wrong. It changes nothing and repairs nothing.
 */
import type { Commander } from '../../ground/records.ts';
import { beds, occupied, type WoundedGroup } from '../clinic/rules.ts';
import { isDistinct, isNumber, isWhole } from '../../../../shared/input-checks.ts';
import { isRoster, size } from '../specialists/rules.ts';
import { type HelpRequest, tasksOf } from './rules.ts';
import { MAX_HELPERS } from './tables.ts';

/**
 * The roster may account for fewer wounded than the count, never for more.
 */
const isGroup = (group: WoundedGroup | null | undefined): boolean =>
  !!group && isWhole(group.count, 0) && isRoster(group.roster) && size(group.roster) <= group.count;

/**
 * Helpers are capped by the overall maximum, not by the owner's present limit, which depends on
 * the embassy.
 */
function isHelp(help: HelpRequest, owner: string): boolean {
  const { id, alliance, asked, saved, step, helpers } = help;
  return (
    /^help\d+$/.test(id) &&
    typeof alliance === 'string' &&
    isNumber(asked) &&
    isNumber(saved, 0) &&
    isWhole(step, 1) &&
    Array.isArray(helpers) &&
    helpers.length <= MAX_HELPERS &&
    helpers.every((entry) => typeof entry?.id === 'string' && typeof entry.name === 'string' && entry.id !== owner) &&
    isDistinct(helpers.map((entry) => entry.id))
  );
}

/** Refuses a save with bad wounded groups or help requests. */
export function check(p: Commander): void {
  // The groups are tested first, so occupied is not reached with a malformed one.
  const sound =
    isGroup(p.wounded) &&
    (!p.healing || (isGroup(p.healing) && p.healing.count > 0)) &&
    occupied(p) <= beds(p) &&
    isWhole(p.reliefGiven, 0) &&
    isNumber(p.reliefSaved, 0) &&
    tasksOf(p).every(({ task }) => !task.help || isHelp(task.help, p.id));
  if (!sound) throw new Error('Invalid Varrow infirmary or assistance request');
}
