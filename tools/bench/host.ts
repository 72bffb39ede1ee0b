/** The game's server in a process of its own, and how its pages ask it. */
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { type Agent, request } from 'node:http';
import { brotliDecompressSync } from 'node:zlib';
import { ROOT } from '../install.mjs';

export async function startHost(data: string): Promise<{ host: ChildProcess; port: number }> {
  const host = spawn(process.execPath, ['--import', 'tsx', 'host/main.ts'], {
    cwd: ROOT,
    stdio: ['ignore', 'pipe', 'inherit'],
    env: { ...process.env, PORT: '0', HOST: '127.0.0.1', DATA_DIR: data },
  });
  const [line] = await once(host.stdout, 'data');
  return { host, port: Number(/localhost:(\d+)/.exec(String(line))![1]) };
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
  text(): string;
}

export const heldBy = ({ battlesKey, mapKey, citiesKey }: Record<string, string>) => ({
  battles: battlesKey,
  map: mapKey,
  cities: citiesKey,
});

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
