/** The hunting field itself: 360 × 460 units, where everybody stands in them, and the ring that runs over it. */
import {
  type Context,
  cover,
  lay,
  layer,
  mood,
  shafts,
  still as kept,
} from '../../../../shared/drawing/stage/canvas.ts';
import { picture } from '../../../../shared/drawing/stage/pictures.ts';

export const FIELD = 'hunt-field';
export const FROST = '/frost-pass.webp';
export const W = 360;
export const H = 460;

/** Where a place of the rules is drawn. */
export const X = (x: number): number => 60 + x;

export const place = (frost: boolean): HTMLCanvasElement =>
  layer(picture(frost ? FROST : FIELD) ? `field ${frost}` : 'bare field', W, H, (b) => {
    cover(b, frost ? FROST : FIELD, W, H, frost ? '#b9d4ee' : '#a9b566');
    mood(b, W, H, frost ? { from: '#e8f6ff', frame: '#10284e' } : { from: '#fff0a8', dark: 0.6, frame: '#12204a' });
    shafts(b, W, H, frost ? '#e8f6ff' : '#fff2c0', 0.18);
  });

export function snow(c: Context, t: number): void {
  c.fillStyle = '#ffffffd8';
  c.beginPath();
  for (let i = 0; i < 38; i++) {
    const size = 1 + (i % 2);
    c.rect((71 * i + 0.4 * t) % W, (113 * i + 0.6 * (1 + (i % 3)) * t) % H, size, size);
  }
  c.fill();
}

/** A widening ring, one drawing for all sizes. */
export function wave(c: Context, x: number, y: number, r: number, color: string): void {
  const drawn = kept(`wave ${color}`, 170, 170, (q) => {
    q.beginPath();
    q.arc(0, 0, 76, 0, 7);
    q.lineWidth = 10;
    q.strokeStyle = `${color}60`;
    q.stroke();
    q.lineWidth = 4;
    q.strokeStyle = color;
    q.stroke();
  });
  lay(c, drawn, x, y, r / 76);
}
