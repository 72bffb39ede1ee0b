import type { JointPrivateView } from './rules.ts';
import type { Phone } from '../../phone/kit/phone.ts';

// stand-in: joint offensives

/** The invitation that the seat has now. */
export const current = (_phone: Phone): JointPrivateView['current'] => null;

/** 1 while an invitation waits for the commander. */
export const pending = (_phone: Phone): number => 0;

export const screens = () => import('./screens.ts');
