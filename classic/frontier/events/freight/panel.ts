import type { PublicMarch } from '../../engine/snapshots.ts';
import type { Phone } from '../../phone/kit/phone.ts';

// stand-in: freight

export const headings = () => ({});

/** A wide link to the feature. */
export const link = (_phone: Phone): string => '';

/** A duel or an interception needs the player. */
export const urgent = (_phone: Phone): boolean => false;

/** A chip for the head of the screen, or nothing. */
export const alert = (_phone: Phone): string => '';

export const mapLink = (_phone: Phone, _sector: number): string => '';

/** Opens the dialog on a truck. */
export function select(_phone: Phone, _truck: string): void {}

/** The button that stands in for calling a truck back. */
export const order = (_phone: Phone, _march: PublicMarch): string => '';
