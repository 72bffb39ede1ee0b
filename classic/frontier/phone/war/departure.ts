/** Armies that were sent out: the host refuses without a word when somebody else was faster, so the page looks for them. */
import { operation } from '../kit/armies.ts';
import { coords, independent, isMarch } from '../kit/board.ts';
import { note } from '../kit/orders.ts';
import type { Operation, Phone } from '../kit/phone.ts';
import { t } from '../kit/text.ts';

export interface Departure {
  army: number;
  /** The sector that only one side can take; null where others do not stand in the way. */
  tile: number | null;
  /** The truck that only one army can intercept. */
  truck?: string | undefined;
  /** Play seconds of the last snapshot before the order left. */
  at: number;
}

/** Play seconds in which an army that was sent shows on the way. */
const PATIENCE = 2;

export function sentOut(phone: Phone, army: number, tile: number | null, truck?: string): void {
  const { war } = phone.chosen;
  war.sent = [...war.sent.filter((other) => other.army !== army), { army, tile, truck, at: phone.v.time }];
}

function takes(order: Operation, { tile, truck }: Departure): boolean {
  if (truck) return isMarch(order) && order.kind === 'intercept' && order.truck === truck;
  if (order.tile !== tile) return false;
  return isMarch(order) ? order.kind !== 'return' && !independent(order) : !order.expedition && !order.titan;
}

function whyNot(phone: Phone, departure: Departure): string {
  const { army, tile } = departure;
  const { v, m } = phone;
  const others = [...v.marches, ...v.battles].filter(({ id }) => id !== m.id);
  if (tile !== null && others.some((order) => takes(order, departure)))
    return t(`${coords(phone, tile)} · d’autres ont été plus rapides`, `${coords(phone, tile)} · others were faster`);
  return t(`L’armée ${army + 1} n’a pas pu partir`, `Army ${army + 1} could not leave`);
}

/** With every snapshot: tells of armies that did not leave, and lets go of those that did. */
export function findDepartures(phone: Phone): void {
  const { war } = phone.chosen;
  if (!war.sent.length || phone.v.offline) return;
  war.sent = war.sent.filter((departure) => {
    if (operation(phone, departure.army)) return false;
    if (phone.v.time - departure.at < PATIENCE) return true;
    note(phone, whyNot(phone, departure));
    if (phone.watching === departure.army) phone.watching = null;
    return false;
  });
}
