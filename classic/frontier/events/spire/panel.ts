import type { Phone } from '../../phone/kit/phone.ts';

// stand-in: lineage towers

export const headings = () => ({});

/** A button with the hero's heirloom. */
export const shortcut = (_phone: Phone, _hero: string): string => '';

/** Floors cleared, " / 100". */
export const progress = (_phone: Phone): string => '';
