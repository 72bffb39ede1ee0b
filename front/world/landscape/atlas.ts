/** Pictures that are cut once and stamped many times: whatever moves on the map, and soft light and shadow. */
import { clamp, type Context, offscreen } from '../../../shared/drawing/canvas.ts';
import { type Grid, sheet } from '../../../shared/drawing/sheets.ts';
import { mapSprite, teamSprite } from '../../../shared/drawing/map-sprites.ts';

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
export function cutout(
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
    else mapSprite(q, id, cell, half, half, pixels, flip);
    cut = keep(stamps, key, q.canvas);
  }
  c.drawImage(cut, x - size / 2, y - size / 2, size, size);
  return true;
}

/** Beads in a picture of them. */
const BEADS = 32;

/**
 * Beads from one point to another, `gap` apart, the first one `ahead` of the start. `rims` are their circles, the lowest and
 * widest first. A dotted line across the screen would cost several times as much.
 */
export function beads(
  c: Context,
  [x0, y0]: readonly [number, number],
  [x1, y1]: readonly [number, number],
  gap: number,
  ahead: number,
  ratio: number,
  rims: readonly (readonly [r: number, color: string])[],
): void {
  const high = 2 * rims[0]![0] + 2;
  const key = `${gap.toFixed(1)} ${ratio} ${rims.join(' ')}`;
  let row = stamps.get(key);
  if (!row) {
    const q = offscreen(Math.ceil(BEADS * gap * ratio), Math.ceil(high * ratio));
    q.scale(ratio, ratio);
    for (const [r, color] of rims)
      for (let i = 0; i < BEADS; i++) {
        q.fillStyle = color;
        q.beginPath();
        q.arc((i + 0.5) * gap, high / 2, r, 0, 7);
        q.fill();
      }
    row = keep(stamps, key, q.canvas);
  }
  const count = Math.floor((Math.hypot(x1 - x0, y1 - y0) - ahead) / gap) + 1;
  c.save();
  c.translate(x0, y0);
  c.rotate(Math.atan2(y1 - y0, x1 - x0));
  for (let i = 0; i < count; i += BEADS) {
    const wide = Math.min(BEADS, count - i) * gap;
    c.drawImage(row, 0, 0, wide * ratio, high * ratio, ahead + (i - 0.5) * gap, -high / 2, wide, high);
  }
  c.restore();
}

/** Side of a spot's picture, and spots in a row and in a column: WebKit copies small surfaces at every stamp, so all share one. */
const SPOT = 64;
const SPOTS = 8;
let spots: Context | undefined;
/** Where each colour's spot lies. */
const places = new Map<string, number>();

function spotOf(color: string): number {
  const known = places.get(color);
  if (known !== undefined) return known;
  let place = places.size;
  if (place === SPOTS * SPOTS) {
    const [oldest, freed] = places.entries().next().value!;
    places.delete(oldest);
    place = freed;
  }
  places.set(color, place);
  const q = (spots ??= offscreen(SPOTS * SPOT, SPOTS * SPOT));
  const [left, top] = [SPOT * (place % SPOTS), SPOT * Math.floor(place / SPOTS)];
  const half = SPOT / 2;
  const fade = q.createRadialGradient(left + half, top + half, 0, left + half, top + half, half);
  fade.addColorStop(0, color);
  fade.addColorStop(0.35, `${color}b0`);
  fade.addColorStop(0.7, `${color}38`);
  fade.addColorStop(1, `${color}00`);
  q.clearRect(left, top, SPOT, SPOT);
  q.fillStyle = fade;
  q.fillRect(left, top, SPOT, SPOT);
  return place;
}

/** A soft round spot, stretched to an ellipse: shadow, dust, haze. Its colour is # and six digits. */
export function spot(c: Context, x: number, y: number, rx: number, ry: number, color: string, alpha = 1): void {
  const before = c.globalAlpha;
  c.globalAlpha = before * clamp(alpha, 0, 1);
  const place = spotOf(color);
  const [left, top] = [SPOT * (place % SPOTS), SPOT * Math.floor(place / SPOTS)];
  c.drawImage(spots!.canvas, left, top, SPOT, SPOT, x - rx, y - ry, 2 * rx, 2 * ry);
  c.globalAlpha = before;
}

/** A spot that shines. */
export function gleam(c: Context, x: number, y: number, r: number, color: string, alpha = 1, flat = 1): void {
  const before = c.globalCompositeOperation;
  c.globalCompositeOperation = 'lighter';
  spot(c, x, y, r, r * flat, color, alpha);
  c.globalCompositeOperation = before;
}
