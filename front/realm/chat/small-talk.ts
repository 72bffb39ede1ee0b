import { CAPITAL } from '../../ground/geometry.ts';
import { members } from '../alliance/alliances.ts';
import { lostSince } from '../alliance/contributions.ts';
import { governor } from '../alliance/government.ts';
import { pick, roll, rollWhole } from '../chance.ts';
import { DAY, HOUR, MINUTE, weekAt, weekday } from '../clock.ts';
import { landsOf } from '../map/territories.ts';
import { type Moment, schedule } from '../moments.ts';
import { accountOf, type Commander } from '../people/commanders.ts';
import { list, read, type Realm, type World } from '../record.ts';
import type { Habit, Scene, Turn } from '../subject.ts';
import { warOf } from '../war/records.ts';
import { authorOf, isBlocked, linesOf, type Message, type Place, post, roomNamed } from './rooms.ts';
import {
  ALLIANCE_LINES,
  ANSWERS,
  GREETINGS,
  NEWS,
  QUESTIONS,
  REPLIES,
  WAR_DAYS,
  WORLD_LINES,
} from './small-talk-tables.ts';

/** Simulated commanders write a little: enough that a room seems lived in, never so much that it buries a person. */

/** Least time between two of their own remarks in a room, and between two answers. */
const WORLD_PAUSE = 3 * HOUR;
const ALLIANCE_PAUSE = 6 * HOUR;
const ANSWER_PAUSE = 40 * MINUTE;

const isSimulated = (realm: Realm, { world, player }: Readonly<Message>): boolean =>
  player > 0 && !realm.worlds[world]?.commanders[player]?.account;

/** Whether one of them has written here lately. */
const wroteSince = (realm: Realm, key: string, time: number): boolean =>
  linesOf(realm, key).some((message) => message.at > time && isSimulated(realm, message));

/** Share of its lines that a room must hear before one of them may come again. */
const MEMORY = 0.6;

/** Whether this line was written, whatever stood for its "#". */
function isLine(text: string, line: string): boolean {
  const [start = '', end] = line.split('#');
  return end === undefined ? text === line : text.startsWith(start) && text.endsWith(end);
}

/** A line that the room has not heard lately, and in no case since then. */
function fresh(
  world: World,
  said: readonly Readonly<Message>[],
  lines: readonly string[],
  since = Infinity,
): string | undefined {
  const first = said.length - Math.floor(MEMORY * lines.length);
  const recent = said.filter(({ at }, i) => i >= first || at > since);
  const left = lines.filter((line) => !recent.some(({ text }) => isLine(text, line)));
  return left.length ? pick(world, left) : undefined;
}

/** Lines about the same thing, and what stands for their "#". */
interface Topic {
  lines: readonly string[];
  name?: string | number;
}

/** How long something is news. */
const NEWS_LASTS = 8 * HOUR;

/** What has just happened to an alliance's lands. */
function ownNews({ world, me, time }: Turn): Topic[] {
  const since = time - NEWS_LASTS;
  const lost = lostSince(world, me.alliance, since).at(-1);
  const won = landsOf(world, me.alliance).find(({ taken }) => taken > since);
  return [...(lost ? [{ lines: NEWS.lost, name: lost }] : []), ...(won ? [{ lines: NEWS.won, name: won.id }] : [])];
}

/** What everybody in the world has heard of today. */
function worldNews({ realm, world, time }: Turn): Topic[] {
  const day = weekday(realm, time);
  const topics: Topic[] = [];
  const newcomer = list(world, 'commanders').findLast(({ account, joined }) => account > 0 && joined > time - DAY);
  if (newcomer) topics.push({ lines: NEWS.newcomer, name: newcomer.name });
  const chief = governor(world);
  if (chief && read(world, 'lands', CAPITAL).taken > time - DAY) topics.push({ lines: NEWS.capital, name: chief.name });
  if (WAR_DAYS[day]) topics.push({ lines: WAR_DAYS[day] });
  const last = day === 1 ? warOf(realm, world.id, weekAt(realm, time) - 1)?.ending : undefined;
  if (last && last.winner >= 0) topics.push({ lines: last.winner === world.id ? NEWS.victory : NEWS.defeat });
  return topics;
}

const questions = QUESTIONS.map(([question]) => question);
/** How often they speak of what has happened, if something has, and how often they ask the world something. */
const NEWSY = 0.5;
const CURIOUS = 0.4;

function topicFor(turn: Turn, own: boolean): Topic {
  const { world, me } = turn;
  const news = own ? ownNews(turn) : worldNews(turn);
  if (news.length && roll(world) < NEWSY) return pick(world, news);
  if (!own && roll(world) < CURIOUS) return { lines: questions };
  const lands = landsOf(world, me.alliance);
  const lines = own ? ALLIANCE_LINES : WORLD_LINES;
  return lands.length ? { lines, name: pick(world, lands).id } : { lines: lines.filter((line) => !line.includes('#')) };
}

export const habits: readonly Habit[] = [
  {
    weight: { casual: 2, regular: 2, intensive: 1, explorer: 2, collaborative: 3, scientist: 1, industrial: 1 },
    choose(turn) {
      const { realm, world, me, time } = turn;
      const own = me.alliance > 0 && roll(world) < 0.5;
      const channel = own ? 'alliance' : 'world';
      const key = own ? `alliance/${world.id}/${me.alliance}` : `world/${world.id}`;
      if (wroteSince(realm, key, time - (own ? ALLIANCE_PAUSE : WORLD_PAUSE))) return null;
      const { lines, name = '' } = topicFor(turn, own);
      const text = fresh(world, linesOf(realm, key), lines, time - DAY)?.replace('#', String(name));
      return text ? { action: 'social.chat', channel, text } : null;
    },
  },
];

/** One of them has asked something: another one knows the answer. */
export function wonder({ world, time }: Scene, { id, text }: Readonly<Message>): void {
  if (questions.includes(text)) schedule(world, time + MINUTE + rollWhole(world, 20 * MINUTE), 'retort', id);
}

function retort({ realm, world, time }: Scene, { target }: Readonly<Moment>): void {
  const asked = realm.common.messages[target];
  const answer = asked && QUESTIONS.find(([question]) => question === asked.text)?.[1];
  const others = list(world, 'commanders').filter(
    ({ id, behaviour }) => behaviour && behaviour !== 'inactive' && id !== asked?.player,
  );
  if (!answer || !others.length) return;
  post(
    realm,
    read(realm.common, 'rooms', asked.room).key,
    time,
    authorOf(world, pick(world, others)),
    answer,
    asked.id,
  );
}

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
  const heard =
    room && linesOf(realm, room.key).findLast((message) => message.player > 0 && !isSimulated(realm, message));
  const me = heard && speaker(world, room.key);
  if (!me || me.behaviour === 'inactive' || wroteSince(realm, room.key, time - ANSWER_PAUSE)) return;
  if (isBlocked(realm, accountOf(realm, heard), { world: world.id, player: me.id })) return;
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
  if (!newcomer || !people.length) return;
  const key = `alliance/${world.id}/${newcomer.alliance}`;
  // Each greeting once a day: who lets friends come and go must not bury with them what was written.
  const text = fresh(world, linesOf(realm, key), GREETINGS, time - DAY)?.replace('#', () => newcomer.name);
  if (text) post(realm, key, time, authorOf(world, pick(world, people)), text);
}

/** A person is new in the world: its room must not look deserted. */
export function arrive({ world, time }: Scene, { id, account }: Readonly<Commander>): void {
  if (account) schedule(world, time + 30_000 + rollWhole(world, MINUTE), 'hail', id);
}

function hail({ realm, world, time }: Scene, { target }: Readonly<Moment>): void {
  const key = `world/${world.id}`;
  const newcomer = world.commanders[target];
  const people = list(world, 'commanders').filter(({ behaviour }) => behaviour && behaviour !== 'inactive');
  if (!newcomer || !people.length || wroteSince(realm, key, time - ANSWER_PAUSE)) return;
  const text = fresh(world, linesOf(realm, key), NEWS.newcomer, time - DAY)?.replace('#', () => newcomer.name);
  if (text) post(realm, key, time, authorOf(world, pick(world, people)), text);
}

export const moments = { answer, greeting: greet, hail, retort };
