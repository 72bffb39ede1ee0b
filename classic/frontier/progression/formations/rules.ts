import { isRecord } from '../../../../shared/input-checks.ts';

/** A hero class, which is also the rating that a suggestion of that style maximises. */
export type Style = 'assault' | 'guard' | 'scout';

export const STYLES: readonly Style[] = ['assault', 'guard', 'scout'];

/** Headquarters and tactical centre levels that open a squad's fourth and fifth place, by the places it has. */
export const PLACE_NEEDS: Record<number, { hq: number; command: number }> = {
  3: { hq: 4, command: 1 },
  4: { hq: 8, command: 5 },
};

/** A commander's private notes on one army. */
export interface FormationPlan {
  /** Display name, 0 to 16 characters. */
  name: string;
  style: Style;
  /** Suggestions use only heroes that no other army lists. */
  exclusive: boolean;
  /** At most one stored squad a style. */
  presets: Partial<Record<Style, string[]>>;
}

export const blankPlan = (): FormationPlan => ({ name: '', style: 'assault', exclusive: false, presets: {} });

const NAME = /^[\p{L}\p{M}\p{N} .'’_-]{0,16}$/u;
const HERO_ID = /^[a-z][a-z0-9_]{0,31}$/;

/**
 * Reads a plan from outside into a new, normalised one, or null. `owns` tells which heroes a stored squad may name,
 * `limit` how many.
 */
export function readPlan(raw: unknown, owns: (id: string) => boolean = () => true, limit = 5): FormationPlan | null {
  if (!isRecord(raw) || !isRecord(raw.presets)) return null;
  const style = STYLES.find((entry) => entry === raw.style);
  if (typeof raw.name !== 'string' || raw.name.length > 40 || !style || typeof raw.exclusive !== 'boolean') {
    return null;
  }
  const name = raw.name.normalize('NFC').trim().replace(/ +/g, ' ');
  if (!NAME.test(name)) return null;
  if (!Object.keys(raw.presets).every((key) => (STYLES as readonly string[]).includes(key))) return null;

  const isHero = (id: unknown) => typeof id === 'string' && HERO_ID.test(id) && owns(id);
  const presets: FormationPlan['presets'] = {};
  for (const key of STYLES) {
    if (!Object.hasOwn(raw.presets, key)) continue;
    const squad = raw.presets[key];
    if (!Array.isArray(squad) || squad.length < 1 || squad.length > limit) return null;
    if (new Set(squad).size !== squad.length || !squad.every(isHero)) return null;
    presets[key] = [...squad];
  }
  return { name, style, exclusive: raw.exclusive, presets };
}

/** Power, protection and gathering of a hero list. */
export type Ratings = (heroes: string[]) => Record<Style, number>;

interface Candidate {
  heroes: string[];
  /** The rating of the chosen style. */
  primary: number;
  /** The product of all three, which decides between equals. */
  secondary: number;
}

/** The first two slots are the front row; the order inside a row changes nothing. */
const rowsOf = (heroes: string[]) => `${heroes.slice(0, 2).sort().join()}|${heroes.slice(2).sort().join()}`;

/** Best first. Of candidates that differ only by the order inside a row, the first stays. */
function ranked(candidates: readonly Candidate[]): Candidate[] {
  const best = new Map<string, Candidate>();
  for (const candidate of [...candidates].sort((a, b) => b.primary - a.primary || b.secondary - a.secondary)) {
    const rows = rowsOf(candidate.heroes);
    if (!best.has(rows)) best.set(rows, candidate);
  }
  return [...best.values()];
}

/** Partial squads that each pass of the search keeps. */
const BEAM = 8;

/** Suggests the heroes of a squad in slot order. A bounded search: a phone must answer at once. */
export function recommend(
  pool: readonly string[],
  limit: number,
  current: readonly string[],
  style: Style,
  ratings: Ratings,
): string[] {
  const ids = [...new Set(pool)];
  const size = Math.min(ids.length, limit);
  if (size <= 0) return [];
  const rate = (heroes: string[]): Candidate => {
    const { assault, guard, scout } = ratings(heroes);
    return { heroes, primary: { assault, guard, scout }[style], secondary: assault * guard * scout };
  };

  let kept: Candidate[] = [{ heroes: [], primary: 0, secondary: 0 }];
  for (let slot = 0; slot < size; slot++) {
    const longer = kept.flatMap(({ heroes }) =>
      ids.filter((id) => !heroes.includes(id)).map((id) => rate([...heroes, id])),
    );
    kept = ranked(longer).slice(0, BEAM);
  }
  if (current.length === size && current.every((id) => ids.includes(id))) kept.unshift(rate([...current]));

  const squads = [...kept];
  for (const { heroes } of kept) {
    for (let i = 0; i < size; i++) {
      for (let j = i + 1; j < size; j++) {
        squads.push(rate([heroes[i]!, heroes[j]!, ...heroes.filter((_, slot) => slot !== i && slot !== j)]));
      }
    }
  }
  // A hero who rates lower alone may still complete a bond of the best squad.
  const finalists = ranked(squads);
  const lead = finalists[0]!.heroes;
  const others = ids.filter((id) => !lead.includes(id));
  for (let slot = 0; slot < size; slot++) {
    for (const id of others) finalists.push(rate(lead.map((hero, i) => (i === slot ? id : hero))));
  }
  return ranked(finalists)[0]!.heroes;
}
