/*
 * Plays small campaigns on clocks that the tests hand in, so that none has to wait. `campaign`
 * wakes a fresh world for each test and seats Ann, who is paced, and Bob, who is not. The tests
 * then move the world with `advance`, let `publish` hand out frames, and count or read these; some
 * change the world directly to reach a state sooner. Times never go back within a campaign. The
 * last two tests need no frames: they look at a long absence and at the stored copy.
 */
import { expect, it } from 'vitest';
import { frontBattle } from '../../classic/frontier/battles/expedition/rules.ts';
import { type Frame, varrowReceiver } from '../../classic/frames.ts';
import { advance, ask, copy, enter, order, publish, wake } from './campaign.ts';

const DATE = Date.UTC(2027, 0, 4, 9);

function campaign() {
  const c = wake('c', null, 7, 0, DATE);
  enter(c, { id: 1, seat: 'ann', paced: true }, 'Ann', 0);
  enter(c, { id: 2, seat: 'bob', paced: false }, 'Bob', 0);
  const frames: Record<number, number> = { 1: 0, 2: 0 };
  /** Plays some milliseconds, then answers how many frames each connection got. */
  const run = (ms: number, from: number) => {
    Object.assign(frames, { 1: 0, 2: 0 });
    // The end is not included: 50 ms from 0 are one step, 15,000 ms from 50 are 300.
    for (let now = from; now < from + ms; now += 50) {
      advance(c, now, DATE + now);
      publish(c, now, (visitor) => frames[visitor]!++);
    }
    return [frames[1], frames[2]];
  };
  return { c, run };
}

it('shows the world in the rhythm of what happens, and at once after an order', () => {
  const { c, run } = campaign();
  expect(run(50, 0)).toEqual([1, 0]);
  expect(run(15_000, 50)).toEqual([10, 0]);
  // An unpaced connection got nothing in 15 seconds; one request brings Bob one frame, and Ann
  // none.
  ask(c, c.visitors[1]!, false);
  expect(run(50, 15_050)).toEqual([0, 1]);
  order(c, 'ann', { type: 'formation', id: '1' }, 15_100);
  expect(run(50, 15_100)).toEqual([1, 0]);

  order(c, 'ann', { type: 'attack', tile: c.world.tiles[c.world.players[0]!.home]!.id + 1 }, 15_150);
  expect(c.world.marches).toHaveLength(1);
  const calm = run(1950, 15_200)[0]!;
  expect(calm).toBeGreaterThanOrEqual(3);
  // The column arrives and fights.
  while (!c.world.battles.length) advance(c, c.advanced + 1000, DATE + c.advanced + 1000);
  const start = c.advanced;
  // Of the 60 steps in 3 seconds about every third should bring a frame, which makes 20. The first
  // stretch checks the lower bound, the second the upper one.
  expect(run(3000, start)[0]).toBeGreaterThanOrEqual(19);
  expect(run(3000, start + 3000)[0]).toBeLessThanOrEqual(21);
});

it('writes nothing for a stuck line, then tells it all that it missed in the frame after its last one', () => {
  const { c } = campaign();
  // Ann's second page.
  enter(c, { id: 3, seat: 'ann', paced: true }, 'Ann', 0);
  // Each page feeds its frames to a receiver that fails the test if it ever asks for a resync.
  const open = () => ({ seqs: [] as number[], shown: {}, receive: varrowReceiver(() => expect.fail('resync')) });
  const pages: Record<number, ReturnType<typeof open>> = { 1: open(), 3: open() };
  const play = (from: number) => {
    for (let now = from; now < from + 5000; now += 50) {
      advance(c, now, DATE + now);
      publish(c, now, (visitor, text) => {
        const frame = JSON.parse(text) as Frame;
        pages[visitor]!.seqs.push(frame.varrowFrame.seq);
        pages[visitor]!.shown = pages[visitor]!.receive(frame)!;
      });
    }
  };
  play(0);
  const stuck = c.visitors[0]!;
  const { seqs } = pages[1]!;
  const last = seqs.at(-1)!;
  stuck.resting = true;
  order(c, 'ann', { type: 'formation', id: '1' }, 5000);
  order(c, 'ann', { type: 'place', id: 'hq', x: 4, y: 4 }, 5000);
  play(5000);
  expect([seqs.at(-1), pages[3]!.seqs.at(-1)! > last]).toEqual([last, true]);
  stuck.resting = false;
  play(10_000);
  // Frames are numbered from 1, so if 7 was the last one before the pause, index 7 holds the first
  // after it, which must be 8: no number was used up meanwhile.
  expect(seqs[last]).toBe(last + 1);
  expect(pages[1]!.shown).toEqual(pages[3]!.shown);
  expect(pages[1]!.shown).toMatchObject({ me: { formation: 1, layout: { hq: { x: 4 } } } });
});

it('tells of a battle in the snapshot that ends it, also while another one goes on', () => {
  const { c, run } = campaign();
  const { world } = c;
  const ann = world.players[0]!;
  const battle = (army: number) => frontBattle(world, ann, army, `ann#${army}`, 9, {}, 1);
  world.battles.push(battle(0), battle(1));
  run(300, 0);
  // Read after both battles have been shown; it must hold while they go on and rise once the first
  // is gone, though the second remains.
  const { noted } = c.seats.get('ann')!;
  run(300, 300);
  expect(c.seats.get('ann')!.noted).toBe(noted);
  world.battles.shift();
  run(150, 600);
  expect(c.seats.get('ann')!.noted).toBeGreaterThan(noted);
});

it('shows a duel as it goes, and the rest of the record with the next one that is due', () => {
  const { c } = campaign();
  const ann = c.world.players[0]!;
  // Names the parts of `me` that a frame carries, whether whole or nested. Without a frame the
  // empty text fails to parse, and the test with it.
  const shown = (now: number) => {
    let frame = '';
    publish(c, now, (_visitor, text) => (frame = text));
    const { me, varrowFrame } = JSON.parse(frame) as Frame;
    return Object.keys({ ...(me as object), ...varrowFrame.nested?.me });
  };
  const duel = (log: number[]) => (ann.spire.run = { live: { log } } as unknown as typeof ann.spire.run);
  duel([]);
  shown(0);
  duel([1]);
  ann.food += 50;
  // The food has changed too, but is not told yet at 150 ms; by 1350 ms it is.
  expect(shown(150)).toEqual(['spire']);
  expect(shown(1350)).toContain('food');
});

it('shows the breach to its defender without a gap, and its end at once', () => {
  const { c } = campaign();
  const live: number[] = [];
  let results = 0;
  const receive = varrowReceiver(() => {});
  const play = (now: number) => {
    advance(c, now, DATE + now);
    publish(c, now, (visitor, text) => {
      if (visitor !== 1) return;
      const { breach } = receive(JSON.parse(text))!.me;
      if (breach.live) live.push(breach.live.time);
      results = breach.record.history.length;
    });
  };
  order(c, 'ann', { type: 'breachStart', army: 0, count: 20, tier: 1 }, 0);
  for (let now = 0; now < 20_000; now += 50) play(now);
  const gaps = live.slice(1).map((time, i) => time - live[i]!);
  expect(gaps.length).toBeGreaterThan(100);
  expect(Math.max(...gaps)).toBeLessThan(0.3);
  c.world.breaches[0]!.end = c.world.time;
  for (let now = 20_000; now <= 20_700; now += 50) play(now);
  expect(results).toBe(1);
});

it('counts a long standstill of the machine as an absence, not as play', () => {
  const { c } = campaign();
  advance(c, 5000, DATE + 5000);
  const { time } = c.world;
  // The jump of 3,600,000 ms is the 3600 seconds of absence; the world's own time must not move.
  advance(c, 3_605_000, DATE + 3_605_000);
  expect(c.world.time).toBe(time);
  expect(c.world.players[0]!.offline!.seconds).toBe(3600);
});

it('asks the rules whether a copy would load before it counts as good', () => {
  const { c } = campaign();
  expect(copy(c, 100, DATE, false)).toBeNull();
  // Two new players want to be stored soon; the check has time.
  expect(copy(c, 1000, DATE, false)).toMatchObject({ good: false, fault: null });
  expect(copy(c, 10_000, DATE, false)).toMatchObject({ good: true, fault: null });
  // An id that differs from the tile's place makes the world invalid. With `true` the fault is
  // found although the last good copy is only a second old.
  c.world.tiles[5]!.id = 6;
  expect(copy(c, 11_000, DATE, true)).toMatchObject({ good: false, fault: 'Error: Invalid Varrow state' });
  c.world.tiles[5]!.id = 5;
  expect(copy(c, 12_000, DATE, true)).toMatchObject({ good: true, fault: null });
});
