/*
 * Draws the recruit queue's dialog and turns taps on it into orders for the host. Each drawing
 * computes anew, from the commander and the player's choice, how many recruits can be ordered. The
 * order and cancel buttons carry the revision they were drawn with in their id. `submit` compares
 * it with the current one before it sends anything, so a tap on an old screen does nothing.
 */
import './panel.css';
import { FAST_WAIT } from '../../../../shared/city-numbers.ts';
import { inEnglish, spelled } from '../../../../shared/typography.ts';
import type { Order } from '../../engine/commands.ts';
import { button, go, panel, row, tiny } from '../../phone/kit/markup.ts';
import { ask, control, unanswered } from '../../phone/kit/orders.ts';
import type { Phone, Screens } from '../../phone/kit/phone.ts';
import { howTo } from '../../phone/kit/pieces.ts';
import { clock, n, t } from '../../phone/kit/text.ts';
import { recruitSpace } from '../specialists/rules.ts';
import { heading } from './panel.ts';
import { groups, limit, room, size, waiting } from './rules.ts';
import { FOOD } from './tables.ts';

/** Milliseconds for which a sent order blocks the next one, unless the host answers earlier. */
const ANSWER = 1300;

/**
 * Falls back to 0 just as `order` does for a commander without a queue, so that the first order
 * matches.
 */
const revision = (phone: Phone) => phone.m.muster?.revision ?? 0;
const blocked = (phone: Phone) => unanswered(phone, 'muster', revision(phone));

/** What the garrison, the queue and the food allow now. */
function offer(phone: Phone) {
  // The smallest of beds, queue room and payable recruits is the limit. With 50 beds, room for 104
  // and 100 food it is 33, and an unset choice gives one group, say 8. A stored choice above the
  // limit is cut here and not overwritten; with a limit of 0 the amount is 0.
  const { chosen } = phone.chosen.muster;
  const free = Math.max(0, phone.m.capacity - phone.m.troops - recruitSpace(phone.m));
  const top = Math.max(0, Math.min(free, room(phone.m), Math.floor(phone.m.food / FOOD)));
  return { free, top, amount: Math.min(top, chosen || size(phone.m)) };
}

/**
 * A group of 8 at a rate of 1 takes 6 + ceil(8 / 3) = 9 seconds.
 */
const trainingTime = (phone: Phone, count: number) =>
  phone.m.fastTimers ? FAST_WAIT : Math.ceil((6 + Math.ceil(count / 3)) / phone.m.recruitRate);

/**
 * Stays at 0 when the end has passed but the commander still shows the group in training.
 */
const timeLeft = (phone: Phone) => (phone.m.training ? Math.max(0, phone.m.training.end - phone.v.time) : 0);

/** When `count` more recruits would have trained behind everybody else, and what they cost. */
function estimate(phone: Phone, count: number): string {
  // The recruits must be cut as the order will cut them, because each group adds its own fixed 6
  // seconds. At a rate of 1, 16 recruits take 9 + 9 = 18 seconds in two groups of 8, but 12 as a
  // single group.
  const ahead = [...(phone.m.muster?.queue ?? []), ...groups(count, size(phone.m))];
  const seconds = ahead.reduce((sum, group) => sum + trainingTime(phone, group), timeLeft(phone));
  const finish = `${t('Fin estimée dans', 'Estimated finish in')} ${clock(seconds)}`;
  return `${finish} · ${n(FOOD * count)} ${t('rations', 'food')}`;
}

/** Why nobody can be ordered now. */
function obstacle(phone: Phone, free: number): string {
  // Called when the amount is 0. Once beds and queue room are ruled out, food is the one limit
  // left.
  if (!free) return t('Garnison pleine.', 'Garrison full.');
  if (!room(phone.m)) return t('File pleine.', 'Queue full.');
  return t('Rations insuffisantes.', 'Not enough food.');
}

const choice = (id: string, text: string, disabled: boolean, name = '') =>
  button('muAmount', text, { id, disabled, spoken: name });

/**
 * The id of the order button joins revision and amount, such as `3-8`. `submit` thus orders the
 * number that the player saw, or nothing.
 */
function orderCard(phone: Phone): string {
  const { free, top, amount } = offer(phone);
  const label = `${t('Former', 'Train')} ${n(amount)}`;
  return panel(`
    ${row(t('Places libres', 'Open beds'), `<b>${n(free)}</b>`)}
    ${row(t('Rations disponibles', 'Available food'), `<b>${n(phone.m.food)}</b>`)}
    <div class="mu-steps">
      ${choice('-', '−', amount <= 1, t('Réduire', 'Decrease'))}
      <b>${n(amount)}</b>
      ${choice('+', '+', amount >= top, t('Augmenter', 'Increase'))}
    </div>
    <div class="mu-sizes">
      ${choice('group', `+${n(size(phone.m))}`, amount >= top)}
      ${choice('half', '½', !top)}
      ${choice('max', 'Max', !top)}
    </div>
    ${tiny(amount ? estimate(phone, amount) : obstacle(phone, free))}
    ${control(phone, 'muAdd', label, { id: `${revision(phone)}-${amount}`, disabled: !amount || blocked(phone) })}
  `);
}

/**
 * The index of a row is its place in `queue`, the same index that `order` removes.
 */
function queueCard(phone: Phone): string {
  const { training, muster } = phone.m;
  const queue = muster?.queue ?? [];
  const active = training ? `+${n(training.count)} · ${clock(timeLeft(phone))}` : '—';
  const hint = t(
    'Retirer un groupe en attente rembourse ses rations. Le groupe en cours termine sa formation.',
    'Removing a waiting group refunds its food. The active group finishes training.',
  );
  return panel(`
    ${row(t('En formation', 'Training'), `<b>${active}</b>`)}
    ${training ? go('fxStock', t('Accélérer à la manufacture', 'Speed up at the factory')) : ''}
    ${row(t('Groupes en attente', 'Waiting groups'), `<b>${queue.length} / ${limit}</b>`)}
    ${queue.length ? tiny(hint) : ''}
    ${queue.map((group, index) => waitingRow(phone, group, index)).join('')}
  `);
}

/**
 * Removing a group shifts those behind it, so an index is valid for one revision and the id holds
 * both.
 */
function waitingRow(phone: Phone, group: number, index: number): string {
  const refund = `${t('Retirer', 'Remove')} · +${n(FOOD * group)}`;
  return row(
    `+${n(group)} · ${clock(trainingTime(phone, group))}`,
    control(phone, 'muCancel', refund, { id: `${revision(phone)}-${index}`, look: '', disabled: blocked(phone) }),
  );
}

/**
 * From 8 with a limit of 33, the buttons give 7, 9, 16, 17 and 33. The lower bound of 1 matters
 * because a stored 0 would mean a whole group; when nothing can be ordered, `offer` still cuts the
 * stored 1 to 0.
 */
function choose(phone: Phone, id: string): void {
  const { top, amount } = offer(phone);
  const amounts: Record<string, number> = {
    '-': amount - 1,
    '+': amount + 1,
    group: amount + size(phone.m),
    half: Math.ceil(top / 2),
    max: top,
  };
  phone.chosen.muster.chosen = Math.max(1, Math.min(top, amounts[id]!));
}

/** Sends the order of a control, unless the screen it was tapped on is out of date. */
function submit(phone: Phone, action: string, id: string): void {
  // `3-8` gives 3 and 8. Without an id the fallback −1 would match no revision, since those start
  // at 0.
  const [seen = -1, number = 0] = id.split('-').map(Number);
  // Food or beds can change while the revision stays the same, so an order must also match the
  // present amount. A cancelled index depends on the queue alone, which the revision covers.
  if (blocked(phone) || seen !== revision(phone) || (action === 'muAdd' && number !== offer(phone).amount)) return;
  // Must follow the comparison above, which reads the player's choice; the next order starts again
  // from one group.
  phone.chosen.muster.chosen = 0;
  const order: Order =
    action === 'muAdd'
      ? { type: 'musterAdd', revision: seen, count: number }
      : { type: 'musterCancel', revision: seen, index: number };
  ask(phone, 'muster', seen, order, ANSWER);
}

export const dialogs: Screens['dialogs'] = {
  muHome: (phone) =>
    orderCard(phone) +
    queueCard(phone) +
    howTo(
      t(
        `Chaque recrue coûte ${spelled(FOOD)} rations. Les groupes se forment à la suite, même hors ligne. Les places et les rations sont réservées dès la commande.`,
        `Each recruit costs ${inEnglish(FOOD)} food. Groups train in order, even offline. Beds and food are reserved when you place the order.`,
      ),
    ),
};

/** A wide button to the queue, for the garrison's screen. */
export function link(phone: Phone): string {
  // Counts waiting recruits; the group in training is not among them.
  const recruits = waiting(phone.m);
  return go('muHome', heading() + (recruits ? ` · +${n(recruits)}` : ''));
}

/**
 * The keys are the action names that the buttons above pass to `choice` and `control`.
 */
export const taps: Screens['taps'] = {
  muAmount: choose,
  muAdd: (phone, id) => submit(phone, 'muAdd', id),
  muCancel: (phone, id) => submit(phone, 'muCancel', id),
};
