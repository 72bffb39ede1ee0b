import { expect, it } from 'vitest';
import { playCampaigns } from './campaigns.ts';
import type { FromThread } from './thread-messages.ts';

/** Each turn takes so long that a campaign's own comes every two seconds. */
const TURN = 100;
const CAMPAIGNS = 20;
const HQ_PLACES = [4, 22];

it('stores what it has confirmed within a second, also when it cannot keep up', () => {
  let now = 0;
  /** By campaign: when its last order was confirmed, and is not stored yet. */
  const told = new Map<string, number>();
  const sent = new Set<string>();
  const waits: number[] = [];
  const say = (message: FromThread) => {
    if (message.type === 'frame' && sent.delete(String(message.visitor))) told.set(String(message.visitor), now);
    if (message.type !== 'copy') return;
    // The order is in this copy, whether its answer is out or follows.
    if (sent.delete(message.campaign)) waits.push(0);
    else if (told.has(message.campaign)) waits.push(now - told.get(message.campaign)!);
    told.delete(message.campaign);
  };
  const { hear, takeTurn } = playCampaigns(say, () => now);
  const ids = Array.from({ length: CAMPAIGNS }, (_, i) => i + 1);
  for (const visitor of ids) {
    const campaign = String(visitor);
    hear({ type: 'wake', campaign, copies: [], seed: visitor, city: true, wentBack: false });
    hear({ type: 'enter', campaign, visitor, seat: 'commander', name: 'Ann', paced: false });
  }
  for (let turn = 0; turn < 15 * CAMPAIGNS; turn++) {
    takeTurn();
    now += TURN;
    const visitor = 1 + ((turn * 7) % CAMPAIGNS);
    const campaign = String(visitor);
    if (turn % 3 || sent.has(campaign) || told.has(campaign)) continue;
    sent.add(campaign);
    const raw = { type: 'place', id: 'hq', x: HQ_PLACES[turn % 2], y: 4 };
    hear({ type: 'order', visitor, raw, id: String(turn) });
  }
  expect(waits.length).toBeGreaterThan(CAMPAIGNS);
  expect(Math.max(...waits, ...[...told.values()].map((at) => now - at))).toBeLessThan(1000);
});
