import { citySky } from '../../art/sky/clock.ts';
import { sheet } from '../../art/sheets.ts';
import { drawBuilding } from '../../art/town/buildings.ts';
import { cityPan } from '../../art/town/grid.ts';
import { drawHero } from '../../art/town/people.ts';
import { drawBase, type CityPaintOptions } from '../../art/town/renderer.ts';
import { operationKey } from '../../art/world-map/camera.ts';
import { muteSiegeAudio } from '../siege-film/renderer.ts';
import { drawBreach } from '../../events/breach/renderer.ts';
import { own } from '../kit/display.ts';
import { onRoad } from './gestures.ts';
import { pictures } from '../kit/patch.ts';
import type { PaintOptions, Shell } from '../kit/state.ts';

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
/** The other screens' painters are asked for again after this. */
const FETCH_RETRY = 3000;
/** A toast that ends is taken away no sooner than this after a render. */
const TOAST_CHECK = 600;

/** Painters of screens that come later; the first screen does not wait for them. */
const laterPainters = () =>
  Promise.all([import('../../art/world-map/renderer.ts'), import('../../art/lane/renderer.ts')]).then(
    ([{ drawWorld }, { drawBattle }]) => ({ drawWorld, drawBattle }),
  );

export interface Loop {
  suspend(): void;
  resume(): void;
}

/** The loop that paints every canvas, sends the steering and ends the toast. */
export function loop(shell: Shell): Loop {
  const { state, root, screens, regions } = shell;
  const stillness = matchMedia('(prefers-reduced-motion: reduce)');
  let frame = 0;
  let lastPaint = 0;
  let lastBackdrop = 0;
  let illustrated = false;
  let painters: Awaited<ReturnType<typeof laterPainters>> | undefined;
  let fetching = false;

  /** Asks for the other screens' painters until they are here. */
  async function fetchPainters(): Promise<void> {
    fetching = true;
    painters = await laterPainters().catch(() => undefined);
    if (!painters) setTimeout(() => (fetching = false), FETCH_RETRY);
  }

  function sendSteering(now: number): void {
    const { battle, drag } = state;
    if (!battle || state.dialog || state.film || shell.unavailable()) return;
    if (drag?.dir) {
      const seconds = Math.max(0, Math.min(LONGEST_STEP, (now - drag.at) / 1000));
      drag.x = onRoad(drag.x + drag.dir * seconds * AIM_SPEED);
      drag.at = now;
      state.nextX = drag.x;
    }
    const silence = now - state.lastMove;
    if (state.nextX === null && (state.manual || drag) && silence > MOVE_AGAIN) state.nextX = state.heldAim;
    if (state.nextX === null || silence < MOVE_EVERY) return;
    state.heldAim = onRoad(state.nextX);
    state.nextX = null;
    state.lastMove = now;
    shell.send({ type: 'move', x: state.heldAim, army: battle.army });
  }

  /** Pixels of the city that head and bottom controls take. */
  function insets(canvas: HTMLCanvasElement): { top: number; bottom: number } {
    const { clientWidth: w, clientHeight: h } = canvas;
    const { innerWidth, innerHeight } = window;
    const ribbon = w <= 510 && innerWidth <= 510 && innerHeight >= innerWidth;
    const floating = innerWidth <= 510 && innerHeight >= 640;
    const wide = w / h > 0.68;
    if (state.placement) {
      const bar = canvas.parentElement?.querySelector<HTMLElement>('.vr-placement');
      return { top: 8, bottom: (bar?.offsetHeight ?? 100) + 13 };
    }
    const top = floating
      ? shell.hudHeight() + Math.min(82, 0.11 * h)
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

  function defense(): CityPaintOptions['defense'] {
    const { v, m } = shell;
    const home = shell.player(m.id);
    const attacks = v.rallies.filter((rally) => rally.tile === m.home);
    return {
      shield: (home?.shieldUntil ?? 0) > v.time,
      guards: home?.reinforcements ?? 0,
      danger: attacks.length > 0,
      assault: attacks.some((rally) => rally.phase === 'siege'),
    };
  }

  function paintCity(canvas: HTMLCanvasElement, options: PaintOptions): void {
    const { v, m } = shell;
    const { placement, clearMap, dialog } = state;
    const city: CityPaintOptions = {
      ...options,
      ...state.cityCam,
      ...insets(canvas),
      harvest: shell.embedded && !placement && !shell.unavailable() ? m.harvest : null,
      shortcuts: true,
      sky: state.seasonalLight && !placement ? citySky(v.season, v.time) : null,
      reduced: stillness.matches || document.documentElement.classList.contains('calm'),
      occluded: shell.cityOverlays(canvas),
      defense: defense(),
      placement,
      clear: clearMap && !placement,
      selected: dialog === 'building' ? state.building : state.cityFocus,
    };
    drawBase(canvas, m, city);
    const site = state.centerSite;
    if (!site) return;
    // The pan needs the scale that this paint has just worked out.
    Object.assign(state.cityCam, cityPan(canvas, site.x, site.y));
    state.centerSite = null;
    drawBase(canvas, m, { ...city, ...state.cityCam });
  }

  function paintMap(canvas: HTMLCanvasElement, options: PaintOptions): void {
    const order = state.watching === null ? undefined : shell.operation(state.watching);
    const follow = order ? operationKey(order) : null;
    painters?.drawWorld(canvas, shell.v, { ...options, ...state.mapCam, selected: state.tile, follow });
  }

  /** Draws a portrait or a building once, and again only when it would look different. */
  function paintStill(canvas: HTMLCanvasElement, kind: 'hero' | 'building', now: number): void {
    const { hero, ceremony = '', building } = canvas.dataset;
    const id = (kind === 'hero' ? hero : building) ?? '';
    const level = kind === 'building' ? Math.max(1, own(shell.m.buildings, id) ?? 0) : 0;
    const { clientWidth, clientHeight } = canvas;
    const signature = [kind, id, ceremony, level, clientWidth, clientHeight, devicePixelRatio].join();
    const known = pictures.get(canvas);
    if (known && (known.signature === signature || now < known.retryAt)) return;
    const drawn =
      kind === 'hero' ? drawHero(canvas, id, { dressed: ceremony === '1' }) : drawBuilding(canvas, id, level);
    pictures.set(canvas, drawn ? { signature, retryAt: 0 } : { signature: '', retryAt: now + PICTURE_RETRY });
  }

  function paintCanvas(canvas: HTMLCanvasElement, options: PaintOptions, backdrop: boolean): void {
    const { panels, m } = shell;
    const { time } = options;
    switch (canvas.dataset.art) {
      case 'world':
        return paintMap(canvas, options);
      case 'base':
        return paintCity(canvas, options);
      case 'battle':
        return painters?.drawBattle(canvas, state.battle, options, screens.lane.lead(time));
      case 'breach':
        return m.breach?.live ? drawBreach(canvas, m.breach.live, { ...options, me: m.id }) : undefined;
      case 'league':
        return panels.league.paint(canvas, time);
      case 'storm':
        return panels.tarrowen.storm.paint(canvas, time);
      case 'visit':
        return panels.plaza.paint(canvas, options);
      case 'urban':
        return backdrop ? panels.urban.paint(canvas, options) : undefined;
      case 'hero':
      case 'building':
        return paintStill(canvas, canvas.dataset.art, time);
      default:
    }
  }

  /** Whether this frame is due; the schedule keeps fractions, so that uneven displays do not slow it down. */
  function due(now: number): boolean {
    const interval = state.battle || state.points.size ? FAST : CALM;
    const elapsed = now - lastPaint;
    if (elapsed + TOLERANCE < interval) return false;
    lastPaint = elapsed > 2 * interval ? now : lastPaint + interval;
    return true;
  }

  function paint(now: number): void {
    frame = requestAnimationFrame(paint);
    if (!state.v || root.hidden || document.hidden) return;
    if (!illustrated && sheet('ui-icons')) {
      illustrated = true;
      root.classList.add('vr-illustrated');
    }
    if (state.until && now > state.until && now - state.lastRender > TOAST_CHECK) {
      state.until = 0;
      shell.render();
    }
    sendSteering(now);
    if (!due(now)) return;
    if (state.film) screens.film.paintFilm(now);

    const backdrop = !state.dialog || now - lastBackdrop >= (state.battle ? BEHIND_BATTLE : BEHIND);
    if (backdrop) lastBackdrop = now;
    const surface = state.film ? shell.theater : backdrop ? root : regions.modal;
    const options = { lang: shell.lang, time: now, color: shell.m.color, gameTime: shell.v.time };
    for (const canvas of surface.querySelectorAll<HTMLCanvasElement>('canvas[data-art]')) {
      if (canvas.clientWidth && canvas.clientHeight) paintCanvas(canvas, options, backdrop);
    }
    if (!fetching) void fetchPainters();
  }

  return {
    suspend() {
      cancelAnimationFrame(frame);
      frame = 0;
      root.classList.remove('vr-panning');
      state.drag = null;
      state.gesture = null;
      state.points.clear();
      state.nextX = null;
      state.manual = false;
      state.mix?.stop();
      state.lastCue = null;
      muteSiegeAudio();
    },
    resume() {
      if (document.hidden || frame) return;
      lastPaint = 0;
      frame = requestAnimationFrame(paint);
    },
  };
}
