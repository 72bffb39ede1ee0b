import type { Commander, World } from '../records.ts';
import type { EngineServices } from '../services.ts';

/** Recruits and pending invitations together, per alliance. */
export const limit = 3;

/** An alliance's offer to a settler. It reserves nothing. */
export interface AIInvitation {
  /** The settler. */
  id: string;
  /** The alliance. */
  side: string;
  /** Play times: the answer, and the latest answer of a busy settler. */
  due: number;
  end: number;
  serial: number;
}

export type EnlistLock = '' | 'war' | 'treaty' | 'busy';

/** The seat's recruitment view. */
export interface EnlistView {
  /** The seat leads its alliance. */
  chief: boolean;
  /** The alliance was founded by players. */
  custom: boolean;
  offers: AIInvitation[];
  limit: number;
  list: { id: string; serial: number; delay: number; lock: EnlistLock }[];
}

export interface EnlistCommand {
  type: 'inviteAI' | 'cancelAI' | 'releaseAI';
  id: string;
  side: string;
  serial: number;
}

export function order(w: World, p: Commander, command: EnlistCommand, services: EngineServices): boolean {
  return false; // stand-in: recruitment
}

/** Settlers answer the invitations that are due. */
export function tick(w: World, services: EngineServices): void {
  // stand-in: recruitment
}

export function view(w: World, p: Commander): EnlistView {
  return { chief: false, custom: false, offers: [], limit, list: [] }; // stand-in: recruitment
}

/** False while the last human of an alliance would leave busy recruits behind. */
export function mayDisband(w: World, p: Commander): boolean {
  return true; // stand-in: recruitment
}

/** Ends the invitations and releases the recruits of an alliance that dissolves. */
export function disband(w: World, side: string, services: EngineServices): void {
  // stand-in: recruitment
}

/** Load check. Throws "Invalid AI recruitment". */
export function validate(w: World): void {
  // stand-in: recruitment
}
