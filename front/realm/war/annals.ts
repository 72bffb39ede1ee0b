/*
 * Copies wars that have ended into a common table, one annal a war. The hourly pass looks through
 * all wars and enters those with an ending that no annal matches yet, so running it again adds
 * nothing.
 */
import { type Checks, flag, listOf, number, shape, text, whole } from '../checks.ts';
import { WEEKS_IN_SEASON } from '../clock.ts';
import { insert, list, type Realm, type Row } from '../record.ts';
import type { Setting } from '../subject.ts';
import { seasonOf, type War } from './records.ts';
import { summaryOf } from './war.ts';

/** A week's war as the pantheon remembers it, long after the war's own row has gone. */
export interface Annal extends Row {
  season: number;
  /** 1 to 6, within the season. */
  week: number;
  start: number;
  sides: Side[];
  summary: string;
}

export interface Side {
  /** 0 is the echo. */
  world: number;
  /**
   * False on both sides when nobody fought, as the winner is then −1.
   */
  won: boolean;
  invaded: boolean;
  containment: number;
  battle: number;
  /** Who did most, or an empty text. */
  hero: string;
}

export interface CommonTables {
  annals: Annal;
}

const isSide = shape<Side>({ world: whole, won: flag, invaded: flag, containment: number, battle: whole, hero: text });

export const commonTables: Checks<CommonTables> = {
  annals: { season: whole, week: whole, start: whole, sides: listOf(isSide), summary: text },
};

function enter(realm: Realm, war: Readonly<War>): void {
  // Needs a war with an ending; the caller checks that. `heroes` follows the order of `sides`, so
  // one index serves both.
  const { winner, sides, heroes } = war.ending!;
  // Weeks count from 0: with six a season, week 7 becomes season 2, week 2.
  insert(realm.common, 'annals', {
    season: seasonOf(war.week),
    week: (war.week % WEEKS_IN_SEASON) + 1,
    start: war.start,
    sides: sides.map(({ id, score, battle }, i) => ({
      world: id,
      won: id === winner,
      invaded: id === war.invader,
      containment: score,
      battle,
      hero: heroes[i]!,
    })),
    summary: summaryOf(realm, war),
  });
}

export function hourTogether({ realm }: Setting): void {
  for (const war of list(realm.common, 'wars')) {
    // Start and `high` identify a war; `low` may be 0, the echo.
    const isEntered = (): boolean =>
      list(realm.common, 'annals').some(
        ({ start, sides }) => start === war.start && sides.some(({ world }) => world === war.high),
      );
    if (war.ending && !isEntered()) enter(realm, war);
  }
}
