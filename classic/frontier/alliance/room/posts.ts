/*
 * Holds the checks and lookups on which the room's rules rest. `readPost` turns wire data into a
 * command with cleaned text before anything is stored. `moderator`, `mutedUntil` and `visible`
 * settle who may do or see what, and `status` works out a post's state afresh from the world at
 * each call. Most of this only reads; `touch` is the one that writes, and it keeps the change
 * counter that unread messages depend on.
 */
import { MAX_SECTORS } from '../../ground/geography.ts';
import { player } from '../../ground/lookups.ts';
import type { Alliance, Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { actingDeputy } from '../command-post/rules.ts';
import { isToken, isWhole } from '../../../../shared/input-checks.ts';
import { legible } from '../../../../shared/typed-text.ts';
import type { AllianceRoom, PostCommand, PostStatus, RoomPost } from './rules.ts';
import { isPlan, kinds, NOTE_LIMIT, RAW_NOTE_LIMIT } from './tables.ts';

/** A text safe to keep. Composed once more at the end, since what was removed may have kept two characters apart. */
function cleanNote(text: string): string {
  // Line breaks and tabs belong to `\p{C}` and vanish before spaces are collapsed, so 'a\nb'
  // becomes 'ab'. With the `u` flag an emoji counts as one character and stays whole.
  return legible(text.normalize('NFC').replace(/[<>\p{C}]/gu, ''))
    .replace(/\s+/g, ' ')
    .trim()
    .normalize('NFC');
}

/** A post as it may be written, with its text cleaned; null for anything else. */
export function readPost(alliance: string, raw: Record<string, unknown>): PostCommand | null {
  const { season, tile, ref, text } = raw;
  const kind = kinds.find((name) => name === raw.kind);
  if (!kind || !isWhole(season, 0) || (tile !== null && !isWhole(tile, 0, MAX_SECTORS - 1))) return null;
  // The raw length is checked before cleaning, which bounds the work spent on one message.
  if ((ref !== '' && !isToken(ref)) || typeof text !== 'string' || text.length > RAW_NOTE_LIMIT) return null;
  if (isPlan(kind) && (tile === null || ref !== '')) return null;
  const note = cleanNote(text);
  // Counts code points, not UTF-16 units: 160 emoji have a `length` of 320 and still pass. A note
  // needs a text or a sector.
  if (Array.from(note).length > NOTE_LIMIT || (kind === 'note' && tile === null && !note)) return null;
  return { type: 'roomPost', alliance, season, kind, tile, ref, text: note };
}

export function humans(w: World, alliance: string): Commander[] {
  return w.players.filter((p) => p.alliance === alliance);
}

export function roomOf(w: World, alliance: string): AllianceRoom | undefined {
  return w.rooms.find(({ id }) => id === alliance);
}

/** Who pins, mutes and removes. A computer leader leaves that to a human member. */
export function moderator(w: World, alliance: Alliance): string | null {
  if (!alliance.bot) return actingDeputy(w, alliance) ?? alliance.leader;
  const members = humans(w, alliance.id);
  const stored = roomOf(w, alliance.id)?.moderator;
  // The stored moderator stays as long as he is a human member; otherwise the first human takes
  // over, and null means there is none.
  return (members.find(({ id }) => id === stored) ?? members[0])?.id ?? null;
}

/** End of the member's mute, or 0. */
export function mutedUntil(w: World, room: AllianceRoom, id: string): number {
  // An expired mute may still be in the list, so its end is compared with the time.
  return room.mutes.find((mute) => mute.id === id && mute.until > w.time)?.until ?? 0;
}

/** A post belongs to whoever was there when it was written; the pin is for everybody. */
export function visible(room: AllianceRoom, post: RoomPost, id: string): boolean {
  return room.pin === post.id || post.audience.includes(id);
}

export function touch(room: AllianceRoom, post: RoomPost, actor: string): void {
  post.lastActor = actor;
  // The new number lies above whatever a member has read so far, which makes the post unread for
  // all but the actor.
  post.seq = ++room.seq;
}

export function status(w: World, alliance: string, post: RoomPost, s: EngineServices): PostStatus {
  const { kind, tile, ref } = post;
  if (post.season !== w.season) return 'old';
  if (kind === 'note') return '';
  // Comes before the closed and expired tests, so a plan once marked done stays done even if it is
  // closed or the tile is lost.
  if (post.done) return 'done';
  const author = player(w, post.author);
  // Past this line the author is known to exist and to belong to the alliance, which the aid test
  // below needs.
  if (post.closed || author?.alliance !== alliance) return 'closed';
  if ((kind === 'capture' || kind === 'advance') && ours(w, alliance, tile)) return 'done';
  if (kind === 'rally' && !forming(w, alliance, ref)) return 'ended';
  if (kind === 'city' && !offensive(w, alliance, ref)) return 'ended';
  if (kind === 'aid' && !s.aidView(w, author, s).own.some((task) => task.id === ref && task.received < task.limit)) {
    return 'ended';
  }
  // Expiry is tested last, so a tile already won shows as done rather than expired.
  return w.time >= post.until ? 'expired' : 'open';
}

export function ours(w: World, alliance: string, tile: number | null): boolean {
  // No tile and an unowned tile both count as not ours.
  const owner = tile === null ? null : w.tiles[tile]?.owner;
  return Boolean(owner) && player(w, owner)?.alliance === alliance;
}

export function forming(w: World, alliance: string, id: string) {
  return w.rallies.find(
    (rally) => rally.id === id && rally.alliance === alliance && rally.phase === 'forming' && rally.end > w.time,
  );
}

export function offensive(w: World, alliance: string, id: string) {
  return w.cityFront.wars.find((war) => war.id === id && (war.attack === alliance || war.defense === alliance));
}
