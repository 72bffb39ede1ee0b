/*
 * Plays recruitment through from invitation to answer, release, dissolution and load check, in a
 * world with two alliances of one human each. Orders go in through give, which fills in the
 * sender's own alliance, and at moves the clock and ticks once, so a settler answers only when a
 * test calls at. The expected times follow from the reply delays of 8, 12 and 18 and the window of
 * 120 after them.
 */
import { expect, test } from 'vitest';
import { seat } from '../../territory/fixture.ts';
import { dispatch } from '../../battles/rally/rules.ts';
import { cohesion } from '../../numbers/cohesion.ts';
import type { Alliance, Commander, World } from '../../ground/records.ts';
import { services } from '../services.ts';
import { createWorld } from '../world-creation.ts';
import { check, disband, type EnlistCommand, mayDisband, order, tick, view } from './rules.ts';

/** Two alliances of one human each. */
function world(): [World, Commander, Commander] {
  const w = createWorld(1, 0);
  const [ann, bob] = seat(w, 'ann', 'bob');
  for (const [i, p] of [ann, bob].entries()) {
    const { id } = p;
    p.alliance = `a${i}`;
    w.alliances.push({ id: `a${i}`, name: id, leader: id, score: 0, war: null, cohesion: cohesion() } as Alliance);
  }
  return [w, ann, bob];
}

/**
 * Invitations ignore the serial, so it defaults to 0; cancelling and releasing must name the right
 * one.
 */
const give = (w: World, p: Commander, type: EnlistCommand['type'], id: string, serial = 0) =>
  order(w, p, { type, id, side: p.alliance!, serial }, services);

/**
 * The clock jumps straight to the given time with a single tick, so nothing happens in between.
 */
function at(w: World, time: number): void {
  w.time = time;
  tick(w, services);
}

/**
 * These three differ in personality and so in delay: 8, 12 and 18.
 */
const [ROOKIE, REGULAR, SKILLED] = ['settler-0', 'settler-1', 'settler-3'];
const settler = (w: World, id: string) => w.bots.find((bot) => bot.id === id)!;

test('a settler answers in its own time and joins with its points', () => {
  const [w, ann] = world();
  settler(w, REGULAR).score = 40;
  expect(give(w, ann, 'inviteAI', REGULAR)).toBe(true);
  // Just before the answer the offer still stands: due is 0 + 12, and end is 12 + 120 = 132.
  at(w, 11.9);
  expect(view(w, ann)).toMatchObject({ chief: true, custom: true, offers: [{ id: REGULAR, due: 12, end: 132 }] });
  at(w, 12);
  expect(settler(w, REGULAR)).toMatchObject({ alliance: 'a0', enlistedSerial: 1 });
  expect([w.invitationsAI, w.alliances[0]!.score]).toEqual([[], 40]);
  expect(ann.reports[0]!.en).toBe('Yara joined our alliance. You can now request guards.');
  expect(() => check(w)).not.toThrow();
});

test('only the leader invites, and no more than three', () => {
  const [w, ann, bob] = world();
  // Ann leads a0 but names a1. This must run before the next line, which takes a1 away from Bob so
  // that his own invitation fails as well.
  const stranger = order(w, ann, { type: 'inviteAI', id: ROOKIE, side: 'a1', serial: 0 }, services);
  w.alliances[1]!.leader = 'ann';
  expect([stranger, give(w, bob, 'inviteAI', ROOKIE), give(w, ann, 'inviteAI', 'bot-ash0')]).not.toContain(true);
  for (const id of [ROOKIE, REGULAR, SKILLED]) expect(give(w, ann, 'inviteAI', id)).toBe(true);
  // The first is refused as a repeat, the second because three offers already fill the limit.
  expect([give(w, ann, 'inviteAI', ROOKIE), give(w, ann, 'inviteAI', 'settler-2')]).toEqual([false, false]);
  // Refused orders use up no serial, so the rookie's offer still has 1. Cancelling it frees the
  // place that settler-2 then takes.
  expect([give(w, ann, 'cancelAI', ROOKIE, 9), give(w, ann, 'cancelAI', ROOKIE, 1)]).toEqual([false, true]);
  expect(give(w, ann, 'inviteAI', 'settler-2')).toBe(true);
});

test('at the season’s end nobody is invited or released, and what falls due then lapses', () => {
  const [w, ann] = world();
  for (const id of [ROOKIE, SKILLED]) give(w, ann, 'inviteAI', id);
  at(w, 8);
  expect(settler(w, ROOKIE).alliance).toBe('a0');
  w.left = 600;
  expect([give(w, ann, 'releaseAI', ROOKIE, 1), give(w, ann, 'inviteAI', REGULAR)]).toEqual([false, false]);
  expect(ann.notice!.en).toBe('Alliances are fixed until the next season, in 10 min.');
  // The attack makes the skilled settler busy. Normally its offer would wait until 138, but once
  // the season is closing it lapses at its due time, 18.
  w.marches.push({ id: SKILLED, tile: 0, kind: 'attack' } as never);
  at(w, 18);
  expect([settler(w, SKILLED).alliance, w.invitationsAI]).toEqual([null, []]);
  expect(ann.notice!.en).toBe('Nora is unavailable. You can invite them again later.');
});

test('the quicker alliance wins a settler', () => {
  const [w, ann, bob] = world();
  give(w, ann, 'inviteAI', SKILLED);
  // Bob invites one second later, so his answer would be due at 19. At 18 the settler joins Ann,
  // and the same tick settles Bob's offer as lost.
  w.time = 1;
  give(w, bob, 'inviteAI', SKILLED);
  at(w, 18);
  expect([settler(w, SKILLED).alliance, w.invitationsAI]).toEqual(['a0', []]);
  expect(bob.reports[0]!.en).toBe('Nora chose another alliance.');
});

test('a busy settler answers when it is free, or not at all', () => {
  for (const late of [false, true]) {
    const [w, ann, bob] = world();
    give(w, ann, 'inviteAI', ROOKIE);
    // The siege on its home makes the settler busy, so at 8 the offer is kept instead of answered.
    dispatch(w, bob, { type: 'siege', tile: settler(w, ROOKIE).home, count: 5 }, 0);
    at(w, 8);
    expect(w.invitationsAI).toHaveLength(1);
    if (!late) {
      w.marches = [];
      w.rallies = [];
    }
    // 128 is 8 + 120, the end of the window: a settler still busy then is given up. One that is
    // free joins at the next tick, here at 60.
    at(w, late ? 128 : 60);
    expect(settler(w, ROOKIE).alliance).toBe(late ? null : 'a0');
    expect(w.invitationsAI).toEqual([]);
  }
});

test('a recruit leaves with its own serial, and its guards come home', () => {
  const [w, ann] = world();
  give(w, ann, 'inviteAI', ROOKIE);
  at(w, 8);
  const milo = settler(w, ROOKIE);
  dispatch(w, milo, { type: 'reinforce', tile: ann.home, count: 5 }, 1);
  expect(give(w, ann, 'releaseAI', ROOKIE, 2)).toBe(false);
  // A recruit on guard duty does not count as busy, so Ann may dissolve the alliance although she
  // is its last human.
  expect(mayDisband(w, ann)).toBe(true);
  expect(give(w, ann, 'releaseAI', ROOKIE, 1)).toBe(true);
  expect([milo.alliance, w.marches.map(({ kind }) => kind)]).toEqual([null, ['return']]);
});

test('an alliance dissolves with its invitations and recruits', () => {
  const [w, ann] = world();
  give(w, ann, 'inviteAI', ROOKIE);
  at(w, 8);
  // Left unanswered on purpose, so that disband meets both a recruit and an open invitation.
  give(w, ann, 'inviteAI', REGULAR);
  disband(w, 'a0', services);
  expect([settler(w, ROOKIE).alliance, w.invitationsAI]).toEqual([null, []]);
});

// The regular settler's offer is due at 12 and ends at 132. An end of 133 alone breaks the window
// of 120; moving both to 13 and 133 keeps the window but exceeds the longest delay from time 0.
test.each([
  ['an answer out of its window', { end: 133 }],
  ['an unknown alliance', { side: 'a9' }],
  ['a serial from the future', { serial: 99 }],
  ['a late answer', { due: 13, end: 133 }],
])('a save with %s is refused', (_name, fields) => {
  const [w, ann] = world();
  give(w, ann, 'inviteAI', REGULAR);
  expect(() => check(w)).not.toThrow();
  Object.assign(w.invitationsAI![0]!, fields);
  expect(() => check(w)).toThrow('Invalid AI recruitment');
});
