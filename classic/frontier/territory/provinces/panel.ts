import type { Phone } from '../../phone/kit/phone.ts';

// stand-in: provinces

export const headings = () => ({});

/** A link for a site, or for a sector that the seat may develop; else empty. */
export const link = (_phone: Phone, _sector: number): string => '';
