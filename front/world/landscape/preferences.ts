/** Plain ground instead of painted scenes; read in each frame, since it may change while the map is open. */
export const lightArt = (): boolean => document.documentElement.classList.contains('light-art');
