/*
 * Tests the titan first, then its score list, then the marches and battles that point at it, and
 * throws if one of them disagrees. The order matters: the score and hunt checks read `w.titan`
 * without testing it, so they rely on the titan check having passed.
 */
import type { World } from '../../ground/records.ts';
import { isWhole } from '../../../../shared/input-checks.ts';
import { pick } from '../../ground/lookups.ts';
import { MOST_LEVEL, SPECIES } from './tables.ts';
import type { TitanHunt } from './rules.ts';

/** Refuses a save whose titan, scores or hunts do not fit together. */
export function check(w: World): void {
  if (!soundTitan(w) || !soundScores(w) || !soundHunts(w)) throw new Error('Invalid Varrow hunt');
}

function soundTitan(w: World): boolean {
  const titan = w.titan as TitanHunt | undefined;
  return (
    !!titan &&
    isWhole(titan.serial, 1) &&
    titan.id === `t${titan.serial}` &&
    isWhole(titan.tile, 0, w.tiles.length - 1) &&
    isWhole(titan.level, 1, MOST_LEVEL) &&
    isWhole(titan.index, 0, SPECIES.length - 1) &&
    Number.isFinite(titan.end) &&
    typeof titan.active === 'boolean' &&
    typeof titan.scaled === 'boolean' &&
    isWhole(titan.max, 1) &&
    isWhole(titan.hp, 0, titan.max)
  );
}

function soundScores(w: World): boolean {
  const { scores, hp, max } = w.titan;
  if (!Array.isArray(scores)) return false;
  const hunters = new Set(scores.map((entry) => entry?.id));
  // A titan with max 500 and hp 380 needs entries that total exactly 120, one per known player and
  // each at least 1. At full hp the list must be empty.
  return (
    hunters.size === scores.length &&
    scores.every((entry) => isWhole(entry?.damage, 1) && !!pick(w.players, entry.id)) &&
    scores.reduce((sum, entry) => sum + entry.damage, 0) === max - hp
  );
}

/**
 * Marches of another kind and battles without a titan pass untested.
 */
function soundHunts(w: World): boolean {
  const { id, tile, index } = w.titan;
  return (
    w.marches.every((m) => m.kind !== 'hunt' || (m.hunt === id && m.tile === tile)) &&
    w.battles.every(
      (b) =>
        !b.titan ||
        (b.titan.id === id && b.tile === tile && b.titan.index === index && Number.isFinite(b.titan.damage)),
    )
  );
}
