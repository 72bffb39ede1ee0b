/** Which hero of a detachment uses a power in a round of a siege. */
import { skills } from './tables.ts';

export interface SkillCast {
  /** Place in the formation. */
  slot: number;
  /** The hero stands where its branch belongs: guards in the two front places, others behind. */
  placed: boolean;
  /** Its branch suits the round's order. */
  matched: boolean;
  percent: number;
}

const FRONT = 2;

/** The strongest power; between equals the first from the round's own place on, so that turns are taken. */
export function cast(heroes: { skill: string }[], order: string, round: number): SkillCast | null {
  let best: SkillCast | null = null;
  for (let offset = 0; offset < heroes.length; offset++) {
    const slot = (round + offset) % heroes.length;
    const branch = heroes[slot]!.skill;
    const placed = branch === 'guard' ? slot < FRONT : slot >= FRONT;
    const matched = Object.hasOwn(skills, branch) && skills[branch]!.order === order;
    const percent = 2 + (placed ? 3 : 0) + (matched ? 3 : 0);
    if (!best || percent > best.percent) best = { slot, placed, matched, percent };
  }
  return best;
}
