import type { Phone, Screens } from '../../phone/kit/phone.ts';

// stand-in: joint offensives

/** A link on the map while an offensive runs. */
export const link = (_phone: Phone): string => '';

/** The present offensive, or its result for a while. */
export const card = (_phone: Phone): string => '';

/** Recent offensives in two legs. */
export const history = (_phone: Phone): string => '';

export const taps: Screens['taps'] = {};
