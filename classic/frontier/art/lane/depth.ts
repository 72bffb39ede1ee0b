/** How the road goes into the distance. Everything that is drawn on it passes here, and most of it unchanged. */
import { clamp } from '../../../../shared/drawing/canvas.ts';
import type { LaneFrame } from './frame.ts';
import { HORIZON, NEAR_FROM, PACE, STRIP } from './tables.ts';

/** The land's breadth at the horizon and at the lower edge; 1 is that of the surface. */
export const FAR = 0.74;
const NEAR = 1.08;

/** Where objects appear, how small they are there, and how far below the horizon. */
const BORN = 0.02;
const SMALLEST = 0.56;
const CREST = 0.012;

/** A picture of the land and its mirrored copy: then it repeats itself. In heights of the surface. */
export const CYCLE = 2 * STRIP;

type Field = Pick<LaneFrame, 'w' | 'h'>;

/** How broad the land is shown at this height, CSS pixels from the top. */
export const breadth = ({ h }: Field, y: number): number => FAR + ((NEAR - FAR) * (y / h - HORIZON)) / (1 - HORIZON);

/** How far the land has come, CSS pixels. */
export const travelled = ({ t, h, motion }: LaneFrame): number => (motion ? ((PACE * t) % 2) * STRIP * h : 0);

/** 0 at the end of the road, 1 where nothing is far any more. */
const nearness = (y: number): number => clamp((y - BORN) / (NEAR_FROM - BORN), 0, 1);
/** How large something is shown there. */
export const sizeAt = (y: number): number => SMALLEST + (1 - SMALLEST) * nearness(y);

/** Where a point of the road is shown, CSS pixels. */
export const shownX = ({ w }: Field, x: number, y: number): number => w * (0.5 + (x - 0.5) * sizeAt(y));
export const shownY = ({ h }: Field, y: number): number =>
  y >= NEAR_FROM ? y * h : h * (HORIZON + CREST + (NEAR_FROM - HORIZON - CREST) * nearness(y) ** 1.25);

/** Whatever is drawn until the context is restored stands at this distance, `y` being its share of the road. */
export function recede(f: LaneFrame, y: number): void {
  const { c, w, h } = f;
  c.save();
  if (y >= NEAR_FROM) return;
  const k = sizeAt(y);
  c.translate(w / 2, shownY(f, y));
  c.scale(k, k);
  c.translate(-w / 2, -y * h);
}
