import { recordOf, text, whole } from '../checks.ts';

/** What differs from a standard, by place: "stock.build.price". */
export type Changes = Record<string, number | string>;

export const isChanges = recordOf((value: unknown): value is number | string => whole(value) || text(value));

interface Leaf {
  holder: Record<string, unknown>;
  key: string;
}

/** Entries of lists are found by their ids, so that a new one moves none of the others. */
function nameOf(entry: unknown, key: string): string {
  const { id, group } = Object(entry) as { id?: unknown; group?: unknown };
  return text(id) ? `${group ? 'guild-' : ''}${id}` : key;
}

/** Every number and text of a content by its place. */
function leavesOf(value: unknown, place = '', found = new Map<string, Leaf>()): Map<string, Leaf> {
  const holder = Object(value) as Record<string, unknown>;
  for (const key of Object.keys(holder)) {
    const inner = holder[key];
    const name = place + (Array.isArray(holder) ? nameOf(inner, key) : key);
    if (typeof inner === 'object') leavesOf(inner, `${name}.`, found);
    else found.set(name, { holder, key });
  }
  return found;
}

export function changesTo(content: unknown, standard: object): Changes {
  const known = leavesOf(standard);
  const changes: Changes = {};
  for (const [place, { holder, key }] of leavesOf(content)) {
    const leaf = known.get(place);
    if (leaf && leaf.holder[leaf.key] !== holder[key]) changes[place] = holder[key] as number | string;
  }
  return changes;
}

function apply<T extends object>(standard: T, changes: Changes): T {
  const content = structuredClone(standard);
  const leaves = leavesOf(content);
  for (const [place, value] of Object.entries(changes)) {
    const leaf = leaves.get(place);
    if (leaf) leaf.holder[leaf.key] = value;
  }
  return content;
}

/** "stock.build" of "stock.build.price". */
const itemOf = (place: string): string => place.split('.', 2).join('.');

/**
 * The standard with all changes that it bears. When they do not fit together, items are taken one by one: a dearer chest
 * must come before more gold in it, so whoever was refused may try again after each one that fits.
 */
export function withChanges<T extends object>(
  standard: T,
  changes: Changes,
  isSound: (content: T) => boolean,
): { content: T; refused: string[] } {
  const all = apply(standard, changes);
  if (isSound(all)) return { content: all, refused: [] };
  let refused = [...new Set(Object.keys(changes).map(itemOf))];
  let taken: Changes = {};
  for (let before = Infinity; refused.length < before;) {
    before = refused.length;
    refused = refused.filter((item) => {
      const own = Object.entries(changes).filter(([place]) => itemOf(place) === item);
      const next = { ...taken, ...Object.fromEntries(own) };
      if (!isSound(apply(standard, next))) return true;
      taken = next;
      return false;
    });
  }
  return { content: apply(standard, taken), refused };
}
