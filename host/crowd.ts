/** Nobody takes all the room: so many connections of one address may be open at once. */
import { household, isLocal } from './address.ts';

/** Answers how to leave again, or null when the address has all its places. */
export function places(most: number): (ip: string) => (() => void) | null {
  const taken = new Map<string, number>();
  return (ip) => {
    // A proxy on this machine that does not say who comes speaks for everybody.
    if (isLocal(ip)) return () => {};
    const address = household(ip);
    const inside = taken.get(address) ?? 0;
    if (inside >= most) return null;
    taken.set(address, inside + 1);
    return () => {
      const left = taken.get(address)! - 1;
      if (left) taken.set(address, left);
      else taken.delete(address);
    };
  };
}

interface Line {
  remoteAddress?: string;
  destroy(): unknown;
  once(event: 'close', listener: () => void): unknown;
}

/** Hangs up on whoever opens one connection too many. */
export function keepRoom(server: { on(event: 'connection', listener: (line: Line) => void): unknown }, most: number) {
  const enter = places(most);
  server.on('connection', (line) => {
    const leave = enter(line.remoteAddress ?? '');
    if (leave) line.once('close', leave);
    else line.destroy();
  });
}
