/*
 * Tests the room's rules directly on a world, without a phone. `room` seats three players, puts
 * two of them in one alliance and leaves the third outside as a possible newcomer. Its helpers
 * send raw orders through `order`, the same entrance that real orders take, and move the clock
 * first so that the pauses between orders have passed. The tests then look at the stored posts, at
 * each member's `view`, and at whether `check` still accepts the world.
 */
import { expect, test } from 'vitest';
import type { Commander } from '../../ground/records.ts';
import { founded, s, seated } from '../fixture.ts';
import { leaveRoom, command, order, tick, view, check } from './rules.ts';

function room() {
  const [w, seats] = seated(['ann', 'bob', 'cid'] as const, true);
  const { ann, bob } = seats;
  founded(w, 'a1', ann, bob);
  const post = (p: Commander, kind: string, more: object = {}) => {
    // Two seconds outlast the pause after a post, so a null result has some other cause.
    w.time += 2;
    const raw = { type: 'roomPost', alliance: p.alliance, season: 1, kind, tile: null, ref: '', text: '', ...more };
    return order(w, p, raw, s) ? p.roomState!.postId! : null;
  };
  const act = (p: Commander, action: string, id: string) => {
    w.time += 1;
    return order(w, p, { type: 'roomAction', alliance: p.alliance, id, action }, s);
  };
  const read = (p: Commander, seen: number) =>
    order(w, p, { type: 'roomRead', alliance: p.alliance, seen, open: true, page: 0 }, s);
  // Enlists a computer player without an alliance and gives it troops and a ready guard, so it can
  // answer a call straight away.
  const helper = (alliance: string) => {
    const bot = w.bots.find((rival) => !rival.alliance)!;
    bot.alliance = alliance;
    return Object.assign(bot, { troops: 200, guardReady: 0 });
  };
  return { w, post, act, read, helper, ...seats };
}

test.each([
  ['  two\u200b <b>words</b>\n \u00a0 here ', 'two bwords/b here'],
  ['e\u200b\u0301', 'é'],
  ['😀'.repeat(160), '😀'.repeat(160)],
  ['x'.repeat(161), undefined],
  ['<>', undefined],
])('the note %j is kept as %j', (text, kept) => {
  const raw = { type: 'roomPost', alliance: 'a1', season: 1, kind: 'note', tile: null, ref: '', text };
  const sent = command(raw);
  expect(sent && 'text' in sent ? sent.text : undefined).toBe(kept);
  // What was stored must read back unchanged, or the campaign would not load.
  if (sent) expect(command(sent)).toEqual(sent);
});

test('a newcomer sees new posts and the pin, and loses his pledge with it', () => {
  const { w, ann, bob, cid, post, act, read } = room();
  const note = post(ann, 'note', { text: 'old' })!;
  const plan = post(ann, 'meet', { tile: 40 })!;
  expect(view(w, bob, s)).toMatchObject({ unread: 2, total: 2, markers: [{ id: plan, tile: 40 }] });
  // Two posts bring the counter to 2: a claim to have read up to 5 is refused, 2 is accepted.
  expect([read(bob, 5), read(bob, 2)]).toEqual([false, true]);
  expect(view(w, bob, s)).toMatchObject({ unread: 0, rows: [{ id: plan, coord: 'D2' }, { id: note }] });

  // Joins without any order. The old posts list only their first audience, so he sees none of
  // them.
  cid.alliance = 'a1';
  expect(view(w, cid, s)!.total).toBe(0);
  // Only the leader may pin here. The pin makes the plan visible to the newcomer, and that is
  // enough for his pledge.
  expect([act(bob, 'pin', plan), act(ann, 'pin', plan), act(cid, 'join', plan)]).toEqual([false, true, true]);
  expect(view(w, cid, s)).toMatchObject({ total: 1, markers: [{ ready: ['cid'] }] });
  // A second pin order unpins the post; the newcomer is not in its audience, so his pledge goes
  // too.
  act(ann, 'pin', plan);
  expect([w.rooms[0]!.posts[0]!.volunteers, view(w, cid, s)!.total]).toEqual([[], 0]);
  // Earlier versions let accents pile up.
  w.rooms[0]!.posts[0]!.text = `\u1ecd${'\u0323'.repeat(9)}ld`;
  expect(() => check(w)).not.toThrow();
  // `read` had opened a subscription, and `check` has ended it.
  expect(bob.roomState!.until).toBe(0);
});

test('the room keeps 48 posts and the pin', () => {
  const { w, ann, post, act } = room();
  const [first, second] = [post(ann, 'note', { text: 'a' })!, post(ann, 'note', { text: 'b' })!];
  act(ann, 'pin', first);
  // 2 + 47 = 49 posts, one over the limit. The oldest is pinned, so the second oldest goes.
  for (let i = 0; i < 47; i++) post(ann, 'note', { text: `${i}` });
  const ids = w.rooms[0]!.posts.map(({ id }) => id);
  expect([ids.length, ids.includes(first), ids.includes(second)]).toEqual([48, true, false]);
});

test('calls are made once, plans move, and a muted member may only withdraw', () => {
  const { w, ann, bob, post, act } = room();
  // Each fails for its own reason: a guard away from home, a plan without a sector, and help for a
  // study that is not running.
  expect([
    post(ann, 'guard', { tile: 0 }),
    post(ann, 'advance'),
    post(ann, 'aid', { tile: ann.home, ref: 'study' }),
  ]).toEqual([null, null, null]);
  const call = post(ann, 'guard', { tile: ann.home })!;
  expect(post(ann, 'guard', { tile: ann.home })).toBeNull();
  // The second `hold` closes the first, so only `moved` is left as a marker and the old one takes
  // no pledge.
  const [old, moved] = [post(ann, 'hold', { tile: 3 })!, post(ann, 'hold', { tile: 4 })!];
  expect(view(w, bob, s)!.markers.map(({ id }) => id)).toEqual([moved, call]);
  expect(act(bob, 'join', old)).toBe(false);

  act(bob, 'join', call);
  const note = post(bob, 'note', { text: 'noise' })!;
  // A mute names a post and hits its author; the member without the office is refused.
  expect([act(bob, 'mute', moved), act(ann, 'mute', note)]).toEqual([false, true]);
  // While muted he can neither write nor make a new pledge, yet his earlier pledge to `call` can
  // be taken back.
  expect([post(bob, 'note', { text: 'more' }), act(bob, 'join', moved), act(bob, 'join', call)]).toEqual([
    null,
    false,
    true,
  ]);
  // Unlike a mute, `unmute` takes the member's id, not a post's.
  expect([act(ann, 'unmute', 'bob'), act(bob, 'join', moved)]).toEqual([true, true]);
});

test('asking for help with a building asks the alliance first', () => {
  const { w, ann, post } = room();
  ann.study = { id: 'tactics', start: 0, end: 900 };
  expect(post(ann, 'aid', { tile: ann.home, ref: 'study' })).not.toBeNull();
  // The post was sent with the task key 'study' but stores the id of the request that was made on
  // the way.
  expect(w.rooms[0]!.posts[0]!.ref).toBe(s.aidView(w, ann, s).own[0]!.id);
});

test('computer members answer calls with their own units', () => {
  const { w, ann, bob, post, act, helper } = room();
  const bot = helper('a1');
  const target = s.targets(w, ann)[0]!;
  w.tiles[target]!.owner = null;
  const guard = post(ann, 'guard', { tile: ann.home })!;
  // No time has passed since the call, so the computers' thinking time still holds them back.
  tick(w, s);
  expect(w.marches).toEqual([]);
  const capture = post(ann, 'capture', { tile: target })!;
  // The bot cannot expand for another 20 s, so the capture is queued while the guard marches at
  // once.
  bot.nextExpansion = w.time + 20;
  w.time += 2;
  tick(w, s);
  const answers = () => Object.fromEntries(w.rooms[0]!.posts.map(({ id, reply }) => [id, reply?.code]));
  expect(answers()).toEqual({ [guard]: 'guard', [capture]: 'queued' });
  expect(w.marches.map(({ id, tile }) => [id, tile])).toEqual([[bot.id, ann.home]]);

  // A guard that nobody can send may be asked for again, but not at once.
  const other = post(bob, 'guard', { tile: bob.home })!;
  bot.troops = 0;
  w.time += 2;
  tick(w, s);
  // `act` adds only one second, so `think` still lies ahead; 20 s later the same order passes.
  expect([answers()[other], act(bob, 'retry', other)]).toEqual(['busy', false]);
  w.time += 20;
  expect(act(bob, 'retry', other)).toBe(true);
  expect(() => check(w)).not.toThrow();
});

test('who leaves is forgotten, and the last one closes the room', () => {
  const { w, ann, bob, post } = room();
  post(bob, 'note', { text: 'bye' });
  // The alliance is cleared before `leaveRoom`, which counts the members who are left.
  bob.alliance = null;
  leaveRoom(w, bob, 'a1');
  expect(w.rooms[0]!.posts[0]).toMatchObject({ audience: ['ann'], closed: true });
  expect(bob).not.toHaveProperty('roomState');
  expect(() => check(w)).not.toThrow();
  ann.alliance = null;
  leaveRoom(w, ann, 'a1');
  expect(w.rooms).toEqual([]);
});
