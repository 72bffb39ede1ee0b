/** Runs in the browser: plays the world map's frames and takes their times. */
import { citySky } from '../../../shared/drawing/daylight.ts';
import { drawWorld } from '../../../classic/frontier/art/world-map/renderer.ts';
import type { SeatView } from '../../../classic/frontier/engine/snapshots.ts';

/** How the view moves. */
export interface Scene {
  name: string;
  zoom: number;
  /** Sectors a frame. */
  drag?: number;
  /** Share of the zoom a frame. */
  pinch?: number;
  /** The sky's season and campaign second; none for a plain day. */
  season?: number;
  seconds?: number;
}

export interface MapShot {
  board: SeatView;
  scene: Scene;
}

const FRAMES = 120;
/** Every frame counts with its fastest round, so that other programs on the machine do not. */
const ROUNDS = 5;

const pause = (): Promise<void> => new Promise((resolve) => setTimeout(resolve, 20));

/** Milliseconds of script and canvas calls, frame by frame. */
export async function play({ board, scene }: MapShot): Promise<number[]> {
  const canvas = document.querySelector('canvas')!;
  const home = board.tiles[board.me!.home]!;
  const { zoom, drag = 0, pinch = 0, season, seconds = 0 } = scene;
  const sky = season ? citySky(season, seconds) : null;
  const frame = (i: number): number => {
    const camera = {
      cx: home.x + 20 * drag * Math.sin(i / 20),
      cy: home.y + 20 * drag * Math.cos(i / 20),
      zoom: zoom * Math.exp(10 * pinch * Math.sin(i / 10)),
    };
    const start = performance.now();
    drawWorld(canvas, board, { ...camera, sky, time: 1000 + i * 16.7, worldTime: board.time + i / 60 });
    return performance.now() - start;
  };

  // The pictures load on use.
  for (let i = 0; i < 40; i++) {
    frame(0);
    await pause();
  }
  const times = Array.from({ length: FRAMES }, () => Infinity);
  for (let round = 0; round < ROUNDS; round++) {
    for (let i = 0; i < FRAMES; i++) {
      times[i] = Math.min(times[i]!, frame(i));
      if (i % 10 === 0) await pause();
    }
  }
  return times;
}
