import type { Phone, Screens } from '../../phone/kit/phone.ts';

// stand-in: territory hub

export const home = (_phone: Phone): string => '';
export const season = (_phone: Phone): string => '';
export const sector = (_phone: Phone, _sector: number): string => '';

export const taps: Screens['taps'] = {};
export const dialogs: Screens['dialogs'] = {};
