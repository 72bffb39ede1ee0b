/** The films of past sieges. */

/** Called after each render of the siege reports, once the open reports are open again. */
export function bindBattles(root: HTMLElement): void {}
