/** Runs in the browser: plays the town's frames and takes their times. */
import { citySky } from '../../../shared/drawing/daylight.ts';
import { drawBase, type Town } from '../../../classic/frontier/art/town/renderer.ts';
import { frameTimes } from './frame-times.ts';

export interface TownScene {
  name: string;
  /** CSS pixels a frame, at most. */
  drag?: number;
  /** Share of the zoom a frame, at most. */
  pinch?: number;
  /** The sky's season and campaign second; none for fixed daylight. */
  season?: number;
  seconds?: number;
}

export interface TownShot {
  town: Town;
  scene: TownScene;
}

export function play({ town, scene }: TownShot): Promise<number[]> {
  const canvas = document.querySelector('canvas')!;
  const { drag = 0, pinch = 0, season, seconds = 0 } = scene;
  const sky = season ? citySky(season, seconds) : null;
  return frameTimes((i) => {
    drawBase(canvas, town, {
      zoom: Math.exp(10 * pinch * Math.sin(i / 10)),
      panX: 20 * drag * Math.sin(i / 20),
      panY: 20 * drag * Math.cos(i / 20),
      time: 1000 + i * 16.7,
      gameTime: i / 60,
      top: 100,
      bottom: 100,
      shortcuts: true,
      sky,
    });
  }, 80);
}
