import type { Commander } from '../../ground/records.ts';
import { BOND_PERCENT, BONDS, PARAGON_IDS, type ParagonId, TASKS } from './tables.ts';

/** The task that wins one paragon. */
interface ParagonTask {
  fr: string;
  en: string;
  /** Where the phone sends the player: `hq`, a tab or a dialog id. */
  go: string;
  /** At most `goal`. */
  progress: number;
  goal: number;
}

interface ActiveBond {
  /** Position in the list of bonds. */
  index: number;
  /** Power that the squad gains. */
  percent: number;
}

const bondOf = new Map(BONDS.flatMap((bond, index) => bond.heroes.map((id) => [id, index] as const)));

/** The bonds of which a list holds two or three heroes, in the order in which they first appear. */
export function activeBonds(ids: readonly string[]): ActiveBond[] {
  const members = new Map<number, number>();
  for (const id of new Set(ids)) {
    const index = bondOf.get(id);
    if (index !== undefined) members.set(index, (members.get(index) ?? 0) + 1);
  }
  return [...members]
    .filter(([, count]) => count > 1)
    .map(([index, count]) => ({ index, percent: count === 3 ? BOND_PERCENT.three : BOND_PERCENT.two }));
}

/** Power factor of a list's bonds. */
export const bondPower = (ids: readonly string[]): number =>
  1 + activeBonds(ids).reduce((sum, { percent }) => sum + percent, 0) / 100;

const isParagon = (id: string): id is ParagonId => Object.hasOwn(TASKS, id);

const highest = (levels: Record<string, number>) => Math.max(0, ...Object.values(levels));
const total = (levels: Record<string, number>) => Object.values(levels).reduce((sum, level) => sum + level, 0);

function progress(p: Commander, id: ParagonId): number {
  const life: Record<string, number> = p.journal?.life ?? {};
  switch (id) {
    case 'mako':
      return p.buildings.hq;
    case 'patch':
      return life.trained ?? 0;
    case 'spark':
      return Math.max(life.gear ?? 0, total(p.gear));
    case 'rook':
      return p.wins;
    case 'saffron':
      return Math.max(life.forgeDone ?? 0, highest(p.relics));
    case 'nimbus':
      return life.slay ?? 0;
    default:
      return p.front?.stars.length ?? 0;
  }
}

/**
 * A paragon's task with its progress, or null for any other hero. Only the host can tell: the phone has no journal and
 * reads the tasks from its seat's snapshot.
 */
export function requirement(p: Commander, id: string): ParagonTask | null {
  if (!isParagon(id)) return null;
  const { fr, en, go, goal } = TASKS[id];
  return { fr, en, go, progress: Math.min(goal, progress(p, id) || 0), goal };
}

export const requirements = (p: Commander): Record<ParagonId, ParagonTask> =>
  Object.fromEntries(PARAGON_IDS.map((id) => [id, requirement(p, id)])) as Record<ParagonId, ParagonTask>;
