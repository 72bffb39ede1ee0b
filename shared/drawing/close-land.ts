/** The continent from close by: squares of a far finer painting, fetched where the player looks. */
import type { Context } from './canvas.ts';
import { PICTURES } from './sheets.ts';

/** The continent's width and height in the units of all areas here. */
export const CONTINENT = 500;

/** In units of the continent. */
export interface Area {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

/** On each side of the continent. */
export const SQUARES = 8;
/** Side of a square in units and in pixels, and the rim that it shares with its neighbours. */
export const SPAN = CONTINENT / SQUARES;
export const PIXELS = 1024;
export const RIM = 16;
/** Screen pixels a unit from which the whole continent's picture is too coarse. */
const CLOSE_FROM = 8;
/**
 * Shares of a square's side in pixels that are enough up to a scale: the farther the view, the more squares it holds. The
 * second one serves phones at their city map's closest.
 */
const SHARES = [
  [0.5, 9],
  [0.75, 14],
] as const;
/** A picture takes up to 4.5 MB: those that nobody needed for this long, in milliseconds, are let go. */
const KEPT = 2500;

interface Picture {
  /** Nothing while it loads, or when it cannot be had: then the coarse land stays. */
  bitmap: ImageBitmap | null;
  done: boolean;
  used: number;
  /** Of its pixels on each side. */
  share: number;
}

const pictures = new Map<string, Picture>();
let tidying: ReturnType<typeof setInterval> | undefined;

async function load(key: string, picture: Picture): Promise<void> {
  const side = (PIXELS + 2 * RIM) * picture.share;
  const size: ImageBitmapOptions =
    picture.share === 1 ? {} : { resizeWidth: side, resizeHeight: side, resizeQuality: 'medium' };
  try {
    const answer = await fetch(`${PICTURES}land/${key}.webp`);
    const bitmap = answer.ok ? await createImageBitmap(await answer.blob(), size) : null;
    // Let go meanwhile, or needed finer.
    if (pictures.get(key) !== picture) bitmap?.close();
    else if (bitmap) {
      picture.bitmap?.close();
      picture.bitmap = bitmap;
    }
  } catch {
    // Offline: asked for again when it was let go.
  }
  picture.done = true;
}

function pictureOf(column: number, row: number, scale: number): Picture {
  const key = `${column}-${row}`;
  const known = pictures.get(key);
  const share = SHARES.find(([, until]) => scale <= until)?.[0] ?? 1;
  let picture = known;
  if (!picture || picture.share < share) {
    // The coarser one serves until the finer one is there.
    picture = { bitmap: known?.bitmap ?? null, done: false, used: 0, share };
    pictures.set(key, picture);
    void load(key, picture);
    tidying ||= setInterval(tidy, KEPT);
  }
  picture.used = performance.now();
  return picture;
}

/** Lets go of what has not been painted from for a while. */
function tidy(): void {
  const old = performance.now() - KEPT;
  for (const [key, { bitmap, used }] of pictures) {
    if (used > old) continue;
    bitmap?.close();
    pictures.delete(key);
  }
  if (pictures.size) return;
  clearInterval(tidying);
  tidying = undefined;
}

export type Square = readonly [column: number, row: number];

/** Those that an area shows, with one more row on each side for the coast. */
function squaresIn({ left, top, right, bottom }: Area): Square[] {
  const places = (from: number, to: number): number[] => {
    const first = Math.max(-1, Math.floor(from / SPAN));
    return Array.from(
      { length: Math.max(0, Math.min(SQUARES + 1, Math.ceil(to / SPAN)) - first) },
      (_, i) => first + i,
    );
  };
  return places(top, bottom).flatMap((row) => places(left, right).map((column): Square => [column, row]));
}

const isLand = ([column, row]: Square): boolean => column >= 0 && row >= 0 && column < SQUARES && row < SQUARES;

const landIn = (area: Area): Square[] => squaresIn(area).filter(isLand);
export const coastIn = (area: Area): Square[] => squaresIn(area).filter((square) => !isLand(square));

/** Whether an area can be painted as finely as the screen shows it; what is missing is fetched. */
export function closeLandReady(area: Area, scale: number): boolean {
  if (scale < CLOSE_FROM) return true;
  let ready = true;
  for (const [column, row] of squaresIn(area)) if (!pictureOf(column, row, scale).done) ready = false;
  return ready;
}

/** Paints what is there of some squares over their coarse picture; `ratio` is the screen's pixels a CSS pixel. */
export function closeSquares(
  c: Context,
  squares: readonly Square[],
  area: Area,
  z: number,
  ratio: number,
  coat?: () => void,
): void {
  if (z * ratio < CLOSE_FROM) return;
  // Neighbours overlap a little, so that no seam shows.
  const edge = 1 / (z * ratio);
  // They never shrink to less than half, and anything better would be prepared anew for each square.
  const quality = c.imageSmoothingQuality;
  c.imageSmoothingQuality = 'low';
  for (const [column, row] of squares) {
    const { bitmap } = pictureOf(column, row, z * ratio);
    const [x0, y0] = [column * SPAN, row * SPAN];
    const left = Math.max(area.left, x0) - edge;
    const top = Math.max(area.top, y0) - edge;
    const w = Math.min(area.right, x0 + SPAN) + edge - left;
    const h = Math.min(area.bottom, y0 + SPAN) + edge - top;
    if (!bitmap || w <= 2 * edge || h <= 2 * edge) continue;
    const share = bitmap.width / (PIXELS + 2 * RIM);
    const [rim, k] = [RIM * share, (PIXELS / SPAN) * share];
    c.drawImage(bitmap, rim + (left - x0) * k, rim + (top - y0) * k, w * k, h * k, left * z, top * z, w * z, h * z);
    if (!coat) continue;
    c.save();
    c.beginPath();
    c.rect(left * z, top * z, w * z, h * z);
    c.clip();
    coat();
    c.restore();
  }
  c.imageSmoothingQuality = quality;
}

/** The continent without its coast. `coat` lies on these parts alone, for a coarse land that wears its season already. */
export const closeLand = (c: Context, area: Area, z: number, ratio: number, coat?: () => void): void =>
  closeSquares(c, landIn(area), area, z, ratio, coat);
