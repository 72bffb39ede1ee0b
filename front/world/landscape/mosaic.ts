/**
 * The still part of the map, painted in squares. A dragged map only moves them and paints the few that come into view; a
 * zoomed one stretches its last picture until the finger rests, then paints itself anew.
 */
import { type Context, offscreen } from '../../../shared/drawing/canvas.ts';

/** Side of a square, in pixels of the screen. */
const SIDE = 256;
/** Milliseconds of a frame that new squares may take, and those of the very first picture. */
const BUDGET = 3;
const FIRST_BUDGET = 60;
/** The browser may put off the real work until the square is shown, so their number is limited too. */
const [DRAGGED, RESTING] = [2, 4];
/** Frames without a change of scale after which a zoom counts as finished; without any change, the picture stands. */
const REST = 3;
const MOST_STILL_PIXELS = 5e6;

interface Square {
  canvas: HTMLCanvasElement;
  i: number;
  j: number;
  /** Shows an older state of the world. */
  stale: boolean;
  /** Painted before its finest land was there. */
  rough: boolean;
  /** The same with its finest land; it shows when the whole view is as far. */
  fine: HTMLCanvasElement | null;
}

/** Where the map lies on the screen: its pixels a unit, and its corner in pixels. */
export interface View {
  scale: number;
  left: number;
  top: number;
  width: number;
  height: number;
}

interface Mosaic {
  /** Pixels a map unit of the squares. */
  scale: number;
  squares: Map<string, Square>;
  spare: HTMLCanvasElement[];
  /** The last picture before a zoom or a rest: its corner in pixels of its own scale. */
  still: { canvas: HTMLCanvasElement; scale: number; left: number; top: number; width: number; height: number } | null;
  /** The last one. */
  view: View | null;
  wanted: number;
  rested: number;
  /** Corner and size of the last view, and for how many frames nothing on it has changed. */
  corner: string;
  stood: number;
  /** All that stands still on it, in the canvas that a zoom takes for its last picture; without a key it is out of date. */
  standing: { canvas: HTMLCanvasElement; key: string } | null;
  /** The place on show has had a whole picture. */
  whole: boolean;
}

/** An area of the map, in units. */
export interface Area {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

interface Painter {
  /** Paints an area; the canvas's origin is the map's corner, its unit a pixel of the screen. */
  paint(c: Context, area: Area): void;
  /** Whether all that the area shows has been loaded. */
  ready(area: Area): boolean;
}

/** What lies over the land and changes too slowly to be painted in each frame; its key tells when to do so. */
interface Cover {
  key: string;
  paint(c: Context): void;
}

export const newMosaic = (): Mosaic => ({
  scale: 0,
  squares: new Map(),
  spare: [],
  still: null,
  view: null,
  wanted: 0,
  rested: 0,
  corner: '',
  stood: 0,
  standing: null,
  whole: false,
});

const key = (i: number, j: number): string => `${i} ${j}`;

function areaOf(i: number, j: number, scale: number): Area {
  const unit = SIDE / scale;
  return { left: i * unit, top: j * unit, right: (i + 1) * unit, bottom: (j + 1) * unit };
}

/** What the world has changed within an area is painted again, one square after the other. */
export function outdate(mosaic: Mosaic, area?: Area): void {
  for (const square of mosaic.squares.values()) {
    const own = areaOf(square.i, square.j, mosaic.scale);
    if (!area || (own.left < area.right && own.right > area.left && own.top < area.bottom && own.bottom > area.top))
      square.stale = true;
  }
}

function paint(mosaic: Mosaic, i: number, j: number, painter: Painter): void {
  const known = mosaic.squares.get(key(i, j));
  // What sharpens waits for its neighbours.
  const aside = known?.rough && !known.stale;
  const canvas = (!aside && known?.canvas) || mosaic.spare.pop() || offscreen(SIDE, SIDE).canvas;
  const c = canvas.getContext('2d')!;
  c.setTransform(1, 0, 0, 1, 0, 0);
  c.globalAlpha = 1;
  c.clearRect(0, 0, SIDE, SIDE);
  c.translate(-i * SIDE, -j * SIDE);
  c.save();
  const area = areaOf(i, j, mosaic.scale);
  const rough = !painter.ready(area);
  painter.paint(c, area);
  c.restore();
  if (aside) Object.assign(known!, { fine: canvas, rough });
  else mosaic.squares.set(key(i, j), { canvas, i, j, stale: false, rough, fine: null });
}

function give(mosaic: Mosaic, { canvas, fine }: Square): void {
  mosaic.spare.push(canvas);
  if (fine) mosaic.spare.push(fine);
}

/** Shows everything as finely as it has been painted. */
function sharpen(mosaic: Mosaic): void {
  for (const square of mosaic.squares.values()) {
    if (!square.fine) continue;
    mosaic.spare.push(square.canvas);
    square.canvas = square.fine;
    square.fine = null;
  }
}

/** An empty canvas of this size, the same one if there is one. */
function fresh(canvas: HTMLCanvasElement | undefined, width: number, height: number): Context {
  if (!canvas) return offscreen(width, height);
  Object.assign(canvas, { width, height });
  return canvas.getContext('2d')!;
}

/** Keeps what is on the screen before the squares of another scale replace it. */
function keepStill(mosaic: Mosaic, view: View): void {
  const share = Math.min(1, Math.sqrt(MOST_STILL_PIXELS / (view.width * view.height)));
  const c = fresh(mosaic.standing?.canvas, Math.ceil(view.width * share), Math.ceil(view.height * share));
  mosaic.standing = null;
  const before = mosaic.still;
  // The view has already changed its scale: the middle is what both have in common.
  const k = mosaic.scale / view.scale;
  const [left, top] = [
    Math.round((view.width / 2 - view.left) * k - view.width / 2),
    Math.round((view.height / 2 - view.top) * k - view.height / 2),
  ];
  c.scale(share, share);
  if (before) {
    const s = mosaic.scale / before.scale;
    c.drawImage(before.canvas, before.left * s - left, before.top * s - top, before.width * s, before.height * s);
  }
  for (const { canvas, i, j } of mosaic.squares.values()) c.drawImage(canvas, i * SIDE - left, j * SIDE - top);
  mosaic.still = { canvas: c.canvas, scale: mosaic.scale, left, top, width: view.width, height: view.height };
}

/** Lets go of all squares but for one picture of the last view, which is there at once when the map comes back. */
export function rest(mosaic: Mosaic): void {
  const { view, squares } = mosaic;
  if (view && squares.size) keepStill(mosaic, view);
  Object.assign(mosaic, { ...newMosaic(), still: mosaic.still });
}

/** A still of just this view is finer than squares that lack their finest land. */
const fits = (still: Mosaic['still'], { scale, left, top, width }: View): boolean =>
  !!still && still.scale === scale && still.left === -left && still.top === -top && still.width === width;

/** What the last picture covers while it serves another scale, in units: around it there is only land. */
export function pictured({ still }: Mosaic): Area | null {
  if (!still) return null;
  const { scale, left, top, width, height } = still;
  return { left: left / scale, top: top / scale, right: (left + width) / scale, bottom: (top + height) / scale };
}

function layStill(c: Context, { still }: Mosaic, { scale, left, top }: View): void {
  if (!still) return;
  const k = scale / still.scale;
  c.drawImage(still.canvas, left + still.left * k, top + still.top * k, still.width * k, still.height * k);
}

/**
 * Lays the picture and its cover on the screen. `far` paints an area roughly while it has no square yet; without a painter it
 * is all there is. True when nothing is missing any more.
 */
export function lay(
  c: Context,
  mosaic: Mosaic,
  view: View,
  painter: Painter | null,
  far: (area: Area) => void,
  cover: Cover,
): boolean {
  const whole = {
    left: -view.left / view.scale,
    top: -view.top / view.scale,
    right: (view.width - view.left) / view.scale,
    bottom: (view.height - view.top) / view.scale,
  };
  mosaic.view = view;
  if (!painter) {
    far(whole);
    layStill(c, mosaic, view);
    cover.paint(c);
    return false;
  }
  mosaic.rested = view.scale === mosaic.wanted ? mosaic.rested + 1 : 0;
  mosaic.wanted = view.scale;
  const first = !mosaic.squares.size && !mosaic.still;
  const corner = `${view.left} ${view.top} ${view.width} ${view.height}`;
  const dragged = corner !== mosaic.corner;
  mosaic.corner = corner;
  mosaic.stood = dragged ? 0 : mosaic.stood + 1;
  if (view.scale !== mosaic.scale) {
    if (mosaic.squares.size) {
      keepStill(mosaic, view);
      for (const square of mosaic.squares.values()) give(mosaic, square);
      mosaic.squares.clear();
    }
    if (first || mosaic.rested >= REST) mosaic.scale = view.scale;
  }

  const [i0, j0] = [Math.floor(-view.left / SIDE), Math.floor(-view.top / SIDE)];
  const [i1, j1] = [Math.floor((view.width - view.left - 1) / SIDE), Math.floor((view.height - view.top - 1) / SIDE)];
  const isSeen = (i: number, j: number): boolean => i >= i0 && i <= i1 && j >= j0 && j <= j1;
  let left = 1;
  if (mosaic.scale === view.scale) {
    const [ci, cj] = [(i0 + i1) / 2, (j0 + j1) / 2];
    const wanted: { i: number; j: number; rank: number }[] = [];
    let known = !!mosaic.still;
    for (let j = j0 - 1; j <= j1 + 1; j++)
      for (let i = i0 - 1; i <= i1 + 1; i++) {
        const square = mosaic.squares.get(key(i, j));
        const seen = isSeen(i, j);
        known ||= !!square && seen;
        if (square && !square.stale && !square.rough) continue;
        // An old picture stays until a better one can be painted; what nobody sees yet can wait for its land.
        if ((square || !seen) && !painter.ready(areaOf(i, j, mosaic.scale))) continue;
        // Seen and missing, seen and old, then what a drag will bring.
        const rank = (seen ? (square ? 1e3 : 0) : 1e6) + Math.hypot(i - ci, j - cj);
        wanted.push({ i, j, rank });
      }
    if (!known) mosaic.whole = false;
    wanted.sort((a, b) => a.rank - b.rank);
    left = wanted.length;
    const end = performance.now() + (first ? FIRST_BUDGET : BUDGET);
    for (const { i, j } of first ? wanted : wanted.slice(0, dragged ? DRAGGED : RESTING)) {
      paint(mosaic, i, j, painter);
      mosaic.stood = 0;
      left--;
      if (performance.now() > end) break;
    }
    const missing = wanted.slice(wanted.length - left).filter(({ rank }) => rank < 1e3);
    const rough = [...mosaic.squares.values()].some((square) => square.rough && isSeen(square.i, square.j));
    if (!missing.length && !(rough && fits(mosaic.still, view))) {
      if (mosaic.still) mosaic.standing = { canvas: mosaic.still.canvas, key: '' };
      mosaic.still = null;
      mosaic.whole = true;
    }
    if (!rough) sharpen(mosaic);
    if (mosaic.still || !mosaic.whole) far(whole);
    else for (const { i, j } of missing) far(areaOf(i, j, mosaic.scale));
    // Far squares serve the next ones.
    for (const [name, square] of mosaic.squares)
      if (square.i < i0 - 2 || square.i > i1 + 2 || square.j < j0 - 2 || square.j > j1 + 2) {
        mosaic.squares.delete(name);
        give(mosaic, square);
      }
    mosaic.spare.length = Math.min(mosaic.spare.length, left ? (i1 - i0 + 3) * (j1 - j0 + 3) : j1 - j0 + 3);
  } else far(whole);
  const compose = (to: Context): void => {
    if (mosaic.still) layStill(to, mosaic, view);
    else if (mosaic.whole)
      for (const { canvas, i, j } of mosaic.squares.values())
        if (isSeen(i, j)) to.drawImage(canvas, view.left + i * SIDE, view.top + j * SIDE);
    cover.paint(to);
  };
  if (left || mosaic.still || mosaic.stood < REST) {
    if (mosaic.standing) mosaic.standing.key = '';
    compose(c);
    return !left;
  }
  if (mosaic.standing?.key !== cover.key) {
    const to = fresh(mosaic.standing?.canvas, view.width, view.height);
    compose(to);
    mosaic.standing = { canvas: to.canvas, key: cover.key };
  }
  c.drawImage(mosaic.standing.canvas, 0, 0);
  return true;
}
