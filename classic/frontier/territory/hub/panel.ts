import type { Phone } from '../../phone/kit/phone.ts';

// stand-in: territory hub

export const headings = (_phone: Phone): Record<string, string> => ({});

/** Takes every snapshot. */
export function receive(_phone: Phone): void {}

/** Opens the review of the season that has ended. */
export function rollover(_phone: Phone): void {}

/** The way to that review, for a while after the season's end. */
export const endCard = (_phone: Phone): string => '';

export const screens = () => import('./screens.ts');
