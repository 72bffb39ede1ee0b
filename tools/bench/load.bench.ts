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
import type { Played } from './phones.ts';
import { machine, usage } from './usage.ts';

const CAMPAIGNS = Number(process.env.CAMPAIGNS || 50);
const SEATS = 8;
/** Phones live in processes of their own, so that the host is the first to be at its limit. */
const PHONES = new URL('phones.ts', import.meta.url);
const PROCESSES = 4;
const DURATION = 30_000;
/** Everybody is in, and the host's code is warm. */
const WARM_UP = 25_000;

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
      await tell(homes.map((_, i) => ({ port, codes: codes.filter((_code, n) => n % PROCESSES === i) })));
      await playFor(WARM_UP);

      const before = usage(host.pid!);
      const busy = machine();
      const start = performance.now();
      const played = await playFor(DURATION);
      const seconds = (performance.now() - start) / 1000;
      const after = usage(host.pid!);
      const times = played.flatMap((part) => part.times);
      const sent = played.reduce((sum, part) => sum + part.sent, 0);

      const name = `${CAMPAIGNS} campaigns, ${codes.length} phones:`;
      yield { name: `${name} orders answered`, value: (100 * times.length) / sent, unit: '%' };
      yield { name: `${name} orders a second`, value: times.length / seconds, unit: '' };
      yield { name: `${name} order to frame, median`, value: quantile(times, 0.5), unit: 'ms' };
      yield {
        name: `${name} order to frame, 95th percentile`,
        value: quantile(times, 0.95),
        unit: 'ms',
        most: 100,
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
