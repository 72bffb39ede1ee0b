import type { Phone } from '../../phone/kit/phone.ts';

// stand-in: champions' order

export const headings = () => ({});

/** A wide link to the feature. */
export const link = (_phone: Phone): string => '';

/** A button with the hero's rank. */
export const shortcut = (_phone: Phone, _hero: string): string => '';
