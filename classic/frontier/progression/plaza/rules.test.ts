/*
 * Runs the plaza rules on a small hand-made world, without the engine around them. Orders go
 * through `order` as a player's would, while clock, seals and layouts are set directly to reach an
 * edge quickly. Expected numbers therefore depend on the start time of 1000 and on the supplies in
 * `commander`.
 */
import { expect, test } from 'vitest';
import type { Commander, World } from '../../ground/records.ts';
import { advance, bonus, botGift, fresh, order, price, check, view } from './rules.ts';

const commander = (id: string, home: number, changes: object = {}): Commander => {
  const p = {
    id,
    home,
    name: id.toUpperCase(),
    alliance: 'a1',
    food: 50,
    metal: 5000,
    cores: 100,
    buildings: { hq: 7, barracks: 12, vault: 0 },
    layout: { hq: { x: 10, y: 10 }, barracks: { x: 16, y: 10 }, vault: { x: 2, y: 2 } },
    heroes: {},
    research: {},
    ...changes,
  } as unknown as Commander;
  // Bots get no plaza record, which lets a later case prove that praising one does not create it.
  if (!p.bot) fresh(p);
  return p;
};

/**
 * Ann, Bob and the bot share an alliance and Eve has none. Bots sit in their own list, so
 * `everyone` must join both.
 */
function scene() {
  const ann = commander('ann', 1);
  const bob = commander('bob', 2);
  const rival = commander('rival', 3, { bot: true, elite: undefined });
  const stranger = commander('eve', 4, { alliance: null });
  const w = { time: 1000, players: [ann, bob, stranger], bots: [rival] } as World;
  const everyone = () => [...w.players, ...w.bots];
  const send = (p: Commander, type: string, fields: object = {}) =>
    order(w, p, { type, ...fields } as never, { everyone });
  return { ann, bob, rival, stranger, w, everyone, send };
}

test('a visitor sees the looks of an open town and nothing else', () => {
  const { ann, bob, w, everyone, send } = scene();
  // Bob's town starts closed, while the allied bot on sector 3 may be visited without opening
  // anything.
  expect(send(ann, 'plazaVisit', { tile: 2 })).toBe(false);
  expect(view(w, ann, { everyone }).towns).toEqual([3]);
  send(bob, 'plazaShare', { enabled: true });
  expect(send(ann, 'plazaVisit', { tile: 2 })).toBe(true);
  // Barracks at level 12 show as 8, the last step at which their picture changes. The vault at
  // level 0 is missing from both buildings and layout.
  expect(view(w, ann, { everyone })).toEqual({
    towns: [2, 3],
    town: {
      id: 'bob',
      name: 'BOB',
      buildings: { hq: 7, barracks: 8 },
      layout: { hq: { x: 10, y: 10 }, barracks: { x: 16, y: 10 } },
      land: 1,
      plaza: { levels: {} },
    },
  });
  send(bob, 'plazaShare', { enabled: false });
  expect(ann.plaza.guest).toBeNull();
});

test('praise brings a seal every ten minutes, and a chest to a human host', () => {
  const { ann, bob, rival, w, send } = scene();
  bob.plaza.open = true;
  // Praise needs a visit first, even when the town is open.
  expect(send(ann, 'plazaPraise', { tile: 2 })).toBe(false);
  send(ann, 'plazaVisit', { tile: 2 });
  expect([send(ann, 'plazaPraise', { tile: 2 }), send(ann, 'plazaPraise', { tile: 2 })]).toEqual([true, false]);
  expect(bob.plaza).toMatchObject({ thanks: 1, boxes: ['ANN'] });
  expect([send(bob, 'plazaBoxes'), send(bob, 'plazaBoxes')]).toEqual([true, false]);
  expect(bob).toMatchObject({ cores: 101, plaza: { seals: 1, received: 1, boxes: [] } });

  // The first praise at 1000 blocks the next until 1600, and that exact moment already counts as
  // free.
  w.time = 1600;
  send(ann, 'plazaVisit', { tile: 3 });
  expect(send(ann, 'plazaPraise', { tile: 3 })).toBe(true);
  expect([ann.plaza.seals, rival.plaza]).toEqual([2, undefined]);
});

test('a finished fair pays seals, sends chests to allies and pauses', () => {
  const { ann, bob, stranger, w, send } = scene();
  // `valueOf` exists on every plain object, so this fails only because goals are looked up as own
  // keys.
  expect(send(ann, 'plazaFair', { id: 'valueOf' })).toBe(false);
  expect([send(ann, 'plazaFair', { id: 'gathered' }), send(ann, 'plazaFair', { id: 'gathered' })]).toEqual([
    true,
    false,
  ]);
  // Troops do not count towards a gathering fair. The second gathering brings 279.5, which passes
  // the goal, and the surplus is dropped instead of carried over.
  advance(w, ann, 'trained', 500);
  advance(w, ann, 'gathered', 199.5);
  expect(ann.plaza).toMatchObject({ count: 199.5, seals: 0 });
  advance(w, ann, 'gathered', 80);
  expect(ann.plaza).toMatchObject({ count: 0, goal: null, seals: 6, fairs: 1, ready: 1240, boxes: [] });
  expect([bob.plaza.boxes, stranger.plaza.boxes]).toEqual([['ANN'], []]);
  expect(ann.notice?.en).toBe('Fair complete · +6 seals · Gifts sent to allies');
  expect(send(ann, 'plazaFair', { id: 'works' })).toBe(false);
  w.time = 1240;
  expect(send(ann, 'plazaFair', { id: 'works' })).toBe(true);
});

test('a rival’s gifts come at most every ten minutes, and a town keeps twenty chests', () => {
  const { ann, rival, w } = scene();
  // Sixty calls 300 apart, with a pause of 600, give thirty gifts, of which twenty are kept.
  for (w.time = 299; w.time < 299 + 30 * 600; w.time += 300) botGift(w, rival);
  expect(ann.plaza.boxes).toEqual(Array(20).fill('RIVAL'));
  // A new scene is needed because the first bot's next gift time has moved on. Within this test
  // `fresh` is a commander, not the imported function.
  const { ann: fresh, rival: other, w: start } = scene();
  for (const time of [299, 300, 899, 900]) botGift(Object.assign(start, { time }), other);
  expect(fresh.plaza.boxes).toHaveLength(2);
});

test('a landmark is raised for seals once its gate is met, and pays also from storage', () => {
  const { ann, w, send } = scene();
  expect(price(ann, 'fountain')).toEqual({ seals: 0, metal: 0, cores: 0 });
  const raise = (id: string, level: number) => send(ann, 'plazaLevel', { id, level });
  // The last number is the level the sender saw. The second order is stale, and the third is
  // current but lacks seals.
  expect([raise('fountain', 0), raise('fountain', 0), raise('fountain', 1)]).toEqual([true, false, false]);
  ann.plaza.seals = 6;
  // The fountain takes 50 × 2² = 200 metal and 2 cores, skywing 50 metal and no cores, leaving
  // 4750 and 98.
  expect([raise('fountain', 1), raise('orchard', 0), raise('skywing', 0)]).toEqual([true, false, true]);
  expect(ann).toMatchObject({ metal: 4750, cores: 98, plaza: { seals: 0 } });
  ann.layout.fountain = { x: 20, y: 20 };
  expect([send(ann, 'plazaStore', { id: 'fountain' }), send(ann, 'plazaStore', { id: 'hq' })]).toEqual([true, false]);
  // Two different stats are above zero, so the stored fountain still counts beside skywing.
  expect([bonus(ann, 'food'), bonus(ann, 'speed'), bonus({}, 'food')]).toEqual([2, 0.5, 0]);

  check(w, () => true);
  // The placement test agrees to everything here, so the error comes from placing a landmark that
  // Ann does not own.
  ann.layout.firebird = { x: 20, y: 20 };
  expect(() => check(w, () => true)).toThrow('Invalid city collection');
});
