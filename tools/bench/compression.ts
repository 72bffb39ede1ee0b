import { constants, createDeflateRaw } from 'node:zlib';
import { COMPRESSION } from '../../host/server.ts';

/** Sizes of messages as one connection sends them: each one is compressed with what went before. */
export async function packedSizes(messages: string[]): Promise<number[]> {
  const stream = createDeflateRaw(COMPRESSION);
  const sizes: number[] = [];
  for (const message of messages) {
    let size = 0;
    const count = (data: Buffer) => (size += data.length);
    stream.on('data', count);
    stream.write(message);
    await new Promise<void>((resolve) => stream.flush(constants.Z_SYNC_FLUSH, resolve));
    stream.off('data', count);
    sizes.push(size);
  }
  return sizes;
}
