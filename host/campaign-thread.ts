/** Plays the campaigns that the main thread hands it, each one whole and by itself. */
import { parentPort } from 'node:worker_threads';
import { advance, copy, enter, leave, nextTurn, order, publish, resync, wake, type Campaign } from './campaign.ts';
import type { FromThread, ToThread } from './thread-messages.ts';

const port = parentPort!;
const campaigns = new Map<string, Campaign>();
/** The campaign of each connection. */
const places = new Map<number, Campaign>();

const say = (message: FromThread, transfer: ArrayBuffer[] = []) => port.postMessage(message, transfer);
const now = () => performance.now();

port.on('message', (message: ToThread) => {
  if (message.type === 'wake') return wakeUp(message);
  const campaign = 'campaign' in message ? campaigns.get(message.campaign) : places.get(message.visitor);
  // A fallen campaign may still be spoken to.
  if (campaign) guarded(campaign, () => hear(campaign, message));
});

function wakeUp({ campaign: id, stored, seed }: ToThread & { type: 'wake' }): void {
  try {
    campaigns.set(id, wake(id, stored && new TextDecoder().decode(stored), seed, now(), Date.now()));
  } catch (error) {
    say({ type: 'fallen', campaign: id, error: describe(error), loading: true });
  }
}

function hear(campaign: Campaign, message: Exclude<ToThread, { type: 'wake' }>): void {
  switch (message.type) {
    case 'enter':
      if (!enter(campaign, message.visitor, message.seat, message.name, now()))
        return say({ type: 'full', visitor: message.visitor });
      places.set(message.visitor, campaign);
      break;
    case 'order': {
      const visitor = campaign.visitors.find(({ id }) => id === message.visitor)!;
      order(campaign, visitor.seat, message.raw, now());
      break;
    }
    case 'resync':
      resync(campaign, message.visitor);
      break;
    case 'leave':
      places.delete(message.visitor);
      return leave(campaign, message.visitor);
    case 'sleep':
      store(campaign, true);
      campaigns.delete(campaign.id);
      return;
    case 'stored':
      campaign.saveError = !message.ok;
      return;
  }
  show(campaign);
}

const show = (campaign: Campaign) =>
  publish(campaign, now(), (visitor, frame) => say({ type: 'frame', visitor, frame }));

function store(campaign: Campaign, last: boolean): void {
  const { text, fault } = copy(campaign, now(), Date.now());
  const world = new TextEncoder().encode(text);
  say({ type: 'copy', campaign: campaign.id, world, fault, last }, [world.buffer as ArrayBuffer]);
}

/** An error in the rules leaves a world half changed: it is given up, and the next one to come finds the stored copy. */
function guarded(campaign: Campaign, work: () => void): void {
  try {
    work();
  } catch (error) {
    campaigns.delete(campaign.id);
    for (const { id } of campaign.visitors) places.delete(id);
    say({ type: 'fallen', campaign: campaign.id, error: describe(error), loading: false });
  }
}

const describe = (error: unknown) => (error instanceof Error && error.stack) || String(error);

/** Gives the most patient campaign its turn. Between two turns the orders that came in are heard. */
function loop(): void {
  let next: Campaign | undefined;
  for (const campaign of campaigns.values()) if (!next || nextTurn(campaign) < nextTurn(next)) next = campaign;
  const wait = next ? nextTurn(next) - now() : IDLE;
  if (wait > 0) {
    setTimeout(loop, Math.min(wait, IDLE));
    return;
  }
  guarded(next!, () => takeTurn(next!));
  setImmediate(loop);
}

/** A campaign that wakes up meanwhile waits no longer than this, ms. */
const IDLE = 50;

function takeTurn(campaign: Campaign): void {
  advance(campaign, now(), Date.now());
  show(campaign);
  if (now() >= campaign.saveBy) store(campaign, false);
}

loop();
