/** The game's server in a process of its own, and how its pages ask it. */
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { type Agent, request } from 'node:http';
import { brotliDecompressSync } from 'node:zlib';
import { buildHost } from '../build.mjs';
import { ROOT } from '../install.mjs';

/**
 * Whoever receives this owns the process and has to end it.
 */
export interface RunningHost {
  host: ChildProcess;
  port: number;
  url: string;
}

/** Starts the game's server as players have it. */
export const startHost = (data: string): Promise<RunningHost> => launch(data, {});

/** Starts a small one for tests; `settings` are its own, such as `CLOCK`. */
export const startTestHost = (data: string, settings: Record<string, string> = {}): Promise<RunningHost> =>
  launch(data, { THREADS: '1', LOG_LEVEL: 'silent', ...settings });

/**
 * Port 0 lets the system pick a free one, so the real number has to be read from what the host
 * prints. The given settings come last and win over the defaults and the inherited environment.
 */
async function launch(data: string, settings: Record<string, string>): Promise<RunningHost> {
  const host = spawn(process.execPath, [buildHost()], {
    cwd: ROOT,
    stdio: ['ignore', 'pipe', 'inherit'],
    env: { ...process.env, PORT: '0', HOST: '127.0.0.1', DATA_DIR: data, ...settings },
  });
  // Whichever comes first: output such as localhost:41873 yields 41873, while an early exit yields
  // an exit code, which does not match and leads to the error below.
  const [line] = await Promise.race([once(host.stdout, 'data'), once(host, 'exit')]);
  const port = Number(/localhost:(\d+)/.exec(String(line))?.[1]);
  if (!port) throw new Error('The host did not start.');
  return { host, port, url: `http://localhost:${port}` };
}

interface Sent {
  port: number;
  agent: Agent;
  cookie: string;
  path: string;
  body?: object;
  /** Keys of the parts that the page still has. */
  held: object;
}

export interface Answer {
  status: number;
  /** As it came over the line, compressed. */
  bytes: number;
  /**
   * Unpacks on each call, so that callers who need only status or size do not pay for it.
   */
  text(): string;
}

/**
 * The short names become the headers that send writes, such as x-varrow-map.
 */
export const heldBy = ({ battlesKey, mapKey, citiesKey }: Record<string, string>) => ({
  battles: battlesKey,
  map: mapKey,
  cities: citiesKey,
});

/**
 * Resolves with any status, so callers must check it; a failed connection rejects. A body makes it
 * a POST with an origin, and without one it is a GET.
 */
export function send({ port, agent, cookie, path, body, held }: Sent): Promise<Answer> {
  return new Promise((resolve, reject) => {
    const headers = {
      cookie,
      'accept-encoding': 'br',
      ...(body && { 'content-type': 'application/json', origin: `http://127.0.0.1:${port}` }),
      ...Object.fromEntries(Object.entries(held).map(([name, key]) => [`x-varrow-${name}`, key])),
    };
    const method = body ? 'POST' : 'GET';
    const sent = request({ host: '127.0.0.1', port, agent, headers, path, method }, (answer) => {
      const parts: Buffer[] = [];
      answer.on('data', (part: Buffer) => parts.push(part));
      answer.on('end', () => {
        const whole = Buffer.concat(parts);
        const packed = answer.headers['content-encoding'] === 'br';
        resolve({
          status: answer.statusCode!,
          bytes: whole.length,
          text: () => String(packed ? brotliDecompressSync(whole) : whole),
        });
      });
    });
    sent.on('error', reject);
    sent.end(body && JSON.stringify(body));
  });
}
