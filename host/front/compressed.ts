import type { FastifyReply, FastifyRequest } from 'fastify';
import { promisify } from 'node:util';
import { brotliCompress, constants, gzip } from 'node:zlib';

/** Shorter answers fit into one packet as they are. */
const LEAST = 1024;
const toBrotli = promisify(brotliCompress);
const toGzip = promisify(gzip);

export type Encoding = 'br' | 'gzip';

/** The best one that the page can read. */
export function acceptedEncoding(headers: FastifyRequest['headers']): Encoding | undefined {
  const accepted = String(headers['accept-encoding'] ?? '');
  if (/\bbr\b/.test(accepted)) return 'br';
  return /\bgzip\b/.test(accepted) ? 'gzip' : undefined;
}

/** Answers finished JSON text, compressed beside the event loop as the page can read it. */
export async function sendText(request: FastifyRequest, reply: FastifyReply, text: string): Promise<FastifyReply> {
  reply.header('content-type', 'application/json; charset=utf-8').header('vary', 'accept-encoding');
  const encoding = text.length < LEAST ? undefined : acceptedEncoding(request.headers);
  if (!encoding) return reply.send(text);
  const packed =
    encoding === 'br'
      ? await toBrotli(text, { params: { [constants.BROTLI_PARAM_QUALITY]: 4 } })
      : await toGzip(text, { level: 5 });
  return reply.header('content-encoding', encoding).send(packed);
}
