/*
 * Plays a city offensive through the phone's panel against a real world, so that buttons, orders
 * and rules are tested together. The setup passes each order straight to the engine, but the
 * screen shows its effect only after a refresh, which steps the world and then updates the phone.
 * The screens are read as HTML, so the tests depend on the button keys and the English wording.
 */
import { expect, test } from 'vitest';
import { act } from '../../engine/act.ts';
import type { Order } from '../../engine/commands.ts';
import { join } from '../../engine/world-creation.ts';
import { tick } from '../../engine/world-step.ts';
import { adjacent } from '../../ground/geography.ts';
import { testPhone } from '../../phone/shell/fixture.ts';
import { receive } from './panel.ts';

/** Ana's land reaches a city that Ben holds. */
function siege(troops = 12) {
  const seat = testPhone();
  const { world, phone, me, send } = seat;
  const ben = join(world, 'ben', 'Ben', '#d63b2f')!;
  // Ana gets everything but the bases first; the city and one tile beside Ben's home are handed
  // back afterwards, or this loop would overwrite them.
  for (const tile of world.tiles) if (tile.kind !== 'base') tile.owner = 'ana';
  const city = world.tiles.find(({ kind }) => kind === 'city')!;
  city.owner = 'ben';
  for (const id of adjacent(world, ben.home).slice(0, 1)) world.tiles[id]!.owner = 'ben';
  Object.assign(me, { troops, raidsAfter: 0 });
  ben.troops = 20;
  for (const p of [me, ben]) Object.assign(p, { resting: false, shieldUntil: 0 });
  send.mockImplementation((order: Order) => act(world, 'ana', order));
  // With 0 seconds it shows the result of an order without letting time pass.
  const refresh = (seconds = 0) => {
    tick(world, seconds);
    seat.refresh();
    receive(phone);
  };
  refresh();
  seat.press('cwOpen', city.id);
  return { ...seat, city: city.id, refresh };
}

test('a lone commander is offered half of his soldiers, so that a second army can follow', () => {
  const { body, phone, city } = siege();
  expect(phone.m.cities.sites).toContain(city);
  const counts = [...body('twCity').matchAll(/data-act="cwSize" data-id="(\d+)"[^>]*aria-pressed="(\w+)"/g)];
  expect(counts.map(([, count, pressed]) => [count, pressed])).toEqual([
    ['5', 'false'],
    ['6', 'true'],
    ['12', 'false'],
  ]);
});

test('two formations muster, march and vote; the result stays to be read', () => {
  const { body, press, phone, world, city, refresh, send } = siege(400);
  // Takes the key from the card as drawn, so the same helper first calls the offensive and then,
  // once the key holds its id, joins it.
  const commit = () => press('cwSend', /data-act="cwSend" data-id="([^"]*)"/.exec(body('twCity'))![1]);
  press('cwSize', 200);
  commit();
  refresh();
  expect(body('twCity')).toContain('A second attacking formation is needed');
  commit();
  refresh();
  expect(send.mock.calls.map(([{ type }]) => type)).toEqual(['cityCall', 'cityJoin']);
  // Steps one second at a time to stop at the start of the fight, with a bound so that a failed
  // march cannot loop forever.
  for (let t = 0; t < 80 && phone.v.cities.wars[0]?.phase !== 'fight'; t++) refresh(1);
  const { id } = phone.v.cities.wars[0]!;
  expect(phone.returnScroll).toBe(0);
  press('cwVote', `${id}/0/1`);
  press('cwReserve', `${id}/0/1`);
  refresh();
  expect(body('twCity')).toMatch(/Ana · Blockade \+30%/);
  refresh(40);
  expect(world.tiles[city]!.owner).toBe('ana');
  // The closed offensive has left the list of wars, but its log entry keeps the id read before.
  press('cwPast', id);
  expect(body('twCity')).toContain('Your victory');
});
