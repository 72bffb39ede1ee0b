/** The world map: the shared board on a canvas, drawn from a snapshot. */
import type { PhoneMapCamera } from '../../phone/kit/phone.ts';
import { isCalm } from '../../../../shared/drawing/calm.ts';
import { clamp, offscreen } from '../../../../shared/drawing/canvas.ts';
import { surveyed } from '../../../../shared/drawing/continent.ts';
import type { SkyState } from '../../../../shared/drawing/daylight.ts';
import { attend } from '../../../../shared/drawing/idle.ts';
import { air } from './air.ts';
import { worldCamera } from './camera.ts';
import { type BoardView, type MapCanvasState, maps, type Paint, stage, type WorldCamera } from './canvas-state.ts';
import { CYAN, RED } from '../../../../shared/drawing/map-signs.ts';
import { operations } from './operations.ts';
import { roadNetwork } from './roads.ts';
import { ranks } from './sites.ts';
import { baseStatus, jointChevrons, provinceSites, roomCalls, selectedSector } from './status.ts';
import { terrain } from './terrain-layer.ts';

export { stage } from './canvas-state.ts';

/** One paint of the board. */
export interface WorldPaintOptions extends Partial<PhoneMapCamera> {
  lang?: string;
  /** Animation clock, ms. */
  time?: number;
  /** Play seconds; replaces the extrapolated time. */
  worldTime?: number;
  selected?: number;
  /** Key of the followed operation. */
  follow?: string | null;
  /** For a projector: public information at larger sizes. */
  wall?: boolean;
  /** Hour and weather; none means a plain day. */
  sky?: SkyState | null;
}

/** The moment of all animations while nothing may move, seconds. */
const STILL = 2.5;
/** Seconds that armies may run ahead of the last snapshot. */
const AHEAD = 0.3;

const freshState = (camera: WorldCamera): MapCanvasState => ({
  layer: offscreen(1, 1),
  turn: { x: 0, y: 0 },
  key: null,
  frame: null,
  rough: false,
  dirty: new Set(),
  marked: { revealed: new Set(), isolated: new Set(), targets: new Set() },
  advice: [],
  steady: 0,
  snapshot: null,
  view: '',
  wanted: '',
  camera,
  seen: Number.NaN,
  since: 0,
  tiles: [],
  layout: '',
  roads: null,
  realms: null,
  sides: '',
  surveyed: false,
  palette: new Map(),
  commanders: new Map(),
  occupied: { edges: new Float64Array(256), count: 0 },
  hits: [],
  bases: [],
  transit: null,
});

const forget = (canvas: HTMLCanvasElement): boolean => maps.delete(canvas);

/** Draws the board. Taps are answered from this paint until the next one. */
export function drawWorld(canvas: HTMLCanvasElement, v: BoardView, options: WorldPaintOptions = {}): void {
  if (!v.tiles?.length) return;
  const { time = performance.now(), wall = false, selected = -1, follow = null } = options;
  const [c] = stage(canvas);
  const g = worldCamera(canvas, v, options);
  attend(canvas, forget);
  let state = maps.get(canvas);
  if (!state) maps.set(canvas, (state = freshState(g)));
  if (state.snapshot !== v || state.surveyed !== surveyed()) survey(state, v);
  if (state.seen !== v.time) {
    state.seen = v.time;
    state.since = time;
  }
  const stopped = v.paused || v.offline;
  const now = options.worldTime ?? v.time + (stopped ? 0 : clamp((time - state.since) / 1000, 0, AHEAD));
  const paint: Paint = {
    c,
    g,
    v,
    me: wall ? null : (v.me ?? null),
    palette: state.palette,
    commanders: state.commanders,
    t: isCalm() ? STILL : time / 1000,
    now,
    lang: options.lang === 'en' ? 'en' : 'fr',
    season: options.sky?.id ?? -1,
    wall,
    selected,
    follow,
    state,
  };

  terrain(paint);
  air(paint, options.sky);
  ranks(paint);
  state.camera = g;
  baseStatus(paint);
  provinceSites(paint);
  jointChevrons(paint);
  selectedSector(paint);
  operations(paint);
  roomCalls(paint);
}

/** Notes what a new snapshot changes for the ground and its roads. */
function survey(state: MapCanvasState, v: BoardView): void {
  state.palette = new Map(v.players.map(({ id, color }) => [id, color || CYAN]));
  state.palette.set('ai', RED);
  state.commanders = new Map(v.players.map((p) => [p.id, p]));

  const { tiles } = state;
  let rebuilt = tiles.length !== v.tiles.length;
  // Snapshots share the sectors that stayed as they were.
  if (tiles !== v.tiles) {
    v.tiles.forEach((tile, id) => {
      const old = tiles[id];
      if (old === tile) return;
      if (old?.kind !== tile.kind) rebuilt = true;
      if (old?.owner !== tile.owner || old.level !== tile.level) state.dirty.add(id);
    });
    state.tiles = v.tiles;
  }
  if (rebuilt) state.key = null;
  const members = v.players.map(({ id, alliance, color }) => [id, alliance, color]);
  const sides = [...members, ...v.alliances.map(({ id, leader }) => [id, leader])].join('/');
  if (state.dirty.size || state.sides !== sides) state.realms = null;
  state.sides = sides;
  state.surveyed = surveyed();
  const layout = `${v.w}/${v.h}/${v.season}/${state.surveyed}/${v.players.map(({ home }) => home).join('/')}`;
  if (!rebuilt && state.layout === layout) return;
  state.layout = layout;
  state.roads = roadNetwork(v);
  state.key = null;
}
