/** The worlds' clock: moments and hours, each in its turn, up to the present. */
import { roll } from './chance.ts';
import { DAY, HOUR, MINUTE } from './clock.ts';
import { type Env, setting } from './env.ts';
import { earliest, type Moment, postpone } from './moments.ts';
import { command } from './orders.ts';
import { warnOfCrowd } from './overview/world-choice.ts';
import type { Commander } from './people/commanders.ts';
import { ACT, nextAct } from './people/population.ts';
import {
  attempt,
  edit,
  editGame,
  forgetOutdated,
  game,
  read,
  type Realm,
  remove,
  type World,
  worlds,
} from './record.ts';
import type { Habit, Setting, Subject, Turn } from './subject.ts';
import { SUBJECTS } from './subjects.ts';

/** How far a realm was brought in this process: quiet minutes change no row. */
const reached = new WeakMap<Realm, number>();

/** The worlds stand at this moment. */
const standing = (realm: Realm): number => Math.max(game(realm).time, reached.get(realm) ?? 0);

/**
 * The game's clock. It never runs backwards, also when the system's clock is set back; while the worlds are behind it
 * shows how far they are.
 */
export const present = (realm: Realm, now: number): number =>
  isBehind(realm, now) ? standing(realm) : Math.max(standing(realm), now + game(realm).offset);

/** What the worlds miss; below zero they are ahead of a clock that was set back. */
const missing = (realm: Realm, now: number): number => now + game(realm).offset - standing(realm);

/** So far ahead of the clock the worlds wait for it, ms: a machine whose own clock holds local time starts hours wrong. */
const LONGEST_WAIT = 6 * HOUR;

/** Whether so much is missing, or will be at once, that it is made up in slices; meanwhile no order is taken. */
export const isBehind = (realm: Realm, now: number): boolean => {
  const missed = missing(realm, now);
  return game(realm).remaining > 0 || missed >= HOUR || missed <= -LONGEST_WAIT;
};

/** "1 day", "4 days" */
const counted = (n: number, unit: string): string => `${n} ${unit}${n === 1 ? '' : 's'}`;

/** Worlds whose wait the operator has heard of. */
const waiting = new WeakSet<Realm>();

/**
 * Worlds that were led into the future by a wrong clock go on from there, on a day that begins at 00:00 UTC as well. For
 * some hours they wait, and take orders: a skipped day would cost players more than standing still.
 */
function goOn(realm: Realm, { now, tell }: Env): void {
  const ahead = -missing(realm, now);
  if (ahead < LONGEST_WAIT) {
    if (ahead < MINUTE) waiting.delete(realm);
    else if (!waiting.has(realm)) {
      waiting.add(realm);
      const wait = counted(Math.ceil(ahead / MINUTE), 'minute');
      tell?.(`the worlds are ahead of the system's clock and wait ${wait} for it`);
    }
    return;
  }
  const days = Math.ceil((standing(realm) - now) / DAY);
  const { offset, astray } = game(realm);
  Object.assign(editGame(realm), { offset: days * DAY, astray: astray + Math.floor(days - offset / DAY) });
  tell?.(`the worlds were ahead of the system's clock; from now on they are ${counted(days, 'day')} ahead`);
}

/** The clock that had been set back has come right: nobody missed the days, or years, that it leapt over. */
function comeBack(realm: Realm, { now, tell }: Env): void {
  const { offset, astray } = game(realm);
  const days = Math.min(astray, Math.floor(missing(realm, now) / DAY));
  if (days < 1) return;
  Object.assign(editGame(realm), { offset: offset - days * DAY, astray: astray - days });
  tell?.(`the system's clock has come right again; the worlds are ${counted(days, 'day')} less ahead of it`);
}

/**
 * Brings all worlds to the present, event by event, so that a long stop changes no result. Between two events it asks
 * `enough`, and stops with false when that says so.
 */
export function advance(realm: Realm, env: Env, enough: () => boolean = () => false): boolean {
  goOn(realm, env);
  comeBack(realm, env);
  while (next(realm, env)) if (enough()) return false;
  return true;
}

/** Runs one event; false when none is due. */
function next(realm: Realm, env: Env): boolean {
  const { time, step, offset, remaining } = game(realm);
  if (step) return hourStep(realm, env, step);
  const goal = env.now + offset;
  const hour = (Math.floor(time / HOUR) + 1) * HOUR;
  const due = firstMoment(realm);
  // What is due at the full hour comes before what every hour brings.
  if (due && due.moment.at <= Math.min(hour, goal)) happen(realm, env, due.world, due.moment);
  else if (hour <= goal) Object.assign(editGame(realm), { time: hour, step: 1 });
  else if (remaining > 0) Object.assign(editGame(realm), { offset: offset + HOUR, remaining: remaining - 1 });
  else {
    reached.set(realm, Math.max(goal, standing(realm)));
    return false;
  }
  return true;
}

function firstMoment(realm: Realm): { world: World; moment: Readonly<Moment> } | undefined {
  let first: { world: World; moment: Readonly<Moment> } | undefined;
  for (const world of worlds(realm)) {
    const moment = earliest(world);
    if (moment && (!first || moment.at < first.moment.at)) first = { world, moment };
  }
  return first;
}

/** A fault in one event must not stop the world: the event is undone and left out. */
function safely(realm: Realm, env: Env, where: string, work: () => void): boolean {
  try {
    attempt(realm, work);
    return true;
  } catch (error) {
    env.fault?.(error, where);
    return false;
  }
}

/** Worlds in which a moment was left out: with the hour they are mended as after a restart, so that no army is stranded. */
const shaken = new WeakSet<World>();

const handlers = new Map(SUBJECTS.flatMap((subject) => Object.entries(subject.moments ?? {})));

function happen(realm: Realm, env: Env, world: World, moment: Readonly<Moment>): void {
  const { time: before } = game(realm);
  const time = Math.max(before, moment.at);
  // The hour itself is reached by its hooks: a moment due with it must not swallow them.
  editGame(realm).time = Math.min(time, (Math.floor(before / HOUR) + 1) * HOUR - 1);
  const scene = { ...setting(realm, env, time), world };
  const me = moment.kind === ACT && world.commanders[moment.target];
  const behaviour = me && me.behaviour;
  if (behaviour) {
    // Whatever stays due holds up the clock for everybody. Whoever's rhythm has a fault is tried again the next day.
    let again = time + DAY;
    safely(realm, env, 'a simulated rhythm', () => {
      again = nextAct(scene, me.id, behaviour);
    });
    postpone(world, moment.id, again);
    safely(realm, env, 'a simulated turn', () => act({ ...scene, me }, env));
    return;
  }
  remove(world, 'moments', moment.id);
  // Somebody who is gone.
  if (moment.kind === ACT) return;
  const isDone = safely(realm, env, `moment ${moment.kind}`, () => {
    const handle = handlers.get(moment.kind);
    if (!handle) throw new Error(`No subject has a moment "${moment.kind}".`);
    handle(scene, moment);
  });
  if (!isDone) shaken.add(world);
}

function mendShaken(realm: Realm, env: Env, time: number): void {
  for (const world of worlds(realm).filter((one) => shaken.delete(one))) {
    const scene = { ...setting(realm, env, time), world };
    for (const { mend } of SUBJECTS) if (mend) safely(realm, env, 'mending', () => mend(scene));
  }
}

type HourHook = (setting: Setting) => void;

/** An hour in steps small enough for a slice: each subject in each world, then the subject for all worlds together. */
function hourHooks(realm: Realm): HourHook[] {
  const all = worlds(realm);
  return SUBJECTS.flatMap(({ hour, hourTogether }: Subject): HourHook[] => [
    ...(hour
      ? all.map(
          (world): HourHook =>
            (common) =>
              hour({ ...common, world }),
        )
      : []),
    ...(hourTogether ? [hourTogether] : []),
  ]);
}

function hourStep(realm: Realm, env: Env, step: number): true {
  const hooks = hourHooks(realm);
  const hook = hooks[step - 1];
  const { time } = game(realm);
  if (hook) safely(realm, env, `hour, step ${step}`, () => hook(setting(realm, env, time)));
  const isLast = step >= hooks.length;
  if (isLast) {
    mendShaken(realm, env, time);
    for (const place of [realm.common, ...worlds(realm)]) forgetOutdated(place);
    for (const world of worlds(realm)) warnOfCrowd(world, env.tell);
  }
  editGame(realm).step = isLast ? 0 : step + 1;
  return true;
}

// Simulated commanders -----------------------------------------------------------------------------------------------

const habits = SUBJECTS.flatMap((subject) => subject.habits ?? []);
/** How many things a simulated commander thinks of before it gives up for now. */
const IDEAS = 6;

function draw(world: World, behaviour: Commander['behaviour']): Habit | undefined {
  const total = habits.reduce((sum, { weight }) => sum + ((behaviour && weight[behaviour]) || 0), 0);
  let rest = roll(world) * total;
  return habits.find(({ weight }) => (rest -= (behaviour && weight[behaviour]) || 0) < 0);
}

function act(scene: Turn, env: Env): void {
  const { world, time } = scene;
  const { id } = scene.me;
  edit(world, 'purses', id).seen = time;
  for (let idea = 0; idea < IDEAS; idea++) {
    // A refused order has put rows back, this one perhaps among them.
    const me = read(world, 'commanders', id);
    const turn = { ...scene, me };
    const record = draw(world, me.behaviour)?.choose(turn);
    if (record && command(turn, record, env.fault)) return;
  }
}
