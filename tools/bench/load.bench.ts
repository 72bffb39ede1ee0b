import { spawn } from 'node:child_process';
import { createHash, randomBytes } from 'node:crypto';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { testPhone, type TestPhone } from '../../host/fixture.ts';
import { pack } from '../../host/packing.ts';
import { openStore } from '../../host/store.ts';
import { ROOT } from '../install.mjs';
import { fullBoard } from './board.ts';
import { quantile, type Figure } from './figure.ts';
import { usage } from './usage.ts';

const CAMPAIGNS = Number(process.env.CAMPAIGNS || 50);
const SEATS = 8;
/** Each seat sends an order this often, ms. */
const PAUSE = 3000;
const DURATION = 30_000;
/** Everybody is in, and the host's code is warm. */
const WARM_UP = 25_000;

const sleep = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** The host under load: every seat of every campaign connected and giving orders. */
export async function* figures(): AsyncGenerator<Figure> {
  const data = mkdtempSync(join(tmpdir(), 'varrow-load-'));
  const codes = fillStore(data);
  const host = spawn(process.execPath, ['--import', 'tsx', 'host/main.ts'], {
    cwd: ROOT,
    stdio: ['ignore', 'pipe', 'inherit'],
    env: { ...process.env, PORT: '0', HOST: '127.0.0.1', DATA_DIR: data },
  });
  try {
    const [line] = await once(host.stdout, 'data');
    const port = Number(/localhost:(\d+)/.exec(String(line))![1]);
    await sleep(1000);
    const idle = usage(host.pid!);

    const phones = codes.map((key) => testPhone(port, { name: 'Load', key, create: false }));
    await Promise.all(phones.map((phone) => phone.until((v) => v.me)));
    const played = { sent: 0, times: [] as number[], until: performance.now() + WARM_UP };
    await Promise.all(phones.map((phone) => play(phone, played)));

    const before = usage(host.pid!);
    const start = performance.now();
    Object.assign(played, { sent: 0, times: [], until: start + DURATION });
    await Promise.all(phones.map((phone) => play(phone, played)));
    const seconds = (performance.now() - start) / 1000;
    const after = usage(host.pid!);
    for (const { socket } of phones) socket.terminate();

    const name = `${CAMPAIGNS} campaigns, ${phones.length} phones:`;
    yield { name: `${name} orders answered`, value: (100 * played.times.length) / played.sent, unit: '%' };
    yield { name: `${name} orders a second`, value: played.times.length / seconds, unit: '' };
    yield { name: `${name} order to frame, median`, value: quantile(played.times, 0.5), unit: 'ms' };
    yield {
      name: `${name} order to frame, 95th percentile`,
      value: quantile(played.times, 0.95),
      unit: 'ms',
      most: 100,
    };
    if (!idle || !before || !after) return;
    yield { name: `${name} processor`, value: (after.seconds - before.seconds) / seconds, unit: 'cores', most: 6 };
    yield { name: `${name} memory a campaign`, value: (after.megabytes - idle.megabytes) / CAMPAIGNS, unit: 'MB' };
  } finally {
    host.kill('SIGKILL');
    await once(host, 'exit');
    rmSync(data, { recursive: true });
  }
}

/** Writes the campaigns as if they had been played, and answers the private codes of their seats. */
function fillStore(folder: string): string[] {
  const store = openStore(folder);
  const world = JSON.stringify({ ...fullBoard(), savedAt: Date.now() });
  const codes: string[] = [];
  for (let campaign = 0; campaign < CAMPAIGNS; campaign++) {
    let text = world;
    let id = '';
    for (let i = 0; i < SEATS; i++) {
      const code = randomBytes(32).toString('hex');
      const seat = store.addSeat(createHash('sha256').update(code).digest());
      text = text.replaceAll(`seat${i}`, seat.id);
      id = seat.campaign;
      codes.push(code);
    }
    store.save(id, pack(text), true);
  }
  store.close();
  return codes;
}

/** Changes the active army again and again: always allowed, and seen in the next frame. */
async function play(phone: TestPhone, played: { sent: number; times: number[]; until: number }): Promise<void> {
  await sleep(Math.random() * PAUSE);
  while (performance.now() < played.until) {
    const { me } = await phone.until((v) => v.me);
    const army = (me.formation + 1) % 3;
    const sent = performance.now();
    played.sent++;
    phone.send({ type: 'formation', id: String(army) });
    const answered = await Promise.race([phone.until((v) => v.me.formation === army), sleep(PAUSE)]);
    if (answered) played.times.push(performance.now() - sent);
    await sleep(Math.max(0, sent + PAUSE - performance.now()));
  }
}
