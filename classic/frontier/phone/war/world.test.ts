import { expect, test } from 'vitest';
import type { PhoneSnapshot } from '../../../frames.ts';
import type { PublicMarch } from '../../engine/snapshots.ts';
import { testPhone } from '../shell/fixture.ts';

/** A phone on the world map, with an own mine beside the headquarters selected. */
function onMap() {
  const { shell, world, me, refresh } = testPhone();
  const mine = me.home + 1;
  Object.assign(world.tiles[mine], { owner: me.id, kind: 'mine', level: 1 });
  refresh();
  Object.assign(shell.state, { tab: 'world', tile: mine });
  const show = (changes: Partial<PhoneSnapshot>) => Object.assign(shell.state, { v: { ...shell.v, ...changes } });
  /** Marches on the selected sector, and nothing else on the board. */
  const march = (...kinds: string[]) =>
    show({
      marches: kinds.map(
        (kind) => ({ id: 'x', kind, tile: shell.state.tile, army: 0, start: 0, end: 90 }) as PublicMarch,
      ),
    });
  const card = () => shell.screens.world.world().replace(/.*<div class="vr-sector">/s, '');
  return { shell, me, mine, show, march, card };
}

test('an own sector can be walled up while the varrow come, not while anybody else does', () => {
  const { shell, march, card } = onMap();
  expect(card()).toContain('data-act="fortify"');
  march('invasion');
  expect(card()).toContain('data-act="fortify"');
  march('attack');
  expect(card()).toContain('Contested sector');
  expect(card()).not.toContain('data-act="fortify"');
  expect(shell.screens.world.intel()).toContain('data-act="fortify"');
});

test('a contested target is closed to capture, not to gathering; a passing convoy contests nothing', () => {
  const { shell, march, card } = onMap();
  const [target] = shell.m.targets;
  shell.state.tile = target;
  shell.m.gatherTargets = [target];
  const offers = () => [...card().matchAll(/data-act="(attack|gather)"/g)].map(([, action]) => action);
  march('convoy');
  expect(offers()).toEqual(['attack', 'gather']);
  march('siege');
  expect(offers()).toEqual(['gather']);
  expect(shell.screens.world.intel()).toMatch(/data-act="attack"[^>]* disabled/);
});

test('the card follows the march that the player watches; one that only passes stands above it', () => {
  const { shell, me, show, march, card } = onMap();
  shell.state.watching = 0;
  const follow = (kind: string) => {
    march(kind);
    show({ marches: shell.v.marches.map((entry) => ({ ...entry, id: me.id })) });
    return card();
  };
  expect(follow('attack')).toMatch(/vr-place.*March.*vr-meter.*data-act="recall"/s);
  expect(follow('guard').match(/vr-place.*/s)![0]).not.toContain('vr-meter');
  expect(follow('convoy')).toMatch(/data-act="recall".*vr-place.*data-act="fortify"/s);
});
