/*
 * Plays city offensives through calls, joins, votes, recalls and ticks, then compares the world,
 * the reports and the views with exact figures. The siege helper builds one world per test and
 * returns closures over it, so each step changes the state that the next one reads. Time moves
 * only where a test adds to it, and a phase changes only when a tick finds its end reached.
 * Several tests write owners, powers or turns directly to reach a case without playing up to it.
 */
import { expect, test } from 'vitest';
import type { Commander } from '../../ground/records.ts';
import { city, founded, road, s, seated } from '../fixture.ts';
import { ballot, resolveTurn, settle, sides } from './battle.ts';
import { columnsOf } from './columns.ts';
import { cityCouncil, suggestCity } from './rivals.ts';
import { type CityOffensive, order, recallCity, tick } from './rules.ts';
import { view, wall } from './view.ts';
import { check } from './save-check.ts';

/** Ann and Bob stand before a city that Cid holds. */
function siege(rivals = false) {
  const [w, seats] = seated(['ann', 'bob', 'cid'] as const, rivals);
  const { ann, bob } = seats;
  founded(w, 'a1', ann, bob);
  const { site, posts } = city(w);
  // The road gives Ann the connection that depart demands when the muster ends; the test of the
  // cut road takes it away again.
  road(w, ann, posts[0]!);
  site.owner = 'cid';
  // One tick moves an offensive by one phase at most, so a long jump does not catch up on several.
  // Tests therefore step to each phase end in turn.
  const run = (seconds: number) => {
    w.time += seconds;
    tick(w, s);
  };
  const call = (p: Commander, army = 0) => order(w, p, { type: 'cityCall', tile: site.id, army, count: 50 }, s);
  const join = (p: Commander, army = 0, count = 50) =>
    order(w, p, { type: 'cityJoin', id: w.cityFront.wars[0]!.id, army, count }, s);
  const vote = (p: Commander, choice: number) => {
    // The round must equal the number of resolved turns, or order rejects the vote as late.
    // Reading it afresh keeps each vote addressed to the running phase.
    const { id, turns } = w.cityFront.wars[0]!;
    return order(w, p, { type: 'cityTactic', id, round: turns.length, choice }, s);
  };
  const reserve = (p: Commander, enabled: boolean) => {
    const { id, turns } = w.cityFront.wars[0]!;
    return order(w, p, { type: 'cityReserve', id, round: turns.length, enabled }, s);
  };
  // Throws when the present state could not be loaded, so calling it between steps shows that a
  // campaign can be saved in each phase. The check also fills in absent fields.
  const sound = () => check(w, s);
  return { w, site, run, call, join, vote, reserve, sound, ...seats };
}

test('a battle phase follows power, reserves, outposts, walls and moves', () => {
  const { w } = siege();
  const war = (boost: string[]): CityOffensive => ({
    id: 'city1',
    leader: 'A',
    tile: 0,
    owner: 'C',
    attack: 'a1',
    defense: 'solo:C',
    start: 0,
    end: 12,
    phase: 'fight',
    turns: [],
    votes: [
      { id: 'C', choice: 0 },
      { id: 'B', choice: 2 },
      { id: 'A', choice: 1 },
    ],
    boost,
    spent: [],
    think: 0,
    fort: 400,
    wallBonus: 16,
    outposts: { attack: 15, defense: 0 },
    fallback: [0, 0],
  });
  const column = (id: string, citySide: string, power: number) => ({ id, citySide, power, cityId: 'city1' });
  w.marches = [column('A', 'attack', 300), column('B', 'attack', 200), column('C', 'defense', 250)] as never;
  const fight = war([]);
  // The defense is the column with its walls plus the garrison: 250 × 1.16 + 400 = 690. The
  // influence of 56 is the attack's share of both powers, 878 / (878 + 690).
  resolveTurn(w, fight, s);
  // A tie goes to A, who committed first, though B voted before.
  expect(fight.turns[0]).toMatchObject({ a: 1, d: 0, attackPower: 878, defensePower: 690, influence: 56 });
  expect(
    sides(
      war([]),
      [
        { id: 'A', power: 390 },
        { id: 'B', power: 200 },
      ],
      [],
    ).power,
  ).toBe(739);
  // One reserve on each side counts in this phase, then both ids move from boost to spent and
  // cannot be used again.
  const spent = war(['A', 'C']);
  resolveTurn(w, spent, s);
  expect(spent).toMatchObject({ boost: [], spent: ['A', 'C'], turns: [{ attackBoost: 1, defenseBoost: 1 }] });
  // Votes count only for the columns passed in, so three votes without a column give no move.
  expect(ballot(war([]), [])).toBeNull();
});

test('an offensive runs from the call to the capture', () => {
  const { w, site, ann, bob, cid, run, call, join, vote, reserve, sound } = siege();
  expect(view(w, ann, s).sites).toEqual([site.id]);
  // These two values enclose the margin that call wants before the season ends: 90 is too little
  // and 91 is enough.
  w.left = 90;
  expect(call(ann)).toBe(false);
  w.left = 91;
  // Bob attacks for the same side and at the same city, and call allows one offensive for each.
  expect([call(ann), call(bob, 1)]).toEqual([true, false]);
  w.left = 5000;
  // Cid's repeat changes neither camp nor phase, so it is the check of free troops and formation
  // in ready that turns it down.
  expect([join(bob), join(cid), join(cid, 0)]).toEqual([true, true, false]);
  expect(cid.reports[0]!.en).toMatch(/^Defense requested · S10 · 45 s$/);
  expect(wall(w, s).wars[0]).toMatchObject({ connected: true, attackers: 2, defenders: 1 });
  expect(wall(w, s).wars[0]).not.toHaveProperty('power');
  // Raised after the call on purpose: tick refreshes the fortification until contact, so the walls
  // reach 8 percent at departure.
  site.level = 2;
  sound();

  run(45);
  const war = w.cityFront.wars[0]!;
  expect([war.phase, war.wallBonus, new Set(w.marches.map(({ end }) => end))]).toEqual([
    'march',
    8,
    new Set([war.end]),
  ]);
  // Attackers are bound to the muster; once the columns march, commit accepts defenders only.
  expect(join(ann, 1)).toBe(false);
  sound();

  run(war.end - w.time);
  expect([war.phase, war.outposts]).toEqual(['fight', { attack: 0, defense: 0 }]);
  // Far above any garrison here, so the attack wins whatever the moves are.
  for (const column of columnsOf(w, war, 'attack')) column.power = 100_000;
  // Moves run from 0 to 2, which rules out 3. Bob's second vote replaces his first.
  expect([vote(ann, 3), vote(ann, 2), vote(bob, 1), vote(bob, 2), vote(cid, 0)]).toEqual([
    false,
    true,
    true,
    true,
    true,
  ]);
  // Bob withdraws his reserve before the phase resolves, so it stays unspent and he can still
  // commit it in the next phase, while Ann cannot.
  expect([reserve(bob, true), reserve(bob, false), reserve(ann, true)]).toEqual([true, true, true]);
  expect(view(w, bob, s).orders[0]).toMatchObject({
    vote: 2,
    boost: ['ann'],
    votes: [{ id: 'ann' }, { id: 'bob' }],
  });
  // Cid sees his own camp's votes and reserves, and nothing of Ann's or Bob's.
  expect(view(w, cid, s).orders[0]).toMatchObject({ vote: 0, boost: [], votes: [{ id: 'cid', choice: 0 }] });
  expect(recallCity(w, w.marches[0]!, s)).toBe(false);
  sound();

  run(12);
  expect([reserve(ann, true), reserve(bob, true)]).toEqual([false, true]);
  run(12);
  const crystals = bob.cores;
  run(12);
  // The capture costs the city one level, from 2 to 1, and Bob's support reward is 10 crystals.
  expect([site.owner, site.level, bob.cores - crystals]).toEqual(['ann', 1, 10]);
  expect(w.cityFront).toMatchObject({ wars: [], paid: [{ id: 'bob', tile: site.id }], log: [{ result: 'attack' }] });
  expect(ann.reports[0]!.en).toMatch(
    /^Victory at S10 · \d+ wounded, \d+ lost · \+\d+ food, \+\d+ metal, \+\d+ crystals$/,
  );
  expect(bob.reports[0]!.en).toMatch(/ lost · \+10 crystals, \+40 points$/);
  expect(cid.reports[0]!.en).toMatch(/^Defeat at S10/);
  // Surviving columns must lose their cityId, because the load check refuses an ordinary march
  // that still carries one.
  expect(w.marches.every(({ kind, cityId }) => kind === 'return' && !cityId)).toBe(true);
  sound();
});

test('half of the control points leave the city to its defenders', () => {
  const { w, site, ann, run, call, join, bob } = siege();
  call(ann);
  join(bob);
  run(45);
  const war = w.cityFront.wars[0]!;
  run(war.end - w.time);
  // Two phases at 50 points leave the third to decide. It ends at 50 as well, which makes 150 of
  // 300, and a capture needs more than half.
  war.turns = [50, 50].map((influence) => ({ influence }) as never);
  // Nothing recalculates the garrison during the fight, so this value lasts until the turn
  // resolves. At 1.09 times the attackers' summed power it holds them to exactly 50 points.
  war.fort = Math.round(columnsOf(w, war).reduce((sum, { power }) => sum + power, 0) * 1.09);
  Object.assign(war, { votes: [], fallback: [1, 1] });
  run(12);
  expect([site.owner, w.cityFront.log[0]!.turns[2]!.influence, w.cityFront.log[0]!.result]).toEqual([
    'cid',
    50,
    'defense',
  ]);
});

test('a recalled column is home after the time it has travelled, and a lone attack is cancelled', () => {
  const { w, ann, bob, cid, run, call, join } = siege();
  call(ann);
  join(bob);
  join(ann, 1);
  join(cid);
  // The lead passes on with the caller's last column.
  for (const army of [0, 1])
    recallCity(
      w,
      w.marches.find((m) => m.id === 'ann' && m.army === army)!,
      s,
    );
  // Columns recalled during the muster vanish at once, which leaves Bob and Cid. One attacker is
  // enough to keep a muster open.
  expect([w.cityFront.wars[0]!.leader, w.marches.length]).toEqual(['bob', 2]);
  join(ann);
  run(45);
  run(1);
  expect(
    recallCity(
      w,
      w.marches.find(({ id }) => id === 'cid')!,
      s,
    ),
  ).toBe(true);
  const back = w.marches.find(({ id }) => id === 'cid')!;
  // The column had marched for one second, so its way home takes one second.
  expect([back.kind, back.end - w.time, back.tile, back.cityId]).toEqual(['return', 1, cid.home, undefined]);
  // On the march an offensive needs two attacking columns; with Bob gone only Ann's is left, and
  // recallCity cancels it.
  recallCity(
    w,
    w.marches.find(({ id }) => id === 'bob')!,
    s,
  );
  expect(w.cityFront).toMatchObject({ wars: [], log: [{ result: 'short' }] });
  expect(cid.reports[0]!.en).toBe('Offensive cancelled · two formations required');
  // The rest follows everybody who attacked, and ends 150 s after the call.
  bob.alliance = null;
  // Bob's side no longer matches the entry of a1, but commit added him to its seats, where
  // nextCall still finds him.
  expect(view(w, bob, s).cooldown).toBe(150);
});

test('an attack whose road is cut ends at its departure', () => {
  const { w, ann, bob, run, call, join } = siege();
  call(ann);
  join(bob);
  for (const tile of w.tiles) if (tile.owner === 'ann' && tile.id !== ann.home) tile.owner = null;
  run(45);
  // Two formations are present, so the result is cut and not short. The columns had not left, so
  // none has to travel back.
  expect([w.cityFront.log[0]!.result, w.marches]).toEqual(['cut', []]);
});

test('the support reward is paid once a season and city', () => {
  const { w, site, ann, bob, cid, run, call, join } = siege();
  call(ann);
  join(bob);
  join(cid);
  run(45);
  // Marks Cid as already paid for this city, so his victory below brings neither bonus nor
  // crystals.
  w.cityFront.paid = [{ id: 'cid', tile: site.id }];
  const crystals = cid.cores;
  settle(w, w.cityFront.wars[0]!, false, s);
  expect([cid.cores - crystals, w.cityFront.log[0]!.awards.map(({ victory, bonus }) => [victory, bonus])]).toEqual([
    0,
    [
      [false, false],
      [false, false],
      [true, false],
    ],
  ]);
});

test('two computers of one alliance call together, and complete a call of their human ally', () => {
  const { w, site, ann, cid, call, sound } = siege(true);
  for (const p of w.bots) Object.assign(p, { troops: 200 });
  const ash = w.bots.filter(({ alliance }) => alliance === 'ash');
  const { posts } = city(w);
  road(w, ash[0]!, posts[1]!);
  site.owner = 'cid';
  cid.buildings.hq = 6;
  cid.raidsAfter = 0;
  expect(suggestCity(w, ash[0]!, site, s)).toBe(false);
  // Only the time differs between the two attempts: the first comes before nextBot.
  w.time = 1800;
  expect(suggestCity(w, ash[0]!, site, s)).toBe(true);
  expect(w.marches.map(({ id }) => id)).toEqual([ash[0]!.id, ash[1]!.id]);
  // A random spread is added to the fixed pause, so only the lower bound can be tested.
  expect(w.cityFront.nextBot - w.time).toBeGreaterThanOrEqual(470);
  sound();

  Object.assign(w, { marches: [] });
  w.cityFront.wars = [];
  for (const p of ash) p.alliance = 'a1';
  expect(call(ann)).toBe(true);
  // The call has just set think to a later time, so this pass does nothing.
  cityCouncil(w, s);
  expect(w.marches).toHaveLength(1);
  w.time += 4;
  cityCouncil(w, s);
  w.time += 8;
  cityCouncil(w, s);
  // One pass visits both computers, but the second finds two attacking columns under a human
  // leader and stays at home.
  expect(w.marches.map(({ id }) => id)).toEqual(['ann', ash[0]!.id]);
});

test('a column without its offensive keeps a campaign from loading', () => {
  const { w, ann, call, sound } = siege();
  call(ann);
  sound();
  // Ann's march still names the removed offensive, and soundMarches rejects that.
  w.cityFront.wars = [];
  expect(sound).toThrow('Invalid city offensive');
});
