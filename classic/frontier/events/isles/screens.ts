import type { Phone, Screens } from '../../phone/kit/phone.ts';

// stand-in: Storm Isles

/** The way to the isles; empty without a record of them. */
export const link = (_phone: Phone): string => '';

export const taps: Screens['taps'] = {};
export const dialogs: Screens['dialogs'] = {};
