import type { Phone } from '../../phone/kit/phone.ts';

// stand-in: the alliance council

export const headings = (_phone: Phone): Record<string, string> => ({});

/** Matters of the council that wait for the commander, 0 to 2. */
export const pending = (_phone: Phone): number => 0;

export const screens = () => import('./screens.ts');
