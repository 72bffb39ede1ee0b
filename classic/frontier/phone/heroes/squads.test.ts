import { expect, test } from 'vitest';
import { testPhone } from '../shell/fixture.ts';

function squad(heroes: string[], size = 5) {
  const phone = testPhone();
  const { shell, me } = phone;
  for (const id of ['nova', 'bram', 'iris', 'mei', 'orion', 'flint', 'rex']) me.heroes[id] = 1;
  me.formations = [heroes, [], []];
  phone.refresh();
  shell.m.formationSize = size;
  shell.screens.squads.editTeam(0);
  return phone;
}

test.each<[string, number, string, string[]]>([
  ['a new hero replaces the one in the chosen place', 1, 'iris', ['nova', 'iris', 'mei']],
  ['a hero of the squad changes places', 0, 'mei', ['mei', 'bram', 'nova']],
  ['on the free place behind the last, a hero moves to the end', 3, 'nova', ['bram', 'mei', 'nova']],
  ['a place further on is no gap', 4, 'iris', ['nova', 'bram', 'mei', 'iris']],
])('%s', (_, slot, hero, expected) => {
  const { shell } = squad(['nova', 'bram', 'mei']);
  shell.state.lineup!.slot = slot;
  expect(shell.screens.squads.previewTeam(hero)).toEqual(expected);
  expect(shell.state.lineup!.ids).toEqual(['nova', 'bram', 'mei']);
});

test('candidates who are away come last, however good they are', () => {
  const { shell } = squad(['bram']);
  shell.m.deployedHeroes = ['iris'];
  const cards = shell.screens.squads.teamEditor().match(/<button[^>]*teamPick[^>]*>/g)!;
  expect(cards.at(-1)).toMatch(/data-id="iris".* disabled/);
  expect(cards.slice(0, -1).join()).not.toContain('disabled');
});

test('bonuses are named in the order bonds, branches, places', () => {
  const { shell } = squad([]);
  const lines = shell.screens.squads.synergy(['bram', 'rex', 'mei', 'orion', 'flint']).replace(/<[^>]*>/g, '');
  expect(lines).toBe('Exploration · +25 % gatheringPosition · +6 % protection · +30 % gathering');
});

test('a split is offered for heroes whom two armies share, unless too few are at home', () => {
  const { shell, me, refresh } = squad(['nova']);
  expect(shell.screens.squads.resolveSharedHeroes()).toBe('');
  me.formations = [['nova', 'bram'], ['nova'], ['mei']];
  refresh();
  expect(shell.screens.squads.resolveSharedHeroes()).toContain('data-act="separate"');
  me.formations = [['nova'], ['nova'], ['nova']];
  for (const id of Object.keys(me.heroes)) me.heroes[id] = Number(id === 'nova');
  refresh();
  expect(shell.screens.squads.resolveSharedHeroes()).toContain('Wait for your heroes to return.');
});
