/** Runs in the browser: two seconds of the breach and of the Storm Isles, from snapshots as a host sends them. */
import type { Breach } from '../../../classic/frontier/events/breach/records.ts';
import { drawBreach } from '../../../classic/frontier/events/breach/renderer.ts';
import { drawStorm } from '../../../classic/frontier/events/isles/renderer.ts';
import type { StormPublic } from '../../../classic/frontier/events/isles/view.ts';
import { frameTimes } from './frame-times.ts';

export interface Shots {
  /** Seconds between two snapshots. */
  every: number;
  breach: Breach[];
  isles: StormPublic[];
}

/** Frames a second. */
const RATE = 60;
const frames = ({ every, breach }: Shots): number => Math.floor(breach.length * every * RATE);

export function breach(canvas: HTMLCanvasElement, shots: Shots): Promise<number[]> {
  canvas.style.height = '557px';
  let clock = 0;
  return frameTimes((i) => {
    clock += 1000 / RATE;
    const snapshot = shots.breach[Math.floor(i / RATE / shots.every)]!;
    drawBreach(canvas, snapshot, { me: 'seat0', lang: 'fr', time: clock });
  }, frames(shots));
}

export function isles(canvas: HTMLCanvasElement, shots: Shots): Promise<number[]> {
  canvas.style.height = '404px';
  return frameTimes((i) => {
    const k = Math.floor(i / RATE / shots.every);
    const r = shots.isles[k]!;
    const time = r.t + ((i / RATE) % 1);
    drawStorm(canvas, r, { lang: 'fr', time, seat: 0, k: 0, selected: 3, goal: 5, ping: 4 });
  }, frames(shots));
}
