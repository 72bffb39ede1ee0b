import type { Phone } from '../../phone/kit/phone.ts';

// stand-in: city offensives

export const headings = (_phone: Phone): Record<string, string> => ({});

/** Takes every snapshot. */
export function receive(_phone: Phone): void {}

export const screens = () => import('./screens.ts');
