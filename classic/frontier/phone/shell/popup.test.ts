import { expect, test } from 'vitest';
import { testPhone } from './fixture.ts';

test('a destination word leads to the weakest free sector, or home with a word about it', () => {
  const { shell } = testPhone();
  const [a, b, c] = shell.m.targets;
  Object.assign(shell.m, { targets: [a, b, c] });
  for (const [sector, power] of [
    [a, 40],
    [b, 12],
    [c, 12],
  ])
    shell.v.tiles[sector].power = power;
  shell.visit('capture');
  expect(shell.state).toMatchObject({ tab: 'world', tile: b, message: '' });
  shell.m.targets = [];
  shell.visit('capture');
  expect(shell.state).toMatchObject({ tile: shell.m.home, message: 'No target available right now.' });
});

test('chat without an alliance leads to the alliances; unknown words lead nowhere', () => {
  const { shell } = testPhone();
  shell.visit('twRoom');
  expect(shell.state).toMatchObject({ tab: 'alliance', dialog: '' });
  shell.visit('defend');
  expect(shell.state).toMatchObject({ dialog: 'stronghold', tile: shell.m.home });
  shell.visit('constructor');
  expect(shell.state.dialog).toBe('stronghold');
});

test('the sheet closes or goes back, and the menu knows a battle from peace', () => {
  const { shell } = testPhone();
  const { popup } = shell.screens.popup;
  expect(popup()).toBe('');
  shell.open('constructor');
  expect(popup()).toContain('Unavailable');
  shell.close();
  shell.open('help');
  expect(popup()).toContain('data-act="gdDirectory"');
  expect(popup()).toContain('data-act="close"');
  expect(popup()).not.toContain('data-act="gdMenu"');
  shell.open('cohesion');
  expect(popup()).toMatch(/data-act="gdMenu".*data-act="back"/s);
  shell.state.placement = { id: 'mill', x: 1, y: 1, valid: true };
  shell.open('help');
  expect(popup()).toContain('data-act="leavePhone"');
});
