import type { MapCamera } from './rules.ts';

/** The page has one map; its camera outlives the markup that each snapshot replaces. */
export const map: { camera?: MapCamera } = {};
