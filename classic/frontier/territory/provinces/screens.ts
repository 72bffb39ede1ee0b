import type { Phone, Screens } from '../../phone/kit/phone.ts';

// stand-in: provinces

/** A link for a site, or for a sector that the seat may develop; else empty. */
export const link = (_phone: Phone, _sector: number): string => '';

export const taps: Screens['taps'] = {};
export const dialogs: Screens['dialogs'] = {};
