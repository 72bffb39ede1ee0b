import type { Rank } from '../../snapshot.ts';
import { OFFICER } from '../../social/rules.ts';
import { standingOf } from '../alliance/contributions.ts';
import { government, governor, governs } from '../alliance/government.ts';
import { type Checks, listOf, optional, recordOf, shape, text, whole } from '../checks.ts';
import { DAY } from '../clock.ts';
import { accountOf, type Commander, GAME } from '../people/commanders.ts';
import { edit, insert, list, read, type Realm, remember, remove, type Row, type World } from '../record.ts';
import type { Scene, Turn } from '../subject.ts';
import { rivalOf } from '../war/pairing.ts';

/** Somewhere to write. All worlds share one table, so that a message's number alone says which it is. */
export interface Room extends Row {
  /** `world/1`, `alliance/1/7`, `private/1/3/8` … */
  key: string;
  /** Who opened a private room; the other one sees it with its first message. */
  by: number;
}

/** What changes about a room, under its number. */
export interface Talk extends Row {
  /** Numbers of its latest messages, oldest first. */
  lines: number[];
  pinned: number;
  /** Of the latest message, or of the opening. */
  at: number;
}

export interface Author {
  /** 0 and 0 for the system. */
  world: number;
  player: number;
  name: string;
}

export interface Message extends Row, Author {
  room: number;
  text: string;
  at: number;
  /** Message answered, or 0. */
  parent: number;
  /** The message that this one repeats for somebody who left the alliance. */
  original?: number;
}

export interface CommonTables {
  rooms: Room;
  talks: Talk;
  messages: Message;
}

export const commonTables: Checks<CommonTables> = {
  rooms: { key: text, by: whole },
  talks: { lines: listOf(whole), pinned: whole, at: whole },
  messages: {
    room: whole,
    world: whole,
    player: whole,
    name: text,
    text,
    at: whole,
    parent: whole,
    original: optional(whole),
  },
};

/** How a person uses the rooms, under the commander's number. */
export interface Voice extends Row {
  /** Last message read, by room. */
  read: Record<string, number>;
  silent: number[];
  /** In this world alone, as it was stored before each account had one list; empty once that has it. */
  blocked?: Author[];
  /** When they wrote lately, and opened private rooms. */
  wrote: number[];
  opened: number[];
  /** Suspended until then by the moderation. */
  muted: number;
  /** Messages that they reported lately, newest last. */
  reported: number[];
}

export interface Tables {
  voices: Voice;
}

export const tables: Checks<Tables> = {
  voices: {
    read: recordOf(whole),
    silent: listOf(whole),
    blocked: optional(listOf(shape<Author>({ world: whole, player: whole, name: text }))),
    wrote: listOf(whole),
    opened: listOf(whole),
    muted: whole,
    reported: listOf(whole),
  },
};

/** Messages that a room remembers. */
const KEPT = 40;
/** As many of them at most are the game's own where people write. */
const MOST_TOLD = 10;
/** Private rooms that a page gets, the liveliest first. */
const PRIVATE_SHOWN = 12;

const QUIET: Readonly<Voice> = {
  id: 0,
  read: {},
  silent: [],
  wrote: [],
  opened: [],
  muted: 0,
  reported: [],
};

export const voiceOf = (world: World, player: number): Readonly<Voice> => world.voices[player] ?? QUIET;

export const editVoice = (world: World, player: number): Voice =>
  world.voices[player]
    ? edit(world, 'voices', player)
    : insert(world, 'voices', { ...(structuredClone(QUIET) as Voice), id: player });

export const authorOf = (world: World, { id, name }: Readonly<Commander>): Author => ({
  world: world.id,
  player: id,
  name,
});

const SYSTEM: Author = { world: 0, player: 0, name: GAME };

const byKey = ({ common }: Realm): Map<string, Readonly<Room>> =>
  remember(common, 'rooms by key', ['rooms'], () => new Map(list(common, 'rooms').map((room) => [room.key, room])));

export const roomNamed = (realm: Realm, key: string): Readonly<Room> | undefined => byKey(realm).get(key);

/** What a room remembers, the latest at the end. */
export function linesOf(realm: Realm, key: string): Readonly<Message>[] {
  const room = roomNamed(realm, key);
  return room ? read(realm.common, 'talks', room.id).lines.map((id) => read(realm.common, 'messages', id)) : [];
}

/** The room of this name, opened when it is first needed. */
export function openRoom(realm: Realm, key: string, time: number, by = 0): Readonly<Room> {
  const known = roomNamed(realm, key);
  if (known) return known;
  const room = insert(realm.common, 'rooms', { key, by });
  insert(realm.common, 'talks', { id: room.id, lines: [], pinned: 0, at: time });
  return room;
}

/** A room forgets one of its messages, unless that is pinned. */
function forget({ common }: Realm, { id, room }: Readonly<Message>): void {
  const talk = edit(common, 'talks', room);
  talk.lines = talk.lines.filter((line) => line !== id);
  if (id !== talk.pinned) remove(common, 'messages', id);
}

/** Writes a message, for which the room forgets its oldest one. */
export function post(
  realm: Realm,
  key: string,
  time: number,
  author: Author,
  line: string,
  parent = 0,
): Readonly<Message> {
  const { common } = realm;
  const room = openRoom(realm, key, time).id;
  const { world, player, name } = author;
  const message = insert(common, 'messages', { room, world, player, name, text: line, at: time, parent });
  const talk = edit(common, 'talks', room);
  talk.at = time;
  talk.lines.push(message.id);
  if (talk.lines.length > KEPT) forget(realm, read(common, 'messages', talk.lines[0]!));
  return message;
}

/** Tells a whole world something, in a room where only the game writes. */
export function announce({ realm, world, time }: Scene, line: string): void {
  post(realm, `system/${world.id}`, time, SYSTEM, line);
}

/**
 * Tells an alliance something among its own messages, all members or the officers. The line takes the place of what it
 * makes untrue, else of the game's oldest one when there are many: so nobody can push an insult off the page with them.
 */
export function announceTo(
  { realm, world, time }: Scene,
  alliance: number,
  line: string,
  room: 'alliance' | 'officers' = 'alliance',
  isOver = ({ text: told }: Readonly<Message>): boolean => told === line,
): void {
  const key = `${room}/${world.id}/${alliance}`;
  const told = (): Readonly<Message>[] => linesOf(realm, key).filter(({ player }) => !player);
  for (const { id } of told().filter(isOver)) erase(realm, id);
  for (const message of told().slice(0, 1 - MOST_TOLD)) forget(realm, message);
  post(realm, key, time, SYSTEM, line);
}

/** Takes a message out of its room, and its copies out of theirs. */
export function erase({ common }: Realm, message: number): void {
  const found = list(common, 'messages').filter(({ id, original }) => id === message || original === message);
  for (const { id, room } of found) {
    remove(common, 'messages', id);
    if (!common.talks[room]) continue;
    const talk = edit(common, 'talks', room);
    talk.lines = talk.lines.filter((line) => line !== id);
    if (talk.pinned === id) talk.pinned = 0;
  }
}

export function closeRoom({ common }: Realm, room: Readonly<Room> | undefined): void {
  if (!room) return;
  const { lines, pinned } = common.talks[room.id] ?? { lines: [], pinned: 0 };
  for (const line of [...lines, pinned]) remove(common, 'messages', line);
  remove(common, 'talks', room.id);
  remove(common, 'rooms', room.id);
}

export function closeAllianceRooms(realm: Realm, world: World, alliance: number): void {
  for (const kind of ['alliance', 'officers', 'government'])
    closeRoom(realm, roomNamed(realm, `${kind}/${world.id}/${alliance}`));
}

export const FORMER = 'former/';
const OFFICERS = '/officers';
/** Time to report what was written in an alliance, for whoever has left it. */
export const FAREWELL = DAY;

/**
 * Whoever leaves an alliance, is excluded or is an officer no longer keeps a copy of what the rooms that close to them hold
 * at this moment: it stays when the others write on, and when the alliance ends.
 */
export function keepCopies(
  scene: Scene,
  { id, account, alliance, rank }: Readonly<Commander>,
  newRank: Rank | 0 = 0,
): void {
  if (!account) return;
  const place = `${scene.world.id}/${alliance}`;
  const key = `${FORMER}${scene.world.id}/${id}/${alliance}`;
  if (!newRank) copy(scene, `alliance/${place}`, key);
  if (rank >= OFFICER && newRank < OFFICER) copy(scene, `officers/${place}`, key + OFFICERS);
}

function copy({ realm, time }: Scene, original: string, key: string): void {
  const { common } = realm;
  const held = roomNamed(realm, original);
  if (!held) return;
  closeRoom(realm, roomNamed(realm, key));
  const room = openRoom(realm, key, time).id;
  const { lines, pinned } = read(common, 'talks', held.id);
  /** By the message that they repeat; answers name the copy of what they answer. */
  const copies = new Map<number, number>();
  for (const id of pinned && !lines.includes(pinned) ? [pinned, ...lines] : lines) {
    const message = read(common, 'messages', id);
    const parent = copies.get(message.parent) ?? message.parent;
    copies.set(id, insert(common, 'messages', { ...message, id: 0, room, parent, original: id }).id);
  }
  Object.assign(edit(common, 'talks', room), { lines: [...copies.values()], pinned: copies.get(pinned) ?? 0 });
}

// Who may be where ---------------------------------------------------------------------------------------------------

type Viewer = Pick<Turn, 'realm' | 'world' | 'me' | 'time'>;

/** A room as one commander finds it. */
export interface Place {
  /** As the page names it. */
  channel: string;
  label: string;
  /** As the record names it. */
  key: string;
  /** What tells it from the room of the same name that the commander had before: an alliance, two worlds. */
  room: string | number;
  world: number;
  /** The other one in a private room. */
  target?: number;
  write: boolean;
  pin: boolean;
  /** Earlier messages were written before the commander came. */
  since: number;
}

const PRIVATE = 'private/';

/** What people keep of alliances that they left, by world and number. */
const formerRooms = ({ common }: Realm): Map<string, Readonly<Room>[]> =>
  remember(common, 'former rooms', ['rooms'], () => {
    const found = new Map<string, Readonly<Room>[]>();
    for (const room of list(common, 'rooms')) {
      if (!room.key.startsWith(FORMER)) continue;
      const person = room.key.split('/').slice(1, 3).join('/');
      found.set(person, [...(found.get(person) ?? []), room]);
    }
    return found;
  });

const formerPlaces = ({ realm, world, me, time }: Viewer): Place[] =>
  (formerRooms(realm).get(`${world.id}/${me.id}`) ?? []).flatMap(({ id, key }) => {
    const { at } = read(realm.common, 'talks', id);
    const label = key.endsWith(OFFICERS) ? 'Anciens officiers' : 'Ancienne alliance';
    const place = { channel: `former:${id}`, label, key, room: id, world: world.id };
    return at > time - FAREWELL ? [{ ...place, write: false, pin: false, since: at }] : [];
  });

export const privateKey = (world: World, a: number, b: number): string =>
  `${PRIVATE}${world.id}/${Math.min(a, b)}/${Math.max(a, b)}`;

/** The private rooms of everybody, by world and number. */
const privateRooms = ({ common }: Realm): Map<string, { room: Readonly<Room>; other: number }[]> =>
  remember(common, 'private rooms', ['rooms'], () => {
    const found = new Map<string, { room: Readonly<Room>; other: number }[]>();
    for (const room of list(common, 'rooms')) {
      if (!room.key.startsWith(PRIVATE)) continue;
      const [, world, a, b] = room.key.split('/');
      for (const [own, other] of [
        [a, b],
        [b, a],
      ]) {
        const person = `${world}/${own}`;
        found.set(person, [...(found.get(person) ?? []), { room, other: Number(other) }]);
      }
    }
    return found;
  });

function privatePlaces({ realm, world, me }: Viewer): Place[] {
  const { talks } = realm.common;
  // Whoever is blocked comes last: else a dozen of them keep a friend's words from the page.
  const isUnheard = (player: number): number => Number(isBlocked(realm, me.account, { world: world.id, player }));
  return (privateRooms(realm).get(`${world.id}/${me.id}`) ?? [])
    .filter(({ room, other }) => {
      const talk = talks[room.id];
      return talk && world.commanders[other] && (talk.lines.length || room.by === me.id);
    })
    .toSorted(
      (a, b) =>
        isUnheard(a.other) - isUnheard(b.other) || talks[b.room.id]!.at - talks[a.room.id]!.at || b.room.id - a.room.id,
    )
    .slice(0, PRIVATE_SHOWN)
    .map(({ room, other }) => ({
      channel: `dm:${room.id}`,
      label: `Privé · ${read(world, 'commanders', other).name}`,
      key: room.key,
      room: '',
      world: world.id,
      target: other,
      write: true,
      pin: true,
      since: 0,
    }));
}

/** All rooms that a commander may enter, in the order of the page. Nobody reads or writes anywhere else. */
export function placesOf(turn: Viewer): Place[] {
  const { realm, world, me } = turn;
  const { id, alliance, rank, joined } = me;
  const since = Math.max(joined, standingOf(world, id).since);
  const common = { world: world.id, write: true, pin: false, since: joined };
  const places: Place[] = [
    {
      ...common,
      channel: 'world',
      label: 'Monde',
      key: `world/${world.id}`,
      room: '',
      pin: governor(world)?.id === id,
    },
  ];
  if (alliance) {
    const own = { ...common, room: alliance, pin: rank >= OFFICER, since };
    places.push({ ...own, channel: 'alliance', label: 'Alliance', key: `alliance/${world.id}/${alliance}` });
    if (rank >= OFFICER) {
      places.push({ ...own, channel: 'officers', label: 'Officiers', key: `officers/${world.id}/${alliance}` });
    }
  }
  places.push(...formerPlaces(turn));
  places.push({ ...common, channel: 'system', label: 'Système', key: `system/${world.id}`, room: '', write: false });
  if (governs(world, id)) {
    // A new government does not read what the last one wrote.
    const rulers = government(world)?.alliance ?? governor(world)!.alliance;
    const key = `government/${world.id}/${rulers}`;
    places.push({ ...common, channel: 'government', label: 'Gouvernement', key, room: rulers, pin: true });
  }
  const rival = rivalOf(realm, world);
  if (rival) {
    const pair = `${Math.min(world.id, rival.id)}-${Math.max(world.id, rival.id)}`;
    places.push({
      ...common,
      channel: 'interworld',
      label: 'Entre mondes',
      key: `interworld/${pair}`,
      room: pair,
      world: 0,
    });
  }
  return [...places, ...privatePlaces(turn)];
}

/** Whether an account doesn't want to hear somebody: people in whatever world they play, simulated commanders in theirs. */
export function isBlocked(realm: Realm, account: number, author: Pick<Author, 'world' | 'player'>): boolean {
  const blocked = realm.common.seats[account]?.blocked;
  if (!blocked?.length) return false;
  const person = accountOf(realm, author);
  return blocked.some((one) =>
    person ? one.account === person : !one.account && one.world === author.world && one.player === author.player,
  );
}

export function block(realm: Realm, account: number, { world, player, name }: Readonly<Author>): void {
  const { blocked } = edit(realm.common, 'seats', account);
  const id = 1 + Math.max(0, ...blocked.map((one) => one.id));
  blocked.push({ id, name, account: accountOf(realm, { world, player }), world, player });
}

/** Messages without their room go, and rooms whose messages were set aside go on without them. */
export function mendRooms({ common }: Realm): void {
  for (const { id } of list(common, 'rooms')) {
    if (!common.talks[id]) insert(common, 'talks', { id, lines: [], pinned: 0, at: 0 });
  }
  const held = new Set<number>();
  for (const talk of list(common, 'talks')) {
    if (!common.rooms[talk.id]) {
      remove(common, 'talks', talk.id);
      continue;
    }
    const lines = talk.lines.filter((line) => common.messages[line]);
    const pinned = common.messages[talk.pinned] ? talk.pinned : 0;
    if (lines.length < talk.lines.length || pinned !== talk.pinned) {
      Object.assign(edit(common, 'talks', talk.id), { lines, pinned });
    }
    for (const line of [...lines, pinned]) held.add(line);
  }
  for (const { id } of list(common, 'messages')) if (!held.has(id)) remove(common, 'messages', id);
}
