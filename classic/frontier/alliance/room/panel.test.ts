/*
 * Plays the room's phone panel against a real world and checks what happens to drafts, read
 * orders, markers and removals. `room` wires the phone's `send` to `act`, so an order changes the
 * world at once unless the link is lost. The phone learns of a change only at the next `refresh`,
 * which steps the world, moves the clock, renews the snapshot and hands it to `receive`, in that
 * order. Each test therefore presses, refreshes and then looks.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { act } from '../../engine/act.ts';
import type { Order } from '../../engine/commands.ts';
import { join } from '../../engine/world-creation.ts';
import { tick } from '../../engine/world-step.ts';
import { testPhone } from '../../phone/shell/fixture.ts';
import { receive } from './panel.ts';

/** Ana and Ben share an alliance. What Ana's phone sends reaches the world, unless `lost`. */
function room() {
  // Only `performance` is faked, because the panel measures its waits with `performance.now()`.
  vi.useFakeTimers({ toFake: ['performance'] });
  const seat = testPhone();
  const { world, phone, send } = seat;
  join(world, 'ben', 'Ben', '#d63b2f');
  act(world, 'ana', { type: 'create', name: 'Gulls' });
  act(world, 'ben', { type: 'join', id: world.alliances[0]!.id });
  const link = { lost: false };
  // A lost order still returns true, so the phone sees a normal send while the world stays as it
  // was.
  send.mockImplementation((order: Order) => link.lost || act(world, 'ana', order));
  const refresh = (seconds = 0) => {
    tick(world, seconds);
    vi.advanceTimersByTime(1000 * seconds);
    seat.refresh();
    receive(phone);
  };
  refresh();
  const write = (text: string) => {
    phone.chosen.room.draft = text;
    seat.press('crSend');
  };
  return { ...seat, link, refresh, write };
}

afterEach(() => void vi.useRealTimers());

test('a refused post stays in the field and may be sent again; an accepted one leaves it, however late', () => {
  const { world, phone, press, body, send, link, refresh, write } = room();
  press('crOpen');
  refresh();
  link.lost = true;
  write('Hello');
  refresh(1);
  expect(body('twRoom')).toContain('Sending…');
  refresh(3);
  expect(phone.chosen.room.draft).toBe('Hello');
  expect(body('twRoom')).not.toContain('Sending…');
  // This needs the post to be the last order sent; a read order in the four seconds before would
  // take its place.
  const late = send.mock.lastCall![0];
  link.lost = false;
  act(world, 'ana', late);
  refresh();
  expect(phone.chosen.room.draft).toBe('');
  refresh(5);
  write('Hello <b>');
  refresh(1);
  expect(phone.chosen.room.draft).toBe('');
  expect(body('twRoom')).toMatch(/<p>Hello b<\/p>/);
});

test('messages come while the room is open: asked for until they are there, and again in time', () => {
  const { phone, press, send, refresh, link } = room();
  const reads = () => send.mock.calls.filter(([{ type }]) => type === 'roomRead').length;
  link.lost = true;
  press('crOpen');
  refresh(1);
  // The first order left with the press. After 1 s it is younger than 2200 ms, after 3 s it is
  // older, so only then a second one follows.
  expect(reads()).toBe(1);
  refresh(2);
  expect(reads()).toBe(2);
  link.lost = false;
  refresh(3);
  refresh();
  const before = reads();
  refresh(20);
  expect(reads()).toBe(before);
  // The last order is now 20 + 21 = 41 s old, past the 40 s after which an open room is asked for
  // again.
  refresh(21);
  expect(reads()).toBe(before + 1);
  phone.dialog = '';
  refresh();
  expect(send).toHaveBeenLastCalledWith(expect.objectContaining({ type: 'roomRead', open: false }));
  const closed = reads();
  refresh(60);
  refresh(60);
  expect(reads()).toBe(closed);
});

test('a marker shows to the alliance; whoever leaves it finds the room closed', () => {
  const { world, phone, press, body, refresh } = room();
  const [sector] = phone.m.targets;
  press('crAtlas', sector);
  press('crMark', 'advance');
  refresh(3);
  expect(phone.m.room!.markers).toMatchObject([{ tile: sector, kind: 'advance' }]);
  expect(body('twMarkers')).toMatch(/data-id="advance"[^>]* disabled/);
  phone.chosen.room.draft = 'secret';
  // Leaving changes the scope, which clears the draft, and takes the room out of the snapshot,
  // which closes the dialog.
  act(world, 'ana', { type: 'leave' });
  refresh();
  expect(phone.dialog).toBe('');
  expect(phone.chosen.room.draft).toBe('');
});

test('a message is removed at the second press', () => {
  const { world, press, phone, refresh, write } = room();
  press('crOpen');
  write('Oops');
  refresh(3);
  const { id } = phone.m.room!.rows![0]!;
  press('crMenu', id);
  press('crAction', `remove/${id}`);
  // The first press only arms the button, so the post must still be there.
  expect(world.rooms[0]!.posts).toHaveLength(1);
  press('crAction', `remove/${id}`);
  expect(world.rooms[0]!.posts).toHaveLength(0);
});
