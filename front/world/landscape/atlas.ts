/** Pictures that are cut once and stamped many times: whatever moves on the map, and soft light and shadow. */
import { clamp, type Context, offscreen } from '../../../shared/drawing/canvas.ts';
import { type Grid, sheet } from '../../../shared/drawing/sheets.ts';
import { sprite, teamSprite } from '../../../shared/drawing/map-sprites.ts';

const MOST = 320;
/** Stamps are cut in steps of this many pixels, so that sizes that differ a little share one. */
const STEP = 4;
const stamps = new Map<string, HTMLCanvasElement>();

function keep(cache: Map<string, HTMLCanvasElement>, key: string, canvas: HTMLCanvasElement): HTMLCanvasElement {
  if (cache.size >= MOST) cache.delete(cache.keys().next().value!);
  cache.set(key, canvas);
  return canvas;
}

/**
 * Draws a cell round a point. Shrinking a large picture in every frame costs more than all the rest, so it is cut once for
 * about its size. `ratio` is the canvas's pixels a unit, `flip` mirrors, `color` is the owner's on vehicles and castles.
 */
export function stamp(
  c: Context,
  id: Grid,
  cell: number,
  x: number,
  y: number,
  size: number,
  ratio: number,
  flip = false,
  color = '',
): boolean {
  const pixels = Math.ceil((size * ratio) / STEP) * STEP;
  const key = `${id} ${cell} ${pixels} ${flip} ${color}`;
  let cut = stamps.get(key);
  if (!cut) {
    if (!sheet(id)) return false;
    const q = offscreen(pixels, pixels);
    q.imageSmoothingQuality = 'high';
    const half = pixels / 2;
    if (color && (id === 'columns-map' || id === 'capitals')) teamSprite(q, id, cell, color, half, half, pixels, flip);
    else sprite(q, id, cell, half, half, pixels, flip);
    cut = keep(stamps, key, q.canvas);
  }
  c.drawImage(cut, x - size / 2, y - size / 2, size, size);
  return true;
}

const SPOT = 64;
const spots = new Map<string, HTMLCanvasElement>();

function spotOf(color: string): HTMLCanvasElement {
  const known = spots.get(color);
  if (known) return known;
  const q = offscreen(SPOT, SPOT);
  const half = SPOT / 2;
  const fade = q.createRadialGradient(half, half, 0, half, half, half);
  fade.addColorStop(0, '#000');
  fade.addColorStop(0.35, '#000000b0');
  fade.addColorStop(0.7, '#00000038');
  fade.addColorStop(1, '#0000');
  q.fillStyle = fade;
  q.fillRect(0, 0, SPOT, SPOT);
  q.globalCompositeOperation = 'source-in';
  q.fillStyle = color;
  q.fillRect(0, 0, SPOT, SPOT);
  return keep(spots, color, q.canvas);
}

/** A soft round spot, stretched to an ellipse: shadow, dust, haze. */
export function spot(c: Context, x: number, y: number, rx: number, ry: number, color: string, alpha = 1): void {
  const before = c.globalAlpha;
  c.globalAlpha = before * clamp(alpha, 0, 1);
  c.drawImage(spotOf(color), x - rx, y - ry, 2 * rx, 2 * ry);
  c.globalAlpha = before;
}

/** A spot that shines. */
export function glow(c: Context, x: number, y: number, r: number, color: string, alpha = 1, flat = 1): void {
  const before = c.globalCompositeOperation;
  c.globalCompositeOperation = 'lighter';
  spot(c, x, y, r, r * flat, color, alpha);
  c.globalCompositeOperation = before;
}
