import { EventEmitter } from 'node:events';
import { expect, it, vi } from 'vitest';
import { keepRoom } from './crowd.ts';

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
