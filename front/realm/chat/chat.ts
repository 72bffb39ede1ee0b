/*
 * Turns chat orders into changes of rooms, messages and voices, and builds the chat part of the
 * page. An order names a channel or a message number, and both are looked up in what `placesOf`
 * gives that commander, so the page and the orders share one rule of access. Rooms and messages
 * lie in the realm's common tables, while read marks, silenced rooms and writing times lie in each
 * world's voices, tied together by room number. Closing a room therefore leaves marks behind,
 * which the daily cleaning drops after the rooms are gone.
 */
import type { ChatMessage, ChatRoom } from '../../snapshot.ts';
import { chronicleOf } from '../alliance/chronicle.ts';
import { DAY, HOUR, isNewDay, MINUTE } from '../clock.ts';
import { exact, line, optional, whole } from '../fields.ts';
import { accountOf, commanderIn, find, type Seat } from '../people/commanders.ts';
import { edit, list, read, type Realm, remove, type World, worlds } from '../record.ts';
import { must, refuse } from '../refusal.ts';
import type { Look, Orders, Scene, Setting, Turn, View } from '../subject.ts';
import { complain } from './moderation.ts';
import {
  authorOf,
  block,
  closeRoom,
  editVoice,
  FAREWELL,
  FORMER,
  isBlocked,
  linesOf,
  mendRooms,
  type Message,
  openRoom,
  type Place,
  placesOf,
  post,
  privateKey,
  roomNamed,
  voiceOf,
} from './rooms.ts';
import { hear, wonder } from './small-talk.ts';

/**
 * Limits what is typed, not what is stored: a journal line joined to the words comes on top.
 */
const LONGEST = 400;
/** Messages that a page gets of each room. */
const SHOWN = 20;
/** Messages within these times: more is a flood. */
const FLOODS = [
  { span: 15_000, most: 5, text: 'Doucement : attends quelques secondes avant d’écrire encore.' },
  { span: 10 * MINUTE, most: 40, text: 'Tu écris beaucoup. Reprends dans quelques minutes.' },
];
/** Messages in a row to one person: one more, and the first leaves the page before that person has reported it. */
const MONOLOGUE = SHOWN - 1;
/** The same words in the same room need this pause. */
const ECHO = MINUTE;
/** Strangers that somebody may write to in a day. */
const NEW_PRIVATE_ROOMS = 20;
const MOST_BLOCKED = 200;
/**
 * Channels where `room` leaves small talk of simulated commanders out of the unread count.
 */
const OPEN_TO_ALL = ['world', 'interworld'];
/** Private rooms without a word for so long are closed. */
const FORGOTTEN = 60 * DAY;

/** Refuses whom the moderation has suspended. */
export function mustSpeak(world: World, player: number, time: number): void {
  // Whoever has no voice row yet gets the quiet default with `muted` 0 and passes. The hours are
  // rounded up, so 90 minutes left read as 2 h.
  const left = voiceOf(world, player).muted - time;
  must(left <= 0, `La modération a suspendu tes messages, encore ${Math.ceil(left / HOUR)} h.`);
}

/**
 * The channel comes from the order, so it is matched only against the commander's own places. A
 * private room beyond the dozen that `placesOf` returns is refused too, until `social.thread` or a
 * new message lifts it again.
 */
function placeNamed(turn: Turn, channel: string): Place {
  const place = placesOf(turn).find((entry) => entry.channel === channel);
  return place ?? refuse('Ce salon ne t’est pas ouvert.');
}

/** A message that the commander can see, with the place where it stands. */
function visible(turn: Turn, id: number): { message: Readonly<Message>; place: Place } {
  const { realm } = turn;
  const message = realm.common.messages[id];
  const room = message && realm.common.rooms[message.room];
  // A place carries no room number in a form common to all kinds, so the record's key links the
  // two.
  const place = room && placesOf(turn).find(({ key }) => key === room.key);
  return message && place ? { message, place } : refuse('Ce message n’est plus là.');
}

/** Somebody else's message. */
function foreign(turn: Turn, id: number): { message: Readonly<Message>; place: Place } {
  const found = visible(turn, id);
  const { player } = found.message;
  // Player 0 is the game itself, which nobody can block or report. Accounts are compared instead
  // of commanders, so somebody's own commander in another world doesn't count as another person.
  must(player && accountOf(turn.realm, found.message) !== turn.me.account, 'Choisis le message d’un autre commandant.');
  return found;
}

/** In a private room between people; simulated commanders report nothing, so with them anybody may talk on. */
function holdMonologue({ realm, world, me }: Turn, { key, target }: Place): void {
  if (!accountOf(realm, { world: world.id, player: target ?? 0 })) return;
  const latest = linesOf(realm, key).slice(-MONOLOGUE);
  // `every` is also true for an empty or short list, hence the length test below: after 18 lines
  // of one's own a 19th passes, but after 19 without an answer the next is refused.
  const isAlone = latest.every((message) => accountOf(realm, message) === me.account);
  must(latest.length < MONOLOGUE || !isAlone, 'Attends une réponse avant d’écrire encore.');
}

/**
 * Counts over all rooms of this world together, from the times that `social.chat` stores. With
 * five messages in the last 15 seconds the sixth is refused; one written exactly 15 seconds ago no
 * longer counts.
 */
function holdFlood({ realm, world, me, time }: Turn, place: Place, text: string): void {
  const { wrote } = voiceOf(world, me.id);
  for (const { span, most, text: refusal } of FLOODS) {
    must(wrote.filter((at) => at > time - span).length < most, refusal);
  }
  const same = linesOf(realm, place.key).some(
    (message) =>
      message.text === text && message.at > time - ECHO && message.player === me.id && message.world === world.id,
  );
  must(!same, 'Tu viens d’écrire cela ici.');
}

/**
 * Looks at both lists, one's own first, since that refusal is one the player can lift alone.
 */
function mustReach({ realm, world, me }: Turn, target: number): void {
  const other = { world: world.id, player: target };
  must(!isBlocked(realm, me.account, other), 'Débloque d’abord ce commandant.');
  must(!isBlocked(realm, accountOf(realm, other), authorOf(world, me)), 'Ce commandant ne reçoit pas tes messages.');
}

export const orders: Orders = {
  'social.chat': {
    fields: {
      channel: exact(40),
      text: line(LONGEST, 1),
      reply: optional(whole(0)),
      report: optional(whole(0)),
    },
    // The checks all stand before `post`, so a refused message neither enters the room nor pushes
    // its oldest line out.
    apply(turn, { channel, text, reply, report }) {
      const { realm, world, me, time } = turn;
      const place = placeNamed(turn, channel);
      must(place.write, 'Ce salon est en lecture seule.');
      mustSpeak(world, me.id, time);
      if (place.target) mustReach(turn, place.target);
      // Simulated commanders have no account and skip these limits; they also leave below before
      // their writing time is noted.
      if (me.account) {
        holdFlood(turn, place, text);
        holdMonologue(turn, place);
      }
      // An answer must stay in its room, otherwise it would point readers at a message that they
      // may not be able to see. 0 or nothing means no answer.
      if (reply) must(visible(turn, reply).place.key === place.key, 'Réponds dans le salon du message.');
      let words = text;
      if (report) {
        // The chronicle belongs to one alliance, so its lines may be quoted only in the two rooms
        // of that alliance.
        must(channel === 'alliance' || channel === 'officers', 'Le journal reste dans l’alliance.');
        const entry = chronicleOf(world, me.alliance).find(({ id }) => id === report);
        must(entry, 'Cette ligne du journal n’est plus là.');
        words += `\nJournal · ${entry.text}`;
      }
      const message = post(realm, place.key, time, authorOf(world, me), words, reply ?? 0);
      if (!me.account) return wonder(turn, message);
      const { id, room } = message;
      const voice = editVoice(world, me.id);
      // Keeps times only as far back as the last entry of `FLOODS`, which must therefore have the
      // longest span: with a shorter one there, the longer limit would count too few messages.
      voice.wrote = [...voice.wrote.filter((at) => at > time - FLOODS.at(-1)!.span), time];
      // The mark is a message number, so writing also marks everything earlier in the room as
      // read.
      voice.read[room] = id;
      hear(turn, place);
    },
  },
  'social.read': {
    fields: { channel: exact(40) },
    apply(turn, { channel }) {
      const { realm, world, me } = turn;
      const room = roomNamed(realm, placeNamed(turn, channel).key);
      // A room exists only once something has opened it, and may be empty; in both cases there is
      // nothing to mark.
      const last = room && read(realm.common, 'talks', room.id).lines.at(-1);
      if (last) editVoice(world, me.id).read[room.id] = last;
    },
  },
  'social.silent': {
    fields: { channel: exact(40) },
    apply(turn, { channel }) {
      const { realm, world, me, time } = turn;
      // Silence is stored by room number, so a room where nobody has written yet must be opened to
      // get one.
      const { id } = openRoom(realm, placeNamed(turn, channel).key, time);
      const voice = editVoice(world, me.id);
      voice.silent = voice.silent.includes(id) ? voice.silent.filter((room) => room !== id) : [...voice.silent, id];
    },
  },
  'social.pin': {
    fields: { id: whole(1) },
    apply(turn, { id }) {
      const { realm } = turn;
      const { message, place } = visible(turn, id);
      must(place.pin, 'Tu ne peux pas épingler dans ce salon.');
      const talk = edit(realm.common, 'talks', message.room);
      const former = talk.pinned;
      // One order does both: with 7 pinned, pinning 7 again gives 0, while pinning 9 puts 9 in its
      // place.
      talk.pinned = former === id ? 0 : id;
      // It lived on only because it was pinned.
      if (former && !talk.lines.includes(former)) remove(realm.common, 'messages', former);
    },
  },
  'social.block': {
    fields: { id: whole(1) },
    apply(turn, { id }) {
      const { realm, me } = turn;
      const { message } = foreign(turn, id);
      // Comes before the limit, so repeating a block changes nothing and isn't refused even when
      // the list is full.
      if (isBlocked(realm, me.account, message)) return;
      must(
        blockedBy(realm, me).length < MOST_BLOCKED,
        `${MOST_BLOCKED} commandants bloqués au plus. Débloques-en un d’abord.`,
      );
      block(realm, me.account, message);
    },
  },
  'social.report': {
    fields: { id: whole(1) },
    apply(turn, { id }) {
      const { message, place } = foreign(turn, id);
      // The place goes along because the complaint keeps the room's name next to a copy of the
      // words.
      complain(turn, message, place);
    },
  },
  'social.unblock': {
    fields: { id: whole(-Number.MAX_SAFE_INTEGER) },
    apply({ realm, world, me }, { id }) {
      const blocked = blockedBy(realm, me);
      // Matches on the number that the page was given for this world, which is below zero for
      // somebody who isn't here; hence the field accepts negative numbers.
      const others = blocked.filter((one) => numberHere(realm, world, one) !== id);
      must(others.length < blocked.length, 'Ce commandant n’est pas bloqué.');
      edit(realm.common, 'seats', me.account).blocked = others;
    },
  },
  'social.thread': {
    fields: { target: line(60, 1) },
    apply(turn, { target }) {
      const { realm, world, me, time } = turn;
      const other = find(world, target);
      must(other, 'Aucun commandant de ce monde ne porte ce nom ou ce numéro.');
      must(other.id !== me.id, 'Choisis un autre commandant que toi.');
      mustReach(turn, other.id);
      // The key puts the smaller number first, so both people reach the same room: 3 and 8 in
      // world 1 give `private/1/3/8` whoever starts.
      const key = privateKey(world, me.id, other.id);
      const known = roomNamed(realm, key);
      if (known) {
        // It comes back among the rooms on the page.
        edit(realm.common, 'talks', known.id).at = time;
        // `privatePlaces` shows an empty room only to the one named in `by`, so it must name this
        // commander for the room to appear.
        if (!read(realm.common, 'talks', known.id).lines.length) edit(realm.common, 'rooms', known.id).by = me.id;
        return;
      }
      // From here on the room is new. Reopening a known one returned above, and neither a
      // suspension nor the daily limit touches it.
      mustSpeak(world, me.id, time);
      const voice = editVoice(world, me.id);
      // The day slides instead of starting at midnight: each opening counts for 24 hours, and with
      // 20 of them the next is refused.
      voice.opened = voice.opened.filter((at) => at > time - DAY);
      must(
        voice.opened.length < NEW_PRIVATE_ROOMS,
        `${NEW_PRIVATE_ROOMS} nouvelles conversations par jour au plus. Réessaie demain.`,
      );
      voice.opened.push(time);
      openRoom(realm, key, time, me.id);
    },
  },
};

/** Once a day, private rooms that everybody has forgotten are closed, and copies for those who left an alliance. */
export function hourTogether({ realm, time }: Setting): void {
  if (!isNewDay(realm, time)) return;
  for (const room of list(realm.common, 'rooms')) {
    const quiet = time - read(realm.common, 'talks', room.id).at;
    const isEmpty = !read(realm.common, 'talks', room.id).lines.length;
    // An empty private room goes after one day, one with messages after sixty. A farewell copy
    // goes at exactly the age at which `formerPlaces` stops listing it, because its `at` stays at
    // the moment of copying.
    const isForgotten = room.key.startsWith('private/') && quiet > (isEmpty ? DAY : FORGOTTEN);
    if (isForgotten || (room.key.startsWith(FORMER) && quiet >= FAREWELL)) closeRoom(realm, room);
  }
  // Must follow the closing above, since it drops the marks of rooms that no longer exist.
  for (const world of worlds(realm)) forgetRooms(realm, world);
}

/** What people read and silenced in rooms that are closed. */
function forgetRooms({ common }: Realm, world: World): void {
  const isOpen = (room: number | string): boolean => !!common.rooms[Number(room)];
  for (const { id, read, silent } of list(world, 'voices')) {
    // Voices with nothing to drop are left unedited.
    if (Object.keys(read).every(isOpen) && silent.every(isOpen)) continue;
    const left = Object.entries(read).filter(([room]) => isOpen(room));
    Object.assign(edit(world, 'voices', id), { read: Object.fromEntries(left), silent: silent.filter(isOpen) });
  }
}

/** Whom a commander's account had blocked in this world alone goes into its one list. */
function joinLists(realm: Realm, world: World): void {
  for (const { id, blocked } of list(world, 'voices')) {
    const account = accountOf(realm, { world: world.id, player: id });
    // Without a seat there is no account list to move into, so the old list stays where it is.
    if (!blocked?.length || !realm.common.seats[account]) continue;
    for (const author of blocked) {
      // Two worlds may have blocked the same person, and an old entry may be one's own commander;
      // neither is added.
      const isNew = accountOf(realm, author) !== account && !isBlocked(realm, account, author);
      if (isNew) block(realm, account, author);
    }
    // The field stays, so that rows which come back from aside bring the list along.
    edit(world, 'voices', id).blocked = [];
  }
}

export function mend({ realm, world }: Scene): void {
  // Rows without a commander go first, so that `joinLists` works only on voices that still belong
  // to somebody.
  for (const { id } of list(world, 'voices')) if (!world.commanders[id]) remove(world, 'voices', id);
  joinLists(realm, world);
  mendRooms(realm);
}

// What players see ---------------------------------------------------------------------------------------------------

/** Commanders of another world have negative numbers, so that nobody takes them for a neighbour. */
const numberOf = (world: World, author: { world: number; player: number }): number =>
  author.world === world.id ? author.player : -author.player;

const blockedBy = ({ common }: Realm, { account }: Turn['me']): Seat['blocked'] => common.seats[account]?.blocked ?? [];

/** The number that somebody blocked has in this world; whoever is not here gets one below zero. */
function numberHere({ common }: Realm, world: World, one: Seat['blocked'][number]): number {
  // Somebody with an account is found by it, so a person blocked in another world shows under
  // their number here. A simulated commander counts only in its own world. Otherwise the entry's
  // own number is negated: entry 4 becomes -4, which stays unique because `block` numbers entries
  // from 1.
  const here = one.account ? commanderIn(world, common.seats[one.account])?.id : one.world === world.id && one.player;
  return here || -one.id;
}

function shown(realm: Realm, world: World, message: Readonly<Message>): ChatMessage {
  const { id, player, name, text, at, parent } = message;
  // Only a person from another world gets that world's name behind their own; the game's messages,
  // with player 0, don't.
  const home = player && message.world !== world.id ? realm.worlds[message.world]?.about[1]?.name : '';
  return {
    id,
    player: numberOf(world, message),
    name: home ? `${name} · ${home}` : name,
    text,
    time: at,
    parent,
  };
}

function room({ realm, world, me }: Look, place: Place): ChatRoom {
  const { channel, label, key, room: identity, world: home, target, write, pin, since } = place;
  const held = roomNamed(realm, key);
  // A place can be listed before its room exists; it then shows as empty.
  const { lines, pinned } = (held && realm.common.talks[held.id]) ?? { lines: [], pinned: 0 };
  const voice = voiceOf(world, me.id);
  // Blocked authors are filtered out before the last 20 are taken, so their messages don't use up
  // rows.
  const messages = lines
    .map((id) => read(realm.common, 'messages', id))
    .filter((message) => !isBlocked(realm, me.account, message));
  const rows = messages.slice(-SHOWN);
  const note = pinned && realm.common.messages[pinned];
  // A pinned message older than these rows is put in front, which can make 21.
  if (note && !rows.includes(note) && !isBlocked(realm, me.account, note)) rows.unshift(note);
  const last = held ? (voice.read[held.id] ?? 0) : 0;
  const isNew = ({ id, at, player, world: from }: Readonly<Message>): boolean =>
    id > last && at > since && !(player === me.id && from === world.id);
  // Small talk of simulated commanders in the open rooms asks for nobody's attention, unless it answers them.
  const isMine = (message?: Readonly<Message>): boolean => message?.player === me.id && message.world === world.id;
  // Compares with 0 exactly: an author whose commander or world is gone gives undefined and still
  // counts as a person.
  const matters = ({ player, world: from, parent }: Readonly<Message>): boolean =>
    !OPEN_TO_ALL.includes(channel) ||
    realm.worlds[from]?.commanders[player]?.account !== 0 ||
    isMine(realm.common.messages[parent]);
  return {
    key: channel,
    label,
    room: identity,
    world: home,
    ...(target && { target }),
    rows: rows.map((message) => shown(realm, world, message)),
    write,
    pin,
    pinned,
    // A number promises no more than there is to read.
    unread: rows.filter((message) => isNew(message) && matters(message)).length,
    silent: !!held && voice.silent.includes(held.id),
  };
}

/** Private words that wait come right after the world's room, where a phone still shows them. */
function inReach(rooms: readonly ChatRoom[]): ChatRoom[] {
  const [first, others] = [rooms.slice(0, 1), rooms.slice(1)];
  // Both filters keep the order within their group: world, alliance, a read `dm:4` and an unread
  // `dm:9` become world, `dm:9`, alliance, `dm:4`.
  const waits = ({ key, unread }: ChatRoom): boolean => key.startsWith('dm:') && unread > 0;
  return [...first, ...others.filter(waits), ...others.filter((entry) => !waits(entry))];
}

export const view: View = {
  // The blocked list carries the same numbers that `social.unblock` compares, so both must go on
  // using `numberHere`.
  social: (look) => ({
    rooms: inReach(placesOf(look).map((place) => room(look, place))),
    blocked: blockedBy(look.realm, look.me).map((one) => ({
      id: numberHere(look.realm, look.world, one),
      name: one.name,
    })),
  }),
};
