/**
 * Slow salted hashes of passwords and recovery codes. They are worked out beside the event loop, a few at a time, so that a
 * rush of sign-ins makes neither the game's answers nor the machine's memory suffer.
 */
import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';
import { neighbourhood } from '../address.ts';
import { TooMany } from './refusal.ts';

/** 16 MB and some 0.15 s of one core each. Stored with every hash, so that it can grow later. */
const COST = { N: 2 ** 14, r: 8, p: 5 };
const SALT = 16;
const LENGTH = 32;
/** Half of the process's helper threads; the others compress answers. */
const AT_ONCE = 2;
/** More are asked to come back. Of one address there can be fewer: three classes that sign in at the teacher's word. */
const MOST_WAITING = 200;
const MOST_OF_ONE = 100;

/** Too many people sign in at this moment. */
export class Rush extends TooMany {
  constructor() {
    super('Beaucoup de joueurs arrivent à la fois. Réessaie dans un instant.', 'sign-ins at once', 503);
  }
}

interface Turn {
  start(): void;
  giveUp(error: Rush): void;
}

/** Who waits, by address. The addresses take turns, so that nobody stands behind a crowd that comes from one. */
const waiting = new Map<string, Turn[]>();
let running = 0;

function queue(address: string): Promise<void> {
  const lines = [...waiting.values()];
  const line = waiting.get(address) ?? [];
  if (line.length >= MOST_OF_ONE) throw new Rush();
  if (lines.reduce((sum, { length }) => sum + length, 0) >= MOST_WAITING) {
    // A few crowds do not fill the house: the last of the longest line gives way.
    const longest = lines.reduce((most, other) => (other.length > most.length ? other : most));
    if (longest.length <= line.length + 1) throw new Rush();
    longest.pop()!.giveUp(new Rush());
  }
  waiting.set(address, line);
  return new Promise((start, giveUp) => line.push({ start, giveUp }));
}

function callNext(): void {
  const [next] = waiting;
  if (!next) {
    running--;
    return;
  }
  const [address, line] = next;
  waiting.delete(address);
  const { start } = line.shift()!;
  if (line.length) waiting.set(address, line);
  start();
}

async function inTurn<T>(address: string, work: () => Promise<T>): Promise<T> {
  if (running >= AT_ONCE) await queue(neighbourhood(address));
  else running++;
  try {
    return await work();
  } finally {
    callNext();
  }
}

function derive(address: string, text: string, salt: Buffer, length: number, cost: typeof COST): Promise<Buffer> {
  const options = { ...cost, maxmem: 256 * cost.N * cost.r };
  return inTurn(
    address,
    () =>
      new Promise((resolve, reject) =>
        scrypt(text.normalize('NFC'), salt, length, options, (error, key) => (error ? reject(error) : resolve(key))),
      ),
  );
}

/** The text to store: cost, salt and hash. The address is that of whoever asks. */
export async function slowHash(text: string, address: string): Promise<string> {
  const salt = randomBytes(SALT);
  const hash = await derive(address, text, salt, LENGTH, COST);
  return [COST.N, COST.r, COST.p, salt.toString('base64'), hash.toString('base64')].join(':');
}

const NOBODY = [COST.N, COST.r, COST.p, 'AAAAAAAAAAAAAAAAAAAAAA==', Buffer.alloc(LENGTH).toString('base64')].join(':');

/** Without a stored hash the answer is no, after the same time: how long it takes tells nobody which names exist. */
export async function isHashOf(text: string, stored: string | null, address: string): Promise<boolean> {
  const [N, r, p, salt = '', hash = ''] = (stored ?? NOBODY).split(':');
  const expected = Buffer.from(hash, 'base64');
  const found = await derive(address, text, Buffer.from(salt, 'base64'), expected.length, {
    N: Number(N),
    r: Number(r),
    p: Number(p),
  });
  return timingSafeEqual(found, expected) && stored !== null;
}
