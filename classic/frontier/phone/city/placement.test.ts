/*
 * Drives the placing of buildings through the same taps as the player's buttons, on a phone made
 * by the fixture. The tests edit the layout or camera, press, and then read `phone.placement`, the
 * drawn city or the recorded orders. Together they fix the order in which plots are offered, what
 * cancelling restores and when an order may leave.
 */
import { expect, test } from 'vitest';
import type { Phone } from '../kit/phone.ts';
import { testPhone } from '../shell/fixture.ts';
import { base } from './city.ts';
import { beginPlace } from './placement.ts';

const place = (phone: Phone) => {
  const { x, y, valid } = phone.placement!;
  return { x, y, valid };
};

test('free plots are offered from the centre outwards, then from the start again', () => {
  const { phone, press } = testPhone();
  const { layout } = phone.m;
  // Every corner of a grid of plots is taken, but for the mill's own and three others.
  const open = ['10/6', '18/22', '26/26'];
  // The layout is emptied and refilled in place, so the snapshot that the phone already holds
  // shows the new city.
  for (const id in layout) delete layout[id];
  for (let x = 2; x <= 26; x += 4) {
    for (let y = 2; y <= 26; y += 4) if (!open.includes(`${x}/${y}`)) layout[`${x}/${y}`] = { x, y };
  }
  layout.mill = { x: 14, y: 14 };
  // The loop has also filled 14/14, where the mill now stands; without that entry the mill is
  // alone on its plot.
  delete layout['14/14'];

  press('place', 'mill');
  // Squared distances from the centre at 15/15 are 58, 106 and 242 for the three open plots. The
  // mill's own plot is not among them, so its index of -1 plus 1 picks the first, and the fourth
  // tap wraps round.
  const walk = [1, 2, 3, 4].map(() => (press('freePlot'), place(phone)));
  expect(walk).toEqual([
    { x: 18, y: 22, valid: true },
    { x: 10, y: 6, valid: true },
    { x: 26, y: 26, valid: true },
    { x: 18, y: 22, valid: true },
  ]);
});

test('a building dropped on another one goes to the nearest free plot', () => {
  const { phone, press } = testPhone();
  beginPlace(phone, 'depot', { x: 10, y: 10 });
  expect(place(phone).valid).toBe(false);
  press('freePlot');
  // As near as the plot on the left, but in an earlier row; on the other sides stand barracks and foundry.
  expect(place(phone)).toEqual({ x: 10, y: 6, valid: true });
});

test('cancelling brings the city back as it was seen', () => {
  const { phone, press } = testPhone();
  // Focus, cleared map and zoom all differ from what placing sets, so a value that is not restored
  // shows up.
  Object.assign(phone, { cityFocus: 'lab', clearMap: true, cityCam: { zoom: 1.4, panX: 30, panY: -8 } });
  press('place', 'mill');
  expect(phone).toMatchObject({ tab: 'base', clearMap: false, cityFocus: null, cityCam: { zoom: 0.78 } });
  press('cancelPlace');
  expect(phone).toMatchObject({
    placement: null,
    cityFocus: 'lab',
    clearMap: true,
    cityCam: { zoom: 1.4, panX: 30, panY: -8 },
  });
});

test('the order leaves once, and only for a new legal plot', () => {
  const { phone, send, press } = testPhone();
  // Draws the city anew at each call and cuts out the button's opening tag alone, where `disabled`
  // would stand.
  const confirm = () => /<button[^>]*confirmPlace[^>]*>/.exec(base(phone))![0];
  press('place', 'mill');
  expect(confirm()).toContain('disabled');
  press('freePlot');
  expect(confirm()).not.toContain('disabled');
  press('confirmPlace');
  expect(confirm()).toContain('disabled');
  const { x, y } = phone.placement!;
  // The order is pending by now, so this tap must leave the plot as it was sent.
  press('freePlot');
  expect(phone.placement).toMatchObject({ x, y });
  expect(send.mock.calls).toEqual([[{ type: 'place', id: 'mill', x, y }]]);
});
