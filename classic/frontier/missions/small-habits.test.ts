/*
 * Plays four small features through the phone's own buttons, from first press to reward. Each test
 * puts the commander's record into a chosen state, refreshes the phone, takes a button id from the
 * rendered markup and presses it, then checks the record. The phone and the rules share one world,
 * so a press shows up directly in `me`. `first` throws when no enabled button matches, so a
 * missing or disabled button fails the test.
 */
import { expect, test } from 'vitest';
import { finish } from '../battles/lane/finish.ts';
import { act } from '../engine/act.ts';
import { frontierCommand } from '../engine/commands.ts';
import { tick } from '../engine/world-step.ts';
import { testPhone } from '../phone/shell/fixture.ts';
import { contribution } from './duel/rules.ts';

/** A phone whose orders are obeyed by the rules, as the host would. */
function playing() {
  const play = testPhone();
  const { world, me, phone, refresh } = play;
  phone.send = (order) => {
    const { command } = frontierCommand(order);
    // An order that the rules refuse fails the test on the spot, with the order itself as the
    // message.
    expect(act(world, me.id, command!), JSON.stringify(order)).toBe(true);
    refresh();
  };
  return play;
}

/** The id of the first button with this action that can be pressed. */
const first = (markup: string, action: string): string =>
  markup.match(new RegExp(`data-act="${action}" data-id="([^"]*)"(?![^>]* disabled)`))![1]!;

test('a breakthrough is run, won, banked and spent in the garage', () => {
  const { world, me, press, body, refresh } = playing();
  me.front.stars = [3];
  me.troops = 200;
  me.buildings.barracks = 10;
  refresh();
  for (let leg = 0; leg < 4; leg++) {
    press('trGo', first(body('trHome'), 'trGo'));
    finish(world, world.battles[0]!, true);
    tick(world, 60);
    refresh();
  }
  // The id is read once because both presses must name the same button. The run is checked only
  // after the second.
  const bank = first(body('trHome'), 'trBank');
  press('trBank', bank);
  press('trBank', bank);
  expect(me.trail).toMatchObject({ run: null, best: 4 });
  const parts = me.trail!.scrap;
  const kit = first(body('trGarage'), 'trBuy');
  press('trBuy', kit);
  press('trBuy', kit);
  expect(me.trail!.scrap).toBe(parts - 4);
});

test('a dig ends with three treasures in the gallery', () => {
  const { world, me, phone, press, body, refresh } = playing();
  // The limit of 36 turns ends the loop even if the site is never cleared; the check after it then
  // fails.
  for (let turn = 0; turn < 36 && !body('dgHome').includes('Site cleared'); turn++) {
    if (!phone.m.excavation.stock) tick(world, 6);
    refresh();
    press('dgTap', first(body('dgHome'), 'dgTap'));
  }
  expect(body('dgHome')).toContain('Site cleared');
  expect(phone.m.excavation.items.filter(Boolean)).toHaveLength(3);
  expect(me.cores).toBeGreaterThan(16);
});

test('points of the cup become tokens, and tokens goods', () => {
  const { world, me, press, body, refresh } = playing();
  act(world, me.id, { type: 'create', name: 'Amber' });
  refresh();
  press('duBoost', first(body('duHome'), 'duBoost'));
  for (let n = 0; n < 12; n++) contribution(world, me, 'works', 1);
  refresh();
  // Read after the boost and the contributions, so that only the purchase can explain the rise.
  const { metal } = me;
  press('duBuy', 'metal');
  expect(me.metal).toBeGreaterThan(metal);
});

test('a hero finishes the first chapter and is paid in shards', () => {
  const { me, press, body, refresh } = playing();
  me.heroes.nova = 1;
  me.paths!.nova = { chapter: 0, style: '', feat: 0, wins: 15, lead: 4, casts: 25, hand: 5, team: [] };
  refresh();
  const before = me.shards.nova;
  press('jrRead', 'nova');
  press('jrClaim', first(body('jrStory'), 'jrClaim'));
  expect(me.shards.nova).toBe(before! + 5);
});
