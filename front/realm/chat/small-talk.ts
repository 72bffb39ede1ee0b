import { members } from '../alliance/alliances.ts';
import { pick, roll, rollWhole } from '../chance.ts';
import { HOUR, MINUTE } from '../clock.ts';
import { landsOf } from '../map/territories.ts';
import { type Moment, schedule } from '../moments.ts';
import type { Commander } from '../people/commanders.ts';
import type { Realm, World } from '../record.ts';
import type { Habit, Scene, Turn } from '../subject.ts';
import { authorOf, isBlocked, type Message, type Place, post, roomNamed } from './rooms.ts';
import { ALLIANCE_LINES, ANSWERS, GREETINGS, REPLIES, WORLD_LINES } from './small-talk-tables.ts';

/** Simulated commanders write a little: enough that a room seems lived in, never so much that it buries a person. */

/** Least time between two of their own remarks in a room, and between two answers. */
const WORLD_PAUSE = 2 * HOUR;
const ALLIANCE_PAUSE = 5 * HOUR;
const ANSWER_PAUSE = 40 * MINUTE;

const linesOf = (realm: Realm, key: string): Readonly<Message>[] => {
  const room = roomNamed(realm, key);
  return room ? realm.common.talks[room.id].lines.map((id) => realm.common.messages[id]) : [];
};

const isSimulated = (realm: Realm, { world, player }: Readonly<Message>): boolean =>
  player > 0 && !realm.worlds[world]?.commanders[player]?.account;

/** Whether one of them has written here lately. */
const wroteSince = (realm: Realm, key: string, time: number): boolean =>
  linesOf(realm, key).some((message) => message.at > time && isSimulated(realm, message));

/** A remark that the room does not remember. */
function fresh(world: World, said: readonly Readonly<Message>[], lines: readonly string[]): string | undefined {
  const left = lines.filter((line) => !said.some(({ text }) => text.replace(/\d+/, '#') === line));
  return left.length ? pick(world, left) : undefined;
}

export const habits: readonly Habit[] = [
  {
    weight: { casual: 2, regular: 2, intensive: 1, explorer: 2, collaborative: 3, scientist: 1, industrial: 1 },
    choose({ realm, world, me, time }) {
      const own = me.alliance > 0 && roll(world) < 0.5;
      const channel = own ? 'alliance' : 'world';
      const key = own ? `alliance/${world.id}/${me.alliance}` : `world/${world.id}`;
      if (wroteSince(realm, key, time - (own ? ALLIANCE_PAUSE : WORLD_PAUSE))) return null;
      const lands = landsOf(world, me.alliance);
      const sector = lands.length ? pick(world, lands).id : 0;
      const lines = (own ? ALLIANCE_LINES : WORLD_LINES).filter((line) => sector || !line.includes('#'));
      const text = fresh(world, linesOf(realm, key), lines)?.replace('#', String(sector));
      return text ? { action: 'social.chat', channel, text } : null;
    },
  },
];

/** A person has written: somebody may answer, after the time that it takes to type. */
export function hear({ realm, world, me, time }: Turn, { key, channel, target }: Place): void {
  const room = roomNamed(realm, key);
  if (!room) return;
  const answers = target ? !world.commanders[target]?.account : channel === 'alliance' && hasTalker(world, me.alliance);
  if (!answers || wroteSince(realm, key, time - ANSWER_PAUSE)) return;
  schedule(world, time + 30_000 + rollWhole(world, 3 * MINUTE), 'answer', room.id);
}

const talkers = (world: World, alliance: number): readonly Readonly<Commander>[] =>
  members(world, alliance).filter(({ behaviour }) => behaviour && behaviour !== 'inactive');

const hasTalker = (world: World, alliance: number): boolean => talkers(world, alliance).length > 0;

/** Who answers in a room: the partner of a private one, or somebody of the alliance. */
function speaker(world: World, key: string): Readonly<Commander> | undefined {
  const [kind, , first, second] = key.split('/');
  if (kind === 'private')
    return [first, second].map((id) => world.commanders[Number(id)]).find((one) => one?.behaviour);
  const people = talkers(world, Number(first));
  return people.length ? pick(world, people) : undefined;
}

function answer({ realm, world, time }: Scene, { target }: Readonly<Moment>): void {
  const room = realm.common.rooms[target];
  const heard = room && linesOf(realm, room.key).findLast((message) => !isSimulated(realm, message));
  const me = heard && speaker(world, room.key);
  if (!me || me.behaviour === 'inactive' || wroteSince(realm, room.key, time - ANSWER_PAUSE)) return;
  if (isBlocked(world, heard.player, { world: world.id, player: me.id })) return;
  const text = fresh(world, linesOf(realm, room.key), heard.text.includes('?') ? ANSWERS : REPLIES);
  if (text) post(realm, room.key, time, authorOf(world, me), text, heard.id);
}

/** Somebody greets a person who has just come in. */
export function welcome({ world, time }: Scene, newcomer: number): void {
  schedule(world, time + 40_000 + rollWhole(world, 2 * MINUTE), 'greeting', newcomer);
}

function greet({ realm, world, time }: Scene, { target }: Readonly<Moment>): void {
  const newcomer = world.commanders[target];
  const people = newcomer ? talkers(world, newcomer.alliance) : [];
  if (!people.length) return;
  const text = pick(world, GREETINGS).replace('#', newcomer.name);
  post(realm, `alliance/${world.id}/${newcomer.alliance}`, time, authorOf(world, pick(world, people)), text);
}

export const moments = { answer, greeting: greet };
