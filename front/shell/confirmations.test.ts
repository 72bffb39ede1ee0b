import { expect, it, vi } from 'vitest';
import { snapshotOf } from '../fixture.ts';
import { agree } from './confirmations.ts';
import { ask } from './question.ts';
import type { Held } from './sync.ts';

vi.mock('./question.ts', async (original) => ({ ...(await original<object>()), ask: vi.fn() }));

it('asks again when the price has changed while the player was thinking, and sends nothing without a yes', async () => {
  const held: Held = { busy: false, state: snapshotOf('leader') };
  const [offer] = held.state!.economy!.supplies!.stock;
  const buy = { action: 'economy.buyItem', id: offer!.key };
  const questions: string[] = [];
  const answers = [true, true, false];
  vi.mocked(ask).mockImplementation(async ({ text }) => {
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
