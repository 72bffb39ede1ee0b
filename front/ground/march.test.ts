/*
 * Checks the map's arithmetic and its advice: where sectors and cities lie, where a march is and
 * what it costs, which captures lead to a goal, and how marches are told apart. Tests of travel
 * and routes take their snapshot from `scene`, which builds 500 sectors anew on each call, so a
 * test may change its world without touching another's. Sectors count from 1 with 25 to a row, so
 * 2 and 26 touch sector 1, and a step down a row adds 25.
 */
import { expect, test } from 'vitest';
import type { PlayerSnapshot, Territory } from '../snapshot.ts';
import { center, city, sector } from './geometry.ts';
import { campaignPath, neighbours } from './campaign-route.ts';
import { conquest } from '../world/campaign/objective.ts';
import type { MapChoices } from '../world/choices.ts';
import { marchRelations } from '../world/landscape/march-lines.ts';
import { marchPosition, remaining } from './position.ts';
import { marchPreview, marchSeconds, trailOptions } from './travel.ts';

const MINE = 7;

/** A world in which the alliance holds sector 1, so that only its neighbours are open. */
function scene(change: (t: Territory) => Partial<Territory> = () => ({}), armies: object[] = []): PlayerSnapshot {
  const territories = Array.from({ length: 500 }, (_, i) => {
    const id = i + 1;
    // The closed lands carry 'border', the one code that campaignPath walks through on its way;
    // another code would cut the search off right behind 2 and 26.
    const open = id === 2 || id === 26;
    const t = {
      ...center(id),
      id,
      owner: id === 1 ? MINE : 0,
      rate: 100,
      available: open,
      blocked: open ? '' : 'Trop loin.',
      blockCode: open ? '' : 'border',
      until: 0,
    } as Territory;
    // The change is spread last, so it wins over the defaults; whatever it leaves out, such as
    // blockCode when only `until` is given, stays as built.
    return { ...t, ...change(t) };
  });
  const home = { sector: 1, ...center(1) };
  // The cast lets the snapshot hold only what these tests need. Without an economy, ownMarch
  // counts real distances instead of the fixed fast wait.
  return {
    now: 1000,
    player: { id: 3 },
    social: { alliance: { id: MINE }, territories },
    world: { home, available: 50, armies, trails: [] },
  } as unknown as PlayerSnapshot;
}

test('points, sectors and city places agree', () => {
  for (let id = 1; id <= 500; id++) expect(sector(center(id).x, center(id).y)).toBe(id);
  expect([sector(600, 600), sector(-3, 10), sector(20, 25), sector(19.9, 24.9)]).toEqual([500, 1, 27, 1]);
  // Slot 3 gives 3 × 337 + 249 = 1260: corner 2, place 260, hence sector 261 in column 10, row 10,
  // at 205 and 269.
  expect(city([1, 'A', 0, 3, 4])).toMatchObject({ sector: 261, x: 205, y: 269 });
  const places = Array.from({ length: 2000 }, (_, slot) => city([1, '', 0, slot, 0]));
  // All 2000 slots must land on different points; a factor sharing a divisor with 2000 would put
  // two cities on one place.
  expect(new Set(places.map(({ x, y }) => `${x} ${y}`)).size).toBe(2000);
  expect(places.every((place) => sector(place.x, place.y) === place.sector)).toBe(true);
});

test('countdowns round up', () => {
  const read = [61_001, 3_600_000, 3_725_000, 3_599_000, -5].map((until) => remaining(until, 0));
  expect(read).toEqual(['01:02', '1:00:00', '1:02:05', '59:59', '00:00']);
});

test('an army called back starts home from where it had come to', () => {
  const army = { phase: 'return', depart: 0, due: 40, travel: 100 } as const;
  const [home, target] = [
    { x: 0, y: 0 },
    { x: 100, y: 50 },
  ];
  // Without `from`, the turning point comes from the times: 40 of 100 seconds is a share of 0.4,
  // so the way home starts at (40, 20) and is half done at 20.
  expect(marchPosition(army, home, target, 0)).toEqual({ x: 40, y: 20 });
  expect(marchPosition(army, home, target, 20)).toEqual({ x: 20, y: 10 });
  expect(marchPosition({ ...army, from: { x: 10, y: 10 } }, home, target, 0)).toEqual({ x: 10, y: 10 });
  expect(marchPosition(army, home, undefined, 0)).toBeNull();
  // The map's view moves there; a city's own id must not come along.
  const gathering = { ...army, phase: 'rally' } as const;
  // toEqual refuses extra keys, so handing back the whole city instead of a bare point would fail
  // here.
  expect(marchPosition(gathering, city([61, 'A', 0, 3, 4]), target, 0)).toEqual({ x: 205, y: 269 });
});

test('a march costs half a minute and a second a unit, half of it on a trail; three detachments are all', () => {
  const land = { owner: 0, available: true, blocked: '', x: 131, y: 12 } as Territory;
  // From x 10 to x 131 is 121 units: 30 + 121 = 151, and half of it, 75.5, rounds up to 76.
  // marchPreview only asks whether a trail is given; it is trailOptions that drops those that have
  // ended.
  expect(marchPreview(scene(), land, { sector: 1, until: 1 })).toMatchObject({ normal: 151, travel: 76, reason: '' });
  // 95 and 168 units are 193 in a straight line.
  expect(marchSeconds({ x: 105, y: 19 }, center(176), false)).toBe(223);
  const out = (phase: string) => ({ player: 3, phase, sector: 9 });
  // An army in the 'war' phase takes up no detachment, so only two count here; a rally in its
  // stead makes three.
  expect(marchPreview(scene(undefined, [out('out'), out('guard'), out('war')]), land).full).toBe(false);
  expect(marchPreview(scene(undefined, [out('out'), out('guard'), out('rally')]), land).reason).toMatch('trois');
  const s = scene(({ id }) => ({ available: true, owner: id === 3 ? 9 : 0 }), [out('out')]);
  // Sector 2's trail ends exactly now and is left out. The free lands 1 and 27 come first, the
  // nearer ahead, then 3, which others hold, then 9, where an own army is already bound.
  s.world.trails = [9, 3, 1, 27, 2].map((id) => ({ sector: id, until: id === 2 ? s.now : 5000 }));
  expect(trailOptions(s).map(({ t, rank }) => [t.id, rank])).toEqual([
    [1, 0],
    [27, 0],
    [3, 1],
    [9, 3],
  ]);
});

test('a campaign leads from the frontier around what stays closed', () => {
  expect([neighbours(1), neighbours(263), neighbours(500)]).toEqual([
    [2, 26],
    [238, 262, 264, 288],
    [475, 499],
  ]);
  expect(campaignPath(scene(), 4)).toEqual([2, 3, 4]);
  // Sector 3 is closed until 2000 while the clock stands at 1000, so the search drops to the
  // second row and climbs back from 29 to 4.
  expect(
    campaignPath(
      scene(({ id }) => (id === 3 ? { until: 2000 } : {})),
      4,
    ),
  ).toEqual([2, 27, 28, 29, 4]);
  // A land waiting for its day may be the goal itself, but never a step towards another goal.
  const capital = scene(({ id }) => (id === 4 ? { blockCode: 'calendar' } : {}));
  expect(campaignPath(capital, 4)).toEqual([2, 3, 4]);
  expect(campaignPath(capital, 5)).not.toContain(4);
  expect(campaignPath(scene(), 1)).toEqual([]);
});

test('no advice leads against a stronghold’s own soldiers while they are too many', () => {
  const s = scene(({ id }) => (id === 2 ? { rate: 600 } : {}), [{ player: 0, sector: 2, count: 150 }]);
  // Each call leaves its number of soldiers in the shared snapshot, so the order of the calls
  // matters: the last campaignPath below still counts with 179.
  const advice = (available: number) => {
    s.world.available = available;
    const [near, wanted] = [{}, { path: campaignPath(s, 2) }].map((c) => conquest(c as MapChoices, s)?.id);
    return { near, wanted, way: campaignPath(s, 4) };
  };
  // A garrison of 150 asks for 1.2 × 150 = 180 soldiers, so 179 is one too few and the way to 4
  // avoids sector 2.
  expect(advice(179)).toEqual({ near: 26, wanted: 26, way: [26, 27, 28, 3, 4] });
  expect(advice(180)).toEqual({ near: 2, wanted: 2, way: [2, 3, 4] });
  // With no land left to the alliance and every sector open, a goal may be its own first step.
  // Only the stronghold may not, hence the start in 1 beside it.
  for (const t of s.social.territories!) Object.assign(t, { owner: 0, available: true, blocked: '', blockCode: '' });
  expect(advice(179)).toEqual({ near: 1, wanted: 1, way: [4] });
  expect(campaignPath(s, 2)).toEqual([1, 2]);
});

test('only a march towards the own side is an attack', () => {
  const groups = [
    { id: 8, relation: 'truce' },
    { id: 9, relation: 'war' },
    { id: 10, relation: 'allied' },
  ] as const;
  const army = (alliance: number, phase: 'out' | 'return' | 'guard', at = 1) => ({
    player: alliance * 10,
    alliance,
    phase,
    sector: at,
  });
  // Sector 1 is the alliance's and sector 2 nobody's. Of the armies below, only the one at war
  // that is still going out to sector 1 counts as an attack.
  const relation = marchRelations(
    3,
    MINE,
    [...groups],
    [
      { id: 1, owner: MINE },
      { id: 2, owner: 0 },
    ],
    [],
  );
  const seen = [army(9, 'out'), army(9, 'return'), army(9, 'out', 2), army(8, 'out'), army(10, 'out')].map(relation);
  expect(seen).toEqual(['attack', 'neutral', 'neutral', 'neutral', 'ally']);
});
