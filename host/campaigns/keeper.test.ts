/*
 * Drives the keeper with no worker threads and no disk. A fake thread records what it is told and
 * speaks only through `say`, and a mocked shelf offers two copies. Each test builds its own stage,
 * lets guests enter, then plays the thread's part or moves the fake clock, and reads the outcome
 * from the last wake message, the guest's mocks or the keeper's counts.
 */
import type { FastifyBaseLogger } from 'fastify';
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { type Guest, type Player, startKeeper } from './keeper.ts';
import type { FromThread, ToThread } from './thread-messages.ts';

// Comes before any keeper starts, so that its intervals run on the fake clock. Microtasks stay
// real.
beforeEach(() => vi.useFakeTimers({ toFake: ['setInterval', 'setTimeout', 'performance'] }));
afterEach(() => vi.useRealTimers());

/** Threads that say only what the test lets them say. */
function stage() {
  const threads: { heard: ToThread[]; say(message: FromThread): void; ended: boolean }[] = [];
  const start = (): Player => {
    const listeners: ((message: FromThread) => void)[] = [];
    const thread = {
      heard: [] as ToThread[],
      say: (message: FromThread) => listeners.forEach((listen) => listen(message)),
      ended: false,
    };
    threads.push(thread);
    return {
      postMessage: (message) => thread.heard.push(message),
      // Listeners for `error` and `exit` are dropped, so `terminate` only sets the flag.
      on: (event: string, listener: (message: FromThread) => void) => event === 'message' && listeners.push(listener),
      terminate: () => (thread.ended = true),
    };
  };
  const [latest, good] = [Uint8Array.of(2), Uint8Array.of(1)];
  // Newest first, and a fresh array at each call, because waking cuts the list in place.
  const shelf = { copies: () => [latest, good], save: vi.fn(), setAside: vi.fn(), setFault: vi.fn() };
  const log = { debug() {}, info() {}, warn() {}, error() {}, fatal() {} } as unknown as FastifyBaseLogger;
  const keeper = startKeeper(shelf, 1, log, start);
  const guest = { show: vi.fn(), interrupt: vi.fn(), refuse: vi.fn() } satisfies Guest;
  const enter = () => keeper.enter({ id: 'ann', campaign: 'c' }, 'Ann', guest);
  const woken = () => threads.at(-1)!.heard.findLast((message) => message.type === 'wake')!;
  return { threads, shelf, keeper, guest, enter, woken, latest, good };
}

it('goes back to the last good copy when a campaign falls again from the newest', () => {
  const { threads, shelf, guest, enter, woken, latest, good } = stage();
  const fall = () => threads[0]!.say({ type: 'fallen', campaign: 'c', error: 'Error', loading: false });
  // The third wake finds two falls without a good copy between them, which is the limit, so only
  // the last copy is left in the message.
  for (const [copies, wentBack] of [
    [[latest, good], false],
    [[latest, good], false],
    [[good], true],
  ] as const) {
    enter();
    expect(woken()).toMatchObject({ copies, wentBack });
    fall();
  }
  expect(shelf.setAside).toHaveBeenCalledOnce();
  // No newcomer is led there meanwhile.
  expect(shelf.setFault).toHaveBeenCalledTimes(3);
  expect(guest.interrupt).toHaveBeenCalledTimes(3);

  enter();
  // A stored good copy wipes the count, so the next fall makes it one, below the limit of two.
  // That is the fourth fall here; a fifth would use up the allowance and `enter` would refuse.
  threads[0]!.say({ type: 'copy', campaign: 'c', world: good, good: true, fault: null, last: false });
  fall();
  enter();
  expect(woken()).toMatchObject({ wentBack: false });
});

it('hands over a visit before it says that it leads nowhere, and counts only pages', async () => {
  const { shelf, keeper, guest, enter } = stage();
  enter();
  keeper.enter({ id: 'ann', campaign: 'c' }, 'Ann', { ...guest, hear() {} });
  expect(keeper.state().connections).toBe(1);
  shelf.copies = () => {
    throw new Error('disk is broken');
  };
  const elsewhere = { id: 'bob', campaign: 'd' };
  // Leaves before the queued microtask runs, so the one interruption counted below belongs to the
  // next visit.
  keeper.enter(elsewhere, 'Bob', guest).leave();
  keeper.enter(elsewhere, 'Bob', guest);
  expect(guest.interrupt).not.toHaveBeenCalled();
  await Promise.resolve();
  expect(guest.interrupt).toHaveBeenCalledOnce();
});

it('ends a thread that gives no sign of life; its players find their campaign on another', () => {
  const { threads, keeper, guest, enter, woken } = stage();
  // Silence is counted only from a first beat on.
  threads[0]!.say({ type: 'beat' });
  enter();
  vi.advanceTimersByTime(10_000);
  expect(keeper.state().stuck).toBe(1);
  threads[0]!.say({ type: 'beat' });
  expect(keeper.state().stuck).toBe(0);
  // The count restarts at 0 and passes 15 at the sixteenth second.
  vi.advanceTimersByTime(17_000);
  expect(threads[0]!.ended).toBe(true);
  expect(guest.interrupt).toHaveBeenCalledOnce();
  enter();
  expect(threads).toHaveLength(2);
  expect(woken()).toMatchObject({ campaign: 'c' });
});
