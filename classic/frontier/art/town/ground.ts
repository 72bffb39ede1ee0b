/**
 * The town's ground: citadel, forest, paving, streets, yards and scenery. It is drawn on a surface a little larger than
 * the view, which is copied until the view leaves it; a zoom under way stretches it.
 */
import type { Plot } from '../../engine/town-plots.ts';
import { sheet } from '../sheets.ts';
import { type Context, diamond, offscreen, rand, sprite } from './drawing.ts';
import { cellKey, type CityProjection, GRID, project, shown, type WorldPoint, type WorldRect } from './grid.ts';
import { outerGround, type OuterLot } from './outskirts.ts';
import type { CityScene, Decor, Site, Yard } from './scene.ts';
import { LAST_CELL } from './streets.ts';
import { civicColors } from './tables.ts';

/** CSS pixels of ground drawn around the view. */
const MARGIN = 72;
/** How far a zoom under way may stretch the old picture. */
const STRETCH = 1.4;

/** The citadel's picture in world units; where a view leaves the inner part, the forest shows. */
const CITADEL = { x: -1040, y: -690, w: 2080, h: 1300 };
const INNER = { left: -977, right: 977, top: -618, bottom: 538 };
const FOREST = { x: -2300, y: -1990, size: 2500, band: 575, fade: 90 };

/** Town cells as world units: a context with this transform draws in cells. */
const CELLS = [32, 20, -32, 20, 0, -600] as const;

/** Outlines of all that follows from the layout. */
export interface GroundPaths {
  /** In cells. */
  paving: Path2D;
  tints: Path2D[];
  seams: Path2D;
  cracks: Path2D;
  /** In world units. */
  streets: Path2D;
}

export interface GroundLayer {
  key: string;
  layer: Context;
  /** The town's origin and the scale when it was drawn. */
  x: number;
  y: number;
  s: number;
}

/** Joins the outer edges of a set of cells into closed lines, the cells always on the right hand. */
function outline(cells: ReadonlySet<number>): Path2D {
  const side = GRID + 1;
  const next = new Map<number, number[]>();
  const edge = (x: number, y: number, toX: number, toY: number) => {
    const from = x + side * y;
    const ends = next.get(from);
    if (ends) ends.push(toX + side * toY);
    else next.set(from, [toX + side * toY]);
  };
  for (const cell of cells) {
    const x = cell % GRID;
    const y = Math.floor(cell / GRID);
    if (!cells.has(cell - GRID)) edge(x, y, x + 1, y);
    if (!cells.has(cell + 1)) edge(x + 1, y, x + 1, y + 1);
    if (!cells.has(cell + GRID)) edge(x + 1, y + 1, x, y + 1);
    if (!cells.has(cell - 1)) edge(x, y + 1, x, y);
  }
  const path = new Path2D();
  for (const start of next.keys()) {
    let at = next.get(start)!.pop();
    if (at === undefined) continue;
    path.moveTo(start % side, Math.floor(start / side));
    for (; at !== undefined && at !== start; at = next.get(at)!.pop()) path.lineTo(at % side, Math.floor(at / side));
    path.closePath();
  }
  return path;
}

function layPaths(sites: readonly Site[], streets: readonly (readonly WorldPoint[])[]): GroundPaths {
  const paved = new Set<number>();
  for (const site of sites) {
    for (let y = Math.max(0, site.y - 3); y <= Math.min(LAST_CELL, site.y + 2); y++) {
      for (let x = Math.max(0, site.x - 3); x <= Math.min(LAST_CELL, site.x + 2); x++) paved.add(cellKey(x, y));
    }
  }
  const paths: GroundPaths = {
    paving: outline(paved),
    tints: Array.from({ length: 4 }, () => new Path2D()),
    seams: new Path2D(),
    cracks: new Path2D(),
    streets: new Path2D(),
  };
  for (const cell of paved) {
    const x = cell % GRID;
    const y = Math.floor(cell / GRID);
    paths.tints[cell % 4].rect(x, y, 1, 1);
    if (x % 2 === 0 && x > 0 && paved.has(cell - 1)) {
      paths.seams.moveTo(x, y);
      paths.seams.lineTo(x, y + 1);
    }
    if (y % 2 === 0 && paved.has(cell - GRID)) {
      paths.seams.moveTo(x, y);
      paths.seams.lineTo(x + 1, y);
    }
    if (rand(cell) < 0.18) {
      paths.cracks.moveTo(x + 0.25, y + 0.2);
      paths.cracks.lineTo(x + 0.45, y + 0.42);
      paths.cracks.lineTo(x + 0.4, y + 0.6);
      paths.cracks.moveTo(x + 0.7, y + 0.65);
      paths.cracks.lineTo(x + 0.82, y + 0.8);
    }
  }
  for (const street of streets) street.forEach((point, i) => paths.streets[i ? 'lineTo' : 'moveTo'](point.x, point.y));
  return paths;
}

/**
 * The front walls and the gate of the citadel's picture stand before all that lies inside them. Their upper edge runs
 * from the gate's beam to both sides.
 */
const GATE_TOP = { x: 34, y: 465 };
const WALL_SLOPE = 0.625;

/** How far a point of the town lies behind the front walls; below 0 it is in sight. */
export const behindWalls = (x: number, y: number): number =>
  y - GATE_TOP.y + WALL_SLOPE * Math.max(0, Math.abs(x) - GATE_TOP.x);

let inside: Path2D | undefined;

/** The part of the picture in which the walls hide nothing of the town. */
function sight(): Path2D {
  const { x, y } = GATE_TOP;
  const far = 4000;
  const path = new Path2D();
  path.moveTo(-x, y);
  path.lineTo(x, y);
  path.lineTo(x + far, y - WALL_SLOPE * far);
  path.lineTo(-x - far, y - WALL_SLOPE * far);
  path.closePath();
  return path;
}

/** How far the front walls reach down from their upper edge. */
const WALL_HEIGHT = 62;
/** From the middle of a plot to its front corner. */
const PLOT_FRONT = 80;

let front: Path2D | undefined;

/** Draws the front walls again, over the plots that reach behind them. */
export function frontWalls(c: Context, plots: readonly WorldPoint[]): void {
  const citadel = sheet('citadel');
  if (!citadel || !plots.some(({ x, y }) => behindWalls(x, y + PLOT_FRONT) > 0)) return;
  front ??= frontPath();
  c.save();
  c.clip(front);
  c.drawImage(citadel, CITADEL.x, CITADEL.y, CITADEL.w, CITADEL.h);
  c.restore();
}

function frontPath(): Path2D {
  const { x, y } = GATE_TOP;
  const side = 900;
  const rise = WALL_SLOPE * side;
  return new Path2D(
    `M${-x} ${y}H${x}l${side} ${-rise}v${WALL_HEIGHT}l${-side} ${rise}H${-x}l${-side} ${-rise}v${-WALL_HEIGHT}z`,
  );
}

const TINTS = ['#fff6df2e', '#b99c7326', '#ffffff12', '#8a6c4a1c'];

/** Paving around the plots; one kerb runs around all of it. */
function apron(c: Context, { paving, tints, seams, cracks }: GroundPaths): void {
  c.save();
  c.transform(...CELLS);
  c.lineJoin = c.lineCap = 'round';
  c.strokeStyle = '#57492f8c';
  c.lineWidth = 0.31;
  c.stroke(paving);
  c.strokeStyle = '#f3e6cb';
  c.lineWidth = 0.23;
  c.stroke(paving);
  c.fillStyle = '#dcc9a7';
  c.fill(paving);
  tints.forEach((tint, i) => {
    c.fillStyle = TINTS[i];
    c.fill(tint);
  });
  c.strokeStyle = '#a08a664d';
  c.lineWidth = 0.05;
  c.stroke(seams);
  c.strokeStyle = '#8b745233';
  c.stroke(cracks);
  c.restore();
}

const SAND = '#f1e3c4';

function road(c: Context, { streets }: GroundPaths, era: number): void {
  const tint = civicColors[era];
  c.lineJoin = c.lineCap = 'round';
  for (const [width, color] of [
    [47, '#4a3f39'],
    [45, SAND],
    [45, era >= 2 ? `${tint}80` : SAND],
    [36, era >= 3 ? '#8290ab' : '#ac9a84'],
  ] as const) {
    c.lineWidth = width;
    c.strokeStyle = color;
    c.stroke(streets);
  }
  c.lineWidth = 2;
  c.strokeStyle = era >= 4 ? tint : '#fff1cf';
  c.setLineDash([10, 12]);
  c.stroke(streets);
  c.setLineDash([]);
}

const EARS = ['#f2c14e', '#ffdc7a', '#d99a35'];
let crops: { stems: Path2D; ears: Path2D[] } | undefined;

/** Seven rows of twenty stalks with three ears each, around the origin. */
function sow(): { stems: Path2D; ears: Path2D[] } {
  const stems = new Path2D();
  const ears = EARS.map(() => new Path2D());
  for (let row = 0; row < 7; row++) {
    for (let column = 0; column < 20; column++) {
      const n = column + 20 * row;
      const a = 4 * column - 38;
      const b = 12 * row - 36;
      const x = a - b;
      const y = 0.625 * (a + b);
      const top = y - 11 - 7 * rand(n + 117);
      stems.moveTo(x, y);
      stems.lineTo(x, top);
      const ear = ears[Math.floor(3 * rand(n + 31))];
      for (const [dx, dy] of [
        [0, -1],
        [-1.8, 2],
        [1.8, 3.5],
      ]) {
        ear.moveTo(x + dx + 1.5, top + dy);
        ear.ellipse(x + dx, top + dy, 1.5, 2.7, 0, 0, 2 * Math.PI);
      }
    }
  }
  return { stems, ears };
}

/** The mill's field or the barracks' parade square. The soldiers on it are drawn at every paint. */
function yard(c: Context, { id, ...cell }: Yard): void {
  const { x, y } = project(cell.x, cell.y);
  if (id === 'barracks') {
    diamond(c, x, y + 2, 1.65, '#4b4038', '#2f2a2a59');
    diamond(c, x, y - 1, 1.54, '#cbb893', '#f6ead0');
    diamond(c, x, y - 1, 1.39, '#bda680', '#c9563f', 3);
    return;
  }
  crops ??= sow();
  c.save();
  c.translate(x, y);
  diamond(c, 0, 0, 1.47, '#7a5232', '#5b3b25', 4);
  c.lineWidth = 1.4;
  c.strokeStyle = '#7f9a3c';
  c.stroke(crops.stems);
  crops.ears.forEach((ear, i) => {
    c.fillStyle = EARS[i];
    c.fill(ear);
  });
  c.restore();
}

/** Trees, crates and the like; the plot in hand gets room around it. */
function scenery(c: Context, decor: readonly Decor[], rect: WorldRect, ghost: WorldPoint | undefined): void {
  const seen = decor.filter(
    ({ x, y }) =>
      x > rect.left - 90 &&
      x < rect.right + 90 &&
      y > rect.top - 90 &&
      y < rect.bottom + 90 &&
      !(ghost && Math.abs(x - ghost.x) < 140 && Math.abs(y - ghost.y) < 100),
  );
  c.fillStyle = '#1c18302b';
  for (const { x, y, size } of seen) {
    c.beginPath();
    c.ellipse(x + 0.18 * size, y + 0.08 * size, 0.42 * size, 0.12 * size, -0.18, 0, 2 * Math.PI);
    c.fill();
  }
  for (const { x, y, prop, size } of seen) sprite(c, 'props', prop, 4, 3, x, y - 0.36 * size, size);
}

/** A stretch of the ground's width, and the part of the forest's picture that it shows, as fractions. */
interface Column {
  at: number;
  size: number;
  from: number;
  part: number;
  mirrored: boolean;
}

/** A stretch of its height, and the picture that it shows whole. */
interface Row {
  at: number;
  size: number;
  picture: HTMLImageElement | HTMLCanvasElement;
}

/** Continues the picture on both sides with its own edge, mirrored in turns, so that it never shows a seam. */
function columns({ left, right }: WorldRect): Column[] {
  const { x, size, band } = FOREST;
  const part = band / size;
  const list: Column[] = [{ at: x, size, from: 0, part: 1, mirrored: false }];
  for (let i = 0, at = x - band; at + band > left; i++, at -= band) {
    list.push({ at, size: band, from: 0, part, mirrored: i % 2 === 0 });
  }
  for (let i = 0, at = x + size; at < right; i++, at += band) {
    list.push({ at, size: band, from: 1 - part, part, mirrored: i % 2 === 0 });
  }
  return list.filter((entry) => entry.at < right && entry.at + entry.size > left);
}

/** The picture's upper and lower edge; trees stand upright, so these fade into their neighbours instead of mirroring them. */
const edges = new WeakMap<HTMLImageElement, { upper: HTMLCanvasElement; lower: HTMLCanvasElement }>();

function edgesOf(img: HTMLImageElement): { upper: HTMLCanvasElement; lower: HTMLCanvasElement } {
  const known = edges.get(img);
  if (known) return known;
  const { naturalWidth: w, naturalHeight } = img;
  const h = Math.round(((FOREST.band + FOREST.fade) / FOREST.size) * naturalHeight);
  const fade = (FOREST.fade / FOREST.size) * naturalHeight;
  const edge = (top: number, from: number, to: number) => {
    const c = offscreen(w, h);
    c.drawImage(img, 0, -top);
    const gradient = c.createLinearGradient(0, from, 0, to);
    gradient.addColorStop(0, '#0000');
    gradient.addColorStop(1, '#000f');
    c.globalCompositeOperation = 'destination-in';
    c.fillStyle = gradient;
    c.fillRect(0, 0, w, h);
    return c.canvas;
  };
  const made = { upper: edge(0, h, h - fade), lower: edge(naturalHeight - h, 0, fade) };
  edges.set(img, made);
  return made;
}

/** The picture and its edges above and below, each laid over the one before. */
function rows(img: HTMLImageElement, { top, bottom }: WorldRect): Row[] {
  const { y, size, band, fade } = FOREST;
  const list: Row[] = [{ at: y, size, picture: img }];
  for (let at = y - band; at + band > top; at -= band) {
    list.push({ at, size: band + fade, picture: edgesOf(img).upper });
  }
  for (let at = y + size; at - fade < bottom; at += band) {
    list.push({ at: at - fade, size: band + fade, picture: edgesOf(img).lower });
  }
  return list.filter((row) => row.at < bottom && row.at + row.size > top);
}

/** The forest around the citadel; each tile reaches half a pixel into the next, which hides hairlines. */
function countryside(c: Context, img: HTMLImageElement, rect: WorldRect, s: number): void {
  const overlap = 0.5 / s;
  const across = columns(rect);
  for (const { at, size, picture } of rows(img, rect)) {
    const h = size + 2 * overlap;
    for (const column of across) {
      const w = column.size + 2 * overlap;
      c.save();
      c.translate(column.at + column.size / 2, at - overlap);
      if (column.mirrored) c.scale(-1, 1);
      c.drawImage(
        picture,
        column.from * img.naturalWidth,
        0,
        column.part * img.naturalWidth,
        picture.height,
        -w / 2,
        0,
        w,
        h,
      );
      c.restore();
    }
  }
}

const softened = new WeakMap<HTMLImageElement, HTMLCanvasElement>();

/** The citadel's picture with soft edges, so that it lies in the forest without a seam. */
function softCitadel(img: HTMLImageElement): HTMLCanvasElement {
  const known = softened.get(img);
  if (known) return known;
  const { naturalWidth: w, naturalHeight: h } = img;
  const c = offscreen(w, h);
  c.drawImage(img, 0, 0);
  c.globalCompositeOperation = 'destination-in';
  for (const [gradient, soft] of [
    [c.createLinearGradient(0, 0, w, 0), 0.03],
    [c.createLinearGradient(0, 0, 0, h), 0.055],
  ] as const) {
    gradient.addColorStop(0, '#0000');
    gradient.addColorStop(soft, '#000f');
    gradient.addColorStop(1 - soft, '#000f');
    gradient.addColorStop(1, '#0000');
    c.fillStyle = gradient;
    c.fillRect(0, 0, w, h);
  }
  softened.set(img, c.canvas);
  return c.canvas;
}

/** Everything that the ground shows. */
interface Soil {
  scene: CityScene;
  era: number;
  /** The plot in hand; scenery makes way for it. */
  placement: Plot | null | undefined;
  lots: readonly OuterLot[];
  /** The forest's picture, where the view reaches it. */
  forest: HTMLImageElement | null;
}

/** Draws one part of the ground. */
function draw(c: Context, { scene, era, placement, lots, forest }: Soil, rect: WorldRect, s: number): void {
  c.fillStyle = '#193529';
  c.fillRect(rect.left, rect.top, rect.right - rect.left, rect.bottom - rect.top);
  if (forest) countryside(c, forest, rect, s);
  const citadel = sheet('citadel');
  if (citadel && forest) {
    // Fine scaling of an off-screen picture is dear and shows only where much is left out.
    c.imageSmoothingQuality = c.getTransform().a < 0.6 ? 'high' : 'low';
    c.drawImage(softCitadel(citadel), CITADEL.x, CITADEL.y, CITADEL.w, CITADEL.h);
    c.imageSmoothingQuality = 'high';
  } else if (citadel) c.drawImage(citadel, CITADEL.x, CITADEL.y, CITADEL.w, CITADEL.h);
  scene.groundPaths ??= layPaths(scene.sites, scene.paths);
  c.save();
  c.clip((inside ??= sight()));
  apron(c, scene.groundPaths);
  road(c, scene.groundPaths, era);
  if (!placement) for (const place of scene.yards) yard(c, place);
  scenery(c, scene.decor, rect, placement ? project(placement.x, placement.y) : undefined);
  c.restore();
  outerGround(c, lots, rect);
}

/** Draws a rectangle of the surface, in its pixels. */
function fill(entry: GroundLayer, soil: Soil, ratio: number, px: number, py: number, w: number, h: number): void {
  if (w <= 0 || h <= 0) return;
  const { layer: c, x, y, s } = entry;
  const k = ratio * s;
  const originX = ratio * (x + MARGIN);
  const originY = ratio * (y + MARGIN);
  c.save();
  c.beginPath();
  c.rect(px, py, w, h);
  c.clip();
  c.setTransform(k, 0, 0, k, originX, originY);
  const left = (px - originX) / k;
  const top = (py - originY) / k;
  draw(c, soil, { left, top, right: left + w / k, bottom: top + h / k }, s);
  c.restore();
}

/** Draws the ground of a view and its margin anew. */
function renew(entry: GroundLayer, soil: Soil, view: CityProjection, ratio: number): void {
  const { canvas } = entry.layer;
  const width = Math.ceil((view.w + 2 * MARGIN) * ratio);
  const height = Math.ceil((view.h + 2 * MARGIN) * ratio);
  if (canvas.width !== width || canvas.height !== height) {
    canvas.width = width;
    canvas.height = height;
  }
  entry.layer.imageSmoothingQuality = 'high';
  entry.x = view.x;
  entry.y = view.y;
  entry.s = view.s;
  fill(entry, soil, ratio, 0, 0, width, height);
}

/** Moves the ground under a view that has left it, and draws only what that uncovers. */
function scroll(entry: GroundLayer, soil: Soil, view: CityProjection, ratio: number): void {
  const { layer: c } = entry;
  const { width, height } = c.canvas;
  const dx = Math.round((view.x - entry.x) * ratio);
  const dy = Math.round((view.y - entry.y) * ratio);
  if (Math.abs(dx) >= width || Math.abs(dy) >= height) {
    renew(entry, soil, view, ratio);
    return;
  }
  c.globalCompositeOperation = 'copy';
  c.drawImage(c.canvas, dx, dy);
  c.globalCompositeOperation = 'source-over';
  entry.x += dx / ratio;
  entry.y += dy / ratio;
  fill(entry, soil, ratio, dx > 0 ? 0 : width + dx, 0, Math.abs(dx), height);
  fill(entry, soil, ratio, Math.max(0, dx), dy > 0 ? 0 : height + dy, width - Math.abs(dx), Math.abs(dy));
}

/** Whether the drawn ground holds all that a view shows. */
function holds(entry: GroundLayer, view: CityProjection): boolean {
  const has = shown({ ...view, x: entry.x, y: entry.y, s: entry.s }, MARGIN);
  const needs = shown(view);
  return has.left <= needs.left && has.top <= needs.top && has.right >= needs.right && has.bottom >= needs.bottom;
}

/** Draws the ground of a view; `resting` while no zoom is under way, `lots` the visible outskirts. */
export function ground(
  c: Context,
  scene: CityScene,
  view: CityProjection,
  resting: boolean,
  era: number,
  placement: Plot | null | undefined,
  lots: readonly OuterLot[],
): void {
  const { w, h, x, y, s } = view;
  const { width, height } = c.canvas;
  const ratio = width / w;
  const { left, right, top, bottom } = shown(view);
  const border = left < INNER.left || right > INNER.right || top < INNER.top || bottom > INNER.bottom;
  const forest = border ? sheet('terrain') : null;
  let key = `${width} ${height} ${era} ${!!sheet('citadel')} ${!!forest} ${!!sheet('props')}`;
  if (placement) key += ` ${placement.x} ${placement.y}`;
  for (const lot of lots) key += ` ${lot.i}:${lot.level}${lot.working}${lot.loaded}`;
  const entry = (scene.ground ??= { key: '', layer: offscreen(1, 1), x: 0, y: 0, s: 1 });
  const soil = { scene, era, placement, lots, forest };
  const stretch = entry.s / s;
  const sharp = stretch === 1 || (!resting && stretch < STRETCH && stretch > 1 / STRETCH);
  if (entry.key !== key || !sharp) renew(entry, soil, view, ratio);
  else if (!holds(entry, view)) (stretch === 1 ? scroll : renew)(entry, soil, view, ratio);
  entry.key = key;

  c.save();
  if (entry.s === s) {
    // Whole pixels are copied, not blended.
    c.setTransform(1, 0, 0, 1, 0, 0);
    c.globalCompositeOperation = 'copy';
    c.imageSmoothingEnabled = false;
    const dx = Math.round((x - entry.x - MARGIN) * ratio);
    const dy = Math.round((y - entry.y - MARGIN) * ratio);
    c.drawImage(entry.layer.canvas, dx, dy);
  } else {
    c.imageSmoothingQuality = 'low';
    const sx = (entry.x - x * stretch + MARGIN) * ratio;
    const sy = (entry.y - y * stretch + MARGIN) * ratio;
    c.drawImage(entry.layer.canvas, sx, sy, w * ratio * stretch, h * ratio * stretch, 0, 0, w, h);
  }
  c.restore();
}
