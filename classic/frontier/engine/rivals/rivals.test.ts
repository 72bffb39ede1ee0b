/*
 * Plays the computer commanders' turns on created worlds: seating, the beginners' shelter, the
 * building limit, growth, raids and help for allies. Each test builds its own world, sets the
 * clock, troops and owners by hand, calls one step directly and reads the changed records. Where
 * chance decides, the seed is searched so that the draws fall in chosen tenths; the order of draws
 * in the tested code is therefore part of what is checked.
 */
import { describe, expect, test } from 'vitest';
import { tileOf } from '../../ground/lookups.ts';
import { seat, type Seated } from '../../territory/fixture.ts';
import { dispatch, type Rally } from '../../battles/rally/rules.ts';
import { strength } from '../../battles/rally/columns.ts';
import { migrate } from '../migrate.ts';
import type { Alliance, Commander, World } from '../../ground/records.ts';
import { createWorld } from '../world-creation.ts';
import { defendAlly } from './council.ts';
import { grow } from './growth.ts';
import { ceiling, learning, sheltered } from '../../numbers/rivals/pacing.ts';
import { placeRivals, restoreRivals } from './placement.ts';
import { openingRaid, patrol, raidCouncil } from './raids.ts';
import { askBot, botStatus, canDelegate, requestRally } from './support.ts';

/**
 * The `const` type parameter keeps the names as a literal tuple, which lets a test destructure its
 * commanders right after the world.
 */
function world<const Names extends readonly string[]>(...names: Names): Seated<Names> {
  const w = createWorld(1, 0);
  return [w, ...seat(w, ...names)];
}

/**
 * The `!` only quiets the type: a name that is gone gives undefined, and the season test relies on
 * that.
 */
const bot = (w: World, name: string): Commander => w.bots.find((p) => p.name === name)!;

/** A seed whose next draws begin with these rounded tenths; any draw will do where there is none. */
function seedFor(...tenths: number[]): number {
  // Tries seeds from 0 upwards, about 10,000 on average for four tenths. It helps only while this
  // recurrence is the one behind `rand`. Seed 0 leads to 1,013,904,223, a draw of 0.236, so it
  // fits a first tenth of 2 and no other.
  for (let seed = 0; ; seed++) {
    let state = seed;
    const fits = tenths.every((tenth) => {
      // The product stays below 2 ** 53, so plain numbers hold it exactly.
      state = (state * 1_664_525 + 1_013_904_223) % 2 ** 32;
      return Math.floor((10 * state) / 2 ** 32) === tenth;
    });
    if (fits) return seed;
  }
}

describe('placement', () => {
  test('two factions and eight settlers stand on bases of their own, away from every seat', () => {
    const [w] = world();
    expect(w.botAlliances.map(({ id, leader, nextRaid }) => [id, leader, nextRaid])).toEqual([
      ['ash', 'bot-ash0', 210],
      ['frost', 'bot-frost0', 320],
    ]);
    // Factions are seated before settlers and new commanders are appended, so this is also the
    // order of seating.
    expect(w.bots.map(({ name }) => name).join()).toBe(
      'Vesper,Scoria,Skadi,Isen,Milo,Yara,Pico,Nora,Léo,Suki,Otis,Alba',
    );
    for (const p of w.bots) expect(w.tiles[p.home]).toMatchObject({ kind: 'base', owner: p.id, level: 1 });
    // Second in its faction, hence 13 troops instead of the leader's 20, and the personality of a
    // rookie.
    expect(bot(w, 'Scoria')).toMatchObject({
      troops: 13,
      personality: 'rookie',
      nextExpansion: 264,
      squad: ['volt', 'jade'],
    });
    // Fourth settler, so i is 3: 16 + 3 troops, growth at 30 + 3 and expansion at 90 + 18 * 3 =
    // 144, counted from time 0.
    expect(bot(w, 'Nora')).toMatchObject({ troops: 19, independent: true, nextGrowth: 33, nextExpansion: 144 });
    // A board of 25 still counts as small and gets the four faction rivals only; an individual
    // city returns before anybody is seated.
    expect(createWorld(1, 0, { size: 25 }).bots).toHaveLength(4);
    expect(createWorld(1, 0, { individualCity: true }).bots).toEqual([]);
  });

  test('the next season moves them, and a settler without a site goes for good', () => {
    const [w] = world('ann');
    const vesper = bot(w, 'Vesper');
    // Only a newly created rival is given its starting troops, so 99 must survive the move.
    vesper.troops = 99;
    // Bases are no candidates for a seat, so the old ones have to be given up first.
    for (const tile of w.tiles) if (tile.kind === 'base') Object.assign(tile, { kind: 'farm', owner: null });
    // A strip in the north is all that is free.
    for (const tile of w.tiles) if (tile.y > 3 || tile.x < 16) tile.owner = 'ann';
    // The invitation belongs to the eighth settler, Alba, and has to go together with her.
    w.invitationsAI = [{ id: 'settler-7', side: 'a1', due: 1, end: 121, serial: 1 }];
    placeRivals(w);
    expect(bot(w, 'Alba')).toBeUndefined();
    expect(w.invitationsAI).toEqual([]);
    expect(bot(w, 'Vesper')).toBe(vesper);
    expect(vesper.troops).toBe(99);
    for (const p of w.bots) expect(w.tiles[p.home]!.owner).toBe(p.id);
  });

  test('a save from before the pacing starts the beginners’ time again and gets its settlers', () => {
    const [w, ann] = world('ann');
    // Settlers are added to an old save only if exactly four rivals are left. Their former bases
    // become ownerless ruins of level 1, which makes them candidates again.
    w.bots = w.bots.filter(({ independent }) => !independent);
    for (const tile of w.tiles)
      if (tile.owner?.startsWith('settler')) Object.assign(tile, { kind: 'ruins', owner: null });
    for (const p of w.bots) delete p.personality;
    // A missing mode is what marks a save as old.
    delete (w as Partial<World>).rivalMode;
    w.time = 5000;
    restoreRivals(w);
    expect([w.welcomeRestart, w.rivalMode, learning(w, ann)]).toEqual([5000, 'learn', true]);
    // Vesper and Skadi have a personality on record by name; the other two fall back to rookie.
    expect(w.bots.map(({ personality }) => personality).slice(0, 4)).toEqual([
      'regular',
      'rookie',
      'skilled',
      'rookie',
    ]);
    expect(w.bots).toHaveLength(12);
    expect(() => migrate(w)).not.toThrow();
  });
});

test('beginners are sheltered around their headquarters and wherever they own land', () => {
  const [w, ann] = world('ann');
  const home = tileOf(w, ann.home);
  // An offset in the id serves as the distance: 2 is expected to be the last sheltered step, 3 the
  // first outside.
  const tile = (dx: number) => tileOf(w, home.id + dx);
  w.tiles[0]!.owner = 'ann';
  expect([tile(2), tile(3), tileOf(w, 0)].map((t) => sheltered(w, t))).toEqual([true, false, true]);
  w.time = 3600;
  expect(sheltered(w, home)).toBe(false);
});

test('rivals build a little ahead of the median human', () => {
  const [w, ...humans] = world('a', 'b', 'c', 'd');
  // Sorted, the levels are 2, 5, 9 and 12; the expected 5 is the lower of the middle two.
  [9, 2, 12, 5].forEach((hq, i) => (humans[i]!.buildings.hq = hq));
  expect(ceiling(w, { personality: 'skilled' })).toBe(5 + 1 + 2);
  w.players = [];
  expect(ceiling(w, { personality: 'rookie' })).toBe(2);
});

describe('growth', () => {
  test('a visit recruits and begins a building; the next turn completes it', () => {
    const [w] = world('ann');
    const p = bot(w, 'Vesper');
    Object.assign(p, { food: 5000, metal: 5000, troops: 10 });
    // Visit, no miss, recruits; below headquarters 3 no draw for specialists; then the pick of the headquarters.
    w.seed = seedFor(0, 5, 9, 9);
    grow(w, p);
    // A draw of 0.9 at headquarters 1 asks for 2 + floor(0.9 * 4) = 5 recruits, from 10 to 15. The
    // last draw takes the end of the options, where the headquarters stands.
    expect(p).toMatchObject({ growth: 1, troops: 15, buildingOrder: 'hq' });
    expect(p.nextBuild).toBeGreaterThan(0);
    const after = w.seed;
    w.time = p.nextBuild!;
    // Without a visit the turn ends after the due building, so no draw is taken and the seed must
    // stay as it was.
    p.nextVisit = Infinity;
    const { nova } = p.heroes;
    grow(w, p);
    // A finished headquarters also lifts the first captain, and tactics at every level for this
    // faction; others gain tactics at even levels only.
    expect([p.buildings.hq, p.research.tactics, p.heroes.nova, p.buildingOrder]).toEqual([2, 1, nova! + 1, null]);
    expect(w.seed).toBe(after);
  });

  test('a missed visit only waits longer', () => {
    const [w] = world('ann');
    const p = bot(w, 'Vesper');
    // The second draw falls below the chance of a miss; the third sets the extra wait, 60 + 100 *
    // 0.5 or more.
    w.seed = seedFor(0, 0, 5);
    grow(w, p);
    expect([p.growth, p.troops, p.buildingOrder]).toEqual([0, 20, undefined]);
    expect(p.nextVisit).toBeGreaterThan(35 * 1.35 + 60);
  });

  test('land comes before a building that needs it', () => {
    const [w, ann] = world('ann');
    const p = bot(w, 'Vesper');
    ann.buildings.hq = 20;
    // With these level with the headquarters, only the headquarters is left to pick.
    for (const id of ['hq', 'barracks', 'foundry', 'mill', 'lab', 'hospital', 'walltower']) p.buildings[id] = 9;
    Object.assign(p, { food: 1e6, metal: 1e6, cores: 1e4 });
    // The fourth draw, 0.9, is above 0.45 and skips the specialists; the fifth picks the building.
    w.seed = seedFor(0, 5, 5, 9, 5);
    grow(w, p);
    // Buying land uses up the building step, so nothing is under construction yet.
    expect([p.land, p.buildingOrder]).toEqual([2, undefined]);
  });
});

describe('raids', () => {
  /** Ann has left her beginner period and was raided before. */
  function grown(): [World, Commander, Commander[]] {
    const [w, ann] = world('ann');
    w.time = 20_000;
    const members = w.bots.filter(({ alliance }) => alliance === 'ash');
    for (const p of members) p.troops = 60;
    return [w, ann, members];
  }

  test('a raid on a human stays within what the headquarters can bear', () => {
    const [w, ann, members] = grown();
    const first = openingRaid(w, ann);
    ann.lastRaid = 1;
    const later = openingRaid(w, ann);
    // Rounding down blurs the ratio, hence one digit: at the floor of 28 the limits are 19 and 29,
    // or 0.655 against 0.642.
    expect(first / later).toBeCloseTo(0.68 / 1.06, 1);
    expect(openingRaid(w, members[0]!)).toBe(Infinity);
    w.time = 100;
    expect(openingRaid(w, ann)).toBe(0);

    const power = (group: [Commander, number][]) => group.reduce((sum, [p, n]) => sum + strength(p, 0, n), 0);
    const pair = patrol(w, members, 0.57, 60);
    expect(pair).toHaveLength(2);
    // Two raiders count at least 1.1 times their sum, since `patrol` adds the cooperation to that
    // factor.
    expect(1.1 * power(pair)).toBeLessThanOrEqual(60);
    const least = strength(members[0]!, 0, 5);
    // Half of this limit cannot carry five troops, so the pair is dropped and one raider goes with
    // the minimum. One point less leaves nobody.
    expect(patrol(w, members, 0.57, least)).toEqual([[members[0], 5]]);
    expect(patrol(w, members, 0.57, least - 1)).toEqual([]);
    expect(patrol(w, members, 0.57, Infinity).map(([, n]) => n)).toEqual([34, 34]);
  });

  test('a faction raids together, then rests; a spared human is never its target', () => {
    const [w, ann, members] = grown();
    const ash = w.botAlliances[0]!;
    // Shields on all other rivals leave Ann as the only possible target.
    for (const p of w.bots) if (p.alliance !== 'ash') p.shieldUntil = 1e9;
    ann.resting = true;
    raidCouncil(w, ash, members);
    expect([w.rallies, ash.nextRaid]).toEqual([[], w.time + 15]);

    ann.resting = false;
    ann.troops = 200;
    // The fruitless try has set a wait of 15 s, which would end the next call at once.
    ash.nextRaid = 0;
    raidCouncil(w, ash, members);
    expect(w.rallies).toMatchObject([{ leader: 'bot-ash0', tile: ann.home, group: true, phase: 'forming' }]);
    expect(w.marches.map(({ id }) => id)).toEqual(['bot-ash0', 'bot-ash1']);
    expect([ann.lastRaid, ann.raidsAfter]).toEqual([w.time, w.time + 1800]);
    // The shortest rest is 360 s times the delay of 1.35, which is 486.
    expect(ash.nextRaid).toBeGreaterThanOrEqual(w.time + 486);
    expect(() => migrate(structuredClone(w))).not.toThrow();
  });
});

describe('support', () => {
  /** Ann with three recruited settlers, and an enemy. */
  function allied(): [World, Commander, Commander, [Commander, Commander, Commander]] {
    const [w, ann, bob] = world('ann', 'bob');
    const alliance = { id: 'a1', name: 'Red', leader: 'ann', score: 0, war: null, cohesion: { bonus: 0 } } as Alliance;
    w.alliances.push(alliance);
    const allies: ReturnType<typeof allied>[3] = [bot(w, 'Milo'), bot(w, 'Yara'), bot(w, 'Pico')];
    for (const p of [ann, ...allies]) p.alliance = 'a1';
    allies.forEach((p, i) => (p.troops = 20 + 10 * i));
    w.time = 200;
    return [w, ann, bob, allies];
  }

  test('the strongest ally leads a rally on request, the others join', () => {
    const [w, ann, bob, [milo, yara, pico]] = allied();
    expect(canDelegate(w, ann, bob)).toBe(true);
    expect(requestRally(w, ann, w.tiles[bob.home + 1])).toBe(false);
    expect(requestRally(w, ann, w.tiles[bob.home])).toBe(true);
    expect(w.rallies).toMatchObject([{ leader: pico.id, requester: 'ann', tile: bob.home }]);
    // Of 40, 30 and 20 troops; the leader's march comes first.
    expect(w.marches.map(({ id, regular }) => [id, regular])).toEqual([
      [pico.id, 26],
      [yara.id, 16],
      [milo.id, 11],
    ]);
    expect([bob.lastRaid, bob.raidsAfter, milo.rallyReady]).toEqual([200, 440, 275]);
    expect(ann.reports[0]!.en).toBe('Pico is leading a rally against bob. Join before departure.');
    expect(canDelegate(w, ann, bob)).toBe(false);
  });

  test('an ally guards on request with half of its troops, and again after a minute', () => {
    const [w, ann, bob, [milo]] = allied();
    milo.formations[2] = ['rex'];
    expect(askBot(w, bob, milo)).toBe(false);
    expect(askBot(w, ann, milo)).toBe(true);
    expect(w.marches).toMatchObject([{ kind: 'reinforce', army: 2, regular: 9, requested: true, tile: ann.home }]);
    // Nine of 20 troops are away, which leaves 11; the next guard is possible 60 s after time 200.
    expect(botStatus(w, milo)).toMatchObject({ available: 11, guardReady: 260, canGuard: false, canRally: true });
    expect(askBot(w, ann, milo)).toBe(false);
  });

  test('rivals rush to a threatened ally unless it sent them away, and leave when the threat is over', () => {
    const [w, ann, bob, [, yara]] = allied();
    expect(dispatch(w, bob, { type: 'siege', tile: ann.home, count: 5 }, 0)).toBe(true);
    // Valid at time 200 but over at 201, as the end must lie ahead of the clock. Until then the
    // only march is Bob's.
    yara.dismissed = { home: ann.home, until: 201 };
    defendAlly(w, yara);
    expect(w.marches).toHaveLength(1);
    w.time = 201;
    defendAlly(w, yara);
    // 0.48 of 30 troops, rounded down.
    expect(w.marches.at(-1)).toMatchObject({ id: yara.id, kind: 'reinforce', regular: 14 });
    // Her own march is found first, so no second one is sent.
    defendAlly(w, yara);
    expect(w.marches).toHaveLength(2);
    // With no rally left on the guarded sector she turns back; a guard sent on request would stay.
    w.rallies = [] as Rally[];
    defendAlly(w, yara);
    expect(w.marches.at(-1)).toMatchObject({ id: yara.id, kind: 'return' });
  });
});
