import type { Commander, Cost } from '../../engine/records.ts';
import type { Cover, HarvestBatch, Placement } from '../../phone/state.ts';
import type { BuildJob } from '../../progression/construction-crews.ts';
import type { SkyState } from '../sky/clock.ts';
import type { CityFrame } from './grid.ts';

/** One job of any kind; play seconds. */
export interface TownTask {
  start: number;
  end: number;
}

/**
 * A town as it is drawn: the seat's own record, the same with another layout, or what a visitor sees of it. What is
 * missing is not drawn.
 */
export interface Town extends Partial<
  Pick<
    Commander,
    'id' | 'layout' | 'land' | 'buildings' | 'food' | 'metal' | 'cores' | 'troops' | 'residents' | 'squad'
  >
> {
  /** All constructions; a host's record has `job` and `otherJobs` in their place. */
  jobs?: BuildJob[];
  job?: BuildJob | null;
  otherJobs?: BuildJob[];
  /** Construction crews. */
  builders?: number;
  buildCosts?: Record<string, Cost | null>;
  healing?: TownTask | null;
  wounded?: { count: number };
  study?: TownTask | null;
  training?: TownTask | null;
  refining?: TownTask | null;
  forging?: TownTask | null;
  factory?: { queue: TownTask[] };
  drills?: (TownTask & { id: string })[];
  /** Soldiers at home. */
  available?: number;
  plaza?: { levels: Record<string, number> };
  outskirts?: { levels: number[]; job?: (TownTask & { site: number }) | null };
  astrolabe?: { level: number; job?: TownTask | null };
  drone?: { level: number };
  /** Region of the trophy on show, −1 for none. */
  elite?: { display: number };
}

/** What threatens or protects the headquarters. */
export interface TownDefense {
  /** Allied soldiers on guard. */
  guards: number;
  shield: boolean;
  danger: boolean;
  assault: boolean;
}

/** One paint of a town. */
export interface CityPaintOptions extends CityFrame {
  lang?: string;
  /** Animation clock, ms; the page's when absent. */
  time?: number;
  /** Play seconds, for progress. */
  gameTime?: number;
  /** Reduced motion. */
  reduced?: boolean;
  sky?: SkyState | null;
  placement?: Placement | null;
  /** By producer: what it offers, or only the resource. */
  harvest?: Record<string, HarvestBatch | string> | null;
  shortcuts?: boolean;
  /** Where labels may not stand, in CSS pixels of the canvas. */
  occluded?: Cover[];
  defense?: TownDefense;
  /** Without badges, bubbles and shortcuts. */
  clear?: boolean;
  selected?: string | null;
}

/** Draws a town and leaves with the canvas what can be tapped. */
export function drawBase(_canvas: HTMLCanvasElement, _town: Town, _options: CityPaintOptions = {}): void {
  // stand-in: town
}
