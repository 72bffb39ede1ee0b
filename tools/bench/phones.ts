/** Plays some phones in a process of its own, so that the load test does not measure itself. Its parent says when. */
import { setTimeout as sleep } from 'node:timers/promises';
import { testPhone, type TestPhone } from '../../host/fixture.ts';

/** Each seat sends an order this often, ms. */
const PAUSE = 3000;

export interface Played {
  sent: number;
  /** From order to frame, ms. */
  times: number[];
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
    played.sent++;
    phone.send({ type: 'formation', id: String(army) });
    const answered = await Promise.race([phone.until((v) => v.me.formation === army), sleep(PAUSE)]);
    if (answered) played.times.push(performance.now() - sent);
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
  const played: Played = { sent: 0, times: [], used: -processor() };
  const until = performance.now() + message.play;
  await Promise.all(phones.map((phone) => play(phone, played, until)));
  played.used += processor();
  process.send!(played);
});
