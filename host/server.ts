/** The game's web server: pages, pictures, the phones' link and a health check. */
import helmet from '@fastify/helmet';
import websocket from '@fastify/websocket';
import fastify, { LogController, type FastifyInstance, type FastifyReply } from 'fastify';
import { closeSync, openSync, statfsSync } from 'node:fs';
import { startKeeper } from './campaigns/keeper.ts';
import { signIn } from './campaigns/sign-in.ts';
import { serveSocket } from './campaigns/socket.ts';
import { keepRoom, noteRefused } from './crowd.ts';
import { serveFiles } from './files.ts';
import { openFront } from './front/front.ts';
import type { Settings } from './settings.ts';
import { openStore, type Store } from './store/store.ts';

/** Longest message of a page, bytes; a message to the alliance is the longest order. */
const LONGEST = 16_384;
/** A frame repeats much of those before it, so it shrinks to a tenth. */
export const COMPRESSION = { level: 6 };
/** Longest time for the last saves, ms. */
const STOPPING = 30_000;
/** Whoever takes in nothing of an answer for this long is gone, ms. */
const STALLED = 120_000;
/** A school shares one address, and each of its browsers holds six connections. */
const CONNECTIONS = 1000;
/** Whoever was told to go and stays on the line is cut off, ms: until then the server reads what they send. */
const FAREWELL = { closeTimeout: 4000 };
/** With fewer files left to open than this, the health check warns. */
const SPARE_FILES = 50;
/** And with less room on the disk, bytes: while nobody plays, the worlds would find out a minute later. */
const SPARE_ROOM = 2 ** 20;
/** It looks for them, and through everything stored, this often at most, ms. */
const LOOK = 1000;

const nowhere = (reply: FastifyReply) => reply.code(404).send({ error: 'Cette adresse ne mène à rien.' });

export async function startServer(settings: Settings): Promise<FastifyInstance> {
  const app = fastify({
    logger: {
      level: settings.log,
      timestamp: () => `,"time":"${new Date().toISOString()}"`,
      // By a way of its own it would wait forever for a reader who has left, or for room on a full disk.
      stream: process.stdout,
    },
    logController: new LogController({ disableRequestLogging: true }),
    // The proxy's own entry is the last; everything before it was written by the client.
    trustProxy: settings.proxy && ((_address, hop) => hop === 0),
    forceCloseConnections: true,
    // A request that does not end is given up.
    requestTimeout: 15_000,
    connectionTimeout: STALLED,
    // A phone whose line died tries every idle connection before it opens a new one. A proxy keeps its own for longer.
    keepAliveTimeout: settings.proxy ? 130_000 : 7000,
    frameworkErrors: (_error, _request, reply) => nowhere(reply),
    http: { headersTimeout: 10_000, connectionsCheckingInterval: 5000 },
    pluginTimeout: STOPPING,
  });
  // Through a proxy everybody comes from one address, and it counts by itself.
  if (!settings.proxy) keepRoom(app.server, CONNECTIONS, noteRefused(app.log));
  // Nobody outside of the start page's requests has anything to say, so it is not read.
  app.removeAllContentTypeParsers();
  app.addContentTypeParser('*', (_request, _body, done) => done(null));
  app.setNotFoundHandler((_request, reply) => nowhere(reply));
  const store = openStore(settings.data, app.log);
  const keeper = startKeeper(store, settings.threads, app.log);
  app.addHook('onClose', () => store.close());
  app.addHook('preClose', () => keeper.stop());

  await app.register(helmet, {
    contentSecurityPolicy: {
      useDefaults: false,
      directives: {
        defaultSrc: ["'self'"],
        // Meters and emblems carry their measures in style attributes.
        styleSrcAttr: ["'unsafe-inline'"],
        imgSrc: ["'self'", 'data:', 'blob:'],
        objectSrc: ["'none'"],
        baseUri: ["'self'"],
        formAction: ["'self'"],
        frameAncestors: ["'self'"],
      },
    },
    // Phones in the same house open the game without a certificate.
    strictTransportSecurity: false,
    crossOriginOpenerPolicy: false,
    originAgentCluster: false,
  });
  await app.register(websocket, {
    options: {
      maxPayload: LONGEST,
      ...FAREWELL,
      // Each job waits for the event loop, so few at a time would make the frames of many phones queue.
      perMessageDeflate: { threshold: 1024, concurrencyLimit: 100, zlibDeflateOptions: COMPRESSION },
    },
    errorHandler: (error, socket, request) => {
      request.log.debug({ error: error.message }, 'connection broken');
      socket.terminate();
    },
  });
  serveSocket(app, keeper, signIn(store, app.log));

  const front = openFront(app, store, keeper, settings);

  const findTrouble = lately(() => ({
    faulty: countFaulty(store, front),
    crowded: isCrowded(),
    full: isFull(settings.data),
  }));
  app.get('/healthz', (_request, reply) => {
    const health = { ...keeper.state(), worlds: front.health(), ...findTrouble() };
    const { saveError, stopped } = health.worlds;
    const { stuck, faulty, crowded, full } = health;
    const broken = health.saveError || saveError || stopped || stuck > 0 || faulty === null || crowded || full;
    reply.code(broken ? 503 : 200);
    return { status: broken ? 'broken' : faulty ? 'troubled' : 'ok', ...health };
  });
  serveFiles(app, settings);

  // After a restart everybody comes back at once.
  await app.listen({ port: settings.port, host: settings.host, backlog: 4096 });
  return app;
}

/** What was found a moment ago serves again: anybody may ask how the server is, as often as they like. */
function lately<T>(look: () => T): () => T {
  let found: T;
  let looked = -Infinity;
  return () => {
    if (performance.now() - looked < LOOK) return found;
    looked = performance.now();
    return (found = look());
  };
}

/** Hardly any file or connection can be opened any more, and soon nobody gets in. */
function isCrowded(): boolean {
  const opened: number[] = [];
  try {
    while (opened.length < SPARE_FILES) opened.push(openSync(process.execPath, 'r'));
    return false;
  } catch {
    return true;
  } finally {
    for (const file of opened) closeSync(file);
  }
}

/** Nothing more can be stored. Some file systems have no size, or don't tell. */
function isFull(folder: string): boolean {
  try {
    const { blocks, bavail, bsize } = statfsSync(folder);
    return blocks > 0 && bavail * bsize < SPARE_ROOM;
  } catch {
    return false;
  }
}

/** Campaigns and cities that fell or do not load; null when the store cannot be read. */
function countFaulty(...shelves: Pick<Store, 'faulty'>[]): number | null {
  try {
    return shelves.reduce((sum, shelf) => sum + shelf.faulty(), 0);
  } catch {
    return null;
  }
}
