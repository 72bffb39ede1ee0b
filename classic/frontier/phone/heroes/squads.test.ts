/*
 * Checks the squad editor: how a tapped hero changes the lineup, how candidates and bonuses are
 * ordered, and when shared heroes can be split among armies. The `squad` helper owns seven heroes,
 * fills the first army and opens it for editing.
 */
import { expect, test } from 'vitest';
import { testPhone } from '../shell/fixture.ts';
import { editTeam, previewTeam, resolveSharedHeroes, teamEditor } from './squads.ts';
import { synergy } from './synergy.ts';

function squad(heroes: string[], size = 5) {
  const seat = testPhone();
  const { phone, me } = seat;
  for (const id of ['nova', 'bram', 'iris', 'mei', 'orion', 'flint', 'rex']) me.heroes[id] = 1;
  me.formations = [heroes, [], []];
  seat.refresh();
  // Written straight into the phone's model, so it comes after the refresh and before the editor
  // opens.
  phone.m.formationSize = size;
  editTeam(phone, 0);
  return seat;
}

// The squad fills places 0 to 2, so place 3 is the first free one. Choosing place 4 still puts the
// hero at index 3, because a lineup has no holes.
test.each<[string, number, string, string[]]>([
  ['a new hero replaces the one in the chosen place', 1, 'iris', ['nova', 'iris', 'mei']],
  ['a hero of the squad changes places', 0, 'mei', ['mei', 'bram', 'nova']],
  ['on the free place behind the last, a hero moves to the end', 3, 'nova', ['bram', 'mei', 'nova']],
  ['a place further on is no gap', 4, 'iris', ['nova', 'bram', 'mei', 'iris']],
])('%s', (_, slot, hero, expected) => {
  const { phone } = squad(['nova', 'bram', 'mei']);
  phone.chosen.heroes.lineup!.slot = slot;
  expect(previewTeam(phone, hero)).toEqual(expected);
  // The preview must return a new list and leave the lineup being edited as it was.
  expect(phone.chosen.heroes.lineup!.ids).toEqual(['nova', 'bram', 'mei']);
});

test('candidates who are away come last, however good they are', () => {
  const { phone } = squad(['bram']);
  phone.m.deployedHeroes = ['iris'];
  const cards = teamEditor(phone).match(/<button[^>]*teamPick[^>]*>/g)!;
  // Iris is the one candidate away, so she must be last and the only one disabled.
  expect(cards.at(-1)).toMatch(/data-id="iris".* disabled/);
  expect(cards.slice(0, -1).join()).not.toContain('disabled');
});

test('bonuses are named in the order bonds, branches, places', () => {
  testPhone();
  // Removing the tags joins neighbouring texts without a space, hence `gatheringPosition` in the
  // expected line.
  const lines = synergy(['bram', 'rex', 'mei', 'orion', 'flint']).replace(/<[^>]*>/g, '');
  expect(lines).toBe('Exploration · +25 % gatheringPosition · +6 % protection · +30 % gathering');
});

test('a split is offered for heroes whom two armies share, unless too few are at home', () => {
  const { phone, me, refresh } = squad(['nova']);
  expect(resolveSharedHeroes(phone)).toBe('');
  me.formations = [['nova', 'bram'], ['nova'], ['mei']];
  refresh();
  expect(resolveSharedHeroes(phone)).toContain('data-act="separate"');
  me.formations = [['nova'], ['nova'], ['nova']];
  // Only nova keeps a level, so three armies would have to share a single hero and no split can
  // fill them.
  for (const id of Object.keys(me.heroes)) me.heroes[id] = Number(id === 'nova');
  refresh();
  expect(resolveSharedHeroes(phone)).toContain('Wait for your heroes to return.');
});
