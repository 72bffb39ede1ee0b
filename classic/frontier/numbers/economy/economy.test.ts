/*
 * Pins the economy's numbers: prices, payment, recruiting, alliance scores, income and the defense
 * of sectors. Prices are worked out from a commander alone, and `pay` then accepts or refuses them
 * and leaves a notice on refusal. The land tests compare the fast walks over the whole board with
 * a plain calculation or with one call at a time.
 */
import { describe, expect, test } from 'vitest';
import type { Commander, World } from '../../ground/records.ts';
import { busyTiles } from '../armies.ts';
import { commander } from '../../engine/commander.ts';
import { ally, everyone, tileOf } from '../../ground/lookups.ts';
import { createWorld, join } from '../../engine/world-creation.ts';
import { defense, gatherTargets, income, landYields, ownerDefenses } from './income.ts';
import { pay, recruit, tally } from './payment.ts';
import { buildCost, expandCost, heroCost, researchCost, starCost, trainCost } from './prices.ts';

/**
 * Every call builds a new world from the same arguments, so a test may change levels, stocks or
 * seasons without touching the next one.
 */
function town(): [World, Commander] {
  const w = createWorld(1, 0, { individualCity: true });
  return [w, join(w, 'ann', 'Ann')!];
}

describe('prices without bonuses', () => {
  test.each([
    ['hq', 1, { food: 15, metal: 42, seconds: 18, hq: 1, land: 1, requires: [{ id: 'barracks', level: 1, have: 1 }] }],
    ['hq', 4, { food: 240, metal: 476, seconds: 166, hq: 4, land: 1, requires: [{ id: 'lab', level: 4, have: 1 }] }],
    [
      'hq',
      5,
      { food: 375, metal: 703, seconds: 237, hq: 5, land: 2, requires: [{ id: 'hospital', level: 5, have: 1 }] },
    ],
    ['barracks', 1, { food: 15, metal: 22, seconds: 9, hq: 2, land: 1 }],
    ['depot', 0, { food: 30, metal: 40, seconds: 12, hq: 1, requires: [] }],
    [
      'airfield',
      0,
      {
        food: 150,
        metal: 200,
        seconds: 60,
        hq: 8,
        requires: [
          { id: 'hangar', level: 3, have: 0 },
          { id: 'radar', level: 5, have: 0 },
        ],
      },
    ],
  ])('%s from level %i', (id, level, cost) => {
    const [, p] = town();
    p.buildings[id] = level;
    // `toEqual` treats an undefined key as absent, so a row may leave out `land` or `requires`
    // only where the price has no value for it. Crystals are 0 in every row.
    expect(buildCost(p, id)).toEqual({ cores: 0, ...cost });
  });

  test.each([
    [0, { food: 18, metal: 30, cores: 0, seconds: 20, hq: 1, lab: 1 }],
    [1, { food: 72, metal: 83, cores: 1, seconds: 56, hq: 1, lab: 2 }],
  ])('a study from level %i', (level, cost) => {
    const [, p] = town();
    p.research.tactics = level;
    expect(researchCost(p, 'tactics')).toEqual(cost);
  });

  test('land, heroes and recruits', () => {
    const [, p] = town();
    const land = (step: number) => expandCost({ land: step });
    // `Object.values` follows the order in which the price lists its keys, so reordering them
    // breaks this check even if the amounts stay the same.
    expect([1, 2, 3].map(land).map((cost) => Object.values(cost!))).toEqual([
      [85, 110, 4, 0, 1],
      [340, 440, 8, 0, 5],
      [765, 990, 12, 0, 9],
    ]);
    const hiring = ['iris', 'volt', 'nyx', 'atlas', 'orion', 'sol', 'odin'].map((id) => heroCost(p, id)!);
    expect(hiring.map(({ cores, hq }) => [cores, hq])).toEqual([
      [8, 1],
      [10, 2],
      [12, 3],
      [14, 4],
      [6, 1],
      [12, 3],
      [22, 5],
    ]);
    // The copy raises nova's stars for this one call; the checks below still use the unchanged
    // `p`.
    expect(starCost({ ...p, stars: { ...p.stars, nova: 4 } }, 'nova')).toMatchObject({ cores: 8, shards: 20 });
    // 36 places, 28 taken: the room is smaller than the batch.
    expect(trainCost(p)).toMatchObject({ food: 24, count: 8, seconds: 9 });
    // With all 36 places taken there is no price at all, rather than one for zero recruits.
    expect(trainCost({ ...p, troops: 36 })).toBeNull();
  });

  test('nothing is sold beyond the last level', () => {
    const [, p] = town();
    p.buildings.mill = 25;
    p.research.tactics = 20;
    p.heroes.nova = 40;
    // Each level set above is the last one, as is land 6. The missing price is `null`, which `pay`
    // refuses.
    expect([buildCost(p, 'mill'), researchCost(p, 'tactics'), heroCost(p, 'nova'), expandCost({ land: 6 })]).toEqual(
      Array(4).fill(null),
    );
  });
});

describe('payment', () => {
  test('names the first missing building before it looks at stocks', () => {
    const [w, p] = town();
    // A new town's 240 food and 220 metal would cover the 150 and 200 asked, so stocks are not the
    // reason for the refusal. Hangar and radar are both too low, and the notice names the one
    // listed first.
    expect(pay(w, p, buildCost(p, 'airfield'))).toBe(false);
    expect(p.notice).toMatchObject({
      fr: 'Termine d’abord Hangar au niveau 3.',
      en: 'Finish Hangar at level 3 first.',
    });
    expect(pay(w, p, null)).toBe(false);
    expect(p.notice!.en).toBe('Check headquarters level and resources.');
  });

  test('a cost without crystals leaves their stock whole', () => {
    const [w, p] = town();
    expect(pay(w, p, { food: 40, metal: 20 })).toBe(true);
    // 240 food and 220 metal less the price. The 16 crystals must survive a price that has no
    // `cores` key, where a bare subtraction would give NaN.
    expect([p.food, p.metal, p.cores]).toEqual([200, 200, 16]);
  });

  test('a draw takes two steps of the stream and never brings a paragon', () => {
    const [w, p] = town();
    p.tickets = 400;
    // Copied before the first draw, so that both worlds start from the same seed.
    const twin = structuredClone(w);
    while (p.tickets) recruit(w, p, p.tickets % 10 === 0);
    // 400 tickets at two steps each make 800. The product stays below 2 ** 53, so plain numbers
    // hold it exactly and the two seeds can be compared for equality. A draw that took one step
    // more or less would shift every later result from this seed.
    for (let i = 0; i < 800; i++) twin.seed = (twin.seed * 1_664_525 + 1_013_904_223) % 2 ** 32;
    expect(w.seed).toBe(twin.seed);
    expect(p.heroes.sylva).toBe(0);
    expect(p.heroes.titan).toBe(1);
    // The loop above has used up the tickets, so a further draw is refused.
    expect(recruit(w, p)).toBe(false);
  });

  test('points follow a commander to another alliance', () => {
    const [w, p] = town();
    const alliance = { name: 'A', leader: 'ann', score: 0, war: null, cohesion: { rank: 0, xp: 0, next: 4, bonus: 0 } };
    w.alliances = [
      { ...alliance, id: 'a1' },
      { ...alliance, id: 'a2' },
    ];
    p.score = 50;
    p.alliance = 'a1';
    tally(w);
    p.alliance = 'a2';
    tally(w);
    // The first tally gave a1 the 50 points. The second must take them away again, so scores are
    // worked out afresh and not added up.
    expect(w.alliances.map((entry) => entry.score)).toEqual([0, 50]);
  });
});

describe('land', () => {
  /** A board on which two allies and a stranger hold sectors here and there. */
  function landscape(): [World, Commander] {
    const [w, p] = town();
    const friend = join(w, 'bob', 'Bob')!;
    join(w, 'eve', 'Eve');
    p.alliance = friend.alliance = 'a1';
    const owners = [null, 'ai', 'ann', 'bob', 'eve'];
    // 29 and 5 share no factor, so the multiples of 29 run through all five owners: sector 0 stays
    // free, 29 goes to eve, 58 to bob, 87 to ann and 116 to the ai. Bases are skipped and keep
    // their owner.
    for (const tile of w.tiles) if (tile.kind !== 'base' && tile.id % 29 === 0) tile.owner = owners[tile.id % 5]!;
    return [w, p];
  }

  test('gatherers reach the free and allied mines and farms around allied sectors', () => {
    const [w, p] = landscape();
    p.buildings.radar = 4;
    const busy = busyTiles(w);
    const friends = everyone(w)
      .filter((q) => ally(p, q))
      .map((q) => q.id);
    const held = w.tiles.filter((tile) => friends.includes(tile.owner!));
    // The slow but plain form of the rule. Distance is counted in steps along x and y: three
    // across and one down is within reach of an allied sector, three across and two down is not.
    const expected = w.tiles.filter(
      (tile) =>
        (tile.kind === 'mine' || tile.kind === 'farm') &&
        (!tile.owner || friends.includes(tile.owner)) &&
        !busy.has(tile.id) &&
        held.some((own) => Math.abs(own.x - tile.x) + Math.abs(own.y - tile.y) <= 4),
    );
    // Without this, two empty lists would pass the comparison below.
    expect(expected.length).toBeGreaterThan(20);
    // The order counts too: targets come in the order of the board.
    expect(gatherTargets(w, p)).toEqual(expected.map((tile) => tile.id));
  });

  test('a walk over the board gives the same numbers as one commander or sector at a time', () => {
    const [w, p] = landscape();
    expect(income(w, p, landYields(w).get(p.id))).toEqual(income(w, p));
    const held = ownerDefenses(w);
    // If the map has no entry for an owner, the third argument is undefined and both calls are the
    // same.
    for (const tile of w.tiles) expect(defense(w, tile, held.get(tile.owner))).toBe(defense(w, tile));
  });

  test('a first town doubles its food in the first season', () => {
    const [w, p] = town();
    expect(income(w, p)).toEqual({ food: 36, metal: 16 });
    w.season = 2;
    // The season moves both stocks: food falls from 36 to 18 while metal rises from 16 to 32.
    expect(income(w, p)).toEqual({ food: 18, metal: 32 });
  });

  test('the capital is strongest, and ten more seasons add 45 %', () => {
    const [w, p] = town();
    // Column 18 of row 18, with 37 sectors to a row. The copy clears the owner without changing
    // the board.
    const core = { ...tileOf(w, 18 + 18 * 37), owner: null };
    expect(defense(w, core)).toBe(267);
    expect(defense(w, { ...core, owner: 'ai' })).toBe(276);
    w.season = 11;
    expect(defense(w, core)).toBe(387);
    w.season = 30;
    // 267 raised by 45 percent is 387.15, rounded to 387. Season 30 gives the same, so the growth
    // has stopped by season 11.
    expect(defense(w, core)).toBe(387);
    expect(defense(w, w.tiles[p.home]!)).toBe(0);
  });
});

test('a rival starts like a human', () => {
  const [w, p] = town();
  // Built directly, without `join`, yet it must have the same buildings as a commander who joined.
  const rival = commander(w, 'bot', 0);
  expect(rival.buildings).toEqual(p.buildings);
  expect(rival.formations).toEqual([['nova', 'bram'], ['rex'], ['mei']]);
});
