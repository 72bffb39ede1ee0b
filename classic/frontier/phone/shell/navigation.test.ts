/*
 * Exercises the ways through tabs and dialogs on a test phone: what is remembered on the way in,
 * and what each way back restores. Most cases open a chain of dialogs and then compare the trail,
 * the open dialog and its subject. Others check the messages that replace a local screen in
 * embedded mode, and the troops proposed for a deployment.
 */
import { expect, test } from 'vitest';
import { back, closeDialog, openDialog, showBuilding, showSector, showSite, showTab } from '../kit/navigation.ts';
import { chooseMission } from '../war/mission.ts';
import { testPhone } from './fixture.ts';

test('Back returns through sixteen dialogs at most, then closes the sheet', () => {
  const { phone } = testPhone();

  // Twenty openings, each of another dialog than the one before; the first leaves nothing behind,
  // so nineteen entries would remain without the limit.
  for (let i = 0; i < 10; i++) {
    openDialog(phone, 'building');
    openDialog(phone, 'buildings');
  }
  expect(phone.trail).toHaveLength(16);
  for (let i = 0; i < 16; i++) back(phone);
  // Sixteen steps have used up the trail, yet the dialog reached last is still open; only the next
  // step closes it.
  expect(phone.dialog).not.toBe('');
  back(phone);
  expect(phone.dialog).toBe('');
});

test('a dialog remembers itself only when asked, with the subject that it showed', () => {
  const { phone } = testPhone();
  showBuilding(phone, 'mill');
  showBuilding(phone, 'lab');
  expect(phone.trail).toEqual([]);
  openDialog(phone, 'building', true);
  // Changed behind the dialog's back, so that only the remembered subject can bring `lab` back.
  phone.building = 'hq';
  back(phone);
  expect(phone).toMatchObject({ dialog: 'building', building: 'lab' });
});

test('fights and details lead back to their parent instead of piling up', () => {
  const { phone } = testPhone();
  for (const dialog of ['lgHome', 'lgFriends', 'lgFight', 'lgHome']) openDialog(phone, dialog);
  expect(phone).toMatchObject({ dialog: 'lgHome', trail: [] });
  closeDialog(phone);
  for (const dialog of ['heroes', 'lrHero', 'lrHall']) openDialog(phone, dialog);
  // `lrHall` took the place of `lrHero`, so one step back leads straight to `heroes`.
  expect(phone.trail.map(({ dialog }) => dialog)).toEqual(['heroes']);
});

test('one dismissal takes one layer, and an excursion ends where it began', () => {
  const { phone } = testPhone();

  openDialog(phone, 'buildings');
  showBuilding(phone, 'mill');
  showSite(phone, { x: 12, y: 9 }, 'mill', 1.35);
  expect(phone).toMatchObject({ dialog: '', tab: 'base', centerSite: { x: 12, y: 9 }, cityFocus: 'mill' });
  phone.dismiss();
  expect(phone).toMatchObject({ dialog: 'building', building: 'mill', journalReturn: null });
  // The excursion has brought back the trail too, so this step still finds `buildings` under the
  // building.
  phone.dismiss();
  expect(phone.dialog).toBe('buildings');
  phone.dismiss();
  expect(phone.dialog).toBe('');
});

test('inside the main front strategic places open there', () => {
  const { phone, send } = testPhone({ embedded: true });
  openDialog(phone, 'stronghold');
  showTab(phone, 'world');
  showSector(phone, 3);
  const map = { type: 'dominion', tab: 'map', objective: false };
  expect(send.mock.calls).toEqual(Array(3).fill([map]));
  openDialog(phone, 'msRadar');
  expect(send).toHaveBeenLastCalledWith({ ...map, target: 'near' });
  expect(phone).toMatchObject({ dialog: '', tab: 'base' });
});

test('a deployment starts with a free army and its share of the troops', () => {
  const { phone, me, refresh } = testPhone();
  me.troops = 12;
  // Two of the three formations have heroes, so 12 troops make 6 for each.
  me.formations = [['nova'], ['bram'], []];
  me.formation = 1;
  refresh();
  chooseMission(phone, 'attack');
  expect(phone).toMatchObject({ dialog: 'deploy', chosen: { war: { selection: 1, amount: 6 } } });
  me.troops = 7;
  refresh();
  chooseMission(phone, 'attack');
  // Half of 7 would be 3; the proposal does not go below 5.
  expect(phone.chosen.war.amount).toBe(5);
});
