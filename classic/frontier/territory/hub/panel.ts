import type { Operation, Phone } from '../../phone/kit/phone.ts';

// stand-in: territory hub

export const headings = () => ({});

/** What the player types into the alliance room. */
export const fresh = () => ({ draft: '' });

/** Takes every snapshot. */
export function receive(_phone: Phone): void {}

/** Opens the review of the season that has ended. */
export function rollover(_phone: Phone): void {}

/** The way to that review, for a while after the season's end. */
export const endCard = (_phone: Phone): string => '';

/** Unread messages of the alliance room. */
export const unread = (_phone: Phone): number => 0;

/** The hub's card for a sector, or nothing. */
export const sector = (_phone: Phone, _sector: number): string => '';

/** Shares a sector with the alliance. */
export const share = (_phone: Phone, _sector: number): string => '';

export const room = (_phone: Phone): string => '';
export const alliance = (_phone: Phone): string => '';
export const season = (_phone: Phone): string => '';
export const paths = (_phone: Phone): string => '';

/** The season's passage at a sector, or nothing. */
export const pathHint = (_phone: Phone, _sector: number): string => '';

export const cityAlert = (_phone: Phone): string => '';

/** A link to the city war of a march, or nothing. */
export const cityOrder = (_phone: Phone, _order: Operation): string => '';

export const atlasLink = (_phone: Phone, _sector: number): string => '';

/** The seat's convoy is on the road. */
export const convoy = (_phone: Phone): boolean => false;

export const jointPending = (_phone: Phone): number => 0;
export const jointLink = (_phone: Phone): string => '';
export const stormLink = (_phone: Phone): string => '';
export const commandPending = (_phone: Phone): number => 0;
export const commandLink = (_phone: Phone): string => '';

/** The hub's part of the command dialog. */
export const home = (_phone: Phone): string => '';
