import type { Phone, Screens } from '../../phone/kit/phone.ts';

// stand-in: the alliance room

/** The room’s card in the alliance tab; empty without an alliance. */
export const card = (_phone: Phone): string => '';

/** Shares a sector with the alliance; empty without one. */
export const share = (_phone: Phone, _sector: number): string => '';

/** The way to the alliance’s markers on the map; empty without any. */
export const atlasLink = (_phone: Phone, _sector: number): string => '';

export const taps: Screens['taps'] = {};
export const dialogs: Screens['dialogs'] = {};
