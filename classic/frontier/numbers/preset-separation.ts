import { owns, teamOf } from '../ground/lookups.ts';
import type { Commander } from '../ground/records.ts';
import { HEROES } from '../ground/vocabulary.ts';

/**
 * A proposal that gives each preset its own heroes, or null when there are too few. Armies in the field keep theirs,
 * then the active preset chooses.
 */
export function separateFormations(
  p: Pick<Commander, 'formations' | 'formation' | 'heroes'>,
  locked: readonly number[] = [],
): string[][] | null {
  const order = [...new Set([...locked, p.formation, 0, 1, 2])];
  const taken = new Set<string>();
  const presets: string[][] = [[], [], []];
  for (const army of order) {
    for (const id of teamOf(p, army)) {
      if (taken.has(id)) continue;
      taken.add(id);
      presets[army]!.push(id);
    }
  }

  const spare = Object.keys(HEROES)
    .filter((id) => owns(p, id) && !taken.has(id))
    .sort((a, b) => p.heroes[b]! - p.heroes[a]!);
  for (const army of order) {
    if (presets[army]!.length) continue;
    const hero =
      spare.shift() ?? presets[order.findLast((i) => !locked.includes(i) && presets[i]!.length >= 2) ?? -1]?.pop();
    if (!hero) return null;
    presets[army]!.push(hero);
  }
  return presets;
}
