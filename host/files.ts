/**
 * What browsers load: the built pages, pictures and sounds. All of it, some 25 MB, is read once at the start. So no reply
 * holds a file open, however slowly it is read, and a page's parts stay of one version while the next one is built.
 */
import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify';
import { createHash } from 'node:crypto';
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { extname, join } from 'node:path';
import { acceptedEncoding, type Encoding } from './front/compressed.ts';
import { PAGES, PICTURES, type Settings } from './settings.ts';

interface File {
  type: string;
  /** Changes with the content. */
  tag: string;
  plain: Buffer;
  /** The build compresses once what would be compressed for every player. */
  packed: Partial<Record<Encoding, Buffer>>;
}

/** Folders stand under their address with a slash at its end. */
type Shelf = Map<string, File>;

const TYPES: Record<string, string> = {
  '.apk': 'application/vnd.android.package-archive',
  '.css': 'text/css; charset=utf-8',
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.png': 'image/png',
  '.svg': 'image/svg+xml',
  '.wav': 'audio/wav',
  '.webmanifest': 'application/manifest+json',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
};
const PACKED: Record<Encoding, string> = { br: '.br', gzip: '.gz' };
const INDEX = 'index.html';

function add(shelf: Shelf, folder: string, path: string): void {
  const type = TYPES[extname(path)];
  const full = join(folder, path);
  if (!type || !existsSync(full)) return;
  const plain = readFileSync(full);
  const packed: File['packed'] = {};
  for (const [encoding, ending] of Object.entries(PACKED) as [Encoding, string][])
    if (existsSync(full + ending)) packed[encoding] = readFileSync(full + ending);
  // One mark for all encodings of a text; what has only one can also be fetched in parts.
  const tag = `${packed.br ? 'W/' : ''}"${createHash('sha1').update(plain).digest('base64url')}"`;
  const address = path.replaceAll('\\', '/');
  const file = { type, tag, plain, packed };
  shelf.set(address, file);
  if (address === INDEX || address.endsWith(`/${INDEX}`)) shelf.set(address.slice(0, -INDEX.length), file);
}

export function serveFiles(app: FastifyInstance, { androidVersion, data }: Settings): void {
  const shelf: Shelf = new Map();
  for (const folder of [PICTURES, PAGES].filter((path) => existsSync(path)))
    for (const path of readdirSync(folder, { recursive: true }) as string[]) add(shelf, folder, path);
  if (androidVersion) add(shelf, data, 'android.apk');

  app.get<{ Params: { '*': string } }>('/*', (request, reply) => {
    const path = request.params['*'];
    const file = shelf.get(path);
    if (file) return send(request, reply, path, file);
    if (!shelf.has(`${path}/`)) return reply.callNotFound();
    const [, query] = request.url.split(/(?=\?)/);
    return reply.redirect(`/${path}/${query ?? ''}`, 301);
  });
}

function send({ headers, url }: FastifyRequest, reply: FastifyReply, path: string, file: File): FastifyReply {
  // Built files carry their content's mark in their name, pictures in their query; everything else is asked for again.
  const lasts = path.startsWith('built/') || (!file.packed.br && url.includes('?v='));
  reply
    .type(file.type)
    .header('cache-control', lasts ? 'public, max-age=31536000, immutable' : 'no-cache')
    .header('etag', file.tag);
  if (headers['if-none-match']?.includes(file.tag)) return reply.code(304).send();

  if (!file.packed.br) return sendPart(headers, reply, file);
  reply.header('vary', 'accept-encoding');
  const encoding = acceptedEncoding(headers);
  const packed = encoding && file.packed[encoding];
  return packed ? reply.header('content-encoding', encoding).send(packed) : reply.send(file.plain);
}

/** A download that broke off goes on where it was. */
function sendPart(headers: FastifyRequest['headers'], reply: FastifyReply, { plain, tag }: File): FastifyReply {
  reply.header('accept-ranges', 'bytes');
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(headers.range ?? '') ?? [];
  const part = plain.subarray(Number(from), to ? Number(to) + 1 : undefined);
  if (!from || !part.length || (headers['if-range'] ?? tag) !== tag) return reply.send(plain);
  return reply
    .code(206)
    .header('content-range', `bytes ${from}-${Number(from) + part.length - 1}/${plain.length}`)
    .send(part);
}
