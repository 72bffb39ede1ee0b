/** Everything on the map that moves or counts, painted in each frame as a function of the clock alone. */
import type { Context } from '../../../classic/frontier/art/canvas.ts';
import { type HitBox, type Label, placeLabels } from './labels.ts';
import type { Frame } from './renderer.ts';
import type { Scene } from './scene.ts';

export interface Moment {
  /** The server's time, Unix milliseconds. */
  clock: number;
  calm: boolean;
  light: boolean;
}

export function overlay(c: Context, scene: Scene, frame: Frame, moment: Moment): HitBox[] {
  const hits: HitBox[] = [];
  const labels: Label[] = [];
  placeLabels(c, labels, hits, frame.width, frame.height);
  return hits;
}
