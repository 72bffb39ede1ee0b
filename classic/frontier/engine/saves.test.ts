/*
 * Checks what happens to a stored campaign between two sessions: migrate refuses damaged saves and
 * completes old ones, and resume credits the time away. Most tests start from the same small
 * campaign with one human seat, alter it directly, and send it through JSON as a save would be
 * before loading it.
 */
import { expect, test } from 'vitest';
import { march } from '../battles/march/rules.ts';
import * as trail from '../battles/trail/rules.ts';
import * as freight from '../events/freight/offers.ts';
import { DAY } from '../ground/lookups.ts';
import * as drone from '../progression/drone/rules.ts';
import * as urban from '../progression/urban/rules.ts';
import { migrate } from './migrate.ts';
import type { Commander, World } from '../ground/records.ts';
import { resume } from './resume.ts';
import { view } from './snapshots.ts';
import { createWorld, join } from './world-creation.ts';
import { tick } from './world-step.ts';

/**
 * Milliseconds, while the world's clock counts seconds; hence the divisions by 1000 below.
 */
const NOON = Date.UTC(2027, 0, 4, 12);

function campaign(): [World, Commander] {
  const w = createWorld(3, NOON);
  return [w, join(w, 'ann', 'Ann')!];
}

/**
 * The JSON round trip drops undefined fields and shares nothing with the original, so loading
 * cannot alter the world it is compared with.
 */
const copy = (w: World): World => JSON.parse(JSON.stringify(w)) as World;

// Each row spoils one thing in an otherwise valid campaign. The first column is both the test's
// title and the text that the error must contain.
test.each<[string, (w: World, p: Commander) => unknown]>([
  ['Invalid Varrow campaign', (w) => (w.left = 0)],
  ['Invalid Varrow campaign', (w) => (w.version = 7)],
  ['Invalid Varrow state', (w) => (w.tiles[4]!.id = 5)],
  ['Invalid Varrow progression', (_w, p) => delete (p as Partial<Commander>).stars],
  ['Invalid Varrow diplomacy', (w, p) => (w.tiles[p.home]!.owner = null)],
  ['Invalid town or formations', (_w, p) => (p.formations[1] = ['rex', 'rex'])],
  ['Invalid town or formations', (_w, p) => (p.buildings.depot = 1)],
  ['Invalid withdrawals', (w, p) => w.withdrawals.push({ tile: 4, id: p.id, side: null, until: 16 })],
  [
    'Invalid deployed armies',
    (w, p) => {
      // Army 1 leaves twice at once, which no valid save can hold.
      for (const kind of ['gather', 'attack'] as const) march(w, p, p.home, 0, kind, 1, 5);
    },
  ],
])('%s', (fault, spoil) => {
  const [w, p] = campaign();
  spoil(w, p);
  expect(() => migrate(copy(w))).toThrow(fault);
});

test('a loaded save loads again as the same world', () => {
  const [w] = campaign();
  tick(w, 130);
  // The first pass may still complete something; only the second must change nothing.
  const once = migrate(copy(w));
  expect(migrate(copy(once))).toEqual(once);
});

test('whatever the game has gained since, a stored campaign gains it too', () => {
  const [w, ann] = campaign();
  // These open late.
  Object.assign(ann, { trail: trail.fresh(), urban: urban.fresh() });
  // The removals below need these records to exist on a rival too.
  freight.fresh(w.bots[0]!);
  drone.fresh(w.bots[0]!);
  const older = copy(w);
  const p = older.players[0]!;
  // The last entries of these are not in use yet.
  for (const levels of [p.buildings, p.research, p.heroes, p.stars, p.drone!.ranks])
    delete levels[Object.keys(levels).at(-1)!];
  p.charters.pop();
  p.outskirts.levels.pop();
  const fields: [object, string][] = [
    [p, 'streak'],
    [p, 'leaveAsked'],
    [p.factory, 'books'],
    [p.trail!, 'scrap'],
    [p.urban!, 'undo'],
    [older.bots[0]!.shipping, 'raids'],
    [older.bots[0]!.drone!, 'parts'],
    [older, 'nextScore'],
    [older, 'withdrawals'],
    [older.tarrowen, 'nextIncome'],
  ];
  for (const [record, field] of fields) Reflect.deleteProperty(record, field);
  // Both sides are migrated, so the only difference left to find is a removed field that was not
  // restored exactly.
  expect(migrate(older)).toEqual(migrate(copy(w)));
});

/** What the first campaigns stored. */
const FIRST_WORLD =
  'seed time season duration left w h tiles players battles alliances history serial nextAI nextScore nextCrystal';
const FIRST_SEAT = 'id name color home alliance food metal cores troops score wins squad job training missions notice';

function keep(record: object, fields: string): void {
  for (const key of Object.keys(record)) if (!fields.split(' ').includes(key)) delete record[key as never];
}

test('a campaign of the first version comes out complete, its running battle too', () => {
  const w = createWorld(3, 0, { size: 25, individualCity: true });
  const p = join(w, 'ann', 'Ann')!;
  march(w, p, p.home, p.home - 1, 'attack', 0, 20);
  tick(w, 10);
  expect(w.battles).toHaveLength(1);
  // Taken before keep, which strips the heroes from the seat because the first version's list does
  // not name them.
  const { heroes } = p;
  keep(w, FIRST_WORLD);
  keep(p, FIRST_SEAT);
  const hall = { hq: 1, barracks: 1, mill: 1, foundry: 1, lab: 1, hospital: 1 };
  Object.assign(p, { heroes: { nova: heroes.nova, bram: heroes.bram }, buildings: hall });
  keep(w.battles[0]!, 'id tile x aim count t duration power objects events nextShot nextHeal loss shot burstAt');
  w.version = 1;

  // The stripped world has no clock, so the second argument supplies it.
  const loaded = migrate(copy(w), NOON);
  expect(loaded).toMatchObject({ version: 6, clock: NOON / 1000, savedAt: NOON, archive: [] });
  expect(loaded.bots.length).toBeGreaterThan(0);
  expect(view(loaded, 'ann').battles).toHaveLength(1);
  tick(loaded, 60);
  expect(loaded.battles).toHaveLength(0);
  expect(loaded.players[0]!.troops).toBeGreaterThan(0);
  // No expectation is needed: a completed world that failed the checks would throw here.
  migrate(copy(loaded));
});

test('an absence is credited to the cities only, and jobs end sooner by it', () => {
  const [w, p] = campaign();
  p.study = { id: 'tactics', start: w.time, end: w.time + 100 };
  const still = { time: w.time, left: w.left };
  expect(resume(w, NOON + 60_000)).toBe(60);
  // Play time stands still during an absence, so the end moves instead: 100 seconds less 60 away
  // leaves 40.
  expect(p.study!.end).toBe(w.time + 40);
  expect(p.offline).toMatchObject({ seconds: 60 });
  expect(p.offline!.food).toBeGreaterThan(0);

  // Counted from the previous resume: 200 - 60 = 140 seconds, more than the 40 that the study
  // still needs.
  resume(w, NOON + 200_000);
  expect(p.research.tactics).toBe(1);
  expect(p.lastAway).toMatchObject({ seconds: 140, study: 'tactics', capped: false });
  expect(w).toMatchObject(still);

  // The credit stops at 7 days, but the calendar clock still moves on by all 10.
  expect(resume(w, NOON + 200_000 + 10 * DAY * 1000)).toBe(7 * DAY);
  expect(p.lastAway).toMatchObject({ capped: true });
  expect(w.clock).toBe(NOON / 1000 + 200 + 10 * DAY);
  expect(() => resume(w, NaN)).toThrow('Invalid resume time');
});

test('a building that ends after midnight counts for the new day', () => {
  const [w, p] = campaign();
  const midnight = Math.ceil(w.clock / DAY) * DAY;
  // Half a day here, as the campaign starts at noon.
  const untilMidnight = midnight - w.clock;
  // The first of four days asks for a building.
  const wait = ((4 - ((midnight / DAY) % 4)) % 4) * DAY + untilMidnight;
  // The day after this noon has number 20823, which leaves 3 when divided by 4, so one more day is
  // added: wait is 1.5 days, or 129,600 seconds. The job ends 5 seconds into that day and the
  // absence 5 seconds later.
  p.job = { kind: 'build', id: 'hq', start: 0, end: w.time + wait + 5 };
  resume(w, NOON + (wait + 10) * 1000);
  expect(p.events.find(({ id }) => id === 'build')).toMatchObject({ progress: 1 });
});
