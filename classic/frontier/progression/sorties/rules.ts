import { clamp } from '../../../../shared/arithmetic.ts';
import type { Commander } from '../../ground/records.ts';
import { isWhole } from '../../../../shared/input-checks.ts';
import { DEFAULT, MAX_RESERVE, MIN_TROOPS } from './tables.ts';

/** How many of the free troops an army takes on a temporary, lossless sortie. */
export interface SortiePreference {
  /** Percent of the free troops, 1 to 100. */
  share: number;
  /** Troops to keep at the headquarters, 0 to 100,000. */
  reserve: number;
}

export interface SortieSize extends SortiePreference {
  /** What the share alone would send. */
  desired: number;
  /** What the reserve leaves of it. */
  allowed: number;
  /** Troops that leave: 0 when fewer than `MIN_TROOPS` may. */
  count: number;
}

type SortieField = 'reset' | 'share' | 'reserve' | 'addShare' | 'addReserve';

interface SortieCommand {
  type: 'sortieSize';
  army: number;
  field: SortieField;
  /** Absent for `reset`. */
  value?: number;
}

const isShare = (value: unknown): value is number => isWhole(value, 1, 100);
const isReserve = (value: unknown): value is number => isWhole(value, 0, MAX_RESERVE);

/** What a command may set each field to. */
const VALUES: Record<Exclude<SortieField, 'reset'>, (value: unknown) => value is number> = {
  share: isShare,
  reserve: isReserve,
  addShare: (value): value is number => value === -1 || value === 1,
  addReserve: (value): value is number => [-50, -10, -1, 1, 10, 50].includes(value as number),
};

export const fresh = (): SortiePreference[] => [{ ...DEFAULT }, { ...DEFAULT }, { ...DEFAULT }];

/** Creates absent preferences and refuses bad ones. */
export function check(p: Pick<Commander, 'sorties'>): void {
  p.sorties ??= fresh();
  const sound =
    Array.isArray(p.sorties) &&
    p.sorties.length === 3 &&
    p.sorties.every((entry) => entry && isShare(entry.share) && isReserve(entry.reserve));
  if (!sound) throw new Error('Invalid Varrow deployment preferences');
}

/** Sizes a sortie that starts now with `free` troops at home. */
export function size(p: Partial<Pick<Commander, 'sorties'>>, army: number, free: number): SortieSize {
  const { share, reserve } = p.sorties?.[army] ?? DEFAULT;
  const desired = Math.floor((free * share) / 100);
  const allowed = Math.max(0, Math.min(desired, free - reserve));
  return { share, reserve, desired, allowed, count: allowed >= MIN_TROOPS ? allowed : 0 };
}

/** Reads a `sortieSize` command from outside into a new one, or null. */
export function command(raw: unknown): SortieCommand | null {
  if (!raw || typeof raw !== 'object') return null;
  const { type, army, field, value } = raw as Record<string, unknown>;
  if (type !== 'sortieSize' || !isWhole(army, 0, 2)) return null;
  if (field === 'reset') return { type, army, field };
  if (typeof field !== 'string' || !Object.hasOwn(VALUES, field)) return null;
  const key = field as keyof typeof VALUES;
  return VALUES[key](value) ? { type, army, field: key, value } : null;
}

/** Applies a `sortieSize` command. */
export function order(p: Pick<Commander, 'sorties'>, raw: unknown): boolean {
  const sent = command(raw);
  if (!sent) return false;
  check(p);
  const { army, field, value = 0 } = sent;
  const preference = p.sorties[army]!;
  if (field === 'reset') p.sorties[army] = { ...DEFAULT };
  if (field === 'share') preference.share = value;
  if (field === 'reserve') preference.reserve = value;
  if (field === 'addShare') preference.share = clamp(preference.share + value, 1, 100);
  if (field === 'addReserve') preference.reserve = clamp(preference.reserve + value, 0, MAX_RESERVE);
  return true;
}
