/*
 * Exercises what a city exchanges with the strategic world: lent soldiers, parcels, items,
 * surpluses and orders. Most cases start from a fresh city with one commander, change it through
 * the hall's functions and read the result from the commander or the report. Sleep is imitated by
 * copying the world through JSON and resuming it at a later date, so a case can compare the city
 * before and after. The last case moves in a mid-season commander instead and sets many works
 * going at once.
 */
import { expect, it } from 'vitest';
import type { Commander, World } from '../../../classic/frontier/ground/records.ts';
import { act } from '../../../classic/frontier/engine/act.ts';
import type { Order } from '../../../classic/frontier/engine/commands.ts';
import { migrate } from '../../../classic/frontier/engine/migrate.ts';
import { timedTasks } from '../../../classic/frontier/progression/timed-tasks.ts';
import { midSeason } from '../../../tools/play/board.ts';
import { emigrate } from './emigration.ts';
import { achievements } from '../../../classic/frontier/progression/residents/rules.ts';
import { requirement } from '../../../classic/frontier/progression/paragons/rules.ts';
import type { Parcel } from '../../../front/realm/city/city.ts';
import { resume } from '../../../classic/frontier/engine/resume.ts';
import { createWorld, join } from '../../../classic/frontier/engine/world-creation.ts';
import { tick } from '../../../classic/frontier/engine/world-step.ts';
import { wake } from '../../campaigns/campaign.ts';
import * as hall from './hall.ts';

const NOW = Date.UTC(2026, 4, 4, 9, 30);

function city(): { w: World; p: Commander } {
  const w = createWorld(5, NOW, { individualCity: true });
  const p = join(w, hall.SEAT, 'Ann')!;
  hall.moveIn(w, p);
  Object.assign(p, { food: 5000, metal: 5000, cores: 500 });
  return { w, p };
}

/** The same city after a sleep. */
function sleep({ w }: { w: World }, seconds: number): { w: World; p: Commander } {
  // The JSON round trip leaves the given city as it was, and savedAt lets resume work out the
  // length of the sleep.
  const copy = JSON.parse(JSON.stringify({ ...w, savedAt: NOW })) as World;
  resume(copy, NOW + seconds * 1000);
  return { w: copy, p: copy.players[0]! };
}

it('aims an item at a work that began before the city fell asleep', () => {
  const before = city();
  expect(act(before.w, hall.SEAT, { type: 'build', id: 'hq' })).toBe(true);
  expect(act(before.w, hall.SEAT, { type: 'research', id: 'tactics' })).toBe(true);
  const { itemTargets } = hall.report(before.w, before.p).note.stocks;
  // Each key names the level that the work leads to: headquarters go from 1 to 2, tactics from 0
  // to 1.
  expect([itemTargets.build[0]!.key, itemTargets.study[0]!.key]).toEqual(['hq/2', 'tactics/1']);

  // Waking moves the start and the end of every work.
  const { w, p } = sleep(before, 3);
  const left = p.study!.end - w.time;
  hall.grant(w, p, { item: { id: 'study', target: 'tactics/1' } });
  // The item takes off at most 300 seconds. With less than that left the study ends and p.study is
  // gone, so the whole remainder counts as taken.
  expect(p.study ? left - (p.study.end - w.time) : left).toBeCloseTo(Math.min(300, left));
  hall.grant(w, p, { item: { id: 'build', target: 'hq/2' } });
  while (p.job) hall.grant(w, p, { item: { id: 'build', target: 'hq/2' } });
  expect(p.buildings.hq).toBe(2);
  const late = { item: { id: 'build', target: 'hq/2' } };
  // At level 2 the headquarters have no open work named hq/2, so no target is found and the grant
  // throws instead of hastening another work.
  expect(() => hall.grant(w, p, late)).toThrow('Cible indisponible ou déjà modifiée. Ton objet est conservé.');
});

it('locks a team that serves in the world, also while another order replaces it', () => {
  const { w, p } = city();
  const lead = { army: 0, ids: ['nova', 'bram'] };
  const lent = hall.grant(w, p, { soldiers: { count: 10, squad: lead } })!;
  expect(lent.team!.heroes.map(({ name, portrait }) => [name, portrait])).toEqual([
    ['Nova', 0],
    ['Bram', 1],
  ]);
  // Ten of the 28 soldiers are lent, so 18 stay free, and the first squad is not ready while its
  // heroes are out.
  const { free, squads } = hall.report(w, p).note;
  expect([free, squads.map(({ ready }) => ready)]).toEqual([18, [false, true, true]]);
  expect(() => hall.grant(w, p, { soldiers: { count: 5, squad: lead } })).toThrow('Ces héros sont déjà en mission.');

  // The soldiers in back come home before the new ones leave: 18 + 10 - 20 makes 8 at home and 20
  // away. The same heroes may go again because their old entry is removed first.
  const more = hall.grant(w, p, { soldiers: { count: 20, squad: lead, back: lent } })!;
  expect([p.troops, p.worldAway]).toEqual([8, 20]);
  const parcel = { id: 3, commander: 1, soldiers: more, goods: { food: 50 }, journal: 'wonWorld' } as const;
  const food = p.food;
  // The second delivery repeats parcel 3, which the courier has already noted, so soldiers and
  // food arrive once.
  for (const parcels of [[parcel], [parcel]]) hall.receive(w, p, { parcels, teams: [], fast: false });
  expect([p.troops, p.worldAway, p.worldTeams, p.food - food]).toEqual([28, 0, [], 50]);
});

it('sets a surplus aside every quarter of an hour, also while the city sleeps', () => {
  const { w, p } = city();
  const metal = p.metal;
  // The quarry appears in neither list, because a building at level 0 is skipped.
  expect(hall.surplus(w, p)).toEqual({
    harvest: { mill: { resource: 'food', amount: 12 }, foundry: { resource: 'metal', amount: 12 } },
    harvestWait: {},
  });
  // The second call fails because the first restarted the wait. Plain objects inherit a property
  // called constructor, so only a check for own keys refuses that name.
  expect([hall.collect(w, p, 'foundry'), hall.collect(w, p, 'foundry'), hall.collect(w, p, 'constructor')]).toEqual([
    true,
    false,
    false,
  ]);
  expect(p.metal).toBe(metal + 12);
  tick(w, 60);
  // A quarter of an hour is 900 seconds, and 60 of them have passed.
  expect(hall.surplus(w, p).harvestWait).toEqual({ foundry: 840 });
  const later = sleep({ w }, 900);
  expect(Object.keys(hall.surplus(later.w, later.p).harvest)).toEqual(['mill', 'foundry']);
});

it('carries out an order that comes twice only once', () => {
  const { w, p } = city();
  const courier = hall.moveIn(w, p);
  const ids = Array.from({ length: 300 }, (_, i) => String(i));
  expect(ids.every((id) => hall.isNew(courier, id) && !hall.isNew(courier, id))).toBe(true);
  // After 300 orders the list holds the last 200, from 100 to 299, so 150 is still known, while 50
  // would count as new again.
  expect(hall.isNew(courier, '150')).toBe(false);
  expect(courier.orders.length).toBeLessThan(300);
});

it('conquers nothing around the city, and gives back what earlier versions let it take', () => {
  const { w, p } = city();
  const near = p.home + 1;
  hall.obey(w, p, { type: 'attack', tile: near, army: 0, count: 28 });
  // The order is answered with a notice and does not reach act, so no march starts.
  expect([w.marches, p.notice!.fr]).toEqual([[], expect.stringContaining('carte du monde')]);

  // Calling act directly passes by the filter in obey. With the nine tiles below it makes a city
  // that holds an alliance and land beyond its home.
  act(w, hall.SEAT, { type: 'create', name: 'Seule' });
  for (const tile of w.tiles.slice(near, near + 9)) tile.owner = p.id;
  const { world } = wake('c', JSON.stringify(w), 0, 0, NOW, true);
  expect(world.tiles.filter(({ owner }) => owner === p.id).map(({ id }) => id)).toEqual([p.home]);
  expect([world.players[0]!.alliance, world.players[0]!.cores]).toEqual([null, p.cores]);
  sleep({ w: world }, 60);
});

it('counts deeds in the world for everything that the city asks of its commander', () => {
  const { w, p } = city();
  const deeds: Omit<Parcel, 'id' | 'commander'>[] = [
    { journal: 'harvestedWorld', goods: { food: 30, metal: 30 } },
    { journal: 'solvedWorld' },
    { journal: 'wonWorld' },
    { journal: 'alliedWorld' },
    { journal: 'struckWorld', times: 12 },
    { journal: 'felledWorld' },
    { journal: 'treatedWorld' },
  ];
  const { food } = p;
  // Numbers start at 1, since a new courier stands at 0 and skips parcels up to its own number.
  const parcels = deeds.map((deed, i) => ({ id: i + 1, commander: 1, ...deed }));
  hall.receive(w, p, { parcels, teams: [], fast: false });
  expect(achievements(p)).toMatchObject({ jules: 60, lila: 1, mara: 1 });
  // The 30 food and 30 metal add up to 60 gathered, and the single parcel with 12 strikes gives
  // 120 for titan.
  expect(p.astrolabe.current.values).toMatchObject({ gathered: 60, signals: 1, lands: 1, teamWin: 1, titan: 120 });
  expect([requirement(p, 'rook')!.progress, requirement(p, 'nimbus')!.progress]).toEqual([1, 1]);
  expect(p.drone!.earned).toEqual({ signals: 3, capture: 1, siegeWin: 3, slay: 8 });
  expect(p.food - food).toBe(30);
  sleep({ w }, 60);

  // A radar reaches further, a market carries more.
  Object.assign(p.buildings, { radar: 3, market: 5 });
  // Number 9 lies above the 7 already taken in, so the same goods count again. The load is now 30
  // × 1.05 × 1.5 = 47.25, rounded to 47, which makes 77 food in all.
  hall.receive(w, p, { parcels: [{ ...parcels[0]!, id: 9 }], teams: [], fast: false });
  expect(p.food - food).toBe(30 + Math.round(30 * 1.05 * 1.5));
});

it('ends all that runs within two seconds when the fast mode begins, and its copy loads at once', () => {
  const former = midSeason(131, 0);
  const w = emigrate(JSON.stringify(former), former.players[0]!.id, NOW)!;
  const p = w.players[0]!;
  hall.moveIn(w, p);
  Object.assign(p, { food: 1e6, metal: 1e6, cores: 999, troops: 120, wounded: { count: 9, roster: {} } });
  p.astrolabe.level = 2;
  p.buildings.lab = 12;
  p.veterans.xp.fill(1400);
  const orders: Order[] = [
    { type: 'build', id: 'mill' },
    { type: 'build', id: 'lab' },
    { type: 'research', id: 'agronomy' },
    { type: 'musterAdd', count: 20, revision: 0 },
    { type: 'refine' },
    { type: 'forge', id: 'ember' },
    { type: 'heal' },
    { type: 'drill', id: 'armor', count: 5 },
    { type: 'promote', id: 'infantry', count: 5 },
    { type: 'honorBranch', branch: 0, level: 0 },
    { type: 'wonderBuild', level: 2 },
    { type: 'restoreSite', site: 0 },
    ...[0, 1, 2].map((revision): Order => ({ type: 'factoryMake', index: 4, count: 5, revision })),
  ];
  // Comparing the list of refused orders with an empty one names the culprit when an order fails.
  expect(orders.filter((order) => !act(w, p.id, order))).toEqual([]);
  tick(w, 1);
  const works = [...timedTasks(p), p.outskirts.job!, ...p.factory.queue];
  // The fifteen orders give fifteen works, each with more than two seconds to go, so their early
  // end below comes from the fast mode.
  expect([works.length, works.every(({ end }) => end > w.time + 2)]).toEqual([15, true]);

  hall.receive(w, p, { parcels: [], teams: [], fast: true });
  const copy = migrate(JSON.parse(JSON.stringify(w)) as World, NOW).players[0]!;
  // The factory makes one entry after another, so its three entries end two seconds apart, and two
  // are still queued when the other works are done.
  expect(copy.factory.queue.map(({ end }) => end - w.time)).toEqual([2, 4, 6]);
  tick(w, 2);
  expect([timedTasks(p), p.outskirts.job, p.factory.queue.length]).toEqual([[], null, 2]);
});
