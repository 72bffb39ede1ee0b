/*
 * Tests hero mastery: ranks from experience, the talents, the relic bonuses, and the two ways to
 * spend surplus shards, mentoring and the tavern's exchange. Each test changes a new commander
 * from `fresh` and reads the quotes or bonuses that follow.
 */
import { expect, test } from 'vitest';
import { commander } from '../../engine/commander.ts';
import type { Commander, World } from '../../ground/records.ts';
import {
  awardExperience,
  exchangeQuote,
  heroPower,
  heroSkill,
  mastery,
  mentorQuote,
  talentAvailable,
} from './rules.ts';

/** Owns `nova`, `bram`, `rex` and `mei`; `nova` and `bram` form the squad. */
const fresh = (changes: Partial<Commander> = {}): Commander =>
  Object.assign(commander({ time: 0, clock: 0 } as World, 'ana', 0), changes);

test('mastery follows experience', () => {
  // Pairs of values on both sides of a threshold: rank 1 starts at 20, rank 2 at 55 and rank 12 at
  // 3000.
  const ranks = [0, 19, 20, 54, 55, 2999, 3000].map((nova) => mastery({ experience: { nova } }, 'nova'));
  expect(ranks).toEqual([0, 0, 1, 1, 2, 11, 12]);
});

test('each recruited hero of a list learns once, up to the ceiling', () => {
  const p = fresh({ experience: { rex: 2995 } });
  p.buildings.academyhall = 4;
  // Nova is listed twice but learns once, 12 points from 10 with the academy at level 4. Rex stops
  // at 3000. Iris is not recruited, and `constructor` is a name that plain objects inherit, so
  // neither may get an entry.
  awardExperience(p, ['nova', 'nova', 'iris', 'rex', 'constructor'], 10);
  expect(p.experience).toEqual({ nova: 12, rex: 3000 });
  awardExperience(p, ['nova'], 0);
  awardExperience(Object.assign(p, { bot: true }), ['nova'], 10);
  expect(p.experience.nova).toBe(12);
});

test('talents are taken row by row, as mastery and institute allow', () => {
  const p = fresh({ experience: { nova: 170 } });
  p.buildings.academyhall = 3;
  expect(talentAvailable(p, 'nova', 'lead')).toBe(true);
  p.talents.nova = ['lead'];
  expect(talentAvailable(p, 'nova', 'ward')).toBe(false);
  // Refused at academy level 3 and granted at level 4 below, with the same experience and talents.
  expect(talentAvailable(p, 'nova', 'focus')).toBe(false);
  p.buildings.academyhall = 4;
  expect(talentAvailable(p, 'nova', 'focus')).toBe(true);
  expect(talentAvailable(p, 'iris', 'lead')).toBe(false);
  expect(talentAvailable(p, 'nova', 'constructor')).toBe(false);
});

test('a relic strengthens the formation of its wearer, the prism its wearer anywhere', () => {
  const p = fresh({ relics: { ember: 2, prism: 1 }, equippedRelics: { nova: 'ember', rex: 'prism' } });
  expect(heroPower(p)).toBeCloseTo(1.1);
  // Nova wears the ember, so without her in the squad its bonus is gone. Rex is outside the squad,
  // yet his prism still counts for his own skill.
  expect(heroPower({ ...p, squad: ['bram'] })).toBe(1);
  expect(heroSkill(p, 'rex')).toBeCloseTo(1.12);
});

test('mentoring spends the shards that heroes no longer need for their stars', () => {
  const p = fresh({ experience: { nova: 2992 } });
  Object.assign(p.stars, { rex: 3, mei: 5 });
  Object.assign(p.shards, { nova: 49, rex: 40, mei: 3 });
  // Nova lacks 8 points to the ceiling of 3000. At 4 points a shard, 2 of the 8 available shards
  // are enough.
  expect(mentorQuote(p, 'nova')).toEqual({ available: 8, cost: 2, used: [['rex', 2]], xp: 8 });
  expect(mentorQuote(p, 'bram')).toEqual({
    available: 8,
    cost: 8,
    used: [
      ['rex', 5],
      ['mei', 3],
    ],
    xp: 32,
  });
  expect(mentorQuote(p, 'bram', 5)?.cost).toBe(5);
  // Six is refused although 8 shards are available, while five passes above.
  expect([mentorQuote(p, 'bram', 6), mentorQuote(p, 'iris')]).toEqual([null, null]);
});

test('the tavern exchanges the shards of a five-star hero', () => {
  const p = fresh();
  Object.assign(p.buildings, { tavern: 1, workshop: 1 });
  Object.assign(p.stars, { nova: 5, bram: 2 });
  Object.assign(p.shards, { nova: 21, bram: 8 });
  p.factory = { seconds: 0 } as Commander['factory'];
  p.heirlooms = { dust: 0, items: {} };
  // Four exchanges at 5 shards use 20 of the 21, and the last shard is too few for a fifth.
  expect(exchangeQuote(p, 'nova', 'minutes', 4)).toMatchObject({ max: 4, cost: 20, gain: 720 });
  expect(exchangeQuote(p, 'nova', 'sparks')).toMatchObject({ max: 4, cost: 5, gain: 1, stock: 21 });
  expect(exchangeQuote(p, 'nova', 'bram', 2)).toMatchObject({ max: 2, cost: 4, gain: 2 });
  // Bram takes at most two here, so asking for three gives no quote instead of a smaller one.
  expect(exchangeQuote(p, 'nova', 'bram', 3)).toBeNull();
  expect(exchangeQuote(p, 'bram', 'sparks')).toBeNull();
  // With this much time already stored, the exchange for minutes is refused.
  p.factory.seconds = 1e12;
  expect(exchangeQuote(p, 'nova', 'minutes')).toBeNull();
});
