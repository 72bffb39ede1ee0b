import { afterAll, expect, it, vi } from 'vitest';
import { snapshotOf } from '../fixture.ts';
import type { ask as put } from './question.ts';
import type { Held } from './sync.ts';

const ask = vi.fn<typeof put>();
vi.resetModules();
vi.doMock('./question.ts', async (original) => ({ ...(await original<object>()), ask }));
const { agree, nextAfter } = await import('./confirmations.ts');
afterAll(() => {
  vi.doUnmock('./question.ts');
  vi.resetModules();
});

it('asks again when the price has changed while the player was thinking, and sends nothing without a yes', async () => {
  const held: Held = { busy: false, state: snapshotOf('leader') };
  const [offer] = held.state!.economy!.supplies!.stock;
  const buy = { action: 'economy.buyItem', id: offer!.key };
  const questions: string[] = [];
  const answers = [true, true, false];
  ask.mockImplementation(async ({ text }) => {
    questions.push(text);
    const next = structuredClone(held.state!);
    if (questions.length === 1) next.economy!.supplies!.stock[0]!.price += 5;
    held.state = next;
    return answers.shift()!;
  });
  expect(await agree(held, buy)).toMatchObject({ order: buy });
  expect(new Set(questions).size).toBe(2);
  expect(await agree(held, buy)).toBeNull();
  expect(questions).toHaveLength(3);
});

it('offers to report a blocked author’s message once, and not again what was reported first', async () => {
  ask.mockReset().mockResolvedValue(true);
  expect(await nextAfter({ action: 'social.block', id: '7' })).toEqual({ action: 'social.report', id: '7' });
  expect(await nextAfter({ action: 'social.report', id: '8' })).toBeUndefined();
  expect(await nextAfter({ action: 'social.block', id: '8' })).toBeUndefined();
  expect(ask).toHaveBeenCalledTimes(1);
});
