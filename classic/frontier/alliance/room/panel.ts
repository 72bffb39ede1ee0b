import type { Phone } from '../../phone/kit/phone.ts';

// stand-in: the alliance room

export const headings = (_phone: Phone): Record<string, string> => ({});

/** Unread messages. */
export const unread = (_phone: Phone): number => 0;

/** Takes every snapshot. */
export function receive(_phone: Phone): void {}

export const screens = () => import('./screens.ts');
