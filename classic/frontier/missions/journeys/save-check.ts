/*
 * Refuses a commander whose journeys name a hero they do not own, hold a value out of range or
 * claim a chapter whose tasks are unmet, with one error for the whole record; defaults for absent
 * fields are written into the commander on the way.
 */
import { owns } from '../../ground/lookups.ts';
import type { Commander } from '../../ground/records.ts';
import { isDistinct, isRecord, isWhole } from '../../../../shared/input-checks.ts';
import { CAPS, complete, hasCalling, type HeroPath, milestones, TEAM, trialOf } from './rules.ts';

/** Load check of a commander's journeys. Every chapter completed is proved again. */
export function check(p: Commander): void {
  p.paths ??= {};
  if (!isRecord(p.paths) || !Object.entries(p.paths).every(([id, journey]) => isPath(p, id, journey))) {
    throw new Error('Invalid hero journey');
  }
}

function isPath(p: Commander, id: string, journey: HeroPath): boolean {
  if (!hasCalling(id) || !owns(p, id) || !isRecord(journey)) return false;
  const goal = trialOf(id)?.goal ?? 0;
  // Journeys older than the trials have met theirs with the third chapter.
  journey.feat ??= journey.chapter >= 3 ? goal : 0;
  // Read after the default above, so that an older journey is judged with its filled-in `feat`.
  const { chapter, style, feat, wins, lead, casts, hand, team } = journey;
  const known = (friend: unknown): boolean => hasCalling(friend) && friend !== id && owns(p, friend);
  // Parts may not exceed their whole: `wins` 4 with `lead` 5 fails. `Array.isArray` must come
  // before the tests that read `team`.
  return (
    (style === '' || style === 'solo' || style === 'relay') &&
    isWhole(chapter, style ? 2 : 0, CAPS.chapter) &&
    isWhole(feat, 0, goal) &&
    isWhole(wins, 0, CAPS.wins) &&
    isWhole(lead, 0, Math.min(CAPS.lead, wins)) &&
    isWhole(casts, 0, CAPS.casts) &&
    isWhole(hand, 0, Math.min(CAPS.hand, casts)) &&
    Array.isArray(team) &&
    team.length <= TEAM &&
    isDistinct(team) &&
    team.every(known) &&
    milestones(p, id).slice(0, chapter).every(complete)
  );
}
