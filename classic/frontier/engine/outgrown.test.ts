/*
 * Checks that a stored campaign at odds with today's tables is refused as it stands, but loads
 * once it is marked as older. One small world is built and kept as text; each case parses its own
 * copy, changes it and sends it through migrate. Tolerated differences must also survive further
 * play and a second load, while real damage is refused despite the mark.
 */
import { beforeAll, expect, test } from 'vitest';
import { STAGES } from '../progression/astrolabe/tables.ts';
import type { Commander, World } from '../ground/records.ts';
import { migrate } from './migrate.ts';
import { createWorld, join } from './world-creation.ts';
import { tick } from './world-step.ts';

let stored: string;
// The tables of cases are built before this runs, so they may hold only functions that touch the
// world later, never values read from it.
beforeAll(() => {
  const w = createWorld(3, 1.7e12);
  for (const id of ['ann', 'bob']) join(w, id, id);
  tick(w, 1);
  stored = JSON.stringify(w);
});

/**
 * Writing the world out and reading it again drops undefined fields, so without the mark the key
 * older is absent altogether.
 */
function load(change: (p: Commander, w: World) => void, older?: true): World {
  const w = JSON.parse(stored) as World;
  change(w.players[0]!, w);
  return migrate(JSON.parse(JSON.stringify({ ...w, older })) as World);
}

/**
 * Replaces only the fields named: { level: 99 } leaves the job as it was stored.
 */
const astrolabe = (change: object) => (p: Commander) => void Object.assign(p.astrolabe, change);
const land = (w: World) => w.tiles.find(({ kind }) => kind === 'mine')!.id;

/** What people had under other tables, as the check of today's finds it, and what they have afterwards. */
test.each<[string, string, (p: Commander, w: World) => void, (p: Commander, w: World) => unknown, unknown]>([
  ['a stage that asked for less', 'Invalid astrolabe', astrolabe({ level: 3 }), (p) => p.astrolabe.level, 3],
  ['more stages', 'Invalid astrolabe', astrolabe({ level: 99 }), (p) => p.astrolabe.level, STAGES.length],
  [
    'a stage that took longer',
    'Invalid astrolabe',
    astrolabe({ job: { start: 0, end: 1e6 } }),
    (p) => p.astrolabe.job?.end,
    1e6,
  ],
  [
    'longer work on a province',
    'Invalid province',
    (_p, w) =>
      (w.provinces = { sites: [{ tile: land(w), kind: 0, level: 1, left: 999 }], laws: [], locks: [], nextBot: 0 }),
    (_p, w) => w.provinces!.sites[0]!.left,
    999,
  ],
  [
    'fewer islands',
    'Invalid Storm Isles match',
    (_p, w) => {
      const rows = [0, 1, 0, 1].map((side, index) => ({
        ...{ index, name: 'Nora', side, bot: true, ready: true },
        ...{ captures: 0, held: 0, hits: 0, repairs: 0, revivals: 0 },
      }));
      // Holds a pair for one island only; loading has to fill the second with [0, 0], which the
      // case expects.
      const report = { id: 1, season: 1, winner: 0, scores: [9, 7], held: [[3, 4]], rows };
      Object.assign(w.isles, { serial: 1, history: [report] });
    },
    (_p, w) => w.isles.history[0]!.held.slice(0, 2),
    [
      [3, 4],
      [0, 0],
    ],
  ],
  [
    'an activity that gave more renown',
    'Invalid Varrow journal',
    (p) => Object.assign(p.journal!.track, { points: 9999, activity: { studied: 999_900 } }),
    (p) => p.journal!.track.points < 9999 && p.journal!.track.points > 0,
    true,
  ],
  [
    'a study that needed no other',
    'Invalid Varrow research',
    (p) => (p.research.mentors = 1),
    (p) => p.research.mentors,
    1,
  ],
])('%s: an older campaign goes on', (_, fault, change, found, expected) => {
  // Proves that the change really breaks today's check; otherwise the load below would pass for
  // nothing.
  expect(() => load(change)).toThrow(fault);
  const w = load(change, true);
  expect(found(w.players[0]!, w)).toEqual(expected);
  tick(w, 5);
  // From now on it passes like any other, and is as strictly asked about everything else.
  const again = () => migrate(JSON.parse(JSON.stringify(w)) as World);
  expect(found(again().players[0]!, again())).toEqual(expected);
  // A fault this campaign was never excused from, so it must still be thrown.
  w.titan.hp = -1;
  expect(again).toThrow('Invalid Varrow hunt');
});

// Null is used because it survives being written as JSON, where undefined would vanish.
test.each<[string, (p: Commander) => void]>([
  ['Invalid astrolabe', astrolabe({ count: null })],
  ['Invalid Varrow state', (p) => (p.home = -1)],
  ['Invalid Varrow journal', (p) => (p.journal!.honors = null as never)],
])('%s: what is damaged is refused, however old it is', (fault, change) => {
  expect(() => load(change, true)).toThrow(fault);
});
