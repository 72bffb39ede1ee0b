import type { Phone, Screens } from '../../phone/kit/phone.ts';

// stand-in: the alliance council

/** The way to the council; empty without one. */
export const link = (_phone: Phone): string => '';

/** A link for the sectors that the council’s front is about, else empty. */
export const sector = (_phone: Phone, _sector: number): string => '';

export const taps: Screens['taps'] = {};
export const dialogs: Screens['dialogs'] = {};
