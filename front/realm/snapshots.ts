/** Writes the answer for whoever asks, out of the parts that the subjects give. */
import type { HeldKeys, StateSnapshot } from '../snapshot.ts';
import { type Env, setting } from './env.ts';
import { type Finished, finished, isFinished } from './finished.ts';
import { seated } from './people/commanders.ts';
import { game, type Realm } from './record.ts';
import type { Actor, Look } from './subject.ts';
import { SUBJECTS } from './subjects.ts';

type Fields = Record<string, unknown>;

const SECTIONS = ['war', 'world', 'social', 'economy', 'brief'] as const;

type Sections = Record<(typeof SECTIONS)[number], Fields>;

/** Parts that a page may hold already, and the names of their keys. */
const KEYED = [
  { section: 'world', field: 'battles', held: 'battles', key: 'battlesKey' },
  { section: 'social', field: 'territories', held: 'map', key: 'mapKey' },
  { section: 'world', field: 'cities', held: 'cities', key: 'citiesKey' },
] as const;

export interface Wants {
  held?: HeldKeys;
  /** Hears how many large parts the answer holds. */
  weigh?(large: number): void;
  /** Fields that only the host knows; its `ops` are joined to the game's. */
  more?: Partial<Omit<StateSnapshot, 'ops'>> & { ops?: Partial<StateSnapshot['ops']> };
}

/** The fields without the braces. Texts are only appended, so that a finished part is not copied here. */
function write(fields: Fields): string {
  let all = '';
  for (const [name, value] of Object.entries(fields)) {
    const text = isFinished(value) ? value.text : JSON.stringify(value);
    if (text !== undefined) all += `${all && ','}"${name}":${text}`;
  }
  return all;
}

/**
 * Leaves out what the page holds, and answers how many large parts stay. A key names game, world and viewer: nobody may
 * keep another player's part.
 */
function leaveOut(top: Fields, sections: Sections, { realm, world, me, held }: Look): number {
  let large = 0;
  for (const part of KEYED) {
    const section = sections[part.section];
    const value = section[part.field];
    if (value === undefined) continue;
    const text: Finished<unknown> = isFinished(value) ? value : finished(value);
    const key = `${game(realm).generation}.${world.id}.${me.id}.${text.digest}`;
    top[part.key] = key;
    if (held[part.held] === key) {
      delete section[part.field];
    } else {
      section[part.field] = text;
      large++;
    }
  }
  return large;
}

/** The whole answer as JSON text. Without an actor it holds what a stranger may know. */
export function snapshot(realm: Realm, actor: Actor | null, env: Env, time: number, wants: Wants = {}): string {
  const { generation, inviteOnly } = game(realm);
  const { ops, ...more } = wants.more ?? {};
  const top: Fields = { generation, now: time, inviteOnly, natural: env.natural, ...more };
  if (!actor) return `{${write(top)}}`;

  const common = setting(realm, env, time);
  const desk = { ...common, actor, natural: env.natural };
  Object.assign(top, { user: actor.name, admin: actor.admin, profile: actor.profile });
  for (const subject of SUBJECTS) {
    const { ops: own, ...fields } = subject.view?.desk?.(desk) ?? {};
    Object.assign(top, fields);
    if (actor.admin && own) top.ops = { ...(top.ops as object), ...own };
  }
  if (actor.admin && ops) top.ops = { ...(top.ops as object), ...ops };
  if (!actor.admin) delete top.reports;

  const seat = seated(realm, actor.account);
  if (!seat) return `{${write(top)}}`;
  const look: Look = { ...common, ...seat, actor, held: wants.held ?? {} };
  const sections: Sections = { war: {}, world: {}, social: {}, economy: {}, brief: {} };
  for (const section of SECTIONS) {
    for (const { view } of SUBJECTS) Object.assign(sections[section], view?.[section]?.(look));
  }
  for (const { view } of SUBJECTS) Object.assign(top, view?.top?.(look));
  const large = leaveOut(top, sections, look);
  wants.weigh?.(large);
  let all = write(top);
  // A section of which no subject has a field yet is absent.
  for (const section of SECTIONS) {
    const fields = write(sections[section]);
    if (fields) all += `,"${section}":{${fields}}`;
  }
  return `{${all}}`;
}
