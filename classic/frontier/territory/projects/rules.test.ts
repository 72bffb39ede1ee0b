/*
 * Tests how alliance projects are funded, on small hand-made boards. One test sends `project`
 * orders for human members through the season's order handler and checks stocks, levels and donor
 * rows. The other calls `invest` directly, with a fresh network each time, and changes stocks,
 * time and season between the calls to steer what the computer member chooses.
 */
import { expect, test } from 'vitest';
import { services } from '../../engine/services.ts';
import { network } from '../network/rules.ts';
import * as season from '../season/orders.ts';
import { WEST, emptyBoard, give, way } from '../fixture.ts';
import { invest } from './rules.ts';

test('members pay a project unit by unit, against the level that they see', () => {
  const [w, ann, friend, bob] = emptyBoard('ann', 'ann+', 'bob');
  for (const p of [ann, friend, bob]) p.food = p.metal = p.cores = 1000;
  const pay = (p = ann, count: unknown = 5, level: unknown = 0, id: unknown = 'roads') =>
    season.order(w, p, { type: 'project', id, count, level }, services);
  // The refusals come from the commander, a lot of 3, a level that is not the present one and an
  // id that is no own key of the table. Five units then go in, and ten more would pass the first
  // goal: 5 + 10 > 10.
  expect([pay(bob), pay(ann, 3), pay(ann, 5, 1), pay(ann, 5, 0, 'constructor'), pay(), pay(ann, 10)]).toEqual([
    false,
    false,
    false,
    false,
    true,
    false,
  ]);
  expect([ann.food, ann.metal, ann.cores]).toEqual([925, 910, 1000]);
  w.time = 9;
  expect(pay(friend)).toBe(true);
  const alliance = w.alliances[0]!;
  expect(alliance.projects).toEqual({ roads: { level: 1, paid: 0 } });
  expect(alliance.projectDonors).toEqual([
    { id: 'ann', count: 5, project: 'roads', at: 0 },
    { id: 'ann+', count: 5, project: 'roads', at: 9 },
  ]);
  expect(ann.reports[0]!.en).toBe('Highways · level 1 for the whole alliance.');

  // From the third level on every unit takes a crystal; the fifth is the last.
  alliance.projects!.roads = { level: 2, paid: 0 };
  expect([pay(ann, 10, 2), ann.cores]).toEqual([true, 990]);
  alliance.projects!.roads = { level: 5, paid: 0 };
  expect(pay(ann, 1, 5)).toBe(false);
  ann.food = 0;
  // The level-0 `trade` payment fails for want of food, and no `trade` entry appears, because the
  // project is stored after the price is paid.
  expect([pay(ann, 1, 0, 'trade'), alliance.projects]).toEqual([false, { roads: { level: 5, paid: 0 } }]);
});

test('computer members follow a human’s payment, and fortify in the iron tide', () => {
  const [w, ann, bot] = emptyBoard('ann', 'ann+');
  bot.bot = true;
  w.bots = [bot];
  w.players = [ann];
  bot.food = bot.metal = 600;
  const road = way(w, bot.home, w.tiles[bot.home]!.id - 3).slice(1);
  give(w, bot, ...road);
  const run = () => invest(w, services, network(w));
  run();
  const alliance = w.alliances[0]!;
  expect(alliance.projects).toEqual({ bastions: { level: 0, paid: 5 } });
  ann.food = ann.metal = 600;
  season.order(w, ann, { type: 'project', id: 'roads', count: 1, level: 0 }, services);
  bot.food = bot.metal = 400;
  run();
  expect(alliance.projects).toMatchObject({ roads: { paid: 2 }, bastions: { paid: 5 } });
  // The human's payment at time 0 counts until 300, so at 301 the computer member returns to its
  // own first choice, `bastions`.
  w.time = 301;
  run();
  expect(alliance.projects!.bastions!.paid).toBe(6);

  w.season = 2;
  bot.food = bot.metal = 600;
  give(w, bot, ...way(w, bot.home, WEST));
  run();
  // Cities come first.
  expect(w.tiles.filter(({ level }) => level > 1).map(({ id }) => id)).toEqual([WEST]);
});
