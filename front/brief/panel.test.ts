/*
 * Checks the news lines at the top of the briefing: which losses get a line, how the rest are
 * gathered, and when a new season or an expulsion is told. A single leader's snapshot is changed
 * step by step and rendered anew by told. Each expectation therefore builds on the changes before
 * it, and their order can't be swapped freely.
 */
import { expect, test } from 'vitest';
import { snapshotOf } from '../fixture.ts';
import { expelled } from '../ground/siege-orders.ts';
import type { Territory, WorldBattleReport } from '../snapshot.ts';
import { briefing } from './panel.ts';

test('whoever comes back reads first which lands and alliance are lost, and that a season began', () => {
  const s = snapshotOf('leader');
  const { base } = s.brief;
  const day = 24 * 3_600_000;
  // Older than the three days that count as fresh, so that limit decides and not the baseline.
  base.at = s.now - 9 * day;
  const side = { player: s.player.id, name: '', count: 9, power: 9, heroes: [] };
  const battle = {
    id: 1,
    at: s.now - day,
    won: true,
    atk: 90,
    def: 40,
    fort: 0,
    attack: [],
    guards: [side],
    rounds: [],
  };
  const own = s.social.territories!.find(({ owner }) => owner === s.social.alliance!.id)!.id;
  const foreign = s.social.territories!.filter(({ owner }) => owner !== s.social.alliance!.id).map(({ id }) => id);
  const [lost, held, others, earlier] = foreign as [number, number, number, number];
  // Only the first battle should count: the others were held, did not involve the player, are too
  // old, or concern land that is owned again.
  s.world.battles = [
    { ...battle, sector: lost },
    { ...battle, sector: held, won: false },
    { ...battle, sector: others, guards: [] },
    { ...battle, sector: earlier, at: s.now - 4 * day },
    // Taken back since.
    { ...battle, sector: own },
  ] satisfies WorldBattleReport[];
  // Picks the bold titles that small text follows directly, in page order.
  const told = (): (string | undefined)[] =>
    [...briefing(s).matchAll(/>([^<]+)<\/b><small>(?!Fermeture)/g)].map(([, title]) => title);
  expect(told()).toEqual([`Secteur ${lost} perdu`]);
  const [first, second] = foreign.slice(4).map((id) => s.social.territories![id - 1]!) as [Territory, Territory];
  // The land with a battle line is marked as well, to show that it is not named twice.
  for (const land of [first, second, s.social.territories![lost - 1]!]) land.lost = s.now - day;
  s.social.territories![earlier - 1]!.lost = s.now - 4 * day;
  expect(told()).toEqual([`Secteur ${lost} perdu`, `Secteurs ${first.id}, ${second.id} perdus`]);
  const { battles } = s.world;
  // Battles without a line of their own leave their lands to the common one.
  s.world.battles = [lost, held, others, first.id].map((sector) => ({ ...battle, sector }));
  // Four battles qualify but three get lines; the fourth land moves to the common line.
  expect(told()).toEqual([
    ...[lost, held, others].map((id) => `Secteur ${id} perdu`),
    `Secteurs ${first.id}, ${second.id} perdus`,
  ]);
  s.world.battles = battles;
  for (const land of [first, second]) delete land.lost;
  s.war.week = 1;
  // The week before the season's first, so the baseline predates it.
  base.week = s.war.start - 7 * day;
  expect(told()).toEqual([`La saison ${s.war.season} a commencé`, `Secteur ${lost} perdu`]);

  const text = expelled('Les Lanternes', 'Aigri');
  s.world.reports = [{ at: s.now - day, text }];
  expect(told()).not.toContain(text);
  // With an alliance the expulsion stays untold; without one it appears.
  s.social.alliance = null;
  expect(told()).toContain(text);
});
