/** The strategic world: 500 sectors in a square of 500 × 500 units, 25 columns by 20 rows, four city places in each. */

import { spelled } from '../../shared/typography.ts';
import type { CityTuple } from '../snapshot.ts';

export interface Point {
  x: number;
  y: number;
}

export interface CityPlace extends Point {
  id: number;
  name: string;
  /** 0 without one. */
  alliance: number;
  /** Headquarters level; 0 until the city is founded. */
  hq: number;
  sector: number;
}

export const COLUMNS = 25;
export const SECTORS = 500;
export const SECTOR_WIDTH = 20;
export const SECTOR_HEIGHT = 25;
export const CAPITAL = 263;
export const PLACES_A_SECTOR = 4;
export const SECTOR_FULL = `Les ${spelled(PLACES_A_SECTOR)} emplacements sont occupés.`;
/** Places for cities in a world; a slot number beyond them starts again from the first. */
export const PLACES = SECTORS * PLACES_A_SECTOR;
/** A city that has moved stays for so many hours. */
export const SETTLED_HOURS = 24;

/** The middle of a sector; rows count from a whole number, so the middle stands half a unit high. */
export function center(id: number): Point {
  return {
    x: ((id - 1) % COLUMNS) * SECTOR_WIDTH + 10,
    y: Math.floor((id - 1) / COLUMNS) * SECTOR_HEIGHT + 12,
  };
}

/** The sector under a point; points beyond the edge belong to the sector beside it. */
export function sector(x: number, y: number): number {
  const inside = (n: number): number => Math.min(499, Math.max(0, n));
  return 1 + Math.floor(inside(x) / SECTOR_WIDTH) + COLUMNS * Math.floor(inside(y) / SECTOR_HEIGHT);
}

/** Where a city stands. The factor has no common divisor with the places, so following slots lie far apart. */
export function city([id, name, alliance, slot, hq]: CityTuple): CityPlace {
  const n = (slot * 337 + 249) % PLACES;
  const corner = Math.floor(n / SECTORS);
  const place = n % SECTORS;
  return {
    id,
    name,
    alliance,
    hq: hq ?? 0,
    sector: place + 1,
    x: (place % COLUMNS) * SECTOR_WIDTH + (corner % 2 ? 15 : 5),
    y: Math.floor(place / COLUMNS) * SECTOR_HEIGHT + (corner < 2 ? 6 : 19),
  };
}

/** Gold that a harvest in a sector brings, 1 to 5. */
export const harvestGold = (sector: number): number => 1 + ((sector - 1) % 5);
