/*
 * Checks the hero distinctions of a world, the trials still being fought and the captains of lane
 * battles, and throws at the first entry that cannot be right. It changes nothing, and absent
 * entries pass.
 */
import type { World } from '../../ground/records.ts';
import { eligible, type Heroes, rank } from './rules.ts';

function demand(ok: unknown): asserts ok {
  if (!ok) throw new Error('Invalid hero distinction');
}

/** Runs before the arena's own check, so the arena may still be missing. */
export function check(w: World, heroes: Heroes): void {
  for (const p of w.players) {
    if (p.laurels === undefined || p.laurels === null) continue;
    demand(typeof p.laurels === 'object' && !Array.isArray(p.laurels));
    for (const [id, held] of Object.entries(p.laurels)) {
      demand(Object.hasOwn(heroes, id) && held && typeof held.classic === 'boolean');
      // Rank 2 must meet the needs of tier 1, as tiers count from zero. Rank 0 fails too, since no
      // tier -1 exists.
      demand(Number.isInteger(held.rank) && eligible(p, id, held.rank - 1));
    }
  }
  for (const g of w.league?.live ?? []) {
    if (!g.laurel) continue;
    const { id, tier } = g.laurel;
    const p = w.players.find((q) => q.id === g.ids[0]);
    demand(p && g.ids[1] === null && Object.hasOwn(heroes, id));
    // A running trial is for the next rank, so its tier equals the rank already held.
    demand(rank(p, id) === tier && eligible(p, id, tier));
  }
  for (const { captain } of w.battles) {
    if (!captain) continue;
    demand(Object.hasOwn(heroes, captain.id) && heroes[captain.id]!.branch === captain.branch);
    demand([1, 2, 3].includes(captain.rank) && typeof captain.dressed === 'boolean');
  }
}
