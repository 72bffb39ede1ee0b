import { isCalm } from '../../../../shared/drawing/calm.ts';
import { inPassing } from '../../../../shared/drawing/sheets.ts';
import { citySky } from '../../../../shared/drawing/daylight.ts';
import { drawBuilding } from '../../art/town/buildings.ts';
import { cityPan } from '../../art/town/grid.ts';
import { drawHero } from '../../art/town/life/people.ts';
import { type CityPaintOptions, drawBase, restTown } from '../../art/town/renderer.ts';
import { drawFirstLand } from '../../art/world-map/first-land.ts';
import { player } from '../kit/board.ts';
import { own } from '../kit/lookups.ts';
import { unavailable } from '../kit/orders.ts';
import { pictures } from '../kit/patch.ts';
import type { Painter, PaintOptions, Phone } from '../kit/phone.ts';
import { lang } from '../kit/text.ts';
import { onRoad } from '../lane/road.ts';
import { muteSiegeAudio } from '../siege-film/audio.ts';
import { advanceFilm } from '../siege-film/film.ts';
import { cityOverlays } from './cameras.ts';
import { allHere, attachNew, needAll, screens } from './later.ts';

/** Milliseconds between frames: while something moves under the thumb, and otherwise. */
const FAST = 1000 / 60;
const CALM = 40;
/** A frame that comes this much early still counts. */
const TOLERANCE = 0.35;
/** Milliseconds between frames of what lies behind a dialog: a lane battle, and anything else. */
const BEHIND_BATTLE = 80;
const BEHIND = 200;

/** Steering: road widths a second while a button is held, the longest step, and the time between two orders. */
const AIM_SPEED = 0.95;
const LONGEST_STEP = 0.08;
const MOVE_EVERY = 45;
/** The host takes the wheel back from a player who is silent for long. */
const MOVE_AGAIN = 800;

/** A picture whose sheet is on the way is tried again after this. */
const PICTURE_RETRY = 120;
/** A toast that ends is taken away no sooner than this after a render. */
const TOAST_CHECK = 600;

/** Calls something when the page has nothing to do; not every browser tells. */
const whenQuiet = (work: () => void): void => {
  if ('requestIdleCallback' in window) requestIdleCallback(work);
  else work();
};

function sendSteering(phone: Phone, now: number): void {
  const { battle, drag } = phone;
  if (!battle || phone.dialog || phone.film || unavailable(phone)) return;
  if (drag?.dir) {
    const seconds = Math.max(0, Math.min(LONGEST_STEP, (now - drag.at) / 1000));
    drag.x = onRoad(drag.x + drag.dir * seconds * AIM_SPEED);
    drag.at = now;
    phone.nextX = drag.x;
  }
  const silence = now - phone.lastMove;
  if (phone.nextX === null && (phone.manual || drag) && silence > MOVE_AGAIN) phone.nextX = phone.heldAim;
  if (phone.nextX === null || silence < MOVE_EVERY) return;
  phone.heldAim = onRoad(phone.nextX);
  phone.nextX = null;
  phone.lastMove = now;
  phone.send({ type: 'move', x: phone.heldAim, army: battle.army });
}

/** Pixels of the city that head and bottom controls take. */
function insets(phone: Phone, canvas: HTMLCanvasElement): { top: number; bottom: number } {
  const { clientWidth: w, clientHeight: h } = canvas;
  const { innerWidth, innerHeight } = window;
  const ribbon = w <= 510 && innerWidth <= 510 && innerHeight >= innerWidth;
  const floating = innerWidth <= 510 && innerHeight >= 640;
  const wide = w / h > 0.68;
  if (phone.placement) {
    const bar = canvas.parentElement?.querySelector<HTMLElement>('.vr-placement');
    return { top: 8, bottom: (bar?.offsetHeight ?? 100) + 13 };
  }
  const top = floating
    ? phone.hudHeight + Math.min(82, 0.11 * h)
    : ribbon
      ? Math.min(100, Math.round(0.205 * h))
      : wide
        ? Math.round(0.16 * h)
        : 8;
  const bottom = ribbon
    ? h < 495
      ? 84
      : 140
    : h < 400
      ? Math.round(0.13 * h)
      : wide
        ? Math.max(103, Math.round(0.14 * h))
        : 80;
  return { top, bottom };
}

function defense(phone: Phone): CityPaintOptions['defense'] {
  const { v, m } = phone;
  const home = player(phone, m.id);
  const attacks = v.rallies.filter((rally) => rally.tile === m.home);
  return {
    shield: (home?.shieldUntil ?? 0) > v.time,
    guards: home?.reinforcements ?? 0,
    danger: attacks.length > 0,
    assault: attacks.some((rally) => rally.phase === 'siege'),
  };
}

/** The town is being drawn for the first time: the sooner the next frame, the sooner it shows. */
let opening = false;

function paintCity(phone: Phone, canvas: HTMLCanvasElement, options: PaintOptions): void {
  const { v, m } = phone;
  const { placement, clearMap, dialog } = phone;
  const city: CityPaintOptions = {
    ...options,
    ...phone.cityCam,
    ...insets(phone, canvas),
    harvest: phone.embedded && !placement && !unavailable(phone) ? m.harvest : null,
    shortcuts: true,
    sky: phone.seasonalLight && !placement ? citySky(v.season, v.time) : null,
    season: phone.seasonalLight ? citySky(v.season, v.time).id : null,
    reduced: isCalm(),
    occluded: cityOverlays(phone, canvas),
    defense: defense(phone),
    placement,
    clear: clearMap && !placement,
    selected: dialog === 'building' ? phone.building : phone.cityFocus,
    patient: true,
  };
  opening = !drawBase(canvas, m, city);
  const site = phone.centerSite;
  if (!site || opening) return;
  // The pan needs the scale that this paint has just worked out.
  Object.assign(phone.cityCam, cityPan(canvas, site.x, site.y));
  phone.centerSite = null;
  drawBase(canvas, m, { ...city, ...phone.cityCam });
}

/** Draws a portrait or a building once, and again only when it would look different. */
function paintStill(phone: Phone, canvas: HTMLCanvasElement, kind: 'hero' | 'building', now: number): void {
  const { hero, ceremony = '', building, level: shown } = canvas.dataset;
  const id = (kind === 'hero' ? hero : building) ?? '';
  const level = kind === 'building' ? Number(shown) || Math.max(1, own(phone.m.buildings, id) ?? 0) : 0;
  const { clientWidth, clientHeight } = canvas;
  const signature = [kind, id, ceremony, level, clientWidth, clientHeight, devicePixelRatio].join();
  const known = pictures.get(canvas);
  if (known && (known.signature === signature || now < known.retryAt)) return;
  const drawn = kind === 'hero' ? drawHero(canvas, id, { dressed: ceremony === '1' }) : drawBuilding(canvas, id, level);
  pictures.set(canvas, drawn ? { signature, retryAt: 0 } : { signature: '', retryAt: now + PICTURE_RETRY });
}

/** Pictures that may stand on any screen; a screen's own canvases come with it. */
export const canvases: Record<string, Painter> = {
  land: ({ v, mapCam }, canvas) => drawFirstLand(canvas, v, mapCam),
  base: paintCity,
  hero: (phone, canvas, { time }) => paintStill(phone, canvas, 'hero', time),
  building: (phone, canvas, { time }) => paintStill(phone, canvas, 'building', time),
};

interface Loop {
  suspend(): void;
  resume(): void;
}

/** The loop that paints every canvas, sends the steering and ends the toast. */
export function loop(phone: Phone): Loop {
  let frame = 0;
  let lastPaint = 0;
  let lastBackdrop = 0;
  /** The canvas on which the city was painted last. */
  let home: HTMLCanvasElement | null = null;

  /** Whether this frame is due; the schedule keeps fractions, so that uneven displays do not slow it down. */
  function due(now: number): boolean {
    const interval = phone.battle || phone.points.size || opening ? FAST : CALM;
    const elapsed = now - lastPaint;
    if (elapsed + TOLERANCE < interval) return false;
    lastPaint = elapsed > 2 * interval ? now : lastPaint + interval;
    return true;
  }

  function paint(now: number): void {
    frame = requestAnimationFrame(paint);
    const { root, battle, film } = phone;
    if (!phone.v || root.hidden || document.hidden) return;
    if (phone.until && now > phone.until && now - phone.lastRender > TOAST_CHECK) {
      phone.until = 0;
      phone.render();
    }
    sendSteering(phone, now);
    if (!due(now)) return;
    opening = false;
    if (film) advanceFilm(phone, now);

    const backdrop = !phone.dialog || now - lastBackdrop >= (battle ? BEHIND_BATTLE : BEHIND);
    if (backdrop) lastBackdrop = now;
    const surface = film ? phone.theater : backdrop ? root : phone.regions.modal;
    const options = { lang: lang(), time: now, color: phone.m.color, gameTime: phone.v.time, backdrop };
    if (home && phone.tab !== 'base') {
      restTown(home, phone.m);
      home = null;
    }
    for (const canvas of surface.querySelectorAll<HTMLCanvasElement>('canvas[data-art]')) {
      const { art = '' } = canvas.dataset;
      if (art === 'base') home = canvas;
      const painter = own(canvases, art) ?? own(screens.canvases, art);
      if (!canvas.clientWidth || !canvas.clientHeight) continue;
      if (phone.regions.modal.contains(canvas)) inPassing(() => painter?.(phone, canvas, options));
      else painter?.(phone, canvas, options);
    }
    // The first screen stands: now the others may come.
    if (!opening && !allHere()) whenQuiet(needAll);
    attachNew(phone);
  }

  return {
    suspend() {
      cancelAnimationFrame(frame);
      frame = 0;
      phone.root.classList.remove('vr-panning');
      phone.drag = null;
      phone.gesture = null;
      phone.points.clear();
      phone.nextX = null;
      phone.manual = false;
      phone.mix?.stop();
      phone.lastCue = null;
      muteSiegeAudio();
    },
    resume() {
      if (document.hidden || frame) return;
      lastPaint = 0;
      frame = requestAnimationFrame(paint);
    },
  };
}
