/*
 * Checks that a sound commander passes, that an older one is completed, and that broken saves are
 * refused. All cases start from `veteran`, whose soldiers are in balance with the deployment in
 * `sent`: of 100, 20 are away and 5 in a drill, which leaves the 75 passed as free. A change to
 * one of these numbers calls for a change to the others.
 */
import { expect, test } from 'vitest';
import { commander } from '../engine/commander.ts';
import type { Commander, World } from '../ground/records.ts';
import { fillProgression, checkDevelopment } from './commander-record.ts';
import type { Drill } from './specialists/rules.ts';

/** A commander with something of everything that the check looks at. */
function veteran(): Commander {
  const p = commander({ time: 0, clock: 0 } as World, 'ana', 0);
  Object.assign(p.buildings, { hq: 9, bureau: 1, infantry: 8, command: 1 });
  p.troops = 100;
  p.regiments = { infantry2: 12, air1: 4 };
  p.charters = ['gardens', 'schools', null, null, null, null];
  p.relics = { compass: 2 };
  p.equippedRelics = { nova: 'compass' };
  // The compass is at level 2, so the only level that can be in the forge is 3.
  p.forging = { id: 'compass', level: 3, start: 0, end: 9 };
  p.job = { kind: 'build', id: 'mill', start: 0, end: 9, paidMinutes: 5 };
  p.otherJobs = [{ kind: 'build', id: 'lab', start: 0, end: 9 }];
  // These five and the seven in `sent` use up all twelve `infantry2`. Of the `air1`, three stay
  // idle.
  p.drills = [drill({ type: 'promote', id: 'infantry', tier: 3, count: 5, roster: { infantry2: 5 } })];
  p.experience = { nova: 60 };
  p.talents = { nova: ['lead'] };
  return p;
}

/**
 * A timer from 0 to 9 with no price; each use adds the fields that matter to it. `veteran` may
 * call this from above because it runs only inside tests, after the module has loaded.
 */
const drill = (changes: Partial<Drill>): Drill =>
  ({ max: 9, food: 0, metal: 0, cores: 0, seconds: 9, start: 0, end: 9, ...changes }) as Drill;

const sent = [{ regular: 20, roster: { infantry2: 7, air1: 1 } }];

test('a sound commander passes, also after a second initialisation', () => {
  const p = veteran();
  // `fillProgression` changes its argument, so the comparison needs a deep copy made beforehand.
  const before = structuredClone(p);
  fillProgression(p);
  expect(p).toEqual(before);
  expect(() => checkDevelopment(p, sent, 75)).not.toThrow();
});

// Covers both ways of filling: whole fields that are absent, and a single facility absent from
// `buildings`. The headquarters level of 9 must survive.
test('an older commander gets what it lacks', () => {
  const old: Partial<Commander> = veteran();
  delete old.charters;
  delete old.drills;
  Reflect.deleteProperty(old.buildings!, 'vault');
  fillProgression(old as Commander);
  expect(old).toMatchObject({ charters: Array(6).fill(null), drills: [], buildings: { vault: 0, hq: 9 } });
});

// Each row changes one thing on a `veteran` of its own. All refusals share one message, so a row
// that changed more could pass because of the wrong rule.
test.each<[string, (p: Commander) => void]>([
  ['a charter of a later era', (p) => (p.charters[3] = 'guilds')],
  ['a charter of another era', (p) => (p.charters[0] = 'schools')],
  ['a relic above its last level', (p) => (p.relics.ember = 6)],
  ['a forging of the level already reached', (p) => (p.forging!.level = 2)],
  ['a relic worn twice', (p) => (p.equippedRelics.bram = 'compass')],
  ['a relic that was never forged', (p) => (p.equippedRelics.bram = 'aegis')],
  ['a relic on a hero who never joined', (p) => (p.equippedRelics = { iris: 'compass' })],
  ['more constructions than crews', (p) => (p.buildings.bureau = 0)],
  ['two crews at one building', (p) => (p.otherJobs[0]!.id = 'mill')],
  ['a second crew without a first', (p) => (p.job = null)],
  ['a free acceleration', (p) => (p.job!.paidMinutes = 0)],
  ['a timer that ends before it starts', (p) => (p.job!.end = -1)],
  ['an unknown doctrine', (p) => (p.doctrines[0] = 'navy')],
  ['a grade that does not exist', (p) => (p.regiments.infantry7 = 1)],
  ['more specialists than soldiers', (p) => (p.troops = 15)],
  ['two drills of one branch', (p) => p.drills.push(p.drills[0]!)],
  ['a drill above the school', (p) => (p.drills[0]!.tier = 4)],
  ['a drill that lost soldiers', (p) => (p.drills[0]!.count = 6)],
  ['a specialist in two places', (p) => (p.regiments.infantry2 = 11)],
  ['too much experience', (p) => (p.experience.nova = 3001)],
  ['a talent that skips a row', (p) => (p.talents.nova = ['focus'])],
  ['a talent without its mastery', (p) => (p.talents.nova = ['lead', 'focus'])],
])('refuses a save with %s', (_, corrupt) => {
  const p = veteran();
  corrupt(p);
  expect(() => checkDevelopment(p, sent, 75)).toThrow('Invalid Varrow town or specialist roster');
});

// Three `air1` are idle, one more than the two free soldiers. The second case sends eight
// specialists in a group of only seven.
test('refuses more idle specialists than free soldiers', () => {
  expect(() => checkDevelopment(veteran(), sent, 2)).toThrow();
  expect(() => checkDevelopment(veteran(), [{ regular: 7, roster: { infantry2: 8 } }], 75)).toThrow();
});
