import type { MapChoices } from '../choices.ts';

/** The page has one map; what the player has chosen there outlives the markup that each snapshot replaces. */
export const map: {
  choices?: MapChoices;
  /** What another screen wants to be opened when the map comes next; a target of `open.ts`. */
  wanted?: string;
} = {};

/** Closes the open panel, or else takes back the choice of an army; false when neither was there. */
export function back(root: ParentNode): boolean {
  const control =
    root.querySelector<HTMLElement>('.wm-panel:not([hidden]) .vd-back-bar [data-wm-close]') ??
    root.querySelector<HTMLElement>('.wm-destination:not([hidden]) [data-wm-cancel-route]');
  control?.click();
  return !!control;
}
