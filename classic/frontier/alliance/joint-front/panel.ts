import type { Phone } from '../../phone/kit/phone.ts';
import type { JointPrivateView } from './rules.ts';
import { RECENT } from './tables.ts';

export type Invitation = NonNullable<JointPrivateView['current']>;
export type Result = JointPrivateView['past'][number];

interface Choice {
  /** The result whose details are open; empty when none. */
  result: string;
  /** Older results show too. */
  older: boolean;
}

export const fresh = (): Choice => ({ result: '', older: false });

/** The invitation that the seat has now. */
export const current = ({ m }: Phone): Invitation | null => m.tarrowen.joint?.current ?? null;

/** A partner may still join. */
export const isOpen = ({ v }: Phone, { wing, end }: Invitation): boolean => !wing && end > v.time;

/** 1 while an invitation waits for the commander. */
export function pending(phone: Phone): number {
  const invitation = current(phone);
  return Number(!!invitation && isOpen(phone, invitation));
}

/** Pairs that came about, the newest first. */
export const results = ({ m }: Phone): Result[] => (m.tarrowen.joint?.past ?? []).filter(({ wing }) => wing);

/** The last result that is still news to the seat. */
export const lastResult = (phone: Phone): Result | undefined =>
  results(phone).find(({ muted, updated, at }) => !muted && phone.v.time - (updated ?? at) < RECENT);

export const screens = () => import('./screens.ts');
