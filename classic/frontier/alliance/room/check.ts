/*
 * Decides whether the rooms in a loaded world can be accepted, as one yes or no. The check goes
 * from the list of rooms to each room and on to its posts, then covers each commander's read
 * state. The order inside the && chains matters: type and size are tested before the entries are
 * walked.
 */
import { faction } from '../../ground/lookups.ts';
import type { World } from '../../ground/records.ts';
import { isDistinct, isNumber, isTime, isToken, isWhole } from '../../../../shared/input-checks.ts';
import { legible } from '../../../../shared/typed-text.ts';
import { humans, readPost } from './posts.ts';
import type { AllianceRoom, RoomPost } from './rules.ts';
import { MEMBERS, ROOMS, ROOM_LIMIT, replies } from './tables.ts';

const isText = (value: unknown, longest: number) => typeof value === 'string' && value.length <= longest;
const isName = (value: unknown) => isText(value, 100);
/** Commander ids may be longer than names. */
const isId = (value: unknown) => isText(value, 128);

/** The load check of all rooms and read states. */
export function soundRooms(w: World): boolean {
  const { rooms } = w;
  return (
    Array.isArray(rooms) &&
    rooms.length <= ROOMS &&
    isDistinct(rooms.map(({ id }) => id)) &&
    rooms.every((room) => soundRoom(w, room)) &&
    w.players.every(({ alliance, roomState }) => {
      // A commander without a read state passes; one who has it must point to an existing room of
      // his present alliance.
      if (!roomState) return true;
      const { id, seen, page, next, until } = roomState;
      return (
        id === alliance &&
        rooms.some((room) => room.id === id) &&
        isWhole(seen, 0) &&
        isWhole(page, 0) &&
        isNumber(next, 0) &&
        isNumber(until, 0)
      );
    })
  );
}

function soundRoom(w: World, room: AllianceRoom): boolean {
  const { id, seq, pin: pinned, posts, mutes } = room;
  // Limits on mutes and posts come before their entries are examined. A pin must be null or name a
  // post still in the list.
  return (
    isToken(id) &&
    faction(w, id) !== undefined &&
    isWhole(seq, 0) &&
    Array.isArray(mutes) &&
    mutes.length <= MEMBERS &&
    mutes.every((entry) => isId(entry.id) && isNumber(entry.until, 0)) &&
    Array.isArray(posts) &&
    posts.length <= ROOM_LIMIT &&
    isDistinct(posts.map((post) => post.id)) &&
    posts.every((post) => soundPost(w, room, post)) &&
    (pinned === null || posts.some((post) => post.id === pinned))
  );
}

function soundPost(w: World, room: AllianceRoom, post: RoomPost): boolean {
  const members = humans(w, room.id).map(({ id }) => id);
  // Audience and volunteers may hold only ids that humans gives for this room, each at most once.
  const people = (ids: unknown) =>
    Array.isArray(ids) && ids.length <= MEMBERS && isDistinct(ids) && ids.every((id) => members.includes(id));
  const { season, kind, tile, ref, text, reply } = post;
  // The stored fields are read again as if newly posted, so a post that readPost turns down fails
  // here too.
  const read = readPost(room.id, { season, kind, tile, ref, text });
  // Only a note may lack a sector. A sector number must exist on the board just for posts of the
  // current season: in season 3, a post from season 2 may point beyond it.
  return (
    isToken(post.id) &&
    isId(post.author) &&
    [post.name, post.coord].every(isName) &&
    isWhole(post.seq, 0, room.seq) &&
    [post.at, post.until, post.think].every(isTime) &&
    typeof post.closed === 'boolean' &&
    isWhole(season, 1, w.season) &&
    // Earlier notes may pile up more accents.
    !!read &&
    read.text === legible(text) &&
    // A past season's board may have been larger.
    (tile === null ? kind === 'note' : season < w.season || w.tiles[tile] !== undefined) &&
    (post.done === undefined || typeof post.done === 'boolean') &&
    people(post.audience) &&
    people(post.volunteers) &&
    (reply === null ||
      (replies.includes(reply.code) &&
        isName(reply.name) &&
        isWhole(reply.count, 0) &&
        typeof reply.retry === 'boolean'))
  );
}
