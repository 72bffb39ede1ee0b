import { brotliCompressSync, brotliDecompressSync, constants } from 'node:zlib';

/** A world is written every second; a seventh of its size costs the disk, and the sockets beside it, that much less. */
export const pack = (world: string): Uint8Array =>
  brotliCompressSync(world, { params: { [constants.BROTLI_PARAM_QUALITY]: 1 } });

export const unpack = (copy: Uint8Array): string => brotliDecompressSync(copy).toString();
