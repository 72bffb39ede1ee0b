import type { Command, Commander, World } from '../../engine/records.ts';
import type { EngineServices } from '../../engine/services.ts';
import type { LinkId } from './tables.ts';

/** A plot's centre on the town grid, 2 to 26 on both axes. */
export interface Centre {
  x: number;
  y: number;
}

/** Where each building and landmark stands, by id. */
export type TownLayout = Record<string, Centre>;

export interface UrbanRecord {
  /** Counts the applied orders, so that a tap on an older view is refused. */
  revision: number;
  /** Neighbourhood links paid for. */
  funded: LinkId[];
  plans: (TownLayout | null)[];
  /** The layout before the last load. */
  undo: TownLayout | null;
}

export interface LayoutPreview {
  layout: TownLayout;
  /** Ids whose centre changes. */
  moved: string[];
  /** Those of them that the saved layout did not hold. */
  shifted: string[];
}

/** What the links read of a commander or of a seat's own record. */
export type Planner = Pick<Commander, 'buildings' | 'layout'> & Partial<Pick<Commander, 'urban'>>;

// stand-in: town layouts
export function partner(_id: string): LinkId | undefined {
  return undefined;
}

// stand-in: town layouts
export function other(_id: string): string | undefined {
  return undefined;
}

// stand-in: town layouts
export function near(_a: Centre | undefined, _b: Centre | undefined): boolean {
  return false;
}

// stand-in: town layouts
export function ready(_p: Pick<Commander, 'buildings' | 'layout'>, _link: LinkId, _layout?: TownLayout): boolean {
  return false;
}

// stand-in: town layouts
export function value(_p: Pick<Commander, 'buildings'>, _link: LinkId): number {
  return 0;
}

// stand-in: town layouts
export function bonus(_p: Planner, _link: LinkId): number {
  return 0;
}

// stand-in: town layouts
export function rate(_p: Planner, _link: LinkId): number {
  return 1;
}

export function fresh(): UrbanRecord {
  return { revision: 0, funded: [], plans: [null, null, null], undo: null };
}

// stand-in: town layouts
export function nearest(_layout: TownLayout, _id: string, _from: Centre, _mate?: Centre): Centre | null {
  return null;
}

// stand-in: town layouts
export function preview(_p: Pick<Commander, 'layout'>, _saved: TownLayout | null | undefined): LayoutPreview | null {
  return null;
}

// stand-in: town layouts
export function stamp(_p: Pick<Commander, 'layout'>): number {
  return 0;
}

// stand-in: town layouts
export function order(_w: World, _p: Commander, _command: Command, _services: Pick<EngineServices, 'pay'>): boolean {
  return false;
}

// stand-in: town layouts
export function validate(_w: World, _known: (id: string) => boolean): void {}
