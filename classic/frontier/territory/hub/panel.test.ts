import { expect, test } from 'vitest';
import { join } from '../../engine/world-creation.ts';
import { act } from '../../engine/act.ts';
import type { Order } from '../../engine/commands.ts';
import { testPhone } from '../../phone/shell/fixture.ts';
import type { SeasonReviewView } from '../season/archive.ts';
import { receive, rollover } from './panel.ts';
import { margin } from './standing.ts';

/** Ana leads one alliance, Ben another. */
function hub() {
  const seat = testPhone();
  const { world, phone } = seat;
  join(world, 'ben', 'Ben', '#d63b2f');
  for (const [id, name] of [
    ['ana', 'Gulls'],
    ['ben', 'Terns'],
  ] as const)
    act(world, id, { type: 'create', name } as Order);
  const [own, other] = world.alliances;
  const refresh = () => {
    seat.refresh();
    receive(phone);
  };
  refresh();
  return { ...seat, refresh, own, other };
}

test('a war is declared at the second press, and not after another one began', () => {
  const { press, send, body, other, world, refresh, phone } = hub();
  press('twOpen', 'war');
  press('twChallenge', other!.id);
  press('twWar', 'ash');
  expect(send).not.toHaveBeenCalled();
  expect(body('twWorld')).toContain('data-act="twWar"');

  act(world, 'ana', { type: 'war', id: 'frost' });
  refresh();
  press('twWar', other!.id);
  expect(send).not.toHaveBeenCalled();
  expect(phone.chosen.hub.tab).toBe('war');

  world.tarrowen.wars = [];
  refresh();
  press('twChallenge', other!.id);
  press('twWar', other!.id);
  expect(send).toHaveBeenCalledExactlyOnceWith({ type: 'war', id: other!.id });
});

test('an operation is chosen, withdrawn and confirmed; every press shows what comes next', () => {
  const { press, send, body, world, refresh, other } = hub();
  act(world, 'ana', { type: 'war', id: other!.id });
  refresh();
  press('twOpen', 'war');
  press('twSelectPlan', 'advance');
  press('twSelectPlan', 'advance');
  press('twPlan', 'advance');
  expect(send).not.toHaveBeenCalled();
  press('twSelectPlan', 'siege');
  expect(body('twWorld')).toMatch(/data-act="twPlan" data-id="siege"/);
  press('twPlan', 'siege');
  expect(send).toHaveBeenCalledExactlyOnceWith({ type: 'warPlan', id: 'siege' });

  act(world, 'ana', { type: 'warPlan', id: 'siege' });
  refresh();
  expect(body('twWorld')).toContain('Operation underway');
});

test.each([
  { paid: 7, wish: 10, count: 1 },
  { paid: 3, wish: 10, count: 5 },
  { paid: 0, wish: 5, count: 5 },
])('with $paid of 10 lots paid and a wish for $wish, $count are paid', ({ paid, wish, count }) => {
  const { press, body, own, refresh, send } = hub();
  own!.projects = { roads: { level: 0, paid } };
  refresh();
  press('twOpen', 'projects');
  press('twPacks', `roads-${wish}`);
  expect(body('twWorld')).toContain(`data-id="roads-0-${count}"`);
  press('twDonate', `roads-0-${count}`);
  expect(send).toHaveBeenCalledWith({ type: 'project', id: 'roads', level: 0, count });
});

test('another season begins on the map, with nothing chosen', () => {
  const { phone, world, press, refresh } = hub();
  const { site } = phone.chosen.hub;
  press('twRegion', world.tiles.find(({ kind }) => kind === 'city')!.id);
  expect(phone.chosen.hub.site).not.toBe(site);
  press('twTab', 'rank');
  refresh();
  expect(phone.chosen.hub.tab).toBe('rank');
  world.season++;
  refresh();
  expect(phone.chosen.hub).toMatchObject({ tab: 'map', site: null });
});

test.each([
  [[0, 0], 0, 'No points yet'],
  [[5], 0, 'In the lead'],
  [[0], 0, 'No points yet'],
  [[5, 5], 1, 'Tied with A'],
  [[9, 5], 0, '4 pts ahead of B'],
  [[9, 5, 2], 2, '7 pts behind A'],
])('scores %j seen from place %i: %s', (scores, place, text) => {
  testPhone();
  const list = scores.map((score, i) => ({ name: 'ABC'.charAt(i), score }));
  expect(margin(list, list[place]!)).toBe(text);
});

test('past seasons are asked for once; an answer to an older question is dropped', () => {
  const { phone, press, send, body } = hub();
  const answer = (season: number) => {
    const review = { season, sides: [], people: [], reigns: [], passagePrizes: [] } as unknown as SeasonReviewView;
    phone.m.tarrowen.review = review;
    receive(phone);
  };
  phone.v.tarrowen.archived = [12, 11];

  answer(9);
  expect(send).toHaveBeenCalledExactlyOnceWith({ type: 'seasonReview', id: '' });
  expect(phone.chosen.hub.review).toBeNull();
  send.mockClear();

  rollover(phone);
  press('twReview', 11);
  expect(send.mock.calls).toEqual([[{ type: 'seasonReview', id: '12' }], [{ type: 'seasonReview', id: '11' }]]);
  answer(12);
  expect(send).toHaveBeenCalledTimes(2);
  expect(body('twResults')).toContain('Refresh');
  answer(11);
  answer(11);
  expect(send).toHaveBeenCalledTimes(3);
  expect(body('twResults')).toContain('No winner');

  press('twReview', 11);
  expect(send).toHaveBeenCalledTimes(3);
});
