/** Nobody takes all the room: so many connections of one address may be open at once. */
import type { IncomingMessage, Server } from 'node:http';
import type { Duplex } from 'node:stream';
import { household, isLocal } from './address.ts';

/** A place that somebody has. */
interface Place {
  /** From now on nobody is let in instead. */
  keep(): void;
  leave(): void;
}

/**
 * Answers a place, or null when the address has them all. Of those who could make room and keep nothing yet, the one that
 * came first does so for a newcomer.
 */
export function places(most: number): (ip: string, makeRoom?: () => void) => Place | null {
  const taken = new Map<string, Set<{ makeRoom?: () => void }>>();
  return (ip, makeRoom) => {
    // A proxy on this machine that does not say who comes speaks for everybody.
    if (isLocal(ip)) return { keep() {}, leave() {} };
    const address = household(ip);
    const inside = taken.get(address) ?? new Set();
    if (inside.size >= most) {
      const first = [...inside].find((other) => other.makeRoom);
      if (!first) return null;
      inside.delete(first);
      first.makeRoom!();
    }
    const guest = { makeRoom };
    taken.set(address, inside.add(guest));
    return {
      keep: () => void (guest.makeRoom = undefined),
      leave() {
        if (inside.delete(guest) && !inside.size) taken.delete(address);
      },
    };
  };
}

/** Hangs up on whoever opens one connection too many; one that has asked nothing yet gives way to the next. */
export function keepRoom(server: Server, most: number): void {
  const enter = places(most);
  const taken = new WeakMap<Duplex, Place>();
  const keep = ({ socket }: IncomingMessage) => taken.get(socket)?.keep();
  server.on('request', keep);
  server.on('upgrade', keep);
  server.on('connection', (line) => {
    const place = enter(line.remoteAddress ?? '', () => line.destroy());
    if (!place) return void line.destroy();
    taken.set(line, place);
    line.once('close', place.leave);
  });
}
