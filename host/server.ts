/** The game's web server: pages, pictures, the phones' link and a health check. */
import helmet from '@fastify/helmet';
import files from '@fastify/static';
import websocket from '@fastify/websocket';
import fastify, { LogController, type FastifyInstance } from 'fastify';
import { existsSync } from 'node:fs';
import { join } from 'node:path';
import { startKeeper } from './campaigns/keeper.ts';
import { signIn } from './campaigns/sign-in.ts';
import { serveSocket } from './campaigns/socket.ts';
import { openFront } from './front/front.ts';
import { PAGES, PICTURES, type Settings } from './settings.ts';
import { openStore, type Store } from './store/store.ts';

/** Longest message of a page, bytes; a message to the alliance is the longest order. */
const LONGEST = 16_384;
/** A frame repeats much of those before it, so it shrinks to a tenth. */
export const COMPRESSION = { level: 6 };
/** Longest time for the last saves, ms. */
const STOPPING = 30_000;

export async function startServer(settings: Settings): Promise<FastifyInstance> {
  const app = fastify({
    logger: { level: settings.log },
    logController: new LogController({ disableRequestLogging: true }),
    // The proxy's own entry is the last; everything before it was written by the client.
    trustProxy: settings.proxy && ((_address, hop) => hop === 0),
    forceCloseConnections: true,
    // A request that does not end is given up.
    requestTimeout: 15_000,
    // A phone whose line died tries every idle connection before it opens a new one. A proxy keeps its own for longer.
    keepAliveTimeout: settings.proxy ? 130_000 : 7000,
    http: { headersTimeout: 10_000, connectionsCheckingInterval: 5000 },
    pluginTimeout: STOPPING,
  });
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

  app.get('/healthz', (_request, reply) => {
    const health = { ...keeper.state(), worlds: front.health(), faulty: countFaulty(store, front) };
    const broken = health.saveError || health.worlds.saveError || health.stuck > 0 || health.faulty === null;
    reply.code(broken ? 503 : 200);
    return { status: broken ? 'broken' : health.faulty ? 'troubled' : 'ok', ...health };
  });
  await serveFiles(app);
  if (settings.androidVersion)
    app.get('/android.apk', (_request, reply) => reply.sendFile('android.apk', settings.data));

  // After a restart everybody comes back at once.
  await app.listen({ port: settings.port, host: settings.host, backlog: 4096 });
  return app;
}

/** Campaigns and cities that fell or do not load; null when the store cannot be read. */
function countFaulty(...shelves: Pick<Store, 'faulty'>[]): number | null {
  try {
    return shelves.reduce((sum, shelf) => sum + shelf.faulty(), 0);
  } catch {
    return null;
  }
}

async function serveFiles(app: FastifyInstance): Promise<void> {
  // Pictures, sounds and fonts are compressed by nature; only text has a second, compressed file beside it.
  app.addHook('onRequest', async ({ url, headers }) => {
    if (/\.(webp|png|wav|woff2)(\?|$)/.test(url)) delete headers['accept-encoding'];
  });
  await app.register(files, {
    root: [PAGES, PICTURES].filter((folder) => existsSync(folder)),
    preCompressed: true,
    redirect: true,
    cacheControl: false,
    setHeaders(reply, path) {
      // Built files carry their content's mark in their name; everything else is asked for again.
      const built = path.startsWith(join(PAGES, 'built'));
      reply.setHeader('cache-control', built ? 'public, max-age=31536000, immutable' : 'no-cache');
      reply.setHeader('vary', 'accept-encoding');
    },
  });
}
