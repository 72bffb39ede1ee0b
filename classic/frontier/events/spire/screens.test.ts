/*
 * Plays the tower and heirloom screens through a test phone, by pressing buttons and reading the
 * rendered pages. Orders are not merely recorded: they run against a real world, whose new state
 * is then shown to the phone. The tests advance that world themselves to get a fight decided.
 */
import { expect, test } from 'vitest';
import { act } from '../../engine/act.ts';
import type { Order } from '../../engine/commands.ts';
import { tick } from '../../engine/world-step.ts';
import { testPhone } from '../../phone/shell/fixture.ts';

/**
 * A strong squad of three with three floors cleared in house 0, so floor 4 is the next one.
 */
function climber() {
  const kit = testPhone();
  const { world, me, refresh, send } = kit;
  me.formations = [['nova', 'bram', 'iris'], [], []];
  for (const id of me.formations[0]!) {
    me.heroes[id] = 30;
    me.stars[id] = 5;
  }
  me.spire.cleared[0] = 3;
  refresh();
  // Applies the order at once and refreshes, so the following line of a test already sees its
  // effect.
  send.mockImplementation((order: Order) => {
    act(world, me.id, order);
    refresh();
  });
  return kit;
}

test('a tower offers the floor after the last one, with its prize', () => {
  const { press, body } = climber();
  press('spHouse', 0);
  const page = body('spFloor');
  expect(page).toContain('Floor 4 / 10');
  // Twelve for the first time, four for the day, one each for Nova and Iris.
  expect(page).toContain('✦ 18 sparks');
  // Floor 5 stays shut until floor 4 is cleared.
  expect(page).toMatch(/data-act="spChoose" data-id="5"[^>]* disabled/);
});

test('a climb goes on with a boon and ends at the second press', () => {
  const { phone, world, press, body, refresh, send } = climber();
  press('spHouse', 0);
  press('spStart', 4);
  expect(phone.dialog).toBe('lgFight');
  expect(body('spHome')).toContain('Fight 1/3');
  // The refresh belongs inside the loop, because its condition reads the phone's view and not the
  // world.
  while (phone.m.spire.run?.live) {
    tick(world, 1);
    refresh();
  }
  const rest = body('spFloor');
  expect(rest).toContain('Rest before fight 2 / 3');
  expect(body('spHome')).toMatch(/data-act="spHouse" data-id="0"[^>]* disabled/);
  press('spNext', 'camp');
  expect(phone.m.spire.run).toMatchObject({ round: 1, picks: ['camp'] });
  while (phone.m.spire.run?.live) {
    tick(world, 1);
    refresh();
  }
  // The first press only arms the button, so the last order sent is still the one for the boon.
  press('spEnd');
  expect(send.mock.lastCall![0].type).toBe('spireNext');
  expect(body('spHome')).toContain('End this climb?');
  press('spEnd');
  expect(phone.m.spire.run).toBeNull();
});

test('an heirloom grows for sparks until its last rank', () => {
  const { me, press, body, refresh, phone } = climber();
  me.heirlooms = { dust: 20, items: { nova: { rank: 3, mode: '' } } };
  refresh();
  press('spPick', 'nova');
  // Rank 3 has no gem yet, hence no affinity to choose.
  expect(body('spItem')).toMatch(/data-act="spMode" data-id="ward"[^>]* disabled/);
  press('spUp', 'nova');
  // The step to rank 4 costs 2 sparks and brings the first gem, with force as its mode.
  expect(phone.m.heirlooms).toEqual({ dust: 18, items: { nova: { rank: 4, mode: 'force' } } });
  press('spMode', 'ward');
  expect(phone.m.heirlooms.items.nova!.mode).toBe('ward');
  me.heirlooms.items.nova!.rank = 12;
  refresh();
  expect(body('spItem')).toContain('Maximum');
  expect(body('spItem')).not.toContain('data-act="spUp"');
});
