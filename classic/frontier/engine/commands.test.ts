/*
 * Raw commands go through `frontierCommand`, which tests their shape and copies the known fields,
 * and some then go on to `act`, which applies them to a world. The table pairs raw input with the
 * expected copy, or with undefined for a refusal. The last test also holds the compile-time types
 * against what the validator does at run time.
 */
import { expect, test } from 'vitest';
import { act } from './act.ts';
import { COMMAND_TYPES, frontierCommand, type Order } from './commands.ts';
import { createWorld, join } from './world-creation.ts';

test('every type is known once, and none that pages send has gone', () => {
  expect(new Set(COMMAND_TYPES).size).toBe(COMMAND_TYPES.length);
  // A floor, not an exact count: new types pass, but a total below 172 fails.
  expect(COMMAND_TYPES.length).toBeGreaterThanOrEqual(172);
});

/** What becomes of a raw command; nothing when it is refused. */
const taken: [raw: object, command: object | undefined][] = [
  [
    { type: 'build', id: 'hq', price: 0 },
    { type: 'build', id: 'hq' },
  ],
  [{ type: 'build', id: 'h q' }, undefined],
  [
    { type: 'move', x: 5, army: 2 },
    { type: 'move', x: 1, army: 2 },
  ],
  [
    { type: 'move', x: -3 },
    { type: 'move', x: 0 },
  ],
  [{ type: 'move', x: '0.5' }, undefined],
  [
    { type: 'attack', tile: 1368 },
    { type: 'attack', tile: 1368 },
  ],
  [{ type: 'attack', tile: 1369 }, undefined],
  [{ type: 'attack', tile: 1, army: null }, undefined],
  [{ type: 'attack', tile: 1, count: 4 }, undefined],
  [{ type: 'heal' }, { type: 'heal' }],
  [{ type: 'heal', count: 0 }, undefined],
  [
    { type: 'replay', id: '' },
    { type: 'replay', id: '' },
  ],
  [
    { type: 'plazaVisit', tile: -1 },
    { type: 'plazaVisit', tile: -1 },
  ],
  [
    { type: 'create', name: ' <b>Loup\u200b</b> ' },
    { type: 'create', name: 'bLoup/b' },
  ],
  [
    { type: 'create', name: `${'x'.repeat(23)}🦊` },
    { type: 'create', name: 'x'.repeat(23) },
  ],
  [{ type: 'lineup', army: 0, heroes: ['nova', 'nova'] }, undefined],
  [{ type: 'lineup', army: 0, heroes: ['nova'], plan: null }, undefined],
  [{ type: 'provinceRetire', tile: 1, kind: 0, level: 0, working: 'yes' }, undefined],
  [
    { type: 'factoryFast', revision: 0, id: 'a+b', seconds: 60 },
    { type: 'factoryFast', revision: 0, id: 'a+b', seconds: 60 },
  ],
  [{ type: 'factoryFast', revision: 0, id: 'a|b', seconds: 60 }, undefined],
  [{ type: 'sortieSize', army: 1, field: 'share', value: 0 }, undefined],
];

test.each(taken)('%j', (raw, command) => {
  // Taken before the call, since a validator that changed its input would otherwise be compared
  // with its own result.
  const before = structuredClone(raw);
  expect(frontierCommand(raw).command).toEqual(command);
  expect(raw).toEqual(before);
});

test('anything else than a known command is refused', () => {
  // Inherited names such as `constructor` fail because tables are asked for own keys only.
  // `['daily']` would turn into the key `daily` in a lookup, so the type must be a string first.
  for (const raw of [null, [], 'daily', 7, {}, { type: 'constructor' }, { type: '__proto__' }, { type: ['daily'] }])
    expect(frontierCommand(raw)).toEqual({});
});

test('a resting commander wakes at the first deed; looking and preferences do not count', () => {
  const w = createWorld(1, 0, { individualCity: true });
  const p = join(w, 'ann', 'Ann')!;
  p.resting = true;
  const send = (raw: object) => act(w, 'ann', frontierCommand(raw).command!);
  expect(send({ type: 'replay', id: '' })).toBe(true);
  expect(send({ type: 'sortieSize', army: 0, field: 'share', value: 50 })).toBe(true);
  // The shape is sound, but the rule refuses the order, and `act` returns before it clears
  // `resting`.
  expect(send({ type: 'fortify', tile: 5 })).toBe(false);
  expect(p.resting).toBe(true);
  expect(send({ type: 'daily' })).toBe(true);
  expect(p.resting).toBeUndefined();
  expect(act(w, 'nobody', frontierCommand({ type: 'daily' }).command!)).toBe(false);
});

test('an order with a field that no rule reads does not compile', () => {
  const orders: Order[] = [
    { type: 'fortify', tile: 1 },
    { type: 'attack', tile: 1, count: 5 },
    // @ts-expect-error The rule reads the tile.
    { type: 'fortify', sector: 1 },
    // @ts-expect-error Nothing reads the army.
    { type: 'fortify', tile: 1, army: 0 },
  ];
  // Lengths count `type` too: tile gives 2, tile and count give 3. Without its tile the third is
  // refused, hence 0; the fourth passes with its army left out, hence 2.
  expect(orders.map((order) => Object.keys(frontierCommand(order).command ?? {}).length)).toEqual([2, 3, 0, 2]);
});
