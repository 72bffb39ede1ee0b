/*
 * Checks the province part of a world and throws a single error when the pool or a governor breaks
 * a rule. Governors are filled in first, then the pool's lists are tested, then each governor's
 * counters.
 */
import { isWhole } from '../../../../shared/input-checks.ts';
import { everyone } from '../../ground/lookups.ts';
import type { World } from '../../ground/records.ts';
import { objectiveTile } from '../../ground/geography.ts';
import { cost, fresh, type GovernorRecord, pool } from './board.ts';
import { EDICT_PULSES, EDICT_REST, INFLUENCE_LIMIT, SWAP_REST, TOP_LEVEL, edicts, types } from './tables.ts';
import { isRow } from './rules.ts';

/** The provinces' load check. Creates missing governors. */
export function check(w: World): void {
  const everybody = everyone(w);
  // Must come before the checks, since soundGovernor destructures the record.
  for (const p of everybody) fresh(p);
  if (!soundPool(w) || !everybody.every(({ governor }) => soundGovernor(w, governor)))
    throw new Error('Invalid province');
}

function soundPool(w: World): boolean {
  const { sites, laws, locks, nextBot } = pool(w);
  if (![sites, laws, locks].every((list) => Array.isArray(list)) || !Number.isFinite(nextBot)) return false;
  const used = new Set<number>();
  // Claims the row's tile as it tests it, so a tile can appear once across locks, sites and laws
  // together. A null row fails here, before the callers read its other fields.
  const free = (row: { tile: number } | null, onSite: boolean): boolean => {
    const tile = isWhole(row?.tile, 0) ? w.tiles[row.tile] : undefined;
    if (!tile || tile.kind === 'base' || objectiveTile(tile) !== onSite || used.has(tile.id)) return false;
    used.add(tile.id);
    return true;
  };
  // A level 0 site must still have work left. A law's left follows from cool: 24 gives 12, and 12
  // or less gives 0.
  return (
    locks.every((lock) => free(lock, true) && isWhole(lock.cool, 1, EDICT_REST)) &&
    sites.every(
      (site) =>
        free(site, false) &&
        isRow(site.kind, types) &&
        isWhole(site.level, 0, TOP_LEVEL) &&
        isWhole(site.left, site.level ? 0 : 1, cost(site.level)?.pulses ?? 0),
    ) &&
    laws.every(
      (law) =>
        free(law, true) &&
        isRow(law.kind, edicts) &&
        isWhole(law.cool, 1, EDICT_REST) &&
        law.left === Math.max(0, law.cool - (EDICT_REST - EDICT_PULSES)),
    )
  );
}

function soundGovernor(w: World, governor: GovernorRecord): boolean {
  const { xp, influence, mandates, finished, swapAfter } = governor;
  if (![xp, influence, mandates, finished].every((n) => Number.isSafeInteger(n) && n >= 0)) return false;
  if (influence > INFLUENCE_LIMIT) return false;
  // The wait may end at most 60 seconds ahead, with 0.001 of slack.
  return (
    swapAfter === undefined || (Number.isFinite(swapAfter) && swapAfter >= 0 && swapAfter <= w.time + SWAP_REST + 0.001)
  );
}
