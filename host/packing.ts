import { brotliCompressSync, brotliDecompressSync, constants } from 'node:zlib';

/** Kept from one copy to the next: to allocate a megabyte takes longer than to fill it. */
let room = Buffer.allocUnsafe(2 ** 21);

/** A world is written every second; a seventh of its size costs the disk, and the sockets beside it, that much less. */
export function pack(world: string): Uint8Array {
  // No sign of a text takes more than three bytes.
  if (room.length < 3 * world.length) room = Buffer.allocUnsafe(4 * world.length);
  const length = room.write(world);
  const params = { [constants.BROTLI_PARAM_QUALITY]: 1, [constants.BROTLI_PARAM_SIZE_HINT]: length };
  return brotliCompressSync(room.subarray(0, length), { params });
}

export const unpack = (copy: Uint8Array): string => brotliDecompressSync(copy).toString();
