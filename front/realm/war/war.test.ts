import { createHash } from 'node:crypto';
import { expect, test } from 'vitest';
import { forecast, ids } from '../../outbreak/rules.ts';
import type { ActionRequest, WarAction, WarState } from '../../snapshot.ts';
import { forecast as impact, roundScore } from '../../war/rules.ts';
import { DAY, HOUR, WEEK, weekStart } from '../clock.ts';
import { setting } from '../env.ts';
import { BEGINNING, type Play, person, playOn, testEnv, testRealm } from '../fixture.ts';
import { freshRealm, present, putBack, takeChanges } from '../realm.ts';
import { edit, editGame } from '../record.ts';
import { mend } from './war.ts';

const joris = person(2, 'Joris');
const warOf = (play: Play, actor = play.maud): WarState => play.see(actor).war!;
/** Lets time pass until an hour of a day of this week, 1 Monday to 7 Sunday. */
function until(play: Play, day: number, hour = 0): void {
  const now = present(play.realm, play.env.now);
  play.pass(weekStart(play.realm, now) + (day - 1) * DAY + hour * HOUR - now);
}
const jobs = (war: WarState) => war.actions.filter(({ data }) => data.kind === 'event');
const sha256 = (text: string) => createHash('sha256').update(text).digest('hex');

test('an order does what its forecast said, once a day, and never on an old forecast', () => {
  const play = testRealm();
  const { outbreak, day, actions } = warOf(play);
  const job = actions.find(({ data }) => data.kind === 'event' && data.slot === 1)!;
  const order = { action: job.action, ...job.data, foyer: 262, forecast: outbreak!.revision } as ActionRequest;
  const said = forecast(outbreak!, day, 262, 1, 1).withOrder;
  expect(play.send(order)).toEqual({ done: true });
  const after = warOf(play);
  expect(after.outbreak!.last).toMatchObject({ sector: 262, kind: 1, after: said.immediate });
  expect(after.outbreak!.sites.map(({ next }) => next)).toEqual(said.state.sites.map(({ level }) => level));
  expect(after.count).toBe(1);
  expect(play.see().player!.gold).toBe(106);

  expect(play.send({ ...order, forecast: after.outbreak!.revision })).toHaveProperty('refused');
  expect(play.send({ ...order, slot: 0 })).toEqual({ refused: expect.stringContaining('foyers ont changé') });
  expect(play.send({ ...order, slot: 0, forecast: undefined, foyer: 1 })).toHaveProperty('refused');
  expect(jobs(warOf(play))).toHaveLength(2);
  until(play, 2);
  expect(jobs(warOf(play))).toHaveLength(3);
});

/** People who join a world and do what a day of the war asks for. */
function crowd(play: Play, world: number, accounts: number, size: number) {
  const people = Array.from({ length: size }, (_, i) => person(accounts + i, `Allié ${accounts + i}`));
  for (const actor of people) play.send({ action: 'join', world }, actor);
  return (kinds: readonly number[], site?: (i: number) => number) => {
    const { start, day } = warOf(play);
    people.forEach((actor, i) => {
      for (const kind of kinds) {
        const slot = 3 * (day - 1) + kind;
        const order = { action: 'war.play', kind: 'event', start, slot, ...(site && { foyer: site(i) }) } as const;
        expect(play.send(order, actor)).toEqual({ done: true });
      }
      if (kinds.length > 1) play.send({ action: 'war.play', kind: 'boss', start, slot: day }, actor);
    });
  };
}

test('in a large world a forecast outlasts an evening of other people’s orders', () => {
  const play = testRealm();
  until(play, 1, 12);
  edit(play.realm.worlds[1]!, 'infections', 1).base = 1000;
  const elsewhere = ids.filter((id) => id !== 262);
  const site = (i: number) => elsewhere[i % elsewhere.length]!;
  crowd(play, 1, 100, 12)([0, 1, 2], site);
  const { outbreak, actions } = warOf(play);
  const job = actions.find(({ data }) => data.kind === 'event')!;
  const order = { action: job.action, ...job.data, foyer: 262, forecast: outbreak!.revision } as ActionRequest;
  crowd(play, 1, 200, 10)([0, 1, 2], site);
  expect(play.send(order)).toEqual({ done: true });
});

test('whoever joins during the week and fights counts in the size of that world from Saturday on', () => {
  const play = testRealm();
  const size = () => warOf(play).self.base;
  // Counted at ten o’clock like everybody, and not again for what was done before.
  const early = crowd(play, 1, 100, 1);
  early([0, 1, 2]);
  until(play, 2);
  early([0, 1, 2]);
  const before = size();
  // One lesson is missing, for a world of this size.
  edit(play.realm.worlds[1]!, 'campaigns', 1).study = Math.ceil(1.5 * before) - 1;
  play.send({ action: 'war.play', kind: 'tech', start: warOf(play).start, slot: 2 });
  const fight = crowd(play, 1, 200, 12);
  crowd(play, 1, 300, 9)([1]);
  for (const day of [2, 3, 4, 5]) {
    until(play, day);
    fight([0, 1, 2]);
  }
  until(play, 5, 23);
  expect(size()).toBe(before);
  const lines = play
    .see()
    .social!.rooms.find(({ key }) => key === 'system')!
    .rows.map(({ text }) => text);
  expect(lines.filter((line) => line.includes('s’incline'))).toHaveLength(1);
  until(play, 6);
  expect(size()).toBe(before + 12);
  expect(warOf(play).technology).not.toBe('');
});

test('a war counts those who play it this week, and nobody else moves it by more than two people would', () => {
  const play = testRealm();
  const size = () => warOf(play).self.base;
  const simulated = size();
  // Who comes when, and on which days of two weeks they play. One, two, four … people, so that a wrong sum names them.
  const cases: [who: string, comes: number, days: number[], counts: [first: boolean, second: boolean]][] = [
    ['in the first hour', 1, [1, 9], [true, true]],
    ['on Wednesday', 3, [3, 8], [true, true]],
    ['never played', 1, [], [false, false]],
    ['played last week only', 2, [2], [true, false]],
    ['on Friday, for Saturday', 5, [5, 12], [false, true]],
  ];
  const groups = cases.map(() => (_: readonly number[]): void => {});
  const counted = (week: 0 | 1) => cases.reduce((sum, { 3: counts }, i) => sum + (counts[week] ? 2 ** i : 0), 0);
  for (let day = 1; day <= 13; day++) {
    if (day > 1) play.pass(DAY);
    cases.forEach(([, comes, days], i) => {
      if (comes === day) groups[i] = crowd(play, 1, 100 * (i + 1), 2 ** i);
      if (days.includes(day)) groups[i]!([0, 1, 2]);
    });
    if (day === 6 || day === 13) expect(size()).toBe(simulated + counted(day === 6 ? 0 : 1));
  }
  // Some who come on Saturday send all that they have.
  const late = Array.from({ length: 6 }, (_, i) => person(2000 + i, `Samedi ${i}`));
  const effort = () => warOf(play).self.effort[7]!;
  const before = [size(), effort()] as const;
  for (const actor of late) {
    play.send({ action: 'join', world: 1 }, actor);
    const { data } = warOf(play, actor).actions.find((action) => action.data.choice === 3)!;
    expect(play.send({ action: 'war.play', ...data, troops: 50 } as ActionRequest, actor)).toEqual({ done: true });
  }
  expect(size()).toBe(before[0]);
  expect(effort() - before[1]).toBe(Math.ceil(before[0] / 5));
  expect(warOf(play, late[0]).room).toBe(0);
});

test('a world stored before that was noted keeps what it has learned', () => {
  const play = testRealm();
  until(play, 2);
  const world = play.realm.worlds[1]!;
  const { base } = warOf(play).self;
  const campaign = edit(world, 'campaigns', 1);
  campaign.study = Math.ceil(1.5 * base);
  mend({ ...setting(play.realm, play.env, play.env.now), world });
  // As if many had joined.
  campaign.study -= 1;
  until(play, 6);
  expect(warOf(play).technology).not.toBe('');
});

test('a vote counts once, on Wednesday, and its site recovers from Thursday on', () => {
  const play = testRealm();
  until(play, 3);
  const { start, outbreak } = warOf(play);
  const order = { action: 'war.play', kind: 'event', start, foyer: 262, priority: 262 } as const;
  for (const slot of [6, 7]) expect(play.send({ ...order, slot })).toEqual({ done: true });
  expect(warOf(play).outbreak).toMatchObject({ vote: 262, mine: outbreak!.mine + 1 });
});

test('whoever plays in both worlds serves one of them a week', () => {
  const play = testRealm();
  const serve = ({ action, data }: WarAction) => play.send({ action, ...data, foyer: 262 } as ActionRequest);
  const [job, next] = jobs(warOf(play)) as [WarAction, WarAction];
  expect(serve(job)).toEqual({ done: true });
  play.send({ action: 'join', world: 2 });
  expect(warOf(play)).toMatchObject({ elsewhere: 'Aubevarrow', actions: [] });
  expect(serve(next)).toEqual({ refused: 'Cette semaine, tu sers déjà Aubevarrow dans cette guerre.' });
  until(play, 8);
  const [later] = jobs(warOf(play)) as [WarAction];
  expect(serve(later)).toEqual({ done: true });
  play.send({ action: 'join', world: 1 });
  expect(serve(later)).toHaveProperty('refused');
});

test('a season leaves one relic, also when it could not be stored at first', () => {
  const play = testRealm();
  editGame(play.realm).start -= 5 * WEEK;
  until(play, 7, 23);
  takeChanges(play.realm);
  play.pass(HOUR);
  putBack(play.realm, takeChanges(play.realm));
  expect(play.realm.worlds[1]!.campaigns[1]!.relics).toEqual([]);
  play.pass(0);
  expect(warOf(play)).toMatchObject({ season: 2, relics: [{ season: 1 }] });
});

test('reserved soldiers leave the city at once, fight without it and come home after their round', () => {
  const play = testRealm();
  const free = () => play.see().world!.available;
  until(play, 5, 12);
  const { start, plans } = warOf(play);
  expect(plans.map(({ slot }) => slot)).toEqual([0, 1, 2, 3]);
  const plan = { action: 'war.plan', start, slot: 0, choice: 3 } as const;
  play.send({ ...plan, troops: 50 });
  play.send({ ...plan, troops: 36 });
  play.send({ ...plan, slot: 1, troops: 20 });
  expect(free()).toBe(4);
  expect(play.send({ ...plan, slot: 2, troops: 5 })).toHaveProperty('refused');
  play.send({ action: 'war.cancel', start, slot: 1 });
  expect([free(), play.send({ action: 'war.cancel', start, slot: 1 })]).toEqual([24, { refused: expect.any(String) }]);

  until(play, 6, 1);
  const war = warOf(play);
  expect(war.deployments).toEqual([{ slot: 0, choice: 3, power: 6, units: 36 }]);
  expect(war.march).toEqual({ territory: 263, units: 36, power: 6 });
  expect([war.actions.some(({ data }) => data.kind === 'battle'), war.troops]).toEqual([false, 0]);
  until(play, 6, 6);
  expect(free()).toBe(60);
});

test('an engagement adds the power that was foreseen, once a round', () => {
  const play = testRealm();
  until(play, 6, 7);
  const war = warOf(play);
  const { data } = war.actions.find((action) => action.data.choice === 2)!;
  const { power } = impact(war, 2, 30)!;
  const order = { action: 'war.play', ...data, troops: 30, expectedPower: power } as ActionRequest;
  expect(play.send({ ...order, roundRevision: 'old' })).toHaveProperty('refused');
  expect(play.send({ ...order, expectedPower: power + 1 })).toHaveProperty('refused');
  expect(play.see().world!.available).toBe(60);
  expect(play.send({ ...order, roundRevision: war.roundRevision })).toEqual({ done: true });
  expect(warOf(play).self.effort[6]).toBe(war.self.effort[6]! + power);
  expect(play.send(order)).toHaveProperty('refused');
});

test('both worlds tell one result, the draw can be checked, and Sunday pays once', () => {
  const play = testRealm();
  play.send({ action: 'join', world: 2 }, joris);
  const { commitment, seed } = warOf(play).draw;
  expect(seed).toBe('');
  play.send({ action: 'war.play', ...jobs(warOf(play))[0]!.data } as ActionRequest);
  until(play, 6);
  const [own, other] = [warOf(play), warOf(play, joris)];
  expect([own.role, other.role].toSorted()).toEqual(['Défense', 'Invasion']);
  expect(own.draw).toEqual(other.draw);
  // Simulated commanders alone neither end the outbreak nor lose the world to it.
  for (const { infection } of [own.self, own.enemy]) expect(Math.abs(infection - 40)).toBeLessThan(35);
  expect(sha256(own.draw.seed)).toBe(commitment);
  const proof = sha256([own.draw.seed, own.start, 1, 2].join('/'));
  expect(own.draw).toMatchObject({ proof, selected: 1 + (parseInt(proof.at(-1)!, 16) % 2) });

  until(play, 6, 23);
  const { gold } = play.see().player!;
  until(play, 7);
  const [mine, theirs] = [warOf(play), warOf(play, joris)];
  expect(mine.history[0]!.summary).toBe(theirs.history[0]!.summary);
  expect([mine.self, mine.enemy]).toEqual([theirs.enemy, theirs.self]);
  expect(mine.loot).toMatchObject({ team: 0, personal: 1 });
  expect(play.see().player!.gold - gold).toBe(mine.loot!.global + 1);
  expect(play.send({ action: 'war.play', ...mine.actions[0]!.data } as ActionRequest)).toEqual({ done: true });
  play.pass(DAY);
  expect(warOf(play)).toMatchObject({ day: 1, week: 2, count: 0, lastWeek: { gold: mine.loot!.global + 1 } });
  expect(play.env.now).toBeGreaterThan(BEGINNING);
});

test('left to simulated commanders, a round’s objectives go to both sides, so that people turn them', () => {
  const play = testRealm();
  let swept = 0;
  for (let week = 0; week < 3; week++) {
    until(play, week ? 14 : 7);
    const war = warOf(play);
    for (let round = 0; round < 4; round++) swept += Math.max(...roundScore(war, round).points) === 10 ? 1 : 0;
  }
  expect(swept).toBeLessThan(6);
});

test('a world alone fights the echo, which is as strong as the world itself', () => {
  const env = testEnv();
  const play = playOn(freshRealm(env, 1, ['Seul']), env, person(1, 'Maud'));
  play.send({ action: 'join', world: 1 });
  until(play, 7);
  const { self, enemy, history } = warOf(play);
  expect([enemy.id, enemy.name]).toEqual([0, 'L’écho']);
  const power = ({ effort }: typeof self) => effort.reduce((sum, part) => sum + part, 0);
  expect(power(enemy) / power(self)).toBeCloseTo(1, 1);
  expect(self.battle + enemy.battle).toBeGreaterThan(20);
  expect(history[0]!.summary).toContain('L’écho');
});

test('a new world has its war at once, and what is closed against the echo stays', () => {
  const env = testEnv();
  const play = playOn(freshRealm(env, 1, ['Seul']), env, person(1, 'Maud', true));
  const create = (name: string) => expect(play.send({ action: 'adminWorld', name })).toEqual({ done: true });
  play.send({ action: 'join', world: 1 });
  until(play, 6, 13);
  const closed = () => {
    const { self, enemy, window } = warOf(play);
    return { enemy: { ...enemy, effort: enemy.effort.slice(0, 4 * window) }, battle: self.battle };
  };
  const before = closed();
  expect(before.battle + before.enemy.battle).toBeGreaterThan(10);
  create('Deuxième');
  expect(closed()).toEqual(before);
  // Nobody of the new world could fight this morning.
  play.send({ action: 'join', world: 2 });
  expect(warOf(play)).toMatchObject({ window: 2, self: { battle: 0 }, enemy: { battle: 0 } });
  play.pass(3 * DAY);
  create('Troisième');
  play.send({ action: 'join', world: 3 });
  expect(jobs(warOf(play))).toHaveLength(3);
});
