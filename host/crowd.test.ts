import { EventEmitter } from 'node:events';
import { expect, it, vi } from 'vitest';
import { keepRoom, places } from './crowd.ts';

it('leaves room for others however many connections one address opens', () => {
  const server = new EventEmitter();
  keepRoom(server, 2);
  const call = (remoteAddress: string) => {
    const line = Object.assign(new EventEmitter(), { remoteAddress, destroy: vi.fn() });
    server.emit('connection', line);
    return line;
  };
  const isIn = ({ destroy }: ReturnType<typeof call>) => !destroy.mock.calls.length;
  // One household has all addresses that begin alike.
  const crowd = ['2001:db8::1', '2001:db8::2', '2001:db8::3'].map(call);
  expect(crowd.map(isIn)).toEqual([true, true, false]);
  expect(isIn(call('2001:db8:0:1::1'))).toBe(true);
  crowd[0]!.emit('close');
  expect(['2001:db8::4', '2001:db8::5'].map((address) => isIn(call(address)))).toEqual([true, false]);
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
  expect(come('late')).toBeNull();
  next.leave();
  expect([come('later') !== null, gone]).toEqual([true, ['idle']]);
});
