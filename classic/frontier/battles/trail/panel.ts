import type { Phone } from '../../phone/kit/phone.ts';
import type { LaneReport } from '../lane/report.ts';

// stand-in: breakthrough

export const headings = () => ({});

/** What follows a leg, for the result dialog. */
export const after = (_phone: Phone, _report: LaneReport): string => '';
