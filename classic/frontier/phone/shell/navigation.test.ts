import { expect, test } from 'vitest';
import { testPhone } from './fixture.ts';

test('Back returns through sixteen dialogs at most, then closes the sheet', () => {
  const { shell } = testPhone();
  const { state } = shell;
  for (let i = 0; i < 10; i++) {
    shell.open('building');
    shell.open('buildings');
  }
  expect(state.trail).toHaveLength(16);
  for (let i = 0; i < 16; i++) shell.back();
  expect(state.dialog).not.toBe('');
  shell.back();
  expect(state.dialog).toBe('');
});

test('a dialog remembers itself only when asked, with the subject that it showed', () => {
  const { shell } = testPhone();
  shell.building('mill');
  shell.building('lab');
  expect(shell.state.trail).toEqual([]);
  shell.open('building', true);
  shell.state.building = 'hq';
  shell.back();
  expect(shell.state).toMatchObject({ dialog: 'building', building: 'lab' });
});

test('fights and details lead back to their parent instead of piling up', () => {
  const { shell } = testPhone();
  for (const dialog of ['lgHome', 'lgFriends', 'lgFight', 'lgHome']) shell.open(dialog);
  expect(shell.state).toMatchObject({ dialog: 'lgHome', trail: [] });
  shell.close();
  for (const dialog of ['heroes', 'lrHero', 'lrHall']) shell.open(dialog);
  expect(shell.state.trail.map(({ dialog }) => dialog)).toEqual(['heroes']);
});

test('one dismissal takes one layer, and an excursion ends where it began', () => {
  const { shell } = testPhone();
  const { state } = shell;
  shell.open('buildings');
  shell.building('mill');
  shell.showSite({ x: 12, y: 9 }, 'mill', 1.35);
  expect(state).toMatchObject({ dialog: '', tab: 'base', centerSite: { x: 12, y: 9 }, cityFocus: 'mill' });
  shell.dismissOverlay();
  expect(state).toMatchObject({ dialog: 'building', building: 'mill', journalReturn: null });
  shell.dismissOverlay();
  expect(state.dialog).toBe('buildings');
  shell.dismissOverlay();
  expect(state.dialog).toBe('');
});

test('inside the main front strategic places open there', () => {
  const { shell, send } = testPhone({ embedded: true });
  shell.open('front');
  shell.goto('world');
  shell.focusMap(3);
  expect(send.mock.calls).toEqual(Array(3).fill([{ type: 'dominion', tab: 'map', objective: false }]));
  expect(shell.state).toMatchObject({ dialog: '', tab: 'base' });
});

test('a deployment starts with a free army and its share of the troops', () => {
  const { shell, me, refresh } = testPhone();
  me.troops = 12;
  me.formations = [['nova'], ['bram'], []];
  me.formation = 1;
  refresh();
  shell.chooseMission('attack');
  expect(shell.state).toMatchObject({ dialog: 'deploy', selection: 1, amount: 6 });
  me.troops = 7;
  refresh();
  shell.chooseMission('attack');
  expect(shell.state.amount).toBe(5);
});
