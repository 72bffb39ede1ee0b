import type { Commander, Cost } from '../../ground/records.ts';
import type { Cover, HarvestBatch, Placement } from '../../phone/kit/phone.ts';
import type { BuildJob } from '../../progression/construction-crews.ts';
import { eraFor } from '../../progression/eras/rules.ts';
import type { Context } from '../../../../shared/drawing/canvas.ts';
import type { SkyState } from '../../../../shared/drawing/daylight.ts';
import { district } from './buildings.ts';
import { wantCovers } from '../sky/covers.ts';
import { RAIN } from '../../../../shared/drawing/season-land.ts';
import { sitePictures } from './construction-site.ts';
import { defend } from './defense.ts';
import { forgetSmallSheets, stage } from './drawing.ts';
import { forgetSketch, sketchTown } from './first-sight.ts';
import {
  addHit,
  beginView,
  type CityFrame,
  type CityView,
  lastView,
  overlap,
  project,
  shown,
  type WorldPoint,
  type WorldRect,
} from './grid.ts';
import { reachesForest } from './ground/landscape.ts';
import { outerBadges, outerLife, outerLots, outerSigns } from './ground/outskirts.ts';
import { copyGround, prepareGround, restGround } from './ground/tiles.ts';
import { behindWalls, frontWalls } from './ground/walls.ts';
import { badges } from './labels.ts';
import { citizen, type Figure, parade } from './life/figures.ts';
import { assign, companion, type FeaturedWorker, heroShortcut, staff, townStaff, trophy } from './life/people.ts';
import { traffic } from './life/traffic.ts';
import { forgetGlows } from './lamps.ts';
import { isKindling, paintLight, putOut } from './light.ts';
import { isPictured, keepPictures } from './plot-pictures.ts';
import { linkPartner, outline, planningGrid } from './placement.ts';
import { ASTROLABE, terrace } from './places.ts';
import { type CityScene, hasScene, scene as sceneOf } from './scene.ts';
import { construction } from './tasks.ts';

/** One job of any kind; play seconds. */
export interface TownTask {
  start: number;
  end: number;
}

/**
 * A town as it is drawn: the seat's own record, the same with another layout, or what a visitor sees of it. What is
 * missing is not drawn.
 */
export interface Town extends Partial<
  Pick<Commander, 'id' | 'layout' | 'land' | 'food' | 'metal' | 'cores' | 'troops' | 'residents' | 'squad'>
> {
  /** Those of a visited town are not all known. */
  buildings?: Record<string, number>;
  /** All constructions; a host's record has `job` and `otherJobs` in their place. */
  jobs?: BuildJob[];
  job?: BuildJob | null;
  otherJobs?: BuildJob[];
  /** Construction crews. */
  builders?: number;
  buildCosts?: Record<string, Cost | null>;
  healing?: TownTask | null;
  wounded?: { count: number };
  study?: TownTask | null;
  training?: TownTask | null;
  refining?: TownTask | null;
  forging?: TownTask | null;
  factory?: { queue: TownTask[] };
  drills?: (TownTask & { id: string })[];
  /** Soldiers at home. */
  available?: number;
  plaza?: { levels: Record<string, number> };
  outskirts?: { levels: number[]; job?: (TownTask & { site: number }) | null };
  astrolabe?: { level: number; job?: TownTask | null };
  drone?: { level: number };
  /** Region of the trophy on show, −1 for none. */
  elite?: { display: number };
}

/** What threatens or protects the headquarters. */
export interface TownDefense {
  /** Allied soldiers on guard. */
  guards: number;
  shield: boolean;
  danger: boolean;
  assault: boolean;
}

/** One paint of a town. */
export interface CityPaintOptions extends CityFrame {
  lang?: string;
  /** Animation clock, ms; the page's when absent. */
  time?: number;
  /** Play seconds, for progress. */
  gameTime?: number;
  /** Reduced motion. */
  reduced?: boolean;
  sky?: SkyState | null;
  /** The season whose traces lie on the town, 0 to 3; the sky's when absent, and none without one. */
  season?: number | null;
  placement?: Placement | null;
  /** By producer: what it offers, or only the resource. */
  harvest?: Record<string, HarvestBatch | string> | null;
  shortcuts?: boolean;
  /** Where labels may not stand, in CSS pixels of the canvas. */
  occluded?: Cover[];
  defense?: TownDefense;
  /** Without badges, bubbles and shortcuts. */
  clear?: boolean;
  /** The caller paints on and on: what takes long is spread over several paints, and the town shows when it is whole. */
  patient?: boolean;
  selected?: string | null;
}

/** What the layers of one paint share. */
export interface TownPaint {
  c: Context;
  /** The camera, and what can be tapped. */
  view: CityView;
  town: Town;
  options: CityPaintOptions;
  /** Animation clock, s; it stands still under reduced motion. */
  t: number;
  /** Play seconds; the animation clock when the caller keeps no other. */
  now: number;
  /** The scale while it is large enough for details and nothing is being placed, else 0. */
  detail: number;
  /** The season whose traces lie on the town; -1 for none. */
  season: number;
  /** Where labels stand already. */
  taken: Cover[];
  /** One of them: the headquarters' roof, which only its own people's labels may cover. */
  crown: Cover | null;
}

/** Something that stands on a plot; in world units. */
export interface Plot {
  id: string;
  x: number;
  y: number;
  /** It is being placed. */
  ghost?: boolean;
}

/** From this scale on the town shows details. */
const DETAIL = 0.29;

/** Whether something standing at a point of the town could reach into the view. */
function inView({ left, right, top, bottom }: WorldRect, { x, y }: WorldPoint): boolean {
  return x + 165 > left && x - 165 < right && y + 225 > top && y - 240 < bottom;
}

/** How far beside the view plots keep their pictures, in world units. */
const BESIDE = 320;

/** The names of all pictures that these plots need, and the astrolabe's. */
const pictureNames = (town: Town, plots: readonly Plot[]): Set<string> =>
  new Set([ASTROLABE, ...plots.flatMap(({ id }) => (construction(town, id) ? [id, ...sitePictures(id)] : id))]);

/** Draws one plot beside the view whose picture is missing, so that a drag finds it ready, and lets go of far ones. */
function lookAhead(paint: TownPaint, scene: CityScene, { left, right, top, bottom }: WorldRect): void {
  const wide = { left: left - BESIDE, right: right + BESIDE, top: top - BESIDE, bottom: bottom + BESIDE };
  const close = scene.plots.filter((plot) => inView(wide, plot));
  const { canvas } = paint.c;
  keepPictures(canvas, pictureNames(paint.town, close));
  const k = paint.c.getTransform().a;
  const next = close.find(({ id }) => !isPictured(canvas, id, k));
  if (next) district(paint, next);
}

/** Buildings and people, the farther ones first. */
function districts(
  paint: TownPaint,
  scene: CityScene,
  plots: readonly Plot[],
  era: number,
  rect: WorldRect,
): FeaturedWorker[] {
  const { c, town, options, t, detail } = paint;
  const { placement, sky, defense } = options;
  const featured: FeaturedWorker[] = [];
  const workers = detail ? assign(town) : undefined;
  const actors = placement ? [] : traffic(scene, t, era, !detail, rect);
  const order: (Plot | Figure)[] = [...plots, ...actors].sort((a, b) => a.y - b.y);
  for (const entry of order) {
    if ('citizen' in entry) {
      // Who leaves through the gate disappears behind it.
      if (behindWalls(entry.x, entry.y) < 0) citizen(c, entry, t, detail, sky?.lamps);
      continue;
    }
    if (placement) {
      c.globalAlpha = overlap(town.layout![entry.id]!, placement) ? 0.35 : 0.58;
      district(paint, entry);
      c.globalAlpha = 1;
      continue;
    }
    district(paint, entry);
    const worker = workers?.get(entry.id);
    if (worker) featured.push(staff(paint, entry, worker));
    if (entry.id === 'hq') {
      trophy(paint, entry);
      defend(c, entry.x, entry.y, t, defense);
    }
  }
  return featured;
}

/** The yards belong to their buildings. */
function yardHits(view: CityView, scene: CityScene): void {
  const { x, y, s } = view.projection;
  for (const yard of scene.yards) {
    const point = project(yard.x, yard.y);
    addHit(view, yard.id, x + s * point.x, y + s * (point.y - 12), 146 * s);
  }
}

/** The first picture of a town, before a patient caller sees it: its plots are drawn, then its light. */
const [PLOTS, LIGHT, SHOWN] = [0, 1, 2];
const opened = new WeakMap<HTMLCanvasElement, number>();
/** How long a patient caller's paint may draw plots, ms. */
const LONGEST = 22;

/** Another screen takes the town's place: only what its next picture needs at once is kept. */
export function restTown(canvas: HTMLCanvasElement, town: Town): void {
  const view = lastView(canvas);
  if (!view || !hasScene(canvas)) return;
  const scene = sceneOf(canvas, town);
  const rect = shown(view.projection);
  putOut(canvas);
  forgetGlows();
  forgetSmallSheets();
  restGround(scene, view.projection, canvas.width, canvas.height);
  const kept = scene.plots.filter((plot) => inView(rect, plot));
  keepPictures(canvas, pictureNames(town, kept));
}

/** Draws a town and leaves with the canvas what can be tapped; false while a patient caller sees nothing of it yet. */
export function drawBase(canvas: HTMLCanvasElement, town: Town, options: CityPaintOptions = {}): boolean {
  if (options.patient && !hasScene(canvas)) {
    sceneOf(canvas, town);
    return false;
  }
  const { c, w, h } = stage(canvas);
  const { placement, sky } = options;
  const t = options.reduced ? 2.5 : (options.time ?? performance.now()) / 1000;
  const view = beginView(canvas, w, h, options);
  const { s } = view.projection;
  // The picture moves by whole pixels, so that nothing in it trembles against the ground.
  const ratio = canvas.width / w;
  const x = Math.round(view.projection.x * ratio) / ratio;
  const y = Math.round(view.projection.y * ratio) / ratio;
  const paint: TownPaint = {
    c,
    view,
    town,
    options,
    t,
    now: options.gameTime ?? t,
    detail: s >= DETAIL && !placement ? s : 0,
    season: options.season ?? sky?.id ?? -1,
    taken: options.occluded ? [...options.occluded] : [],
    crown: null,
  };
  const step = options.patient ? (opened.get(canvas) ?? PLOTS) : SHOWN;
  const opening = step < SHOWN;
  /** Ends the paint in which a part was first made; the next one goes on. */
  const rest = (part: number, done = true): boolean => {
    if (step !== part) return false;
    if (done) opened.set(canvas, step + 1);
    sketchTown(paint, scene, era);
    return true;
  };
  const scene = sceneOf(canvas, town);
  const era = eraFor(town.buildings?.hq ?? 1);
  const rect = shown(view.projection);
  const visible = (point: WorldPoint) => inView(rect, point);
  const plots = scene.plots.filter((plot) => plot.id !== placement?.id && visible(plot));
  const ghost = placement && { id: placement.id, ...project(placement.x, placement.y), ghost: true };
  const outskirts = placement ? [] : outerLots(town);
  const lots = outskirts.filter((lot) => visible(lot.point));

  const { season } = paint;
  const houses =
    season === RAIN && !placement
      ? scene.plots.map((plot) => ({ ...plot, level: town.buildings?.[plot.id] ?? 0 }))
      : [];
  const soil = { scene, era, placement, lots: outskirts, woods: reachesForest(rect), season, houses };
  const { width, height } = canvas;
  const spare = view.resting && !opening && !isKindling(canvas, view.projection);
  const ground = prepareGround(soil, { ...view.projection, x, y }, width, height, view.resting, opening, spare);
  if (!ground) {
    sketchTown(paint, scene, era);
    return false;
  }
  view.opening = opening;
  copyGround(c, ground);
  c.save();
  c.translate(x, y);
  c.scale(s, s);
  if (placement) {
    const others = scene.sites.filter((site) => site.id !== placement.id);
    planningGrid(c, town, placement, others, s, scene);
  } else {
    const square = scene.yards.find((yard) => yard.id === 'barracks');
    const point = square && project(square.x, square.y);
    if (point && visible(point)) parade(c, point.x, point.y, town.available ?? town.troops ?? 0, t);
    outerLife(paint, lots);
  }
  if (options.patient) view.deadline = performance.now() + LONGEST;
  const featured = districts(paint, scene, plots, era, rect);
  if (ghost) {
    district(paint, ghost);
    outline(c, ghost.x, ghost.y, placement.valid, s, t);
    linkPartner(c, town, placement, s);
  } else {
    if (spare && !ground.ahead) lookAhead(paint, scene, rect);
    frontWalls(c, plots, () => copyGround(c, ground));
    companion(paint, plots);
  }
  const terraceBadge = placement ? undefined : terrace(paint);
  c.restore();
  if (rest(PLOTS, !view.unfinished)) return false;

  if (sky && !placement) {
    const levels = town.buildings ?? {};
    paintLight(c, view.projection, sky, t, {
      scene,
      levels,
      ranks: town.plaza?.levels ?? {},
      lots: outskirts,
      season: sky.id,
    });
  }
  if (rest(LIGHT)) return false;
  forgetSketch(canvas);
  wantCovers();
  outerSigns(paint, lots);
  badges(paint, ghost && visible(ghost) ? [...plots, ghost] : plots);
  if (placement) return true;
  if (options.shortcuts && paint.detail && !options.clear) heroShortcut(paint, scene);
  yardHits(view, scene);
  terraceBadge?.();
  outerBadges(paint, lots);
  if (paint.detail && !options.clear) townStaff(paint, featured);
  return true;
}
