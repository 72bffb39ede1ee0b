/** More pixels for a CSS pixel are not seen, but paid for. */
const MOST = 2;

/** Pixels for each CSS pixel of a moving picture. */
export const density = (): number => Math.min(MOST, globalThis.devicePixelRatio || 1);
