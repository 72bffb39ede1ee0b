/** What the device's owner asked for; read in each frame, since it may change while the map is open. */
const reducedMotion = matchMedia('(prefers-reduced-motion: reduce)');
const chosen = (name: string): boolean => document.documentElement.classList.contains(name);

/** Plain ground instead of painted scenes. */
export const lightArt = (): boolean => chosen('light-art');
export const calmMotion = (): boolean => chosen('calm') || reducedMotion.matches;
