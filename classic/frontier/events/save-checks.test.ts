/*
 * Builds one busy world, stores it as JSON and checks that loading accepts it untouched and
 * refuses it after one small change. The setup sends real orders through act and advances time
 * with tick, so the save holds states that the engine itself produced. Each case then parses its
 * own copy, spoils it and passes it to migrate, where the check has to throw the expected fault.
 */
import { beforeAll, expect, test } from 'vitest';
import { seat } from '../territory/fixture.ts';
import { act } from '../engine/act.ts';
import { migrate } from '../engine/migrate.ts';
import type { World } from '../ground/records.ts';
import { services } from '../engine/services.ts';
import { createWorld } from '../engine/world-creation.ts';
import { tick } from '../engine/world-step.ts';
import { view as freightView } from './freight/rules.ts';

/**
 * Kept as text so that a spoiled copy in one case cannot reach the next.
 */
let stored: string;

/** A campaign with a tower fight, a truck and its interceptor, a breach and a match of the isles under way. */
beforeAll(() => {
  const w = createWorld(3, 1.7e12, { individualCity: true });
  const [ann, bob] = seat(w, 'ann', 'bob');
  for (const p of [ann, bob]) Object.assign(p, { troops: 200, buildings: { ...p.buildings, hq: 5 } });
  const offer = freightView(w, ann, services).offers[2]!.id;
  const send = (id: string, type: string, fields: object) =>
    expect(act(w, id, { type, ...fields } as never)).toBe(true);
  // The truck has to be on its way before Bob's raid can name its id.
  send('ann', 'freightSend', { id: offer, army: 0 });
  send('bob', 'freightRaid', { id: w.freight!.trucks[0]!.id, army: 0 });
  send('ann', 'breachStart', { army: 1, count: 50, tier: 1 });
  send('ann', 'isles', { op: 'join', season: 1, id: 0, army: 0, side: 0 });
  send('ann', 'isles', { op: 'ready', season: 1, id: 1, enabled: true });
  for (let t = 0; t < 14; t += 0.25) tick(w, 0.25);
  // Started after the last step, so that no tick can decide the fight: the frozen team is compared
  // with the run's team only while the fight is live.
  send('ann', 'spireStart', { army: 0, house: 0, floor: 1 });
  stored = JSON.stringify(w);
});

/**
 * Returns a function, because toThrow has to make the call itself.
 */
const load = (spoil: (w: World) => void) => () => {
  const w = JSON.parse(stored) as World;
  spoil(w);
  migrate(w, w.savedAt);
};

test('a sound save loads', () => {
  expect(load(() => {})).not.toThrow();
});

// In the second row no floor is cleared, so floor 1 alone is open and 3 is refused.
test.each<[string, string, (w: World) => void]>([
  ['a tower team unlike the one that fights', 'Invalid tower', (w) => (w.players[0]!.spire.run!.team[0]!.hp += 1)],
  ['a tower floor out of reach', 'Invalid tower', (w) => (w.players[0]!.spire.run!.floor = 3)],
  ['a truck that never was so full', 'Invalid cargo', (w) => (w.freight!.trucks[0]!.loot.metal = 1e6)],
  ['a truck without its march', 'Invalid cargo', (w) => (w.freight!.trucks[0]!.end += 1)],
  ['an interceptor of nothing', 'Invalid cargo', (w) => (w.freight!.trucks[0]!.raider = null)],
  ['a bastion without a breach', 'Invalid Varrow breach', (w) => (w.breaches = [])],
  ['a breach away from home', 'Invalid Varrow breach', (w) => (w.breaches[0]!.tile += 1)],
  ['ships from another side', 'Invalid Storm Isles match', (w) => (w.isles.live!.units[0]!.side = 1)],
  ['a match out of its time', 'Invalid Storm Isles match', (w) => (w.isles.live!.end += 1)],
  [
    'an unearned distinction',
    'Invalid hero distinction',
    (w) => {
      w.players[0]!.laurels = { nova: { rank: 3, classic: false } };
    },
  ],
])('%s is refused', (_, fault, spoil) => {
  expect(load(spoil)).toThrow(fault);
});
