/*
 * Checks where destination words lead the phone, and what the sheet shows for the dialog that is
 * open. Each test takes several steps on one phone of its own, so later expectations build on the
 * state that earlier steps left.
 */
import { expect, test } from 'vitest';
import { closeDialog, openDialog, visit } from '../kit/navigation.ts';
import { testPhone } from './fixture.ts';
import { sheet } from './sheet.ts';

test('a destination word leads to the weakest free sector, or home with a word about it', () => {
  const { phone } = testPhone();
  const [a, b, c] = phone.m.targets as [number, number, number];
  Object.assign(phone.m, { targets: [a, b, c] });
  // Sectors b and c tie at 12, so expecting b also settles that the earlier of two equals wins.
  for (const [sector, power] of [
    [a, 40],
    [b, 12],
    [c, 12],
  ] as const)
    phone.v.tiles[sector]!.power = power;
  visit(phone, 'capture');
  expect(phone).toMatchObject({ tab: 'world', tile: b, message: '' });
  phone.m.targets = [];
  visit(phone, 'capture');
  expect(phone).toMatchObject({ tile: phone.m.home, message: 'No target available right now.' });
});

test('chat without an alliance leads to the alliances; unknown words lead nowhere', () => {
  const { phone } = testPhone();
  visit(phone, 'twRoom');
  expect(phone).toMatchObject({ tab: 'alliance', dialog: '' });
  visit(phone, 'defend');
  expect(phone).toMatchObject({ dialog: 'stronghold', tile: phone.m.home });
  // Every plain object inherits this name, so a careless lookup would find it. The dialog must
  // stay the one opened before.
  visit(phone, 'constructor');
  expect(phone.dialog).toBe('stronghold');
  visit(phone, 'command');
  expect(phone.dialog).toBe('command');
});

test('the sheet closes or goes back, and the menu knows a battle from peace', () => {
  const { phone } = testPhone();

  expect(sheet(phone)).toBe('');
  openDialog(phone, 'constructor');
  expect(sheet(phone)).toContain('Unavailable');
  closeDialog(phone);
  openDialog(phone, 'help');
  expect(sheet(phone)).toContain('data-act="gdDirectory"');
  expect(sheet(phone)).toContain('data-act="close"');
  expect(sheet(phone)).not.toContain('data-act="gdMenu"');
  openDialog(phone, 'cohesion');
  expect(sheet(phone)).toMatch(/data-act="gdMenu".*data-act="back"/s);
  // A placement in progress gives the help dialog a way out of the phone.
  phone.placement = { id: 'mill', x: 1, y: 1, valid: true };
  openDialog(phone, 'help');
  expect(sheet(phone)).toContain('data-act="leavePhone"');
});
