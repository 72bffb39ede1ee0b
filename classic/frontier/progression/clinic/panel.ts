import { buildingName } from '../../phone/kit/building.ts';

/** The size of the next treatment; null for the largest that can be paid. */
export const fresh = () => ({ patients: null as number | null });

export const headings = () => ({ pgClinic: buildingName('hospital') });

export const screens = () => import('./screens.ts');
