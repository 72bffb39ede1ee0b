import type { Phone } from '../../phone/kit/phone.ts';

// stand-in: headquarters defence

export const headings = () => ({});

/** A wide link to the feature. */
export const link = (_phone: Phone): string => '';

/** Who would defend after the army has left; may be empty. */
export const forecast = (_phone: Phone, _army: number): string => '';
