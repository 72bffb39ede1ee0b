/** The strategic map on its canvas. */
import { isCalm } from '../../../shared/drawing/calm.ts';
import type { Context } from '../../../shared/drawing/canvas.ts';
import { closeLand, closeLandReady, CONTINENT } from '../../../shared/drawing/close-land.ts';
import { attend } from '../../../shared/drawing/idle.ts';
import { seasonOnLand } from '../../../shared/drawing/season-land.ts';
import { coastReady } from '../../../shared/drawing/shores.ts';
import type { WorldArmy } from '../../snapshot.ts';
import { type Point, SECTOR_HEIGHT, SECTOR_WIDTH } from '../../ground/geometry.ts';
import { marchPosition } from '../../ground/position.ts';
import { isChanging, isHeldBack } from './conquest.ts';
import { type HitBox, isFading } from './labels.ts';
import { paintLand, picturesReady, sectorsIn } from './land.ts';
import { noteCrossings } from './encounters.ts';
import { isOpening, noteShares } from './gift.ts';
import { lay, newMosaic, outdate, pictured, rest, type View } from './mosaic.ts';
import { cover, overlay, stageOf } from './overlay.ts';
import { miniMap, paintFarLand } from './overview.ts';
import { lightArt } from './preferences.ts';
import { arrange, type LandscapeOptions, type MapTarget, type Scene } from './scene.ts';
import type { Frame } from './stage.ts';
import { standingHit } from './standing-hit.ts';

export interface Landscape {
  /**
   * Paints a frame. True while finer parts of the picture are still to come or a land changes hands: ask again on the next
   * animation frame, not after a pause.
   */
  draw(frame: Frame): boolean;
  /** What lies under a point of the canvas, in CSS pixels. */
  hit(u: number, v: number): MapTarget | null;
  /** Where an army is now, in map units. */
  locate(army: WorldArmy): Point | null;
}

/** The painted land outlives every snapshot: a new one only repaints what it changed. */
const mosaic = newMosaic();
/** The canvas that showed it last. */
let screen: HTMLCanvasElement | undefined;
const forget = (canvas: HTMLCanvasElement): void => {
  if (canvas === screen) rest(mosaic);
};
/** What the squares show, or will show as soon as they are painted. */
let shown: { key: string; looks: string[] } | undefined;

/** How long the first picture waits for the last sheets, in milliseconds; without the land itself it makes no sense. */
const PATIENCE = 5000;
let firstFrame: number | undefined;

/** Clouds and daylight change so slowly that nobody sees a step of this time, ms. */
const DRIFTS = 300;

/** How long lamps take to light up once their buildings stand there, ms. */
const KINDLING = 600;
/** Since when the picture shows what stands on the land; nothing while there is only the land. */
let built: number | undefined;

/** How brightly lamps burn, 0 to 1. */
function kindled(calm: boolean): number {
  if (!mosaic.whole && !mosaic.still) built = undefined;
  else built ??= performance.now();
  if (built === undefined) return 0;
  return calm ? 1 : Math.min(1, (performance.now() - built) / KINDLING);
}

/** How far a sector's buildings reach into its neighbours, in units. */
const REACH = 14;

/** `waits` lands keep their last picture a moment longer. */
function refresh(scene: Scene, key: string, waits: (sector: number) => boolean): void {
  if (shown?.key !== key) {
    outdate(mosaic);
    shown = { key, looks: [...scene.looks] };
    return;
  }
  const { looks } = shown;
  scene.looks.forEach((look, i) => {
    if (look === looks[i] || waits(i + 1)) return;
    looks[i] = look;
    const { x, y } = scene.places[i]!.t;
    const [w, h] = [SECTOR_WIDTH / 2 + REACH, SECTOR_HEIGHT / 2 + REACH];
    outdate(mosaic, { left: x - w, right: x + w, top: y - h, bottom: y + h });
  });
}

/** Units beyond the map's edge that a view may show: close up, a border town can stand in the middle. */
const BEYOND = 60;

/** Keeps the middle of a view that reaches `half` units to either side on the map, of which the last `covered` ones are hidden. */
function within(n: number, half: number, covered: number): number {
  const least = Math.min(250, Math.max(0, half - BEYOND));
  return Math.min(500 - least + covered, Math.max(least, n));
}

/**
 * The canvas's size in device pixels. Without its styles it is as large as its bitmap, and each frame would make both
 * larger; so the window limits it, also for those who have zoomed into the page.
 */
function bitmapOf({ width, height, ratio }: Frame): [width: number, height: number] {
  const { clientWidth, clientHeight } = document.documentElement;
  return [
    Math.round(Math.min(width, Math.max(innerWidth, clientWidth)) * ratio),
    Math.round(Math.min(height, Math.max(innerHeight, clientHeight)) * ratio),
  ];
}

export function landscape(options: LandscapeOptions): Landscape {
  const scene = arrange(options);
  const { canvas, c: camera } = options;
  noteCrossings(camera, options.s.world.encounters);
  noteShares(camera, options.s.world.depots, options.now());
  const context: Context = canvas.getContext('2d')!;
  let hits: HitBox[] = [];
  let last: Frame | undefined;
  let mini = '';

  return {
    draw(frame) {
      const { width, height, z, ratio, covered = { right: 0, bottom: 0 } } = frame;
      if (!width || !height || !canvas.isConnected) return false;
      const [pw, ph] = bitmapOf(frame);
      if (canvas.width !== pw) canvas.width = pw;
      if (canvas.height !== ph) canvas.height = ph;
      camera.x = within(camera.x, width / z / 2, covered.right / z);
      camera.y = within(camera.y, height / z / 2, covered.bottom / z);
      last = frame;
      screen = canvas;
      attend(canvas, forget);

      const light = lightArt();
      const calm = isCalm();
      const choice = scene.s.war?.outbreak?.choice ?? 0;
      const ready = picturesReady();
      const clock = options.now();
      const moment = { clock, calm, light };
      refresh(
        scene,
        `${ready} ${camera.layer} ${light} ${ratio} ${choice}`,
        (id) => !calm && isHeldBack(scene, clock, id),
      );

      // Squares that lack half of their buildings would all be painted twice.
      firstFrame ??= performance.now();
      const patient = performance.now() < firstFrame + PATIENCE;
      const worthPainting = light || !ready.includes('0') || (!patient && ready.startsWith('1'));

      const scale = z * ratio;
      const view: View = {
        scale,
        left: Math.round(pw / 2 - camera.x * scale),
        top: Math.round(ph / 2 - camera.y * scale),
        width: pw,
        height: ph,
      };
      context.setTransform(1, 0, 0, 1, 0, 0);
      context.imageSmoothingQuality = 'low';
      const complete = lay(
        context,
        mosaic,
        view,
        worthPainting
          ? {
              paint: (c, area) => paintLand(c, area, z, ratio, scene, light),
              ready: (area) => light || (coastReady(area) && closeLandReady(area, scale)),
            }
          : null,
        (area) => {
          context.save();
          context.translate(view.left, view.top);
          context.scale(scale, scale);
          paintFarLand(context, scene, area, light);
          // On a slow line the squares in view are there long before the whole land.
          if (!light && !mosaic.whole)
            closeLand(context, area, 1, scale, () => seasonOnLand(context, scene.season, 0, 0, CONTINENT, CONTINENT));
          context.restore();
        },
        {
          key: `${camera.id} ${Math.floor(clock / DRIFTS)}`,
          paint(c) {
            c.save();
            c.scale(ratio, ratio);
            cover(stageOf(c, scene, frame, moment));
            c.restore();
          },
        },
      );
      context.setTransform(ratio, 0, 0, ratio, 0, 0);
      const [w, h] = [width / z / 2, height / z / 2];
      const { x, y } = camera;
      const seen = [...sectorsIn({ left: x - w, right: x + w, top: y - h, bottom: y + h }, 12)];
      const part = pictured(mosaic);
      const stands = (id: number): boolean => {
        const p = scene.places[id - 1]!;
        return !part || (p.x > part.left && p.x < part.right && p.y > part.top && p.y < part.bottom);
      };
      hits = overlay(stageOf(context, scene, frame, moment), frame, kindled(calm), seen, seen.filter(stands));

      const state = `${camera.x} ${camera.y} ${z} ${camera.layer} ${camera.path} ${ready} ${width} ${height}`;
      if (state !== mini) miniMap(scene, frame, light);
      mini = state;
      return !complete || isFading() || (!calm && (isChanging(scene, clock) || isOpening(camera, clock)));
    },

    hit(u, v) {
      for (let i = hits.length - 1; i >= 0; i--) {
        const { x, y, w, h, id } = hits[i]!;
        if (Math.abs(u - x) <= w / 2 && Math.abs(v - y) <= h / 2) return id;
      }
      return last ? standingHit(scene, last, u, v) : null;
    },

    locate: (army) => marchPosition(army, scene.byId.get(army.player), scene.places[army.sector - 1], options.now()),
  };
}
