/** How large things are at z pixels a map unit; taps and drawing ask the same functions. */
import { clamp } from '../../../shared/drawing/canvas.ts';
import type { SitePlace } from './places.ts';
import type { Scene } from './scene.ts';

/** Below the first, only what matters from afar has a picture; below the second, cities are dots. */
export const SITES_FROM = 2.5;
export const CITIES_FROM = 3;

/** Lands that share their ground with cities have smaller sites. */
export function siteSize({ towns }: Pick<Scene, 'towns'>, { t, royal, regional, major }: SitePlace, z: number): number {
  const busy = towns[t.id]!.length > 0;
  if (royal) return clamp(z * (busy ? 15 : 21), 48, 320);
  if (regional) return clamp(z * (busy ? 8 : 13), 19, 190);
  if (busy) return z * 5.4;
  return z * (major ? 10.5 : 7.6 + 1.6 * ((t.id * 0.618) % 1));
}

/** Friends' cities are larger; those of strangers only come up close. */
export const citySize = (z: number, friend: boolean): number =>
  friend ? clamp(9.4 * z, 32, 190) : clamp(Math.min(7, 1.6 + 0.74 * z) * z, 11, 140);
