import { expect, test } from 'vitest';
import type { PublicAlliance, PublicMarch } from '../../engine/snapshots.ts';
import { testPhone } from '../shell/fixture.ts';

test('whoever is in a fight changes no side: an attack on land counts, a convoy or a guard does not', () => {
  const { shell, me } = testPhone();
  shell.state.draft = 'Les Cimes';
  const founding = (kind: string) => {
    const march = { id: 'x', kind, tile: me.home, army: 0, end: 9 } as PublicMarch;
    shell.state.v = { ...shell.v, marches: [march] };
    return !/data-act="create"[^>]* disabled/.test(shell.screens.alliance.groups());
  };
  expect(['convoy', 'guard', 'return', 'attack'].map(founding)).toEqual([true, true, true, false]);
});

test('players’ alliances come first, then the score decides, then the order of founding', () => {
  const { shell } = testPhone();
  const alliance = (name: string, score: number, bot = false) =>
    ({ id: name, name, score, bot, leader: 'x', war: null }) as unknown as PublicAlliance;
  shell.v.alliances = [alliance('Bots', 900, true), alliance('Un', 5), alliance('Deux', 9), alliance('Trois', 5)];
  const list = shell.screens.alliance.allianceList(undefined, false);
  expect([...list.matchAll(/<h2>(.*?)<\/h2>/g)].map(([, name]) => name)).toEqual(['Deux', 'Un', 'Trois', 'Bots']);
});
