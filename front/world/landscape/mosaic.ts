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
/** Squares around the view that are painted ahead, and those that are kept. */
const [AHEAD, KEPT] = [1, 2];
/** Frames without a change of scale after which a zoom counts as finished; without any change, the picture stands. */
const REST = 3;
const MOST_STILL_PIXELS = 5e6;

/** Column and row of a square, counted from the map's corner. */
interface Place {
  i: number;
  j: number;
}

interface Square extends Place {
  canvas: HTMLCanvasElement;
  /** Shows an older state of the world. */
  stale: boolean;
  /** Painted before its finest land was there. */
  rough: boolean;
  /** The same with its finest land; it shows when the whole view is as far. */
  fine: HTMLCanvasElement | null;
}

/** A square that is to be painted. */
interface Wish extends Place {
  /** In view, and nothing is there yet. */
  missing: boolean;
  /** The lowest comes first. */
  rank: number;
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
  /** For how many frames its scale has been the same, and for how many the whole picture. */
  rested: number;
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
  rested: 0,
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

function paint(mosaic: Mosaic, { i, j }: Place, painter: Painter): void {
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
  const { standing } = mosaic;
  // After a leap there may be nothing to paint, and a graphics chip then keeps the old picture on a canvas of the same size.
  if (standing) standing.canvas.width = 0;
  const c = fresh(standing?.canvas, Math.ceil(view.width * share), Math.ceil(view.height * share));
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

/** The columns and rows of squares that a view touches. */
interface Span {
  i0: number;
  i1: number;
  j0: number;
  j1: number;
}

const spanOf = ({ left, top, width, height }: View): Span => ({
  i0: Math.floor(-left / SIDE),
  i1: Math.floor((width - left - 1) / SIDE),
  j0: Math.floor(-top / SIDE),
  j1: Math.floor((height - top - 1) / SIDE),
});

/** Whether a square lies in a span, or at most so many squares beside it. */
const isIn = ({ i0, i1, j0, j1 }: Span, { i, j }: Place, beside = 0): boolean =>
  i >= i0 - beside && i <= i1 + beside && j >= j0 - beside && j <= j1 + beside;

const squaresIn = ({ squares }: Mosaic, span: Span): Square[] =>
  [...squares.values()].filter((square) => isIn(span, square));

/** There is nothing that could be shown meanwhile. */
const isEmpty = ({ squares, still }: Mosaic): boolean => !squares.size && !still;

/** Notes how a view differs from the last one. While it is zoomed, a still stands in for the squares. */
function follow(mosaic: Mosaic, view: View): void {
  const { view: last, squares } = mosaic;
  const { scale, left, top, width, height } = view;
  const dragged = last?.left !== left || last.top !== top || last.width !== width || last.height !== height;
  mosaic.view = view;
  mosaic.rested = last?.scale === scale ? mosaic.rested + 1 : 0;
  mosaic.stood = dragged ? 0 : mosaic.stood + 1;
  if (scale === mosaic.scale) return;
  if (squares.size) {
    keepStill(mosaic, view);
    for (const square of squares.values()) give(mosaic, square);
    squares.clear();
  }
  if (isEmpty(mosaic) || mosaic.rested >= REST) mosaic.scale = scale;
}

/** What is to be painted, the most urgent first: what is missing in view, what is old there, then what a drag will bring. */
function choose(mosaic: Mosaic, span: Span, painter: Painter): Wish[] {
  const { i0, i1, j0, j1 } = span;
  const wishes: Wish[] = [];
  for (let j = j0 - AHEAD; j <= j1 + AHEAD; j++)
    for (let i = i0 - AHEAD; i <= i1 + AHEAD; i++) {
      const square = mosaic.squares.get(key(i, j));
      if (square && !square.stale && !square.rough) continue;
      const seen = isIn(span, { i, j });
      const missing = seen && !square;
      // An old picture stays until a better one can be painted; what nobody sees yet can wait for its land.
      if (!missing && !painter.ready(areaOf(i, j, mosaic.scale))) continue;
      const rank = (missing ? 0 : seen ? 1e3 : 1e6) + Math.hypot(i - (i0 + i1) / 2, j - (j0 + j1) / 2);
      wishes.push({ i, j, missing, rank });
    }
  return wishes.sort((a, b) => a.rank - b.rank);
}

/** Paints the first ones, as many as a frame has time for; answers those that are left. */
function paintFirst(mosaic: Mosaic, wishes: Wish[], painter: Painter): Wish[] {
  const first = isEmpty(mosaic);
  const most = first ? Infinity : mosaic.stood ? RESTING : DRAGGED;
  const end = performance.now() + (first ? FIRST_BUDGET : BUDGET);
  let painted = 0;
  for (const wish of wishes.slice(0, most)) {
    paint(mosaic, wish, painter);
    painted++;
    if (performance.now() > end) break;
  }
  if (painted) mosaic.stood = 0;
  return wishes.slice(painted);
}

/** Once all squares in view are there, they take the still's place; once all are fine, they show it: never one by one. */
function unveil(mosaic: Mosaic, view: View, span: Span, missing: boolean): void {
  const rough = squaresIn(mosaic, span).some((square) => square.rough);
  if (!missing && !(rough && fits(mosaic.still, view))) {
    if (mosaic.still) mosaic.standing = { canvas: mosaic.still.canvas, key: '' };
    mosaic.still = null;
    mosaic.whole = true;
  }
  if (!rough) sharpen(mosaic);
}

/** Far squares serve the next ones; a few canvases stay for them, more of them while some are still to come. */
function recycle(mosaic: Mosaic, span: Span, more: boolean): void {
  const { squares, spare } = mosaic;
  for (const [name, square] of squares)
    if (!isIn(span, square, KEPT)) {
      squares.delete(name);
      give(mosaic, square);
    }
  const rows = span.j1 - span.j0 + 1 + 2 * AHEAD;
  const columns = span.i1 - span.i0 + 1 + 2 * AHEAD;
  spare.length = Math.min(spare.length, more ? rows * columns : rows);
}

/** Brings the squares of a view on by one frame; answers what is left to paint. */
function advance(mosaic: Mosaic, view: View, painter: Painter): Wish[] {
  const span = spanOf(view);
  // After a leap nothing of the place is known.
  if (!mosaic.still && !squaresIn(mosaic, span).length) mosaic.whole = false;
  const left = paintFirst(mosaic, choose(mosaic, span, painter), painter);
  const missing = left.some((wish) => wish.missing);
  unveil(mosaic, view, span, missing);
  recycle(mosaic, span, left.length > 0);
  return left;
}

/** Lays on what there is of the picture, and its cover. */
function compose(c: Context, mosaic: Mosaic, view: View, cover: Cover): void {
  if (mosaic.still) layStill(c, mosaic, view);
  else if (mosaic.whole)
    for (const { canvas, i, j } of squaresIn(mosaic, spanOf(view)))
      c.drawImage(canvas, view.left + i * SIDE, view.top + j * SIDE);
  cover.paint(c);
}

/** The same for a picture that stands: it is composed once, and again only for another cover. */
function layStanding(c: Context, mosaic: Mosaic, view: View, cover: Cover): void {
  let { standing } = mosaic;
  if (standing?.key !== cover.key) {
    const to = fresh(standing?.canvas, view.width, view.height);
    compose(to, mosaic, view, cover);
    standing = mosaic.standing = { canvas: to.canvas, key: cover.key };
  }
  c.drawImage(standing.canvas, 0, 0);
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
  const { scale, left, top, width, height } = view;
  const all = { left: -left / scale, top: -top / scale, right: (width - left) / scale, bottom: (height - top) / scale };
  if (!painter) {
    far(all);
    layStill(c, mosaic, view);
    cover.paint(c);
    return false;
  }

  follow(mosaic, view);
  const zoomed = scale !== mosaic.scale;
  const wishes = zoomed ? [] : advance(mosaic, view, painter);
  const complete = !zoomed && !wishes.length;
  if (mosaic.still || !mosaic.whole) far(all);
  else for (const { i, j, missing } of wishes) if (missing) far(areaOf(i, j, scale));

  if (complete && !mosaic.still && mosaic.stood >= REST) layStanding(c, mosaic, view, cover);
  else {
    if (mosaic.standing) mosaic.standing.key = '';
    compose(c, mosaic, view, cover);
  }
  return complete;
}
