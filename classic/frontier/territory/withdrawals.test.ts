/*
 * Plays out how an army leaves a disputed sector and then asks who may march there. border sets
 * the scene: Bob's mine touches Ann's land, and ann+ is on her side. Whoever left waits 15 s and
 * his friends 10 s, which the tests read from the answers to new orders while they move w.time by
 * hand.
 */
import { expect, test } from 'vitest';
import { finish } from '../battles/lane/finish.ts';
import { services } from '../engine/services.ts';
import { tick } from '../engine/world-step.ts';
import type { Commander, World } from '../ground/records.ts';
import { emptyBoard, give, seat, way } from './fixture.ts';

const order = (w: World, p: Commander, command: object): boolean => services.orders(w, p, command as never);

/** Bob's mine, where his land meets that of Ann and her ally. */
function border() {
  const [w, ann, bob, ally] = emptyBoard('ann', 'bob', 'ann+');
  // Column 16 of row 15, both counted from 0. Ann's land stops one sector short of it, while Bob's
  // reaches it.
  const mine = 16 + 15 * w.w;
  give(w, ann, ...way(w, ann.home, mine - 1));
  give(w, bob, ...way(w, bob.home, mine));
  w.tiles[mine]!.kind = 'mine';
  return { w, mine, seats: { ann, bob, ally } };
}

test.each([
  { who: 'ann', type: 'attack', end: 'called back', waiting: ['ann', 'ally'] },
  { who: 'ann', type: 'attack', end: 'retreated', waiting: ['ann', 'ally'] },
  { who: 'ann', type: 'attack', end: 'beaten', waiting: ['ann'] },
  { who: 'bob', type: 'gather', end: 'called back', waiting: ['bob'] },
  { who: 'bob', type: 'gather', end: 'brought home', waiting: ['bob'] },
] as const)('once $who’s $type on a disputed sector is $end, $waiting wait', ({ who, type, end, waiting }) => {
  const { w, mine, seats } = border();
  const send = (p: Commander, army: number) => {
    // Bob gathers on his own mine, the others have to attack it. A refusal gives its notice
    // instead of false, so the wait can be compared to the second.
    const sent = order(w, p, { type: p === seats.bob ? 'gather' : 'attack', tile: mine, army, count: 5 });
    return sent || p.notice!.en;
  };
  expect(send(seats[who], 0)).toBe(true);
  if (end === 'called back') {
    order(w, seats[who], { type: 'recall', army: 0 });
  } else if (type === 'gather') {
    while (w.marches[0]!.kind !== 'return') tick(w, 0.05);
  } else {
    while (!w.battles.length) tick(w, 0.05);
    if (end === 'beaten') finish(w, w.battles[0]!, false);
    else order(w, seats[who], { type: 'retreat', army: 0 });
  }

  /** What everybody hears who wants to go there now, alone. */
  const answers = (army: number) =>
    Object.entries(seats).map(([name, p]) => {
      const answer = send(p, army);
      // Takes back the march just ordered, so that the next commander is asked under the same
      // conditions. A recall would itself count as a withdrawal.
      w.marches = w.marches.filter(({ tile }) => tile !== mine);
      return [name, answer];
    });
  const early = (name: string) => `Contested sector: next march in ${name === who ? 15 : 10} s.`;
  const held: readonly string[] = waiting;
  expect(answers(1)).toEqual(Object.keys(seats).map((name) => [name, held.includes(name) ? early(name) : true]));
  // His friends' turn comes before his own, or he could shut them out for ever.
  w.time += 10;
  // Friends wait 15 - 5 = 10 s, and a wait that ends now no longer holds. The one who left, first
  // in waiting, still has 5 s to go.
  const late = answers(2).filter(([, answer]) => answer !== true);
  expect(late.map(([name]) => name)).toEqual(waiting.slice(0, 1));
  w.time += 5;
  expect(answers(2).map(([, answer]) => answer)).toEqual([true, true, true]);
});

test('a sector that nobody else borders is open again at once', () => {
  const [w, ann] = emptyBoard('ann', 'bob');
  const attack = (army: number) => order(w, ann, { type: 'attack', tile: ann.home + 1, army, count: 5 });
  // No land of Bob's touches this sector, so the recall leaves no wait and a second army may go at
  // once.
  expect([attack(0), order(w, ann, { type: 'recall', army: 0 }), attack(1)]).toEqual([true, true, true]);
});

test.each([
  { third: 'borders it, too', waits: true },
  { third: 'is far away', waits: false },
])('who lost a sector to a friend waits for his turn when a third side $third', ({ waits }) => {
  const { w, mine, seats } = border();
  const [eve] = seat(w, 'eve');
  // Adding w.w moves one row on, so Eve's land ends right beside the mine.
  if (waits) give(w, eve, ...way(w, eve.home, mine + w.w));
  order(w, seats.ann, { type: 'attack', tile: mine, army: 0, count: 5 });
  while (!w.battles.length) tick(w, 0.05);
  // Ann takes the mine. Her side and Bob's are both left out when the borders are looked at, so
  // Eve's land alone decides whether Bob has to wait.
  finish(w, w.battles[0]!, true);
  const attack = (p: Commander) => order(w, p, { type: 'attack', tile: mine, army: 0, count: 5 });
  expect(attack(seats.bob)).toBe(!waits);
  if (waits) expect(attack(eve)).toBe(true);
});
