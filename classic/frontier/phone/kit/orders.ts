/** Controls that send an order, and what keeps players from sending one by mistake or twice. */
import type { Order, Orders } from '../../engine/commands.ts';
import { button, type ButtonOptions } from './markup.ts';
import type { Phone, Tap } from './phone.ts';

/** Milliseconds for which a message shows. */
export const MESSAGE_TIME = 4500;

/** The link is down, or play is paused: no order can leave. */
export const unavailable = ({ v }: Pick<Phone, 'v'>): boolean => Boolean(v.offline || v.paused);

/** A button that sends an order: the saffron one, unless told otherwise. */
export const control = (phone: Phone, action: string, label: string, options: ButtonOptions = {}): string =>
  button(action, label, { look: 'vr-go vr-wide', ...options, disabled: options.disabled || unavailable(phone) });

/** Shows a text for a moment. */
export function note(phone: Phone, text: string): void {
  phone.message = text;
  phone.until = performance.now() + MESSAGE_TIME;
}

// Tap twice to confirm.

/** The next tap may confirm this. Any tap on something else forgets it. */
export function arm(phone: Phone, key: string): void {
  phone.armed = key;
}

/** The key is waiting for its second tap, or has just got it: its control says so. */
export const armed = (phone: Phone, key: string): boolean => phone.armed === key;

/** True at the second tap in a row with this key; the first one arms it. */
export function confirmed(phone: Phone, key: string): boolean {
  if (armed(phone, key)) return true;
  arm(phone, key);
  return false;
}

/** Sends an order at the second tap in a row on its control. */
export function sendConfirmed(phone: Phone, key: string, order: Order): void {
  if (confirmed(phone, key)) phone.send(order);
}

// Wait for the host's answer.

/**
 * Sends an order that must not leave twice. Until the feature's record shows another revision, or for `patience`
 * milliseconds at most, it is `unanswered`.
 */
export function ask(phone: Phone, feature: string, revision: number, order: Order, patience: number): void {
  phone.asked[feature] = { revision, until: performance.now() + patience };
  phone.send(order);
}

export function unanswered(phone: Phone, feature: string, revision: number): boolean {
  const asked = phone.asked[feature];
  return asked?.revision === revision && performance.now() < asked.until;
}

// Taps that send an order as it stands, while the link is up.

/** The orders that have these fields, and no others. */
type Having<Fields extends string> = {
  [Type in keyof Orders]: [Exclude<keyof Orders[Type], 'type'>, Fields] extends [
    Fields,
    Exclude<keyof Orders[Type], 'type'>,
  ]
    ? Type
    : never;
}[keyof Orders];

export const sends =
  (type: Having<never>): Tap =>
  (phone) => {
    if (!unavailable(phone)) phone.send({ type } as Order);
  };

/** The order's one field is the button's id. */
export const sendsId =
  (type: Having<'id'>): Tap =>
  (phone, id) => {
    if (!unavailable(phone)) phone.send({ type, id } as Order);
  };
