import type { TileKind } from '../../ground/records.ts';
import { clamp } from '../../../../shared/drawing/canvas.ts';

/** Cells of the icon atlas, `world`. */
export const icons: Readonly<Record<TileKind, number>> = {
  base: 0,
  city: 1,
  core: 2,
  fort: 3,
  farm: 4,
  mine: 5,
  relay: 6,
  ruins: 7,
  monster: 8,
};
export const ARMY_ICON = 9;

/** Columns of `districts-map`. */
export const districtIndex: Partial<Record<TileKind, number>> = {
  fort: 0,
  farm: 1,
  mine: 2,
  relay: 3,
  ruins: 4,
  monster: 5,
};

/** How much larger than its sector a site is drawn close up, and how much it grows towards the overview. */
const LANDMARKS: Partial<Record<TileKind, { close: number; far: number }>> = {
  core: { close: 1.38, far: 1.06 },
  city: { close: 1.14, far: 0.88 },
};
const HEADQUARTERS = { close: 1.03, far: 0.53 };

/** The drawn size of a major site at s pixels a sector. */
export function scaleLandmark(s: number, kind: TileKind): number {
  const { close, far } = LANDMARKS[kind] ?? HEADQUARTERS;
  const overview = clamp((74 - s) / 46, 0, 1);
  return Math.max(kind === 'core' ? 25 : 19, s * (close + far * overview));
}
