import type { Operation, Phone, Screens } from '../../phone/kit/phone.ts';

// stand-in: city offensives

/** The way to the list of all offensives. */
export const link = (_phone: Phone): string => '';

/** A link to the seat’s offensive that ends soonest, else empty. */
export const alert = (_phone: Phone): string => '';

/** A link to the offensive that a march belongs to, else empty. */
export const order = (_phone: Phone, _order: Operation): string => '';

/** A link for a city or the capital, else empty. */
export const sector = (_phone: Phone, _sector: number): string => '';

export const taps: Screens['taps'] = {};
export const dialogs: Screens['dialogs'] = {};
