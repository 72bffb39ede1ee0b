/*
 * Round-trip checks for the frame writer: snapshots are noted in books, written out as JSON frames
 * and read back through the receiver that the client uses. A seeded generator keeps mutating one
 * wall and one private record, and simulated phones that skip or lose frames must still end up
 * with the same snapshot. Two smaller cases pin down key order and the size of a quiet frame.
 * Publication numbers have to rise, since each frame is written relative to the last one its phone
 * was sent.
 */
import { describe, expect, it } from 'vitest';
import { varrowReceiver, type Frame } from '../../classic/frames.ts';
import type { SeatPrivate, WallView } from '../../classic/frontier/engine/snapshots.ts';
import { emptyWall, noteSeat, noteWall, writeFrame, type Book } from './frame-writer.ts';

type Fields = Record<string, unknown>;

/** A snapshot that changes at random in every way that the real ones do. */
function playground(seed: number) {
  let state = seed;
  // The product stays below 2 ** 53, so the arithmetic is exact and a failing seed replays the
  // same run.
  const random = (n: number) => {
    state = (state * 1664525 + 1013904223) % 2 ** 32;
    return Math.floor((state / 2 ** 32) * n);
  };
  const value = () =>
    [random(9), 'texte "cité" \u2028', null, [random(3), { deep: random(3) }], { a: 1, b: random(4) }][random(5)];
  // Integer-like keys come first in an object whatever the insertion order, and the last two names
  // are also found on Object.prototype, so a lookup that isn't limited to own keys would go wrong.
  const keys = ['a', 'b', 'c', '7', '3', 'constructor', 'toString'];
  const battle = () => ({ key: `p#${random(3)}`, x: random(5), objects: [] as number[], titan: undefined as unknown });

  const wall: Fields = { time: 0, battles: [battle()], tiles: [] };
  const me: Fields = { id: 'p', buildings: { hq: 1, lab: 1 } };

  const disturb = (record: Fields, ...more: string[]) => {
    const key = [...keys, ...more][random(keys.length + more.length)]!;
    // Two times in three the key is set, otherwise deleted. Plain assignment to '__proto__' would
    // change the prototype instead of adding an own key.
    if (random(3))
      Object.defineProperty(record, key, { value: value(), enumerable: true, configurable: true, writable: true });
    else delete record[key];
  };
  return {
    wall: wall as unknown as WallView & Fields,
    me: me as unknown as SeatPrivate,
    random,
    step() {
      wall.time = (wall.time as number) + random(2);
      disturb(wall);
      disturb(me);
      disturb(me.buildings as Fields, '__proto__');
      const battles = wall.battles as ReturnType<typeof battle>[];
      if (!random(4)) battles.push(battle());
      if (!random(4)) battles.shift();
      for (const lane of battles) {
        lane.x = random(5);
        lane.objects.push(random(9));
        lane.titan = random(2) ? { hp: random(3) } : undefined;
      }
      // The rules copy each sector anew.
      const side = random(20) ? (wall.tiles as Fields[]).length || 5 : 4 + random(3);
      // The first step finds no tiles and makes 5; later the count holds except in one step of
      // twenty, which draws 4 to 6.
      wall.tiles = Array.from({ length: side }, (_, id) => ({ id, owner: random(6) ? null : 'ai', power: random(2) }));
    },
  };
}

describe('frames, written and read', () => {
  it('rebuild every snapshot, whoever joins, lags behind or loses frames', () => {
    for (let seed = 1; seed <= 25; seed++) {
      const { wall, me, random, step } = playground(seed);
      const shared = emptyWall();
      const own: Book = new Map();
      const phones = [0, 1, 2].map(() => {
        const phone = { seq: 0, since: 0, receive: varrowReceiver(() => (phone.seq = 0)) };
        return phone;
      });
      for (let publication = 1; publication <= 40; publication++) {
        step();
        noteWall(shared, wall, publication);
        noteSeat(own, me, publication);
        // Serialising freezes the state before the next step mutates it, and drops undefined
        // fields such as an absent titan, as a frame does.
        const expected = JSON.parse(JSON.stringify({ ...wall, me }));
        for (const phone of phones) {
          if (!random(3)) continue;
          const text = writeFrame(shared, own, ++phone.seq, phone.since);
          // Moves on even if the frame is then lost, because the sender cannot know. Losing frame
          // 5 makes frame 6 arrive out of turn; the receiver's callback sets seq to 0 and the next
          // frame is number 1.
          phone.since = publication;
          if (!random(8)) {
            // A phone asks only once, so a whole frame is never given up.
            if (phone.seq === 1) phone.seq = 0;
            continue;
          }
          const before = phone.seq;
          const snapshot = phone.receive(JSON.parse(text));
          // A frame after a lost one is refused; the whole frame that the phone then asks for always fits.
          if (phone.seq === before) expect(snapshot).toEqual(expected);
        }
      }
    }
  });

  it('keep the order of keys, which decides ties on the phone', () => {
    const shared = emptyWall();
    const own: Book = new Map();
    const receive = varrowReceiver(() => expect.fail('resync'));
    const rosters = [
      { armor1: 1, air2: 2 },
      { armor1: 1, air2: 3 },
      { air2: 3, armor1: 1 },
      { infantry1: 1, air2: 3, armor1: 1 },
    ];
    // From the second roster to the third only the order differs. Strings are compared because
    // toEqual ignores key order.
    rosters.forEach((regiments, i) => {
      noteWall(shared, { tiles: [], battles: [] } as unknown as WallView & Fields, i + 1);
      noteSeat(own, { regiments } as unknown as SeatPrivate, i + 1);
      const snapshot = receive(JSON.parse(writeFrame(shared, own, i + 1, i)));
      expect(JSON.stringify(snapshot!.me.regiments)).toBe(JSON.stringify(regiments));
    });
  });

  it('say so when someone has no seat, and cost a header while nothing happens', () => {
    const shared = emptyWall();
    const wall = { campaign: 'c', tiles: [], battles: [], theme: { fr: 'Été' } } as unknown as WallView & Fields;
    noteWall(shared, wall, 1);
    expect(varrowReceiver(() => {})(JSON.parse(writeFrame(shared, null, 1, 0)))).toEqual(
      JSON.parse(JSON.stringify(wall)),
    );
    noteWall(shared, wall, 2);
    const quiet = JSON.parse(writeFrame(shared, new Map(), 2, 1)) as Frame;
    expect(quiet).toEqual({ varrowFrame: { seq: 2, removed: [], privateRemoved: [] } });
  });
});
