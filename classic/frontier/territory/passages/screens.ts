import type { Phone, Screens } from '../../phone/kit/phone.ts';

// stand-in: season passages

export const link = (_phone: Phone): string => '';

/** What a passage does for a march to that sector; empty outside of them. */
export const hint = (_phone: Phone, _sector: number, _short = false): string => '';

export const taps: Screens['taps'] = {};
export const dialogs: Screens['dialogs'] = {};
