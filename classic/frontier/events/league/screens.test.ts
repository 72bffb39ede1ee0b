/*
 * Drives the league screens through a test phone whose orders act on a real world, then checks the
 * markup, the playback clock and the orders sent. Time is moved by hand: a fake performance.now
 * stands still until a test adds to it, and pass moves the world and that clock together. Moving
 * only the clock shows what the screen does between snapshots, and replacing send with an empty
 * function shows what it does when no answer comes.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { act } from '../../engine/act.ts';
import type { Order } from '../../engine/commands.ts';
import { tick } from '../../engine/world-step.ts';
import { testPhone } from '../../phone/shell/fixture.ts';
import { watchRaid } from './panel.ts';
import { playback } from './playback-screens.ts';
import { point } from './renderer.ts';

let now = 0;
beforeEach(() => {
  // Each test starts from the same nonzero moment, so no clock value carries over from the one
  // before.
  now = 1000;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
});
afterEach(() => vi.restoreAllMocks());

/** A phone whose orders reach the world, as the host lets them. */
function league() {
  const kit = testPhone();
  const { world, me, refresh, send } = kit;
  me.formations = [['nova', 'bram', 'iris'], [], []];
  for (const id of me.formations[0]!) {
    me.heroes[id] = 5;
    me.stars[id] = 2;
  }
  refresh();
  // An order acts on the world at once and a new snapshot follows, so a test can read its effect
  // right after press.
  send.mockImplementation((order: Order) => {
    act(world, me.id, order);
    refresh();
  });
  /** Play seconds pass on the host and here, with one snapshot at their end. */
  const pass = (seconds: number) => {
    // The world and the local clock advance by the same span before the single refresh; moving
    // only one of them would make playback run ahead or lag behind the snapshot.
    tick(world, seconds);
    now += 1000 * seconds;
    refresh();
  };
  // [^>]* keeps the match inside one tag, so a disabled button further on cannot answer for this
  // one. It expects data-act, data-id and disabled in that order.
  const disabled = (markup: string, action: string, id: string | number) =>
    new RegExp(`data-act="${action}" data-id="${id}"[^>]* disabled`).test(markup);
  return { ...kit, pass, disabled, orders: () => send.mock.calls.map(([order]) => order as Order) };
}

test('the league opens at the next stage and lets nobody skip one', () => {
  const { body, disabled, me, refresh } = league();
  const first = body('lgHome');
  expect(first).toContain('Recruit yard · 1 / 30');
  expect([1, 2, 5].map((stage) => disabled(first, 'lgStage', stage))).toEqual([false, true, true]);
  // Ids 0 and 6 belong to the arrows beside stages 1 to 5: there is no earlier division, and the
  // next waits until stage 5 is cleared.
  expect([0, 6].map((stage) => disabled(first, 'lgStage', stage))).toEqual([true, true]);
  me.league.cleared = 30;
  refresh();
  const last = body('lgHome');
  expect(last).toContain('Sky palace · 30 / 30');
  expect([26, 27, 28, 29, 30].every((stage) => last.includes(`✓ ${stage}<`))).toBe(true);
});

test('a live match is never more than a tick ahead, and stands while the link is down', () => {
  const { phone, press, pass } = league();
  press('lgStart', 1);
  pass(2);
  // The clock counts ticks, ten to a second: 2 s gives 20, and 60 ms more gives 20.6. A further 5
  // s without a snapshot stops at 21, one tick past the last known state.
  expect(playback(phone)!.clock).toBeCloseTo(20);
  now += 60;
  expect(playback(phone)!.clock).toBeCloseTo(20.6);
  now += 5000;
  expect(playback(phone)!.clock).toBeCloseTo(21);
  pass(3);
  phone.v = { ...phone.v, offline: true };
  now += 5000;
  expect(playback(phone)!.clock).toBeCloseTo(50);
});

test('the match on the screen outlives snapshots until somebody has played', () => {
  const { phone, press, pass } = league();
  press('lgStart', 1);
  pass(1);
  const { game } = playback(phone)!;
  pass(1);
  expect(playback(phone)!.game).toBe(game);
  press('lgFocus', 1);
  // The focus order adds an input to the match, so playback must take up the new game instead of
  // keeping the one it held.
  expect(playback(phone)!.game).not.toBe(game);
  expect(playback(phone)!.frame.focus[0]).toBe(1);
});

test('Auto is switched off and on, and a match is given up at the second press in a row', () => {
  const { press, pass, orders, body, phone } = league();
  press('lgStart', 1);
  pass(1);
  press('lgAuto');
  expect(orders().at(-1)).toMatchObject({ type: 'leaguePlay', kind: 'auto', slot: 0 });
  press('lgYield');
  // The focus press between the two breaks the row, so the second yield press counts as a first
  // one again and sends nothing.
  press('lgFocus', 1);
  press('lgYield');
  expect(orders().some((order) => 'kind' in order && order.kind === 'yield')).toBe(false);
  press('lgYield');
  expect(orders().at(-1)).toMatchObject({ kind: 'yield', slot: 0 });
  expect(phone.m.arena.live).toBeNull();
  expect(body('lgFight')).toContain('Defeat');
});

test('a match that ends before the player’s eyes stops at its last moment and can be seen again', () => {
  const { phone, press, pass, body } = league();
  press('lgStart', 1);
  expect(body('lgFight')).toContain('Forfeit');
  while (phone.m.arena.live) {
    pass(1);
    body('lgFight');
  }
  const end = phone.m.arena.archive[0]!.end!;
  expect(playback(phone)!.clock).toBe(end);
  expect(body('lgFight')).toContain('Damage / healing');
  press('lgPause');
  now += 500;
  // Pressing pause at the end starts the replay from 0, so 500 ms later the clock is at 5. The
  // seek of 30 is relative and gives 35, and the seek of 400 is held at the end.
  expect(playback(phone)!.clock).toBeCloseTo(5);
  press('lgSeek', 30);
  expect(playback(phone)!.clock).toBeCloseTo(35);
  press('lgSeek', 400);
  expect(playback(phone)!.clock).toBe(end);
});

test('a match that was just asked for is waited for, then the league shows', () => {
  const { phone, press, body, send } = league();
  send.mockImplementation(() => undefined);
  press('lgStart', 1);
  expect(phone.dialog).toBe('lgFight');
  expect(body('lgFight')).toContain('Entering arena…');
  now += 2100;
  expect(body('lgFight')).toContain('Recruit yard');
});

test('the duel for a cargo is played with the orders of freight', () => {
  const { phone, me, world, press, pass, send } = league();
  press('lgStart', 1);
  const match = { ...structuredClone(world.league!.live[0]!), id: 'cargo9', stage: 0, cargo: true };
  world.league!.live = [];
  pass(0.5);
  phone.m.freight.fight = match;
  watchRaid(phone, 'cargo9');
  expect(playback(phone)!.game.ids).toContain(me.id);
  send.mockClear();
  // The order is recorded but not carried out, since this duel was placed on the phone and the
  // world has no live match left.
  send.mockImplementation(() => undefined);
  press('lgFocus', 1);
  expect(send).toHaveBeenCalledWith({ type: 'freightPlay', id: 'cargo9', kind: 'focus', slot: 1 });
});

test('one to five fighters find their places in two rows', () => {
  expect(point(0, 0, 1)).toEqual({ x: 188, y: 233 });
  // Two fighters stand in front and three behind, both rows centred on y 233: 179 and 287 in
  // front, 139, 233 and 327 at the back.
  expect([0, 1].map((slot) => point(1, slot, 5))).toEqual([
    { x: 372, y: 179 },
    { x: 372, y: 287 },
  ]);
  expect([2, 3, 4].map((slot) => point(0, slot, 5).y)).toEqual([139, 233, 327]);
});
