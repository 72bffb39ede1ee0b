import { MUTED_HOURS } from '../../admin/tables.ts';
import type { ChatReport } from '../../snapshot.ts';
import { editGovernment, government, motionLine } from '../alliance/government.ts';
import { type Checks, listOf, nullable, text, whole } from '../checks.ts';
import { DAY, HOUR } from '../clock.ts';
import { record } from '../desk/operations.ts';
import { whole as wholeField } from '../fields.ts';
import { accountOf, type Commander, commanderIn } from '../people/commanders.ts';
import { edit, game, insert, list, type Realm, remove, type Row, type World, worlds } from '../record.ts';
import { must, refuse } from '../refusal.ts';
import type { DeskOrders, Scene, Setting, Turn, View } from '../subject.ts';
import { type Author, editVoice, erase, type Message, type Place, voiceOf } from './rooms.ts';

/** A message that players have reported, as it was then. */
interface Complaint extends Row, Author {
  message: number;
  /** The room's name, an alliance's number, or null for the public room. */
  room: string | number | null;
  text: string;
  /** Who reported it, by world and number. */
  by: string[];
}

export interface CommonTables {
  complaints: Complaint;
}

const name = (value: unknown): value is string | number => text(value) || whole(value);

export const commonTables: Checks<CommonTables> = {
  complaints: { message: whole, world: whole, player: whole, name: text, room: nullable(name), text, by: listOf(text) },
};

/** Reports of one account that count in a day, and reports that wait. */
const MOST_A_DAY = 20;
const MOST_WAITING = 300;
const SUSPENSION = MUTED_HOURS * HOUR;

const roomOf = ({ channel, room, label }: Place): string | number | null =>
  channel === 'world' ? null : channel === 'alliance' ? room : channel.startsWith('dm:') ? 'Privé' : label;

/** The accounts that have reported a message. */
const reportersOf = (realm: Realm, { by }: Readonly<Complaint>): number[] =>
  by.map((voice) => {
    const [world, player] = voice.split('/').map(Number) as [number, number];
    return accountOf(realm, { world, player });
  });

/**
 * A full list lets go of the newest message that only the busiest accounts have reported: so a few of them cannot push out
 * what somebody else has.
 */
function makeRoom(realm: Realm): void {
  const waiting = list(realm.common, 'complaints').map((entry) => ({ id: entry.id, by: reportersOf(realm, entry) }));
  const counts = new Map<number, number>();
  for (const account of waiting.flatMap(({ by }) => by)) counts.set(account, (counts.get(account) ?? 0) + 1);
  /** Reports that wait of the one who has fewest. */
  const zeal = ({ by }: { by: number[] }): number => Math.min(...by.map((account) => counts.get(account)!));
  remove(realm.common, 'complaints', waiting.reduce((a, b) => (zeal(b) >= zeal(a) ? b : a)).id);
}

/** A player reports somebody's message; once is enough. */
export function complain({ realm, world, me, time }: Turn, message: Readonly<Message>, place: Place): void {
  const voice = `${world.id}/${me.id}`;
  const id = message.original ?? message.id;
  const known = list(realm.common, 'complaints').find((entry) => entry.message === id);
  must(!known || !reportersOf(realm, known).includes(me.account), 'Tu as déjà signalé ce message.');
  const isRecent = (at: number): boolean => at > time - DAY;
  const reported = commandersOf(realm, me.account).flatMap((own) => voiceOf(own.world, own.player).reported);
  must(reported.filter(isRecent).length < MOST_A_DAY, `${MOST_A_DAY} signalements par jour au plus. Réessaie demain.`);
  editVoice(world, me.id).reported = [...voiceOf(world, me.id).reported.filter(isRecent), time];
  if (known) {
    edit(realm.common, 'complaints', known.id).by.push(voice);
    return;
  }
  if (list(realm.common, 'complaints').length >= MOST_WAITING) makeRoom(realm);
  const { world: home, player, name: author, text: words } = message;
  insert(realm.common, 'complaints', {
    message: id,
    world: home,
    player,
    name: author,
    room: roomOf(place),
    text: words,
    by: [voice],
  });
}

function complaint(realm: Realm, id: number): Readonly<Complaint> {
  return realm.common.complaints[id] ?? refuse('Ce signalement est déjà classé.');
}

/** All commanders of an account. */
const commandersOf = (realm: Realm, account: number): { world: World; player: number }[] =>
  worlds(realm).flatMap((world) => {
    const me = commanderIn(world, realm.common.seats[account]);
    return me ? [{ world, player: me.id }] : [];
  });

const mutedUntil = (realm: Realm, account: number): number =>
  Math.max(0, ...commandersOf(realm, account).map((own) => voiceOf(own.world, own.player).muted));

/** Another world is no way around a suspension: whoever joins one brings it along. */
export function arrive({ realm, world }: Scene, { id, account }: Readonly<Commander>): void {
  const until = mutedUntil(realm, account);
  if (until) editVoice(world, id).muted = until;
}

/** Nor is a new game, whose clock may show another day. */
export function outlive({ realm, time }: Setting, old: Realm): void {
  for (const { id } of list(realm.common, 'seats')) {
    const left = Math.min(SUSPENSION, mutedUntil(old, id) - game(old).time);
    if (left <= 0) continue;
    for (const own of commandersOf(realm, id)) editVoice(own.world, own.player).muted = time + left;
  }
}

/** Takes the words out of the chat, and off the council's card when a governor has proposed them. */
function hide(realm: Realm, { message, world, text: words }: Readonly<Complaint>): void {
  erase(realm, message);
  const home = realm.worlds[world];
  const motion = home && government(home)?.motion;
  if (motion && motionLine(motion) === words) editGovernment(home).motion = null;
}

const fields = { id: wholeField(1) };

export const deskOrders: DeskOrders = {
  adminModerateDismiss: {
    admin: true,
    fields,
    apply(desk, { id }) {
      const { name: author } = complaint(desk.realm, id);
      remove(desk.realm.common, 'complaints', id);
      record(desk, `Signalement classé · ${author}`);
    },
  },
  adminModerateHide: {
    admin: true,
    fields,
    apply(desk, { id }) {
      const found = complaint(desk.realm, id);
      hide(desk.realm, found);
      remove(desk.realm.common, 'complaints', id);
      record(desk, `Message masqué · ${found.name}`);
    },
  },
  adminModerateMute: {
    admin: true,
    fields,
    apply(desk, { id }) {
      const { realm, time } = desk;
      const found = complaint(realm, id);
      const { name, world, player } = found;
      hide(realm, found);
      const home = realm.worlds[world];
      const author = home?.commanders[player];
      const people = author?.account ? commandersOf(realm, author.account) : author ? [{ world: home, player }] : [];
      for (const own of people) editVoice(own.world, own.player).muted = time + SUSPENSION;
      remove(realm.common, 'complaints', id);
      record(desk, `Message masqué, chat suspendu ${MUTED_HOURS} h · ${name}`);
    },
  },
};

const waiting = (realm: Realm): ChatReport[] =>
  list(realm.common, 'complaints')
    .toSorted((a, b) => b.by.length - a.by.length || b.id - a.id)
    .map(({ id, world, room, by, name: author, text: words }) => ({
      id,
      world,
      room: room ?? '',
      count: by.length,
      name: author,
      text: words,
    }));

export const view: View = { desk: ({ realm, actor }) => (actor.admin ? { reports: waiting(realm) } : {}) };
