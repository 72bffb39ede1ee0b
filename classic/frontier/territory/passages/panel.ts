import type { Phone } from '../../phone/kit/phone.ts';

// stand-in: season passages

export const headings = (_phone: Phone): Record<string, string> => ({});

export const screens = () => import('./screens.ts');
