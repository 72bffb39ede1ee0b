/**
 * The ground is drawn into a layer a little larger than the view and copied from there in every frame. What changes is
 * drawn again, and nothing else: strips when the view moves on, a few sectors when they change hands. A strip takes the
 * place of the one that the view has left on the other side, so that the layer itself never has to be copied.
 */
import { tileOf } from '../../ground/lookups.ts';
import { objectiveTile } from '../../ground/geography.ts';
import { sideOf } from '../../ground/sides.ts';
import { network, routeTo } from '../../territory/network/rules.ts';
import type { Context } from '../../../../shared/drawing/canvas.ts';
import { closeLandReady, CONTINENT } from '../../../../shared/drawing/close-land.ts';
import { sheet } from '../../../../shared/drawing/sheets.ts';
import { coastReady } from '../../../../shared/drawing/shores.ts';
import type { LayerFrame, MapCanvasState, MarkedSectors, Paint } from './canvas-state.ts';
import { major, relevant, thinned } from './sites.ts';
import { scaleLandmark } from './cells.ts';
import { landArea } from './surroundings.ts';
import { drawTerrain, land, landless } from './terrain.ts';

/** Share of the view that the layer reaches beyond each edge. */
const MARGIN = 0.14;
/** Layers of larger views would not fit a phone's memory. */
const MAX_PIXELS = 3_500_000;
/** The picture is stretched while the player zooms, up to this factor, and drawn anew after as many steady frames. */
const STRETCH = 1.6;
const STEADY = 4;
/** Device pixels that one strip lays bare at least: wider ones hold up the frame, narrower ones cost more in all. */
const STRIP = 48;
/** With more changed sectors in view, the whole ground is drawn again. */
const MAX_PATCHES = 12;

const SHEETS = ['world', 'capitals', 'districts-map', 'wilds', 'passages', 'outskirts', 'outskirts-lost', 'village'];

/** The pictures that the ground can use by now. */
function pictures(wall: boolean): string {
  let ready = land() ? 'x' : landless() ? '!' : '-';
  for (const id of SHEETS) ready += sheet(id) ? 'x' : '-';
  return wall || sheet('outpost/hq') ? `${ready}x` : ready;
}

/** What the whole ground depends on, besides its scale and single sectors. */
function terrainKey(paint: Paint, setting: string): string {
  const { v, me, selected, state } = paint;
  return [
    setting,
    v.w,
    v.h,
    v.season,
    paint.season,
    me?.id,
    v.tarrowen?.paths?.routes.map(({ tile }) => tile),
    v.players.map(({ id, home, alliance, color, hq }) => [id, home, alliance, color, hq]),
    v.alliances.map(({ id, leader }) => [id, leader]),
    state.advice,
    v.tiles[selected]?.kind === 'city' && selected,
  ].join('/');
}

/** The city that the player looks at or is after, and the way there. A projector has no `me` and shows none. */
function advise({ v, me, selected }: Paint): number[] {
  const goal = objectiveTile(v.tiles[selected]) ? selected : me?.tarrowen?.objective;
  if (!me || !v.tarrowen || !v.tiles[goal ?? -1]) return [];
  return [goal!, ...routeTo(v, network(v), sideOf(me), goal!)];
}

/** Sectors that look unlike what their owner alone makes of them. */
function marked(paint: Paint): MarkedSectors {
  const { v, g, me, wall } = paint;
  const revealed = new Set<number>();
  for (const id of relevant(paint)) {
    const tile = v.tiles[id];
    if (tile && !major(tile) && thinned(v, tile, g.s, wall)) revealed.add(id);
  }
  return { revealed, isolated: new Set(v.tarrowen?.isolated), targets: new Set(me?.targets) };
}

/** Copies the ground to the canvas, after drawing what is missing of it. */
export function terrain(paint: Paint): void {
  const { c, g, v, state, wall, selected } = paint;
  const { width, height } = c.canvas;
  const setting = `${width}/${height}/${wall}/${pictures(wall)}`;
  const view = `${setting}/${selected}/${paint.season}`;
  if (state.snapshot !== v || state.view !== view) {
    state.snapshot = v;
    state.view = view;
    state.advice = advise(paint);
    state.wanted = terrainKey(paint, setting);
    if (state.frame?.s === g.s) compare(paint);
  }
  state.steady = state.camera.s === g.s ? state.steady + 1 : 0;

  const { frame } = state;
  if (!frame || state.key !== state.wanted) redraw(paint);
  else if (frame.s !== g.s) {
    if (state.steady < STEADY && stretch(paint, frame)) return;
    redraw(paint);
  } else if (state.rough && fine(v, frame)) redraw(paint);
  else if (state.dirty.size) patch(paint, frame);
  copy(paint, state.frame!);
}

/** Whether the coast and the finest land that a view can show are there; what is missing is fetched. */
function fine(v: Paint['v'], view: LayerFrame): boolean {
  const area = landArea(view, v);
  const ready = closeLandReady(area, (view.dx * view.s * v.w) / CONTINENT);
  return coastReady(area) && ready;
}

const marginOf = ({ c, g }: Paint): number =>
  g.zoom > 1 && c.canvas.width * c.canvas.height < MAX_PIXELS ? MARGIN : 0;

/** Setting a size reallocates the surface, even when it stays the same. */
function resize({ canvas }: Context, width: number, height: number): void {
  if (canvas.width !== width) canvas.width = width;
  if (canvas.height !== height) canvas.height = height;
}

function redraw(paint: Paint): void {
  const { c, g, state } = paint;
  const { width, height } = c.canvas;
  const dx = width / g.w;
  const dy = height / g.h;
  const margin = marginOf(paint);
  const mx = Math.ceil(width * margin);
  const my = Math.ceil(height * margin);
  const [w, h] = [width + 2 * mx, height + 2 * my];
  resize(state.layer, w, h);
  state.turn = { x: 0, y: 0 };
  state.frame = { ...g, x: g.x + mx / dx, y: g.y + my / dy, w: w / dx, h: h / dy, dx, dy };
  state.key = state.wanted;
  state.marked = marked(paint);
  state.dirty.clear();
  state.rough = !fine(paint.v, state.frame);
  drawPart(paint, state.frame, 0, 0, w, h);
}

/** Notes the sectors that got a mark or lost it. */
function compare(paint: Paint): void {
  const { state } = paint;
  const now = marked(paint);
  for (const kind of ['revealed', 'isolated', 'targets'] as const) {
    for (const id of now[kind]) if (!state.marked[kind].has(id)) state.dirty.add(id);
    for (const id of state.marked[kind]) if (!now[kind].has(id)) state.dirty.add(id);
  }
  state.marked = now;
}

/** Draws the changed sectors again, with all that their sites and borders reach. */
function patch(paint: Paint, frame: LayerFrame): void {
  const { v, state } = paint;
  const { x, y, s, dx, dy } = frame;
  const { width, height } = state.layer.canvas;
  const patches: [left: number, top: number, width: number, height: number][] = [];
  for (const id of state.dirty) {
    const tile = tileOf(v, id);
    const reach = Math.max(2 * s, scaleLandmark(s, tile.kind)) + 12;
    const left = Math.max(0, Math.floor((x + (tile.x + 0.5) * s - reach) * dx));
    const top = Math.max(0, Math.floor((y + (tile.y + 0.5) * s - reach) * dy));
    const right = Math.min(width, Math.ceil((x + (tile.x + 0.5) * s + reach) * dx));
    const bottom = Math.min(height, Math.ceil((y + (tile.y + 0.5) * s + reach) * dy));
    if (left < right && top < bottom) patches.push([left, top, right - left, bottom - top]);
  }
  // Fine land that was let go comes back before anything is painted over it.
  const ready = patches.filter(([left, top, w, h]) => fine(v, part(frame, left, top, w, h))).length;
  if (ready < patches.length && !state.rough) return;
  state.dirty.clear();
  if (patches.length > MAX_PATCHES) redraw(paint);
  else for (const area of patches) drawPart(paint, frame, ...area);
}

/** Shows the ground of another scale while the player zooms. False when it does not cover the view. */
function stretch({ c, g, state }: Paint, frame: LayerFrame): boolean {
  const ratio = frame.s / g.s;
  const { width, height } = state.layer.canvas;
  const left = (frame.x - g.x * ratio) * frame.dx;
  const top = (frame.y - g.y * ratio) * frame.dy;
  const w = g.w * ratio * frame.dx;
  const h = g.h * ratio * frame.dy;
  if (ratio > STRETCH || ratio < 1 / STRETCH) return false;
  if (left < 0 || top < 0 || left + w > width || top + h > height) return false;
  const { dx, dy } = frame;
  c.save();
  c.scale(1 / ratio / dx, 1 / ratio / dy);
  c.translate(-left, -top);
  for (const { u, f, x, y, w: across, h: down } of pieces(state, 0, 0, width, height))
    // They overlap a little, so that no seam shows.
    c.drawImage(state.layer.canvas, u, f, across, down, x, y, across + 1, down + 1);
  c.restore();
  return true;
}

interface Piece {
  /** Its place on the layer's surface. */
  u: number;
  f: number;
  /** Its place in the layer. */
  x: number;
  y: number;
  w: number;
  h: number;
}

/** The parts of a rectangle of the layer that lie together on its surface: up to four, where it runs over the edges. */
function pieces({ layer, turn }: MapCanvasState, left: number, top: number, width: number, height: number): Piece[] {
  const { canvas } = layer;
  const spans = (
    from: number,
    length: number,
    shift: number,
    size: number,
  ): [at: number, place: number, n: number][] => {
    const place = (((from + shift) % size) + size) % size;
    const first = Math.min(length, size - place);
    return first < length
      ? [
          [from, place, first],
          [from + first, 0, length - first],
        ]
      : [[from, place, length]];
  };
  return spans(top, height, turn.y, canvas.height).flatMap(([y, f, h]) =>
    spans(left, width, turn.x, canvas.width).map(([x, u, w]) => ({ u, f, x, y, w, h })),
  );
}

/** Copies the view, in whole pixels, which keeps it sharp. */
function copy(paint: Paint, frame: LayerFrame): void {
  const { c, g, state } = paint;
  const { width, height } = c.canvas;
  const margin = marginOf(paint);
  const at = (): [left: number, top: number] => [
    Math.round((frame.x - g.x) * frame.dx),
    Math.round((frame.y - g.y) * frame.dy),
  ];
  const [x, y] = at();
  const right = missing(x, Math.ceil(width * margin));
  const down = missing(y, Math.ceil(height * margin));
  if (right.must || down.must) scroll(paint, frame, right.by, down.by);
  // One side a frame: the other can wait.
  else if (right.by) scroll(paint, frame, right.by, 0);
  else if (down.by) scroll(paint, frame, 0, down.by);
  const [left, top] = at();
  for (const piece of pieces(state, left, top, width, height)) {
    const { u, f, w, h } = piece;
    const [px, py] = [(piece.x - left) / frame.dx, (piece.y - top) / frame.dy];
    c.drawImage(state.layer.canvas, u, f, w, h, px, py, w / frame.dx, h / frame.dy);
  }
}

/** How far the layer should move for a view that begins there, and whether the view has left it. */
function missing(at: number, margin: number): { by: number; must: boolean } {
  const lead = Math.ceil(margin / 3);
  const strip = (left: number): number => Math.max(lead - left, Math.min(STRIP, margin - left));
  const after = 2 * margin - at;
  if (at < lead) return { by: -strip(at), must: at < 0 };
  if (after < lead) return { by: strip(after), must: after < 0 };
  return { by: 0, must: false };
}

/** Moves the layer over the board by whole pixels and draws only the strips that this lays bare. */
function scroll(paint: Paint, frame: LayerFrame, right: number, down: number): void {
  const { state } = paint;
  const { width, height } = state.layer.canvas;
  frame.x -= right / frame.dx;
  frame.y -= down / frame.dy;
  state.turn.x += right;
  state.turn.y += down;
  state.rough ||= !fine(paint.v, frame);
  if (Math.abs(right) >= width || Math.abs(down) >= height) {
    drawPart(paint, frame, 0, 0, width, height);
    return;
  }
  if (right) drawPart(paint, frame, right < 0 ? 0 : width - right, 0, Math.abs(right), height);
  if (!down) return;
  drawPart(paint, frame, Math.max(0, -right), down < 0 ? 0 : height - down, width - Math.abs(right), Math.abs(down));
}

/** The view of a rectangle of the layer, given in its pixels. */
const part = (frame: LayerFrame, left: number, top: number, width: number, height: number): LayerFrame => {
  const { x, y, dx, dy } = frame;
  return { ...frame, x: x - left / dx, y: y - top / dy, w: width / dx, h: height / dy };
};

/** Draws a rectangle of the layer, given in its pixels. */
function drawPart(paint: Paint, frame: LayerFrame, left: number, top: number, width: number, height: number): void {
  const { layer: c } = paint.state;
  const { dx, dy } = frame;
  for (const { u, f, x, y, w, h } of pieces(paint.state, left, top, width, height)) {
    c.save();
    c.beginPath();
    c.rect(u, f, w, h);
    c.clip();
    c.setTransform(dx, 0, 0, dy, u, f);
    c.lineCap = c.lineJoin = 'round';
    c.imageSmoothingQuality = 'high';
    drawTerrain({ ...paint, c, g: part(frame, x, y, w, h) }, dx);
    c.restore();
  }
}
