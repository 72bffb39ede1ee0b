/** Which hero of a detachment uses a power in a round of a siege. */
import type { SiegeSide, WorldBattleReport } from '../../snapshot.ts';
import { CAST, EACH_FORT, GROUND, skills, WALLS } from './tables.ts';

interface SkillCast {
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
    const percent = CAST.always + (placed ? CAST.placed : 0) + (matched ? CAST.matched : 0);
    if (!best || percent > best.percent) best = { slot, placed, matched, percent };
  }
  return best;
}

/** Both sides' points before the first round. */
export function initial({ attack, guards, fort }: Pick<WorldBattleReport, 'attack' | 'guards' | 'fort'>): {
  attack: number;
  defense: number;
} {
  const sum = (values: (number | undefined)[]): number => values.reduce<number>((all, n) => all + (n ?? 0), 0);
  return {
    attack: sum(attack.map(({ power }) => power)) + sum(attack.map(({ assault }) => assault?.points)),
    defense: GROUND + EACH_FORT * fort + garrison(guards) + sum(guards.map(({ rampart }) => rampart?.points)),
  };
}

/** The garrison's power with what its walls add, rounded once. */
export const garrison = (guards: Pick<SiegeSide, 'power'>[]): number =>
  // The tolerance keeps 1.15 × 20 at 23, and must not make nobody's power -0.
  Math.max(0, Math.ceil(((100 + WALLS) / 100) * guards.reduce((sum, { power }) => sum + power, 0) - 1e-9));

/** What the siege meant for the land, in the words of the player's side. */
export const resultOf = ({ won }: Pick<WorldBattleReport, 'won'>, attacking: boolean): string =>
  won ? (attacking ? 'Secteur conquis' : 'Secteur perdu') : attacking ? 'Assaut repoussé' : 'Défense maintenue';
