import { brotliCompressSync, brotliDecompressSync, constants } from 'node:zlib';
import { rulesMark } from './rules-mark.ts';

/**
 * A world is written every second; a seventh of its size costs the disk, and the sockets beside it, that much less. Its
 * text is never made in one piece: to find room for a megabyte takes longer than to write it.
 */
export function packRecord(record: object): Uint8Array {
  let length = 0;
  for (const piece of pieces(record)) length = write(piece, length);
  return compress(length);
}

export const pack = (text: string): Uint8Array => compress(write(text, 0));

/** How a stored text ends, in the place of its last brace: with the version of the rules that wrote it. */
const ending = (rules: string): string => `,"rules":"${rules}"}`;

/** The text of a world. One that another version of the rules has stored says so, for they check it with more patience. */
export function unpack(copy: Uint8Array): string {
  const text = brotliDecompressSync(copy).toString();
  const present = ending(rulesMark());
  const end = text.slice(-present.length);
  // The first versions left no mark.
  const record = text.slice(0, /^,"rules":"\w+"}$/.test(end) ? -end.length : -1);
  return end === present ? `${record}}` : `${record},"older":true}`;
}

/** A record as it would be after it was stored and loaded. */
export const loaded = <T extends object>(record: T): T =>
  Object.fromEntries(
    Object.entries(record)
      .filter(([, value]) => value !== undefined)
      .map(([key, value]) => [key, JSON.parse(JSON.stringify(value))]),
  ) as T;

/** Lists with more entries than this have small ones. */
const LONG = 64;

/** JSON text of a record, piece by piece. */
function* pieces(record: object): Generator<string> {
  let before = '{';
  for (const [key, value] of Object.entries(record)) {
    if (value === undefined) continue;
    yield `${before}${JSON.stringify(key)}:`;
    before = ',';
    if (Array.isArray(value) && value.length) yield* listPieces(value);
    else yield JSON.stringify(value);
  }
  yield before === '{' ? '{}' : '}';
}

function* listPieces(list: unknown[]): Generator<string> {
  const step = list.length > LONG ? LONG : 1;
  for (let i = 0; i < list.length; i += step)
    yield (i ? ',' : '[') + JSON.stringify(list.slice(i, i + step)).slice(1, -1);
  yield ']';
}

/** Kept from one copy to the next. */
let room = Buffer.allocUnsafe(2 ** 21);

/** Answers where the text ends. */
function write(text: string, at: number): number {
  // No sign of a text takes more than three bytes.
  const needed = at + 3 * text.length;
  if (room.length < needed) {
    const larger = Buffer.allocUnsafe(2 * needed);
    room.copy(larger, 0, 0, at);
    room = larger;
  }
  return at + room.write(text, at);
}

function compress(length: number): Uint8Array {
  const end = write(ending(rulesMark()), length - 1);
  const params = { [constants.BROTLI_PARAM_QUALITY]: 1, [constants.BROTLI_PARAM_SIZE_HINT]: end };
  return brotliCompressSync(room.subarray(0, end), { params });
}
