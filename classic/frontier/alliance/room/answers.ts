/*
 * Lets computer members respond to a post in their alliance's room. The kind of post picks the
 * path: city and aid calls only report what a helper is already doing, while support and capture
 * may give orders through s.orders. Each answer goes through one reply closure, which stores it on
 * the post, moves post.think ahead and calls touch.
 */
import { faction, player, tileOf } from '../../ground/lookups.ts';
import type { Order } from '../../engine/commands.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { warOf } from '../../ground/sides.ts';
import { advice } from '../../territory/network/advice.ts';
import { network } from '../../territory/network/rules.ts';
import * as withdrawals from '../../territory/withdrawals.ts';
import { objectiveTile } from '../../ground/geography.ts';
import { touch } from './posts.ts';
import type { AllianceRoom, ReplyCode, RoomPost } from './rules.ts';
import { QUEUE, RETRY } from './tables.ts';

type Reply = (member: Commander, code: ReplyCode, more?: { retry?: boolean; count?: number }) => void;

/** Lets the alliance's computer members, of whom there is at least one, answer an open call. */
export function answer(
  w: World,
  room: AllianceRoom,
  post: RoomPost,
  helpers: readonly Commander[],
  s: EngineServices,
): void {
  const author = player(w, post.author)!;
  // Replaces any earlier reply on the post. It also sets post.think, so a caller that wants
  // another delay must set it afterwards.
  const reply: Reply = ({ id, name }, code, { retry = false, count = 0 } = {}) => {
    post.reply = { id, name, code, retry, count };
    post.think = w.time + RETRY;
    touch(room, post, id);
  };
  switch (post.kind) {
    case 'city': {
      const column = w.marches.find(({ cityId, id }) => cityId === post.ref && helpers.some((q) => q.id === id));
      const member = helpers.find(({ id }) => id === column?.id);
      if (column && member) reply(member, 'city', { count: column.count });
      return;
    }
    case 'aid': {
      // The aid task may be gone from the author's list by now; an empty helper list then leaves
      // the post unanswered.
      const given = s.aidView(w, author, s).own.find(({ id }) => id === post.ref)?.helpers ?? [];
      const member = helpers.find(({ id }) => given.includes(id));
      if (member) reply(member, 'helped');
      return;
    }
    case 'capture':
      capture(w, room.id, post, helpers, reply, s);
      return;
    default:
      support(w, author, post, helpers, reply, s);
  }
}

/** The first computer member that guards the author's headquarters or joins his rally. */
function support(
  w: World,
  author: Commander,
  post: RoomPost,
  helpers: readonly Commander[],
  reply: Reply,
  s: EngineServices,
): void {
  const code = post.kind === 'guard' ? 'guard' : 'rally';
  for (const member of helpers) {
    const sent = () =>
      w.marches.find(
        (m) =>
          m.id === member.id &&
          (code === 'rally'
            ? m.rallyId === post.ref
            : m.tile === author.home && (m.kind === 'guard' || m.kind === 'reinforce')),
      );
    const request: Order<'requestGuard' | 'inviteRally'> =
      code === 'guard'
        ? { type: 'requestGuard', id: member.id }
        : { type: 'inviteRally', id: post.ref, bot: member.id };
    // A column already under way counts as the answer and saves a second order. Otherwise the
    // search is repeated after an accepted order, because the reply needs the column's troop
    // count.
    const column = sent() ?? (s.orders(w, author, request) ? sent() : undefined);
    if (!column) continue;
    reply(member, code, { count: column.count });
    return;
  }
  reply(helpers[0]!, 'busy', { retry: true });
}

/** A computer member spends its expansion turn on the sector, but never attacks a human for a call. */
function capture(
  w: World,
  side: string,
  post: RoomPost,
  helpers: readonly Commander[],
  reply: Reply,
  s: EngineServices,
): void {
  const alliance = faction(w, side)!;
  const tile = tileOf(w, post.tile!);
  const owner = tile.owner === null ? undefined : player(w, tile.owner);
  if (owner && !owner.bot) {
    reply(helpers[0]!, 'human');
    return;
  }
  const net = network(w);
  const team = net.teams.get(side);
  const front = warOf(w.tarrowen.wars, side)?.front;
  const primary = advice(w, net, side, front ?? alliance.objective)?.path[1];
  const wanted = tile.id === primary || objectiveTile(tile) || (!!alliance.war && owner?.alliance === alliance.war.id);
  // Extra rest for a side that is ahead: 50 with a capital, 20 with two or more cities. In a war
  // with a capital, a capture at time 1000 sets the next turn to 1000 + 109 + 50 = 1159.
  const lead = team?.capital ? 50 : (team?.cities ?? 0) >= 2 ? 20 : 0;

  // Remembers that some member was held back only by its expansion turn or a withdrawal, which
  // makes the outcome queued instead of busy.
  let later = false;
  for (const member of helpers) {
    // A sector without special value is declined once the side has enough land: headquarters level
    // 4 puts the limit at 8 + 12 = 20.
    if (!wanted && (team?.land ?? 0) >= 8 + 3 * member.buildings.hq) continue;
    if ((member.nextExpansion ?? 0) > w.time || withdrawals.waits(w, member, tile.id)) {
      later = true;
      continue;
    }
    const free = s.free(w, member);
    if (free < 12 || w.rallies.some((rally) => rally.tile === member.home)) continue;
    // With 50 free troops, 31 march and the rest stay.
    const count = Math.max(5, Math.floor(0.63 * free));
    if (!s.orders(w, member, { type: 'attack', tile: tile.id, army: 1, count })) continue;
    member.nextExpansion = w.time + (alliance.war ? 109 : 157) + lead;
    reply(member, 'capture', { count });
    return;
  }
  if (!later) {
    reply(helpers[0]!, 'busy', { retry: true });
    return;
  }
  if (!post.reply) reply(helpers[0]!, 'queued');
  // Must follow the reply above, which would otherwise leave RETRY in place.
  post.think = w.time + QUEUE;
}
