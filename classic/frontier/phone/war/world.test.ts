/*
 * Checks what the sector card, the sector dialog and the deployment page offer for one selected
 * sector as marches, withdrawals and the watched operation change. Each test starts from the same
 * fixture, edits the phone's snapshots in place of playing the game, and then matches the rendered
 * markup, mostly on data-act values and button classes.
 */
import { expect, test } from 'vitest';
import type { PhoneSnapshot } from '../../../frames.ts';
import type { PublicMarch } from '../../engine/snapshots.ts';
import { testPhone } from '../shell/fixture.ts';
import { visit } from '../kit/navigation.ts';
import { deployment } from './deploy.ts';
import { intel, world } from './world.ts';

/** A phone on the world map, with an own mine beside the headquarters selected. */
function onMap() {
  // The board is edited before the refresh and the phone after it, so the selected tab and tile
  // are set on the refreshed phone.
  const { phone, world: board, me, refresh } = testPhone();
  const mine = me.home + 1;
  Object.assign(board.tiles[mine]!, { owner: me.id, kind: 'mine', level: 1 });
  refresh();
  Object.assign(phone, { tab: 'world', tile: mine });
  // Replaces the public snapshot with a shallow copy, so fields that are not named in the changes
  // stay as they were.
  const show = (changes: Partial<PhoneSnapshot>) => Object.assign(phone, { v: { ...phone.v, ...changes } });
  /** Marches on the selected sector, and nothing else on the board. */
  const march = (...kinds: string[]) =>
    show({
      marches: kinds.map((kind) => ({ id: 'x', kind, tile: phone.tile, army: 0, start: 0, end: 90 }) as PublicMarch),
    });
  // The greedy pattern cuts everything up to the sector card, so buttons among the map tools
  // cannot satisfy a match meant for the card.
  const card = () => world(phone).replace(/.*<div class="wa-sector">/s, '');
  return { phone, me, mine, show, march, card };
}

test('an own sector can be walled up while the varrow come, not while anybody else does', () => {
  const { phone, march, card } = onMap();
  expect(card()).toContain('data-act="fortify"');
  march('invasion');
  expect(card()).toContain('data-act="fortify"');
  march('attack');
  expect(card()).toContain('Contested sector');
  expect(card()).not.toContain('data-act="fortify"');
  // The dialog keeps the fortify button during the same attack, because its walls test does not
  // ask whether the sector is contested.
  expect(intel(phone)).toContain('data-act="fortify"');
});

test('a contested target is closed to capture, not to gathering; a passing convoy contests nothing', () => {
  const { phone, march, card } = onMap();
  const target = phone.m.targets[0]!;
  phone.tile = target;
  phone.m.gatherTargets = [target];
  const offers = () => [...card().matchAll(/data-act="(attack|gather)"/g)].map(([, action]) => action);
  march('convoy');
  expect(offers()).toEqual(['attack', 'gather']);
  // Finds the action of the first button that carries vr-go within its own tag, which is the
  // highlighted one.
  const saffron = () => card().match(/data-act="(\w+)"[^>]*vr-go/)![1];
  expect(saffron()).toBe('attack');
  visit(phone, 'gather');
  expect(saffron()).toBe('gather');
  // On the card a contest removes the capture button altogether, while the dialog still shows it,
  // disabled.
  march('siege');
  expect(offers()).toEqual(['gather']);
  expect(intel(phone)).toMatch(/data-act="attack"[^>]* disabled/);
});

test('a sector that the seat has just left says how long it waits, wherever an army could leave for it', () => {
  const { phone, card } = onMap();
  const target = phone.m.targets[0]!;
  phone.tile = target;
  phone.m.gatherTargets = [target];
  phone.m.withdrawals = [{ tile: target, until: phone.v.time + 12 }];
  // The lookahead skips buttons with a disabled attribute, so a page counts as open only if one of
  // the three orders can be pressed.
  const open = (page: string) => /data-act="(attack|gather|dispatch)"(?![^>]* disabled)/.test(page);
  expect([card(), intel(phone), deployment(phone)].map(open)).toEqual([false, false, false]);
  expect(card()).toContain('Contested · 0:12');
  for (const page of [intel(phone), deployment(phone)]) expect(page).toContain('next march in 12 s');
  phone.m.withdrawals = [];
  expect([card(), intel(phone), deployment(phone)].map(open)).toEqual([true, true, true]);
});

test('the card follows the march that the player watches; one that only passes stands above it', () => {
  const { phone, me, show, march, card } = onMap();
  phone.watching = 0;
  const follow = (kind: string) => {
    march(kind);
    // The march helper gives its marches the id x; here they get the seat's own id, so that the
    // watched operation 0 can be one of them.
    show({ marches: phone.v.marches.map((entry) => ({ ...entry, id: me.id })) });
    return card();
  };
  expect(follow('attack')).toMatch(/wa-here.*March.*vr-meter.*data-act="recall"/s);
  // A guard march is still described on the card, but without a progress meter.
  expect(follow('guard').match(/wa-here.*/s)![0]).not.toContain('vr-meter');
  expect(follow('convoy')).toMatch(/data-act="recall".*wa-here.*data-act="fortify"/s);
});
