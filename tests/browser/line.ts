/** A bad line: stands between browser and game, and does what trains, tunnels and cafés do. */
import { once } from 'node:events';
import { createServer, request } from 'node:http';
import type { AddressInfo } from 'node:net';

/** It works, breaks at once, never answers, loses the answer of what did arrive, or brings a stranger's page. */
export type Weather = 'open' | 'cut' | 'hang' | 'swallow' | 'portal';

export interface Line {
  url: string;
  /** From now on, for requests whose address passes `only`; without it for all. */
  be(state: Weather, only?: (path: string) => boolean): void;
  close(): Promise<void>;
}

/** Browsers send again by themselves what was lost on a connection that had worked before. */
const ONCE = { connection: 'close' };
const WELCOME = '<!doctype html><meta charset="utf-8"><title>Café</title><h1>Welcome</h1>';

/** A line to the game at this address. */
export async function lineTo(game: string): Promise<Line> {
  let weather: Weather = 'open';
  let concerns = (_path: string) => true;
  const server = createServer((asked, reply) => {
    const now = concerns(asked.url!) ? weather : 'open';
    if (now === 'hang') return;
    if (now === 'cut') return void reply.destroy();
    if (now === 'portal') return void reply.writeHead(200, { 'content-type': 'text/html', ...ONCE }).end(WELCOME);
    const { url: path, method, headers } = asked;
    const passed = request(game, { path, method, headers }, (answer) => {
      if (now === 'swallow') answer.resume().on('end', () => reply.destroy());
      else answer.pipe(reply.writeHead(answer.statusCode!, { ...answer.headers, ...ONCE }));
    });
    passed.on('error', () => reply.destroy());
    asked.pipe(passed);
  });
  await once(server.listen(0, '127.0.0.1'), 'listening');
  return {
    url: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    be(state, only = () => true) {
      weather = state;
      concerns = only;
    },
    async close() {
      server.closeAllConnections();
      await once(server.close(), 'close');
    },
  };
}
