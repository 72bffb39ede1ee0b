import { fork } from 'node:child_process';
import { createHash, randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { pack } from '../../host/store/packing.ts';
import { openStore } from '../../host/store/store.ts';
import { fullBoard } from './board.ts';
import { quantile, type Figure } from './figure.ts';
import { startHost } from './host.ts';
import type { Order, Played } from './phones.ts';
import { machine, usage } from './usage.ts';

const CAMPAIGNS = Number(process.env.CAMPAIGNS || 50);
const SEATS = 8;
/** Phones live in processes of their own, so that the host is the first to be at its limit. */
const PHONES = new URL('phones.ts', import.meta.url);
const PROCESSES = 4;
const DURATION = 30_000;
/** From when everybody is in until the host's code is warm: longer than a crowd may hold up its own orders. */
const WARM_UP = 35_000;
/** An answer that comes later is felt, ms. */
const PROMPT = 100;
/** So long orders are judged together, ms: each phone sends one. */
const ROUND = 3000;

/** The host under load: every seat of every campaign connected and giving orders. */
export async function* figures(): AsyncGenerator<Figure> {
  const data = mkdtempSync(join(tmpdir(), 'varrow-load-'));
  const codes = fillStore(data);
  const { host, port } = await startHost(data);
  try {
    await sleep(1000);
    const idle = usage(host.pid!);

    const homes = Array.from({ length: PROCESSES }, () => fork(PHONES, { execArgv: ['--import', 'tsx'] }));
    const tell = (messages: object[]) =>
      Promise.all(
        homes.map(async (home, i) => {
          home.send(messages[i]!);
          return (await once(home, 'message'))[0];
        }),
      );
    const playFor = (ms: number): Promise<Played[]> => tell(homes.map(() => ({ play: ms })));
    try {
      // Their processes start before anybody arrives.
      await tell(homes.map(() => ({ port, codes: [] })));
      const arrival = Date.now();
      await tell(homes.map((_, i) => ({ port, codes: codes.filter((_code, n) => n % PROCESSES === i) })));
      const first = await playFor(WARM_UP);
      yield {
        name: `${codes.length} phones at once: until 95 % of orders take ${PROMPT} ms at most`,
        value: (calmFrom(first.flatMap(({ orders }) => orders)) - arrival) / 1000,
        unit: 's',
        most: 30,
      };

      const before = usage(host.pid!);
      const busy = machine();
      const start = performance.now();
      const played = await playFor(DURATION);
      const seconds = (performance.now() - start) / 1000;
      const after = usage(host.pid!);
      const orders = played.flatMap((part) => part.orders);
      const times = answersTo(orders);

      const name = `${CAMPAIGNS} campaigns, ${codes.length} phones:`;
      yield { name: `${name} orders answered`, value: (100 * times.length) / orders.length, unit: '%' };
      yield { name: `${name} orders a second`, value: times.length / seconds, unit: '' };
      yield { name: `${name} order to frame, median`, value: quantile(times, 0.5), unit: 'ms' };
      yield {
        name: `${name} order to frame, 95th percentile`,
        value: quantile(times, 0.95),
        unit: 'ms',
        most: PROMPT,
      };
      yield {
        name: `${name} busiest process of phones`,
        value: Math.max(...played.map(({ used }) => used)) / seconds,
        unit: 'cores',
      };
      yield { name: `${name} whole machine busy`, value: 100 * busy(), unit: '%' };
      if (!idle || !before || !after) return;
      yield { name: `${name} processor`, value: (after.seconds - before.seconds) / seconds, unit: 'cores', most: 6 };
      yield { name: `${name} memory a campaign`, value: (after.megabytes - idle.megabytes) / CAMPAIGNS, unit: 'MB' };
    } finally {
      for (const home of homes) home.kill();
    }
  } finally {
    host.kill('SIGKILL');
    await once(host, 'exit');
    rmSync(data, { recursive: true });
  }
}

export const answersTo = (orders: Order[]): number[] => orders.flatMap(({ took }) => took ?? []);

/** When the first round began in which 95 % of the orders were answered promptly. */
function calmFrom(orders: Order[]): number {
  const sorted = orders.toSorted((a, b) => a.at - b.at);
  const isPrompt = ({ took }: Order) => took !== null && took <= PROMPT;
  const isCalm = ({ at }: Order) => {
    const round = sorted.filter((order) => order.at >= at && order.at < at + ROUND);
    return round.filter(isPrompt).length >= 0.95 * round.length;
  };
  return (sorted.find(isCalm) ?? sorted.at(-1)!).at;
}

/** Writes the campaigns as if they had been played, and answers the private codes of their seats. */
export function fillStore(folder: string): string[] {
  const store = openStore(folder);
  const world = JSON.stringify({ ...fullBoard(), savedAt: Date.now() });
  const codes: string[] = [];
  for (let campaign = 0; campaign < CAMPAIGNS; campaign++) {
    let text = world;
    let id = '';
    for (let i = 0; i < SEATS; i++) {
      const code = randomBytes(32).toString('hex');
      // Only somebody who asks for a certain campaign may find no seat.
      const seat = store.addSeat(createHash('sha256').update(code).digest())!;
      text = text.replaceAll(`seat${i}`, seat.id);
      id = seat.campaign;
      codes.push(code);
    }
    store.save(id, pack(text), true);
  }
  store.close();
  return codes;
}
