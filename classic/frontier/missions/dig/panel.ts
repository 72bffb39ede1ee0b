import type { Phone } from '../../phone/kit/phone.ts';

// stand-in: excavation

export const headings = () => ({});

/** A wide link to the feature. */
export const link = (_phone: Phone): string => '';
