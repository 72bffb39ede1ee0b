/*
 * Exercises alliance help from asking to completion: orders go through the rules, then the tests
 * read the commanders, the help board and the save check. World time is set by hand, so savings,
 * expiry and the rivals' delays come out as exact numbers. The engine services are stubs, with
 * spies where a test needs to see a call.
 */
import { expect, test, vi } from 'vitest';
import { commander } from '../../engine/commander.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { startProject } from '../construction-crews.ts';
import { view, order, tick } from './rules.ts';
import { check } from './save-check.ts';

/** Ana and Bea are allies, as is the rival Cy; Dan stands alone. */
function scene() {
  // Holds only the fields that these tests need, hence the cast; nextRelief is absent, which the
  // first tick treats as due.
  const w = { time: 0, clock: 0, serial: 0, players: [], bots: [] } as unknown as World;
  const seat = (id: string, changes: Partial<Commander> = {}) =>
    Object.assign(commander(w, id, 0), { name: id, alliance: 'a1' }, changes);
  const [ana, bea, dan] = [seat('ana'), seat('bea'), seat('dan', { alliance: null })];
  const cy = seat('cy', { bot: true, independent: true, personality: 'skilled' });
  w.players = [ana, bea, dan];
  // Cy sits in bots and not in players, because tick draws its helpers from bots; everyone joins
  // both lists.
  w.bots = [cy];
  const complete = vi.fn<EngineServices['complete']>();
  const services = {
    everyone: () => [...w.players, ...w.bots],
    missionEvent: vi.fn<EngineServices['missionEvent']>(),
    complete,
    cap: () => 500,
    pay: () => true,
  } as unknown as EngineServices;
  const send = (p: Commander, type: string, id = '') => order(w, p, { type, id } as never, services);
  return { w, ana, bea, dan, cy, services, complete, send };
}

test('an ally takes a fixed share off a task, once', () => {
  const { w, ana, bea, dan, send, services } = scene();
  startProject(w, ana, 'mill', 1000);
  // No lab is under construction, so the key matches no task. The second request for the mill
  // fails because the first is still active.
  expect(send(ana, 'askAid', 'build:lab')).toBe(false);
  expect(send(ana, 'askAid', 'build:mill')).toBe(true);
  expect(send(ana, 'askAid', 'build:mill')).toBe(false);
  expect(view(w, bea, services)).toMatchObject({
    own: [],
    available: 1,
    requests: [{ key: 'build:mill', id: 'help1', name: 'ana', limit: 4, received: 0, seconds: 60, can: true }],
  });

  // Ana cannot help herself, Dan has no alliance, and no request is called help2.
  expect([send(ana, 'aidAll'), send(dan, 'aidAll'), send(bea, 'giveAid', 'help2')]).toEqual([false, false, false]);
  expect([send(bea, 'giveAid', 'help1'), send(bea, 'giveAid', 'help1')]).toEqual([true, false]);
  // One help removes the fixed step of 60 seconds, so the end moves from 1000 to 940, and both
  // commanders' counters record it.
  expect([ana.job!.end, ana.reliefSaved, bea.reliefGiven]).toEqual([940, 60, 1]);
  expect(view(w, ana, services).own).toMatchObject([{ asked: true, saved: 60, helpers: ['bea'], names: ['bea'] }]);
  expect(() => check(ana)).not.toThrow();
});

test('help completes a task that it brings to its end', () => {
  const { w, ana, bea, send, complete } = scene();
  startProject(w, ana, 'mill', 1000);
  send(ana, 'askAid', 'build:mill');
  w.time = 970;
  expect(send(bea, 'aidAll')).toBe(true);
  // Only 30 seconds remain at 970, less than the step of 60, so 30 are saved. The end then equals
  // the present time, which makes the task due and completes it at once.
  expect([ana.job!.end, ana.job!.help!.saved]).toEqual([970, 30]);
  expect(complete).toHaveBeenCalledWith(w, ana, 970);
});

test('a request rests when its owner leaves, and keeps its helpers in the next alliance', () => {
  const { w, ana, bea, send, services } = scene();
  ana.study = { id: 'tactics', start: 0, end: 1000 };
  send(ana, 'askAid', 'study');
  send(bea, 'aidAll');
  // The request still names a1, so it stops being active for either alliance until Ana asks again.
  ana.alliance = 'a2';
  expect(view(w, bea, services).requests).toEqual([]);
  expect(send(ana, 'askAid', 'study')).toBe(true);
  // Asking again brings a new id and alliance but keeps the savings and helpers, which is why Bea
  // is refused below after she follows.
  expect(ana.study.help).toMatchObject({ id: 'help2', alliance: 'a2', saved: 60, helpers: [{ id: 'bea' }] });
  bea.alliance = 'a2';
  expect(send(bea, 'aidAll')).toBe(false);
});

test('rivals answer after a while and look after their own wounded', () => {
  const { w, ana, cy, send, services } = scene();
  startProject(w, ana, 'mill', 1000);
  send(ana, 'askAid', 'build:mill');
  cy.wounded = { count: 3, roster: {} };
  tick(w, services);
  // The first tick starts the rival's treatment and asks for help with it in the same pass.
  expect(cy.healing).toMatchObject({ count: 3, help: { alliance: 'a1' } });
  // Cy is a skilled settler and waits 4 seconds, so 3.9 is too early. This tick still sets the
  // next one to 4.9.
  w.time = 3.9;
  tick(w, services);
  expect(cy.reliefGiven).toBe(0);
  // The wait is over, but the tick returns early because 4.9 has not been reached; the help comes
  // at exactly 4.9.
  w.time = 4.5;
  tick(w, services);
  expect(cy.reliefGiven).toBe(0);
  w.time = 4.9;
  tick(w, services);
  expect(cy.reliefGiven).toBe(1);
});

test.each<[string, (p: Commander) => void]>([
  ['more wounded than beds', (p) => (p.wounded.count = 13)],
  ['more specialists than wounded', (p) => (p.wounded.roster = { air1: 1 })],
  ['an unknown grade', (p) => (p.wounded = { count: 1, roster: { air7: 1 } })],
  ['an empty treatment', (p) => (p.healing = { count: 0, roster: {}, start: 0, end: 1 })],
  ['a negative counter', (p) => (p.reliefSaved = -1)],
  ['a commander who helped itself', (p) => (p.job!.help!.helpers = [{ id: 'ana', name: 'Ana' }])],
  ['a helper counted twice', (p) => (p.job!.help!.helpers = Array(2).fill({ id: 'bea', name: 'Bea' }))],
])('refuses a save with %s', (_, corrupt) => {
  const { w, ana, send } = scene();
  startProject(w, ana, 'mill', 1000);
  // The last two cases alter the helpers of this request, so it must exist before the save is
  // corrupted.
  send(ana, 'askAid', 'build:mill');
  corrupt(ana);
  expect(() => check(ana)).toThrow('Invalid Varrow infirmary or assistance request');
});
