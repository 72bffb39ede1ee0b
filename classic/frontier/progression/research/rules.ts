import { FAST_WAIT } from '../../../../shared/city-numbers.ts';
import type { Commander, Cost } from '../../ground/records.ts';
import { STUDY_GAINS, type StudyId, SWITCH_SECONDS, TARIFFS, TOP_LEVELS, TREES, type TreeId } from './tables.ts';

/** The policy in force in a tree. */
interface PolicyFocus {
  id: string;
  /** Calendar seconds before which the tree's policy cannot be switched; 0 for one that took effect when it was learned. */
  until: number;
}

/** The policies in force; a tree without an entry has none. */
export type ResearchFocus = Partial<Record<TreeId, PolicyFocus>>;

/** Where a study stands in its tree. */
export interface StudyNode {
  tree: TreeId;
  /** Position 0 to 6. */
  i: number;
  /** Top level. */
  max: number;
}

/** What the research rules read of a commander or of a seat's own record. */
export type Researcher = Partial<Pick<Commander, 'research' | 'researchFocus'>>;

export const FIRST_POLICY = 5;

export const NODES: Record<string, StudyNode> = Object.fromEntries(
  Object.entries(TREES).flatMap(([tree, { ids }]) =>
    ids.map((id, i) => [id, { tree: tree as TreeId, i, max: TOP_LEVELS[i]! }]),
  ),
);

/** Where a study stands; null for anything that is not a study. */
export const node = (id: unknown): StudyNode | null =>
  typeof id === 'string' && Object.hasOwn(NODES, id) ? NODES[id]! : null;

/** The level of a study. */
export const rank = (p: Researcher, id: string): number => p.research?.[id] ?? 0;

/** What the levels of a study add, as a share. */
export const gain = (p: Researcher, id: StudyId): number => (STUDY_GAINS[id] / 100) * rank(p, id);

/** The factor of a policy: its bonus while it is in force. */
export const policy = (p: Researcher, id: StudyId): number => (active(p, id) ? 1 + STUDY_GAINS[id] / 100 : 1);

/** Whether a policy is in force: learned, and its tree's focus. */
export const active = (p: Researcher, id: string): boolean => p.researchFocus?.[NODES[id]!.tree]?.id === id;

/** Level that both advanced studies need for each level of their junction. */
const JUNCTION_NEEDS = [2, 3, 5];

/** The studies that must stand at these levels before the given level of a study can begin. */
export function requirements(id: string, level: number): [id: string, level: number][] {
  const place = node(id);
  if (!place || place.i < 2) return [];
  const { ids } = TREES[place.tree];
  if (place.i < 4) return [[ids[place.i - 2]!, 2 * level - 1]];
  if (place.i < FIRST_POLICY) {
    const need = JUNCTION_NEEDS[Math.min(level, place.max) - 1]!;
    return [
      [ids[2]!, need],
      [ids[3]!, need],
    ];
  }
  return [
    [ids[4]!, 2],
    [ids[place.i - 3]!, 4],
    [ids[place.i - 5]!, 9],
  ];
}

export const meets = (p: Researcher, id: string, level: number): boolean =>
  requirements(id, level).every(([need, least]) => rank(p, need) >= least);

/** Whether the next level of a study may begin. */
export const unlocked = (p: Researcher, id: string): boolean => meets(p, id, rank(p, id) + 1);

/** Price of an advanced study's next level at a research speed; null at the top. */
export function advancedCost(
  p: Researcher & Pick<Commander, 'fastTimers'>,
  id: string,
  speed: number,
): (Cost & { lab: number }) | null {
  const place = node(id);
  const tariff = place && TARIFFS[place.i];
  const level = rank(p, id);
  if (!tariff || level >= place.max) return null;
  const { scale } = tariff;
  const lab = tariff.lab[level]!;
  return {
    food: Math.ceil(16 * lab * lab * scale),
    metal: Math.ceil(24 * lab * lab * scale),
    cores: Math.ceil(lab * scale),
    seconds: p.fastTimers ? FAST_WAIT : Math.ceil(tariff.seconds[level]! / speed),
    hq: 1,
    lab,
  };
}

/** After each finished level: the first policy learned in a tree takes effect at once. */
export function completed(p: Pick<Commander, 'researchFocus'>, id: string): void {
  const place = node(id);
  if (place && place.i >= FIRST_POLICY) p.researchFocus[place.tree] ??= { id, until: 0 };
}

/** Puts a learned policy in force instead of its tree's other one; `now` is calendar time. */
export function order(p: Pick<Commander, 'research' | 'researchFocus'>, id: string, now: number): boolean {
  const place = node(id);
  if (!place || place.i < FIRST_POLICY || rank(p, id) < 1) return false;
  const focus = p.researchFocus[place.tree];
  if (focus && (focus.id === id || focus.until > now)) return false;
  p.researchFocus[place.tree] = { id, until: now + SWITCH_SECONDS };
  return true;
}
