/** A thread that plays campaigns for the main one. */
import { parentPort } from 'node:worker_threads';
import { readRivalry } from '../settings.ts';
import { playCampaigns } from './campaigns.ts';
import type { FromThread } from './thread-messages.ts';

const port = parentPort!;
const { hear, takeTurn } = playCampaigns(
  (message) => port.postMessage(message),
  () => performance.now(),
  readRivalry(process.env),
);
port.on('message', hear);

/** A campaign that wakes up meanwhile waits no longer than this, ms. */
const IDLE = 50;

/** The main thread gives this one up when it hears nothing for long, ms. */
const BEAT = 1000;
setInterval(() => port.postMessage({ type: 'beat' } satisfies FromThread), BEAT);

/** Between two turns the orders that came in are heard. */
function loop(): void {
  const wait = takeTurn();
  if (wait) setTimeout(loop, Math.min(wait, IDLE));
  else setImmediate(loop);
}

loop();
