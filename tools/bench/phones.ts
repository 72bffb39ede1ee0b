/** Plays some phones in a process of its own, so that the load test does not measure itself. Its parent says when. */
import { setTimeout as sleep } from 'node:timers/promises';
import { testPhone, type TestPhone } from '../../host/fixture.ts';

/** Each seat sends an order this often, ms. */
const PAUSE = 3000;

export interface Order {
  /** When it was sent, ms since 1970. */
  at: number;
  /** Until its frame came, ms; null when none did. */
  took: number | null;
}

export interface Played {
  orders: Order[];
  /** Processor time of this process, seconds. */
  used: number;
}

/** Changes the active army again and again: always allowed, and seen in the next frame. */
async function play(phone: TestPhone, played: Played, until: number): Promise<void> {
  await sleep(Math.random() * PAUSE);
  while (performance.now() < until) {
    const { me } = await phone.until((v) => v.me);
    const army = (me.formation + 1) % 3;
    const sent = performance.now();
    phone.send({ type: 'formation', id: String(army) });
    const answered = await Promise.race([phone.until((v) => v.me.formation === army), sleep(PAUSE)]);
    played.orders.push({ at: performance.timeOrigin + sent, took: answered ? performance.now() - sent : null });
    await sleep(Math.max(0, sent + PAUSE - performance.now()));
  }
}

const processor = () => {
  const { user, system } = process.cpuUsage();
  return (user + system) / 1e6;
};

let phones: TestPhone[] = [];

process.on('message', async (message: { port: number; codes: string[] } | { play: number }) => {
  if ('port' in message) {
    phones = message.codes.map((key) => testPhone(message.port, { name: 'Load', key, create: false }));
    await Promise.all(phones.map((phone) => phone.until((v) => v.me)));
    process.send!('ready');
    return;
  }
  const played: Played = { orders: [], used: -processor() };
  const until = performance.now() + message.play;
  await Promise.all(phones.map((phone) => play(phone, played, until)));
  played.used += processor();
  process.send!(played);
});
