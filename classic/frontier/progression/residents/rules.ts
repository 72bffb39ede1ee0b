import type { Command, Commander } from '../../engine/records.ts';

export interface Resident {
  /** Building id of the post; null while unassigned. */
  site: string | null;
  /** Seconds spent at a post, 0 to 86400. */
  xp: number;
  /** Seconds since the last change of post, 0 to 45; 0 while unassigned. */
  shift: number;
}

/** Rescued residents by person id, in the order of rescue. */
export type Residents = Record<string, Resident>;

/** What the bonus lookups read of a commander or of a seat's own record. */
export type Town = Partial<Pick<Commander, 'residents'>>;

type Counter = 'healed' | 'gathered' | 'signals' | 'contracts' | 'works';

interface Deeds {
  life?: Partial<Record<Counter, number>>;
  chapter?: number;
}

/** The lasting records that rescues ask for; the host's commander and the seat's own record name two of them apart. */
export type Achiever = Pick<Commander, 'buildings' | 'research'> & {
  front?: { stars: unknown[] };
  journal?: Deeds;
  operationsBook?: Deeds;
  defenseRecord?: { best: number[] };
  breach?: { record?: { best: number[] } | null } | null;
};

// stand-in: residents
export function achievements(_p: Achiever): Record<string, number> {
  return {};
}

// stand-in: residents
export function rank(_resident: Pick<Resident, 'xp'> | undefined): number {
  return 1;
}

// stand-in: residents
export function suited(_id: string, _site: string): boolean {
  return false;
}

// stand-in: residents
export function potential(_p: Town, _id: string, _site: string): number {
  return 0;
}

// stand-in: residents
export function settling(_resident: Pick<Resident, 'shift'> | undefined): number {
  return 0;
}

// stand-in: residents
export function worker(_p: Town, _site: string): string | undefined {
  return undefined;
}

// stand-in: residents
export function rate(_p: Town, _site: string): number {
  return 0;
}

// stand-in: residents
export function factor(_p: Town, _site: string): number {
  return 1;
}

// stand-in: residents
export function nextShift(_p: Town): number {
  return Infinity;
}

// stand-in: residents
export function work(_p: Town, _seconds: number): void {}

// stand-in: residents
export function residentOrder(_p: Commander, _command: Command): boolean {
  return false;
}

// stand-in: residents
export function validateResidents(p: Commander): void {
  p.residents ??= {};
}
