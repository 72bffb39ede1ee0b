/*
 * Checks which orders make the player answer a question, and what a yes, a no or a changed price
 * leads to. `ask` is replaced by a mock, so each test scripts the answers and reads back the
 * questions put.
 */
import { afterAll, expect, it, vi } from 'vitest';
import { snapshotOf } from '../fixture.ts';
import type { ActionRequest, StateSnapshot } from '../snapshot.ts';
import type { ask as put } from './question.ts';
import type { Held } from './sync.ts';

const ask = vi.fn<typeof put>();
// The cache is emptied and the mock registered before the import below; a static import would bind
// the real `ask`.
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
  // The first yes is given while the price rises by 5, so the text differs and is asked again. The
  // second yes meets an unchanged text and the order goes through. The last answer, a no, belongs
  // to the second call.
  const answers = [true, true, false];
  ask.mockImplementation(async ({ text }) => {
    questions.push(text);
    // A new snapshot replaces the old one, as `agree` reads `held.state` anew in each round.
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

it('asks before the command is given away, and before an invited player founds an alliance', async () => {
  // With no as the standing answer, an order that still passes was never asked about.
  ask.mockReset().mockResolvedValue(false);
  const [leader, invited] = [snapshotOf('leader'), snapshotOf('noAlliance')];
  const friend = leader.social.alliance!.members.find(({ rank }) => rank < 5)!;
  const found = { action: 'social.create', name: 'Les Lanternes' };
  const rank = (to: string) => ({ action: 'social.rank', id: String(friend.id), rank: to });
  const sent = async (state: StateSnapshot, order: ActionRequest) => !!(await agree({ busy: false, state }, order));
  expect(await sent(leader, rank('4'))).toBe(true);
  expect(await sent(invited, found)).toBe(true);
  invited.social.alliances[0]!.request = 'invite';
  expect(await sent(leader, rank('5'))).toBe(false);
  expect(await sent(invited, found)).toBe(false);
  expect(ask.mock.calls.map(([{ text }]) => text)).toEqual([
    `Remettre le commandement à ${friend.name} ?`,
    'Fonder quand même ? Tes invitations seront perdues.',
  ]);
});

// Reported messages are remembered in the module between calls, so the order counts: reporting 8
// first is what silences the offer when 8 is blocked.
it('offers to report a blocked author’s message once, and not again what was reported first', async () => {
  ask.mockReset().mockResolvedValue(true);
  expect(await nextAfter({ action: 'social.block', id: '7' })).toEqual({ action: 'social.report', id: '7' });
  expect(await nextAfter({ action: 'social.report', id: '8' })).toBeUndefined();
  expect(await nextAfter({ action: 'social.block', id: '8' })).toBeUndefined();
  expect(ask).toHaveBeenCalledTimes(1);
});
