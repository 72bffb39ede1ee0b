import { siteName } from '../../phone/development/display.ts';

/** The size of the next treatment; null for the largest that can be paid. */
export const fresh = () => ({ patients: null as number | null });

export const headings = () => ({ pgClinic: siteName('hospital') });

export const screens = () => import('./screens.ts');
