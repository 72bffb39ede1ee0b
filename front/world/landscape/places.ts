/** Where a land's site stands and what it looks like. */
import type { Territory } from '../../snapshot.ts';
import { CAPITAL, type Point } from '../../ground/geometry.ts';
import { type Art, buildings, OTHER_BUILDING, REGIONAL_CAPITALS, WORLD_CAPITAL } from './tables.ts';

export interface SitePlace extends Point {
  t: Territory;
  /** The kind of site: what stands before " · " in its name. */
  name: string;
  art: Art;
  /** The world's capital. */
  royal: boolean;
  regional: boolean;
  /** Either of them, or a fortress. */
  major: boolean;
}

/** A number from 0 to 1 that belongs to n, so that the map looks the same on every device. */
export function noise(n: number): number {
  const v = Math.sin(n * 78.233 + 43.1) * 43_758.545;
  return v - Math.floor(v);
}

export function position(t: Territory): SitePlace {
  const name = t.name.split(' · ', 1)[0]!;
  const royal = t.id === CAPITAL;
  const regional = name === 'Capitale régionale';
  const major = royal || regional || name === 'Forteresse';
  const choice = Object.hasOwn(buildings, name) ? buildings[name]! : [OTHER_BUILDING];
  const art: Art = royal
    ? WORLD_CAPITAL
    : regional
      ? ['capitals', REGIONAL_CAPITALS[t.region % 6]!]
      : choice[t.id % choice.length]!;
  // Large sites stand in the middle, others where the ground invited somebody to build.
  const x = major ? t.x : t.x + (noise(t.id) - 0.5) * 6;
  const y = major ? t.y : t.y + (noise(t.id + 71) - 0.5) * 7;
  return { t, name, art, royal, regional, major, x, y };
}
