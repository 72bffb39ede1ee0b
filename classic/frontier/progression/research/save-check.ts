/*
 * Completes the research of a loaded commander in place and throws on the first part that does not
 * hold. The policies in force are checked first, then the advanced levels, then the running study.
 */
import type { Commander } from '../../ground/records.ts';
import { isNumber, isRecord, isWhole } from '../../../../shared/input-checks.ts';
import { ADVANCED } from './tables.ts';
import { FIRST_POLICY, NODES, node, rank, meets, unlocked, completed } from './rules.ts';

/** Completes and checks the research of a loaded commander. Base study levels are the engine's to check. */
export function check(p: Commander): void {
  p.researchFocus ??= {};
  if (!isRecord(p.researchFocus) || !focusHolds(p) || !levelsHold(p) || !studyHolds(p)) {
    throw new Error('Invalid Varrow research');
  }
}

const focusHolds = (p: Commander): boolean =>
  Object.entries(p.researchFocus).every(([tree, focus]) => {
    // A null entry gives no place and is refused here, before focus.id is read below.
    const place = node(focus?.id);
    return (
      place !== null &&
      place.tree === tree &&
      place.i >= FIRST_POLICY &&
      rank(p, focus.id) >= 1 &&
      isNumber(focus.until, 0)
    );
  });

function levelsHold(p: Commander): boolean {
  for (const id of Object.keys(ADVANCED)) {
    const level = (p.research[id] ??= 0);
    if (!isWhole(level, 0, NODES[id]!.max)) return false;
    if (level === 0) continue;
    if (!meets(p, id, level)) return false;
    // Fills the tree's focus when a learned policy finds none; a focus from the save stays. The
    // order of ADVANCED decides between two learned policies.
    completed(p, id);
  }
  return true;
}

function studyHolds(p: Commander): boolean {
  if (!p.study) return true;
  const { id, start, end } = p.study;
  const place = node(id);
  return place !== null && rank(p, id) < place.max && unlocked(p, id) && isNumber(start) && isNumber(end, start);
}
