/**
 * Slow salted hashes of passwords and recovery codes. They are worked out beside the event loop, a few at a time, so that a
 * rush of sign-ins makes neither the game's answers nor the machine's memory suffer.
 */
import { randomBytes, scrypt, timingSafeEqual } from 'node:crypto';

/** 16 MB and some 0.15 s of one core each. Stored with every hash, so that it can grow later. */
const COST = { N: 2 ** 14, r: 8, p: 5 };
const SALT = 16;
const LENGTH = 32;
/** Half of the process's helper threads; the others compress answers. */
const AT_ONCE = 2;
/** Who would wait longer than some seconds is asked to come back. */
const MOST_WAITING = 60;

/** Too many people sign in at this moment. */
export class Rush extends Error {}

const waiting: (() => void)[] = [];
let running = 0;

async function inTurn<T>(work: () => Promise<T>): Promise<T> {
  if (running >= AT_ONCE) {
    if (waiting.length >= MOST_WAITING) throw new Rush();
    await new Promise<void>((resolve) => waiting.push(resolve));
  } else running++;
  try {
    return await work();
  } finally {
    const next = waiting.shift();
    if (next) next();
    else running--;
  }
}

function derive(text: string, salt: Buffer, length: number, cost: typeof COST): Promise<Buffer> {
  const options = { ...cost, maxmem: 256 * cost.N * cost.r };
  return inTurn(
    () =>
      new Promise((resolve, reject) =>
        scrypt(text.normalize('NFC'), salt, length, options, (error, key) => (error ? reject(error) : resolve(key))),
      ),
  );
}

/** The text to store: cost, salt and hash. */
export async function slowHash(text: string): Promise<string> {
  const salt = randomBytes(SALT);
  const hash = await derive(text, salt, LENGTH, COST);
  return [COST.N, COST.r, COST.p, salt.toString('base64'), hash.toString('base64')].join(':');
}

const NOBODY = [COST.N, COST.r, COST.p, 'AAAAAAAAAAAAAAAAAAAAAA==', Buffer.alloc(LENGTH).toString('base64')].join(':');

/** Without a stored hash the answer is no, after the same time: how long it takes tells nobody which names exist. */
export async function isHashOf(text: string, stored: string | null): Promise<boolean> {
  const [N, r, p, salt = '', hash = ''] = (stored ?? NOBODY).split(':');
  const expected = Buffer.from(hash, 'base64');
  const found = await derive(text, Buffer.from(salt, 'base64'), expected.length, {
    N: Number(N),
    r: Number(r),
    p: Number(p),
  });
  return timingSafeEqual(found, expected) && stored !== null;
}
