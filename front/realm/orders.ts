/** Carries out an order of an account, whole or not at all, by the rule of the subject that has it. */
import type { ActionRecord, ActionRequest, Actions } from '../snapshot.ts';
import { mustSpeak } from './chat/chat.ts';
import { type CityAnswer, type CityWish, takeNote } from './city/city.ts';
import { grant } from './city/simulated-town.ts';
import { type Env, setting } from './env.ts';
import { whole } from './fields.ts';
import { seated } from './people/commanders.ts';
import { attempt, edit, editGame, game, type Realm } from './record.ts';
import { must, Refusal, refuse } from './refusal.ts';
import type { Actor, DeskOrder, Order, QuestionName, Turn } from './subject.ts';
import { SUBJECTS } from './subjects.ts';

export type Answer =
  /** Nothing changed; the text is for the player. */
  | { refused: string }
  /** Nothing changed yet: ask this commander's city, then call again with its answer. */
  | { ask: CityWish; world: number; commander: number }
  /** Store the changes, then answer with a snapshot. `restart`: then begin the game anew. */
  | { done: true; restart?: true };

const orders = new Map(SUBJECTS.flatMap((subject) => Object.entries(subject.orders ?? {}))) as Map<string, Order>;
const deskOrders = new Map(SUBJECTS.flatMap((subject) => Object.entries(subject.deskOrders ?? {}))) as Map<
  string,
  DeskOrder
>;

/** Whether the host must have a checked backup before it passes this order on. */
export const needsBackup = (action: unknown): boolean => !!deskOrders.get(action as string)?.backup;

/** Whether it is taken while the worlds are behind. */
export const isAnytime = (action: unknown): boolean => !!deskOrders.get(action as string)?.anytime;

const questions = new Map(SUBJECTS.flatMap((subject) => Object.entries(subject.questions ?? {})));

/** Answers a question from the record, or says why not. */
export function question(
  realm: Realm,
  actor: Actor,
  env: Env,
  time: number,
  name: QuestionName,
  query: Readonly<Record<string, unknown>>,
): { refused: string } | { answer: object } {
  try {
    const found = questions.get(name);
    must(found, 'Rien à montrer pour le moment.');
    must(actor.admin || !found.admin, 'Accès refusé');
    return { answer: found.answer({ ...setting(realm, env, time), actor, natural: env.natural }, query) };
  } catch (error) {
    if (error instanceof Refusal) return { refused: error.message };
    env.fault?.(error, `question ${name}`);
    return { refused: 'Cette demande a échoué.' };
  }
}

/** Every field is read through its reader; what the order does not name is not looked at. */
function read<A extends keyof Actions>(readers: Order<A>['fields'], request: ActionRequest): Actions[A] {
  const fields: Record<string, unknown> = {};
  for (const [name, reader] of Object.entries(readers) as [string, (value: unknown) => unknown][]) {
    const value = reader(Object.hasOwn(request, name) ? request[name] : undefined);
    if (value !== undefined) fields[name] = value;
  }
  return fields as unknown as Actions[A];
}

function carryOut(
  realm: Realm,
  actor: Actor,
  request: ActionRequest,
  env: Env,
  time: number,
  city?: CityAnswer,
): Answer {
  must(typeof request === 'object' && request !== null, 'Demande illisible.');
  const { action, generation, expectedWorld } = request;
  must(
    generation === undefined || whole()(generation) === game(realm).generation,
    'La partie a recommencé. Recharge la page.',
  );
  const desk = deskOrders.get(action);
  if (desk) {
    must(actor.admin || !desk.admin, 'Réservé à l’administration.');
    const outcome = desk.apply(
      { ...setting(realm, env, time), actor, natural: env.natural },
      read(desk.fields, request),
    );
    return { done: true, ...outcome };
  }
  const order = orders.get(action);
  if (!order) return refuse('Action inconnue. Recharge la page.');
  const seat = seated(realm, actor.account);
  must(seat, 'Choisis d’abord un monde.');
  const { world, me } = seat;
  must(
    expectedWorld === undefined || whole()(expectedWorld) === world.id,
    'Tu joues maintenant dans un autre monde. Recharge la page.',
  );
  const fields = read(order.fields, request);
  const turn: Turn = { ...setting(realm, env, time), world, me };
  if (order.speaks?.(turn, fields)) mustSpeak(world, me.id, time);
  const wish = order.ask?.(turn, fields);
  // The city must never have lent for nothing.
  must(wish || !city, 'La situation a changé. Réessaie.');
  if (wish && !city) return { ask: wish, world: world.id, commander: me.id };
  if (city) takeNote(world, me.id, city.note, time);
  const outcome = order.apply(turn, fields, city?.lent);
  edit(world, 'purses', me.id).seen = time;
  return { done: true, ...outcome };
}

/** One order of an account: whole, or refused with nothing changed. Whatever was sent, it never throws. */
export function obey(
  realm: Realm,
  actor: Actor,
  request: ActionRequest,
  env: Env,
  time: number,
  city?: CityAnswer,
): Answer {
  try {
    return attempt(realm, () => {
      const answer = carryOut(realm, actor, request, env, time, city);
      // Nothing stored may lie ahead of the stored clock.
      if ('done' in answer) editGame(realm).time = time;
      return answer;
    });
  } catch (error) {
    if (error instanceof Refusal) return { refused: error.message };
    // Only a known name gets as far as a rule that can fail.
    env.fault?.(error, `order ${request.action}`);
    return { refused: 'Cette action a échoué. Rien n’a changé.' };
  }
}

/** An order of a simulated commander, by the same rules. False when it was refused. */
export function command(turn: Turn, record: ActionRecord, fault: Env['fault']): boolean {
  const order = orders.get(record.action);
  if (!order) return false;
  const fields = record as unknown as Actions[keyof Actions];
  try {
    attempt(turn.realm, () => {
      const wish = order.ask?.(turn, fields);
      order.apply(turn, fields, wish ? grant(turn.world, turn.me, wish) : undefined);
    });
    return true;
  } catch (error) {
    if (!(error instanceof Refusal)) fault?.(error, `simulated ${record.action}`);
    return false;
  }
}
