/*
 * Times the polls of a few players against a real host on a freshly filled store, first almost
 * alone and then beside greedy accounts. All players run as endless loops at once and share three
 * variables: `times` gathers the polls, `greedy` lets the greedy loops go, and `over` ends them
 * all. The generator sets these in order: warm-up, quiet span, crowded span, end.
 */
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { Agent } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { type Figure, median } from './figure.ts';
import { fillStore } from './front.bench.ts';
import { heldBy, send, startHost } from './host.ts';

const HONEST = 8;
const POLL = 500;
/** Accounts that ask for everything each time, on two lines each, as often as they may. */
const GREEDY = 24;
const LINES = 2;
/** Whoever was refused tries again after this long, ms. */
const REFUSED = 200;
const SPAN = 20_000;
const WARM_UP = 5000;

/** What honest players feel of a few who spend all that the server permits. */
export async function* figures(): AsyncGenerator<Figure> {
  const data = mkdtempSync(join(tmpdir(), 'varrow-crowd-'));
  const { players } = fillStore(data);
  const { host, port } = await startHost(data);
  const agent = new Agent({ keepAlive: true });
  try {
    let times: number[] = [];
    let greedy = false;
    let over = false;
    const ask = (cookie: string, path: string, body?: object, held: object = {}) => {
      const question = { port, agent, cookie, path, body, held };
      // The server has closed a connection that rested too long: like a page, ask again.
      return send(question).catch(() => send(question));
    };

    const play = async ({ cookie }: (typeof players)[0]) => {
      let held = {};
      // Spreads the first polls over half a second, so they do not arrive together.
      await sleep(Math.random() * POLL);
      while (!over) {
        const start = performance.now();
        const { text } = await ask(cookie, '/api/state', undefined, held);
        times.push(performance.now() - start);
        held = heldBy(JSON.parse(text()));
        // Keeps the pace from start to start: after an answer in 120 ms it waits 380, after more
        // than 500 it asks at once.
        await sleep(Math.max(0, start + POLL - performance.now()));
      }
    };
    const spend = async ({ cookie, commander }: (typeof players)[0], line: number) => {
      const city = { player: commander, generation: 1, stream: 'a'.repeat(32), frame: 0 };
      while (!over) {
        const { status } = await (line ? ask(cookie, '/api/city', city) : ask(cookie, '/api/state'));
        if (status !== 200) await sleep(REFUSED);
        // Until the second span each line has asked once and rests here.
        while (!greedy && !over) await sleep(REFUSED);
      }
    };

    const everybody = [
      ...players.slice(0, HONEST).map(play),
      ...players
        .slice(HONEST, HONEST + GREEDY)
        .flatMap((player) => Array.from({ length: LINES }, (_, i) => spend(player, i))),
    ];
    await sleep(WARM_UP);
    // Drops what the warm-up measured. The loops read the variable at each push, so they go on
    // with the new array.
    times = [];
    await sleep(SPAN);
    const alone = median(times);
    times = [];
    greedy = true;
    await sleep(SPAN);
    const beside = median(times);
    over = true;
    // The loops must have ended before the host is killed, or their open requests would fail.
    await Promise.all(everybody);
    yield { name: 'poll of an honest player, median', value: alone, unit: 'ms' };
    yield { name: `beside ${GREEDY} accounts at full pace, as long`, value: beside / alone, unit: 'times', most: 2 };
  } finally {
    agent.destroy();
    host.kill('SIGKILL');
    // Waits until the process is gone, since it works in the folder that is deleted next.
    await once(host, 'exit');
    rmSync(data, { recursive: true });
  }
}
