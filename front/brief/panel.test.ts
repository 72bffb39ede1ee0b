import { expect, test } from 'vitest';
import { snapshotOf } from '../fixture.ts';
import { expelled } from '../ground/siege-orders.ts';
import type { WorldBattleReport } from '../snapshot.ts';
import { briefing } from './panel.ts';

test('whoever comes back reads first which lands and alliance are lost, and that a season began', () => {
  const s = snapshotOf('leader');
  const { base } = s.brief;
  const day = 24 * 3_600_000;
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
  s.world.battles = [
    { ...battle, sector: lost },
    { ...battle, sector: held, won: false },
    { ...battle, sector: others, guards: [] },
    { ...battle, sector: earlier, at: s.now - 4 * day },
    // Taken back since.
    { ...battle, sector: own },
  ] satisfies WorldBattleReport[];
  const told = (): (string | undefined)[] =>
    [...briefing(s).matchAll(/>([^<]+)<\/b><small>(?!Fermeture)/g)].map(([, title]) => title);
  expect(told()).toEqual([`Secteur ${lost} perdu`]);
  s.war.week = 1;
  base.week = s.war.start - 7 * day;
  expect(told()).toEqual([`La saison ${s.war.season} a commencé`, `Secteur ${lost} perdu`]);

  const text = expelled('Les Lanternes', 'Aigri');
  s.world.reports = [{ at: s.now - day, text }];
  expect(told()).not.toContain(text);
  s.social.alliance = null;
  expect(told()).toContain(text);
});
