/**
 * At its end a season is won by the alliances that played it: nobody joins the first, founds a stronger one or takes his
 * points away when there is no time left to answer.
 */
import { report } from '../ground/messages.ts';
import type { World } from '../ground/records.ts';
import { WAR_LENGTH } from '../territory/season/tables.ts';

/** Seconds for which everybody is told before. */
const AHEAD = 120;

/** Memberships stand until the next season; on a page, too. */
export const closed = (w: Pick<World, 'left'> & { holdCycle?: unknown }): boolean =>
  !w.holdCycle && w.left <= WAR_LENGTH;

/** Why nobody joins or leaves now, and when that is possible again. */
export function reason({ left }: Pick<World, 'left'>): [fr: string, en: string] {
  const minutes = Math.ceil(left / 60);
  return [
    `Les alliances sont figées jusqu’à la prochaine saison, dans ${minutes} min.`,
    `Alliances are fixed until the next season, in ${minutes} min.`,
  ];
}

/** They will soon stand: whoever leaves now may not get back in. */
export const soon = (w: Pick<World, 'left'> & { holdCycle?: unknown }): boolean =>
  !w.holdCycle && w.left <= WAR_LENGTH + AHEAD;

/** Tells everybody in time. `before` is what was left of the season a moment ago. */
export function announce(w: World, before: number): void {
  // A second late: a round of the journal ends just then and pays, and a screen shows the last notice only.
  const moment = WAR_LENGTH + AHEAD - 1;
  // A city inside the main front has its alliance there.
  if (before <= moment || w.left > moment || w.individualCity) return;
  for (const p of w.players) {
    report(
      w,
      p,
      `Dans ${AHEAD / 60} min, les alliances seront figées jusqu’à la prochaine saison.`,
      `In ${AHEAD / 60} min alliances will be fixed until the next season.`,
    );
  }
}
