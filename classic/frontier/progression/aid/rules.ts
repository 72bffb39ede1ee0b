import type { Order } from '../../engine/commands.ts';
import type { Commander, World } from '../../ground/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import { heal, recover } from '../clinic/rules.ts';
import { projects } from '../construction-crews.ts';
import { isDue } from '../deadline.ts';
import * as residents from '../residents/rules.ts';
import { HELP, MAX_HELPERS } from './tables.ts';

/** A call for help, kept on the construction, study or treatment that it shortens. */
export interface HelpRequest {
  /** "help" and a serial number, new with each asking. */
  id: string;
  /** The owner's alliance when asking. The request rests while the owner is in another one. */
  alliance: string;
  /** Play time of the asking. */
  asked: number;
  /** Seconds removed so far. */
  saved: number;
  /** Seconds that one help removes, fixed by the first asking. */
  step: number;
  /** Who helped, each once. */
  helpers: { id: string; name: string }[];
}

/** A task that allies can shorten. */
interface AidedTask {
  start: number;
  end: number;
  help?: HelpRequest;
}

interface AidRow {
  /** "build:" and a building id, `study` or `heal`. */
  key: string;
  /** The building or study, or `heal`. */
  topic: string;
  end: number;
  /** How many allies may help. */
  limit: number;
  /** How many have. */
  received: number;
}

/** One of the seat's own tasks. */
export interface OwnAid extends AidRow {
  /** The request's id while it is active. */
  id: string | null;
  helpers: string[];
  asked: boolean;
  saved: number;
  names: string[];
}

/** An ally's active request. */
export interface AllyAid extends AidRow {
  id: string;
  name: string;
  bot: boolean;
  /** What one help would save now. */
  seconds: number;
  /** Whether this seat may help. */
  can: boolean;
}

/** The help board of one seat. */
export interface AidView {
  own: OwnAid[];
  requests: AllyAid[];
  /** Requests that this seat can answer now. */
  available: number;
}

/** Constructions in crew order, then the study, then the treatment. */
export function tasksOf(p: Commander): { key: string; topic: string; task: AidedTask }[] {
  const tasks: { key: string; topic: string; task: AidedTask }[] = projects(p).map((job) => ({
    key: `build:${job.id}`,
    topic: job.id,
    task: job,
  }));
  if (p.study) tasks.push({ key: 'study', topic: p.study.id, task: p.study });
  if (p.healing) tasks.push({ key: 'heal', topic: 'heal', task: p.healing });
  return tasks;
}

/** How many allies may help a commander with one task. */
const helperLimit = (p: Commander): number => Math.min(MAX_HELPERS, 4 + Math.floor(p.buildings.embassy / 3));

/** The task's request while its owner is in the alliance that was asked. */
const activeRequest = (owner: Commander, { help }: AidedTask): HelpRequest | null =>
  help && owner.alliance && help.alliance === owner.alliance ? help : null;

const saving = (w: World, task: AidedTask, help: HelpRequest): number =>
  Math.max(0, Math.min(task.end - w.time, help.step));

const canHelp = (w: World, p: Commander, owner: Commander, task: AidedTask, help: HelpRequest): boolean =>
  p !== owner &&
  p.alliance === owner.alliance &&
  task.end > w.time &&
  help.helpers.length < helperLimit(owner) &&
  help.helpers.every(({ id }) => id !== p.id);

/** Lets a commander shorten an ally's task, when allowed. */
function assist(w: World, p: Commander, owner: Commander, task: AidedTask, services: EngineServices): boolean {
  const help = activeRequest(owner, task);
  if (!help || !canHelp(w, p, owner, task, help)) return false;
  const seconds = saving(w, task, help);
  help.saved += seconds;
  help.helpers.push({ id: p.id, name: p.name });
  task.end -= seconds;
  p.reliefGiven++;
  owner.reliefSaved += seconds;
  if (!p.bot) services.missionEvent(w, p, 'helped', 1);
  if (isDue(task, w.time)) services.complete(w, owner, w.time);
  return true;
}

/** Asks the alliance for help. An earlier request keeps its helpers, its savings and its step. */
function ask(w: World, p: Commander, key: string): boolean {
  const task = tasksOf(p).find((entry) => entry.key === key)?.task;
  if (!p.alliance || !task || task.end <= w.time || activeRequest(p, task)) return false;
  const former = task.help;
  if (former && former.helpers.length >= helperLimit(p)) return false;
  const step = Math.max(1, Math.ceil((HELP / 100) * (task.end - task.start) * residents.factor(p, 'embassy')));
  task.help = {
    ...(former ?? { saved: 0, step, helpers: [] }),
    id: `help${++w.serial}`,
    alliance: p.alliance,
    asked: w.time,
  };
  return true;
}

/** Helps every task of the other members that passes the test; true when at least one help was given. */
function giveAid(
  w: World,
  p: Commander,
  services: EngineServices,
  wanted: (help: HelpRequest | undefined) => boolean,
): boolean {
  if (!p.alliance) return false;
  let helped = false;
  for (const owner of services.everyone(w)) {
    if (owner === p || owner.alliance !== p.alliance) continue;
    for (const { task } of tasksOf(owner)) {
      if (wanted(task.help) && assist(w, p, owner, task, services)) helped = true;
    }
  }
  return helped;
}

/** Applies `heal`, `askAid`, `giveAid` or `aidAll`. */
export function order(
  w: World,
  p: Commander,
  command: Order<'heal' | 'askAid' | 'giveAid' | 'aidAll'>,
  services: EngineServices,
): boolean {
  switch (command.type) {
    case 'heal':
      return heal(w, p, services, command.count);
    case 'askAid':
      return ask(w, p, command.id);
    case 'giveAid':
      return giveAid(w, p, services, (help) => help?.id === command.id);
    case 'aidAll':
      return giveAid(w, p, services, () => true);
  }
}

/** The help board of a commander's alliance. */
export function view(w: World, p: Commander, services: Pick<EngineServices, 'everyone'>): AidView {
  const board: AidView = { own: [], requests: [], available: 0 };
  if (!p.alliance) return board;
  for (const owner of services.everyone(w)) {
    if (owner.alliance !== p.alliance) continue;
    const limit = helperLimit(owner);
    for (const { key, topic, task } of tasksOf(owner)) {
      const help = activeRequest(owner, task);
      if (owner !== p && !help) continue;
      const helpers = task.help?.helpers ?? [];
      const row = { key, topic, end: task.end, limit, received: helpers.length };
      if (owner === p) {
        board.own.push({
          ...row,
          id: help?.id ?? null,
          helpers: helpers.map(({ id }) => id),
          asked: !!help,
          saved: task.help?.saved ?? 0,
          names: helpers.map(({ name }) => name),
        });
      } else if (help) {
        const can = canHelp(w, p, owner, task, help);
        const { id } = help;
        board.requests.push({ ...row, id, name: owner.name, bot: !!owner.bot, seconds: saving(w, task, help), can });
        if (can) board.available++;
      }
    }
  }
  return board;
}

/** Seconds that a settler waits before it answers, by personality. */
const SETTLER_DELAY: Record<string, number> = { skilled: 4, regular: 6 };

/** Seconds that the rival at a position waits before it answers a request. */
const answerDelay = (rival: Commander, index: number): number =>
  rival.independent ? (SETTLER_DELAY[rival.personality ?? ''] ?? 8) : 4 + 2 * index;

/** Once a second the rivals look after their wounded and help their allies. */
export function tick(w: World, services: EngineServices): void {
  if ((w.nextRelief ?? 0) > w.time) return;
  w.nextRelief = w.time + 1;
  for (const rival of w.bots) {
    recover(w, rival, w.time, services);
    if (!rival.healing && rival.wounded.count && heal(w, rival, services)) ask(w, rival, 'heal');
  }
  for (const owner of services.everyone(w)) {
    if (!owner.alliance) continue;
    for (const { task } of tasksOf(owner)) {
      const help = activeRequest(owner, task);
      // One rival a request and second.
      if (help) {
        w.bots.some(
          (rival, i) => w.time - help.asked >= answerDelay(rival, i) && assist(w, rival, owner, task, services),
        );
      }
    }
  }
}
