/*
 * Checks which celebration the raid's panel gives for a mode, a score, and the raid before and
 * after the server's answer, with states built by hand so that no fight has to be played.
 */
import { expect, test } from 'vitest';
import type { TitanRaid } from '../../../snapshot.ts';
import { titan } from './panel.ts';

type Raid = Parameters<NonNullable<typeof titan.ending>>[0];

test('the weaver’s end is celebrated once, with the answer that pays', () => {
  const raid = (hp: number, best: number, paid = false) => ({ hp, best, paid }) as TitanRaid;
  const told = (mode: string, before: TitanRaid, now: TitanRaid, score = 0) => {
    const g = { mode, before, raid: now, practice: false, state: { score, hearts: 3, waves: [] } } as unknown as Raid;
    return titan.ending!(g, {});
  };
  const [alive, dead] = [raid(30, 10), raid(0, 40, true)];
  // With 30 points left and a record of 10, a score of 40 adds 30 and leaves 0; 39 leaves 1, so it
  // is not the end.
  expect(told('sending', alive, alive, 40)).toMatchObject({ title: '40 / 60', quiet: true });
  expect(told('sending', alive, alive, 39)).toMatchObject({ title: '39 / 60', quiet: false });
  expect(told('result', alive, dead)).toMatchObject({ title: 'Vaincue !', quiet: false });
  expect(told('result', alive, dead)!.prize).toContain('+25');
  expect(told('ready', dead, dead)).toMatchObject({ title: 'Vaincue !', quiet: true, prize: '' });
  expect(told('ready', alive, alive)).toBeUndefined();
  // Practice is played on the beaten one's field.
  expect(told('playing', dead, dead)).toBeUndefined();
});
