import type { SeatPrivate } from '../../engine/snapshots.ts';
import type { CityCamera, Cover, HarvestBatch, Placement } from '../../phone/state.ts';
import type { SkyState } from '../sky/clock.ts';

/** One paint of a town. */
export interface CityPaintOptions extends Partial<CityCamera> {
  lang?: string;
  /** CSS pixels that bars cover above and below; 0 and 60 when absent. */
  top?: number;
  bottom?: number;
  /** Animation clock, ms. */
  time?: number;
  /** Play seconds, for progress. */
  gameTime?: number;
  /** Reduced motion. */
  reduced?: boolean;
  sky?: SkyState | null;
  placement?: Placement | null;
  harvest?: Record<string, HarvestBatch> | null;
  shortcuts?: boolean;
  /** Where labels may not stand. */
  occluded?: Cover[];
  defense?: { guards: number; shield: boolean; danger: boolean; assault: boolean };
  /** Without badges, bubbles and shortcuts. */
  clear?: boolean;
  selected?: string | null;
}

/** Draws a town: the seat's own, a plan or a visited one. */
export function drawBase(_canvas: HTMLCanvasElement, _town: Partial<SeatPrivate>, _options: CityPaintOptions): void {
  // stand-in: town
}
