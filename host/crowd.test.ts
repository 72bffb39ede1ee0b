/*
 * Checks the limit per address, first through a server's events with made-up lines, then on places
 * itself. Both allow two, so a third arrival shows who gives way.
 */
import { EventEmitter } from 'node:events';
import type { Server } from 'node:http';
import { expect, it, vi } from 'vitest';
import { keepRoom, noteRefused, places } from './crowd.ts';

it('leaves room for others however many connections one address opens', () => {
  const server = new EventEmitter();
  const log = { warn: vi.fn() };
  keepRoom(server as Server, 2, noteRefused(log));
  const call = (remoteAddress: string, asks = true) => {
    const line = Object.assign(new EventEmitter(), { remoteAddress, destroy: vi.fn() });
    server.emit('connection', line);
    // A request makes the line keep its place; without one it can still give way to a newcomer.
    if (asks) server.emit('request', { socket: line });
    return line;
  };
  const isIn = ({ destroy }: ReturnType<typeof call>) => !destroy.mock.calls.length;
  // One household has all addresses that begin alike.
  const crowd = ['2001:db8::1', '2001:db8::2', '2001:db8::3'].map((address) => call(address));
  expect(crowd.map(isIn)).toEqual([true, true, false]);
  expect(isIn(call('2001:db8:0:1::1'))).toBe(true);
  // destroy is a mock and ends nothing, so only this event frees the place.
  crowd[0]!.emit('close');
  const idle = call('2001:db8::4', false);
  expect(isIn(idle)).toBe(true);
  // It has asked nothing, so the next one gets its place.
  expect([isIn(call('2001:db8::5')), isIn(idle), isIn(call('2001:db8::6'))]).toEqual([true, false, false]);
  // ::3 and ::6 were both refused, but one note an hour is the most; idle gave way without any.
  expect(log.warn.mock.calls).toEqual([[{ address: '2001:db8:0:0', limit: 'connections' }, expect.any(String)]]);
});

it('lets the oldest go that has not begun to play when one more comes from its address', () => {
  const enter = places(2);
  const gone: string[] = [];
  const come = (name: string) => enter('2.2.2.2', () => gone.push(name));
  const player = come('player')!;
  player.keep();
  const idle = come('idle')!;
  const next = come('next')!;
  expect(gone).toEqual(['idle']);
  // Its line ends a moment later, and takes nobody else's place along.
  idle.leave();
  next.keep();
  // player and next both keep their places; had idle's late leave freed one, this call would get
  // in.
  expect(come('late')).toBeNull();
  next.leave();
  expect([come('later') !== null, gone]).toEqual([true, ['idle']]);
});
