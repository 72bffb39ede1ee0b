/*
 * Checks the journey rules on a real commander from a new world: counters, chapter and style
 * orders, relays, save checks and the trials of single heroes. Progress is made through `victory`
 * and `used` or written straight into the record, then read back through the rules. Each test that
 * needs a commander takes its own seat, so no progress leaks between tests.
 */
import { describe, expect, test } from 'vitest';
import type { Commander } from '../../ground/records.ts';
import { HEROES } from '../../ground/vocabulary.ts';
import { createWorld, join } from '../../engine/world-creation.ts';
import {
  calling,
  grade,
  order as apply,
  milestones,
  path,
  ready,
  relayBonus,
  signal,
  used,
  checkSignal,
  victory,
} from './rules.ts';
import { check } from './save-check.ts';
import { stories } from './stories.ts';
import { type TrialBattle, type TrialExpedition, trials } from './trials.ts';

const seat = (): Commander => join(createWorld(1, 0, { individualCity: true }), 'ann', 'Ann')!;

const times = (n: number, act: () => void): void => {
  for (let i = 0; i < n; i++) act();
};

// The stories and trials must follow the key order of HEROES, with nova first. Callings are sorted
// before comparing, because they are built group by group.
test('every hero has a calling and a story; all but nova have a trial', () => {
  const heroes = Object.keys(HEROES);
  expect(Object.keys(stories)).toEqual(heroes);
  expect(Object.keys(calling).sort()).toEqual([...heroes].sort());
  expect(['nova', ...Object.keys(trials)]).toEqual(heroes);
  for (const story of Object.values(stories)) {
    expect(Object.values(story).filter((text) => text && !text.includes('|'))).toHaveLength(6);
  }
});

describe('counting', () => {
  test('stops where no task reads further', () => {
    const p = seat();
    // Sixteen wins run past the caps: wins stop at 15, lead at 4, feat at 3. Rex stands in the
    // squad twice but counts once per battle. Iris is not owned, so she gets no journey and is no
    // companion either.
    times(16, () => victory(p, ['rex', 'nova', 'rex', 'iris', 'mei']));
    expect(p.paths.rex).toEqual({
      chapter: 0,
      style: '',
      feat: 3,
      wins: 15,
      lead: 4,
      casts: 0,
      hand: 0,
      team: ['nova', 'mei'],
    });
    expect(p.paths.iris).toBeUndefined();
    // Thirty casts by hand stop at 25 casts and 5 by hand; feat stays 0 because nova has no trial.
    times(30, () => used(p, 'nova', true));
    expect(p.paths.nova).toMatchObject({ feat: 0, casts: 25, hand: 5 });
    // The copy is shallow and shares `paths` with `p`, so a journey begun for the bot would show
    // up here.
    victory({ ...p, bot: true }, ['bram']);
    expect(p.paths.bram).toBeUndefined();
  });
});

describe('a journey', () => {
  const order = (p: Commander, type: string, fields: object, locked = false) =>
    apply(p, { type, id: 'nova', ...fields }, locked);

  test('pays fifty shards over four chapters and awakens the hero at home', () => {
    const p = seat();
    expect(ready(p, 'nova')).toBe(false);
    // These wins, casts, experience and stars meet the tasks of all four chapters except the
    // style, so the refusals below come from order, lock or style.
    times(15, () => victory(p, ['nova']));
    times(25, () => used(p, 'nova', false));
    p.experience.nova = 390;
    p.stars.nova = 2;
    // Only the chapter right after the completed ones is accepted, even when the tasks of a later
    // one are met.
    expect(order(p, 'heroChapter', { chapter: 3 })).toBe(false);
    // The lock holds back only the last chapter, so the first passes here while the fourth is
    // refused below.
    expect(order(p, 'heroChapter', { chapter: 1 }, true)).toBe(true);
    expect(order(p, 'heroStyle', { style: 'solo' })).toBe(false);
    expect(order(p, 'heroChapter', { chapter: 2 })).toBe(true);
    expect(order(p, 'heroChapter', { chapter: 3 })).toBe(true);
    // The fourth chapter also asks for a style, which is still missing.
    expect(order(p, 'heroChapter', { chapter: 4 })).toBe(false);
    expect(order(p, 'heroStyle', { style: 'relay' })).toBe(true);
    expect(order(p, 'heroStyle', { style: 'relay' })).toBe(false);
    expect(grade(p, 'nova')).toBe(1);
    expect(order(p, 'heroChapter', { chapter: 4 }, true)).toBe(false);
    expect(order(p, 'heroChapter', { chapter: 4 })).toBe(true);
    expect(order(p, 'heroChapter', { chapter: 5 })).toBe(false);
    // The gifts add up as 5 + 10 + 15 + 20 = 50.
    expect([p.shards.nova, grade(p, 'nova')]).toEqual([50, 2]);
    expect(() => check(JSON.parse(JSON.stringify(p)))).not.toThrow();
  });

  test('asks of each calling its own third chapter', () => {
    const p = seat();
    // Index 2 is the third chapter. Nova's list has no feat task, since she has no trial.
    const keys = (id: string) => milestones(p, id)[2]!.map(([key, , target]) => `${key} ${target}`);
    expect(['nova', 'mei', 'volt', 'bram'].map(keys)).toEqual([
      ['lead 4', 'star 2'],
      ['team 4', 'feat 3', 'star 2'],
      ['hand 5', 'feat 3', 'star 2'],
      ['wins 8', 'feat 3', 'star 2'],
    ]);
  });
});

test('a relay helps every cast but its own hero, for five seconds', () => {
  const p = seat();
  const pending = signal(p, 'nova', 10);
  expect(pending).toEqual({ id: 'ann', hero: 'nova', until: 15, bonus: 25 });
  const bonus = (t: number, id: string, hero: string) => relayBonus(pending, t, id, hero);
  // The relay ends at 15 exactly, so 14.9 still pays and 15 does not. Only the same commander with
  // the same hero is shut out: bob's nova gets the 25 percent.
  expect([
    bonus(14.9, 'ann', 'bram'),
    bonus(15, 'ann', 'bram'),
    bonus(11, 'ann', 'nova'),
    bonus(11, 'bob', 'nova'),
  ]).toEqual([25, 0, 0, 25]);
  checkSignal(pending, 10);
  checkSignal(null, 10);
  // The latest end allowed is 10 + 5 + 0.001, so 15.0011 is just over. `constructor` is a name
  // that plain objects inherit, which the own-key test in `hasCalling` must refuse.
  for (const broken of [{ until: 15.0011 }, { bonus: 30 }, { hero: 'constructor' }]) {
    expect(() => checkSignal({ ...pending, ...broken }, 10)).toThrow('Invalid hero relay');
  }
});

test.each([
  ['more casts by hand than casts', { hand: 3, casts: 2 }],
  ['a hero who is its own companion', { team: ['nova'] }],
  ['a chapter that was not earned', { chapter: 3, wins: 0 }],
  ['a style before the second chapter', { style: 'solo' }],
])('a save with %s is refused', (_name, fields) => {
  const p = seat();
  p.paths.nova = { ...path(p, 'nova'), ...(fields as object) };
  expect(() => check(p)).toThrow('Invalid hero journey');
});

test('a journey older than the trials has met its trial', () => {
  const p = seat();
  p.stars.bram = 2;
  p.experience.bram = 55;
  // Takes `feat` out of the record; `check` must then fill in 3 in place, as chapter 3 is already
  // completed.
  const { feat: _feat, ...old } = { ...path(p, 'bram'), chapter: 3, wins: 8, casts: 4 };
  p.paths.bram = old as Commander['paths'][string];
  check(p);
  expect(p.paths.bram.feat).toBe(3);
});

describe('trials', () => {
  const squad = ['neve', 'nova', 'bram', 'mei', 'nimbus'];
  // The optional call drops heroes without a trial, such as nova.
  const met = (ids: string[], battle: TrialBattle | null) => ids.filter((id) => trials[id]?.check(id, ids, battle));
  const lane = (expedition: TrialExpedition | null, fields: Partial<TrialBattle> = {}): TrialBattle => ({
    loss: 5,
    count: 20,
    initial: 20,
    t: 30,
    expedition,
    ...fields,
  });

  test('wins without a lane battle meet only the four about the squad', () => {
    expect(met(['copper', 'jade'], null)).toEqual(['copper', 'jade']);
    expect(met(['odin', 'rex', 'bram'], null)).toEqual(['odin', 'rex']);
    for (const id of Object.keys(trials)) {
      const always = ['rex', 'jade', 'odin', 'copper'].includes(id);
      // Copper is one of the four but fails in this squad of four, though it passed beside jade
      // alone.
      expect(trials[id]!.check(id, ['bram', 'nova', 'mei', id], null)).toBe(always && id !== 'copper');
    }
  });

  test('districts and the endless run are no expeditions', () => {
    const best = { stage: 20, stars: 3, gates: 3, beacons: 2 };
    const heroes = ['orion', 'nyx', 'atlas', 'patch', 'iris'];
    const alone = (battle: TrialBattle) => heroes.filter((id) => trials[id]!.check(id, [id], battle));
    expect(alone(lane(best))).toEqual(heroes);
    // A `site` of 0 must count as present, so the trials cannot test it for truthiness.
    expect(alone(lane({ ...best, site: 0 }))).toEqual([]);
    expect(alone(lane({ ...best, trail: {} }))).toEqual([]);
  });

  test('a battle without losses, and casts of the hero itself', () => {
    expect(met(squad, lane(null, { loss: 0 }))).toEqual(['neve', 'bram']);
    const journeyCasts = { nimbus: 1, nova: 2, bram: 1 };
    // Bram has a cast here but also losses, so only nimbus passes.
    expect(met(squad, lane({ stage: 1 }, { journeyCasts }))).toEqual(['nimbus']);
    expect(trials.spark!.check('spark', ['spark'], lane(null, { journeyCasts }))).toBe(true);
    expect(trials.sol!.check('sol', ['sol'], lane(null, { loss: 0 }))).toBe(false);
  });
});
