/**
 * The scenes that are on the screen, and those that are about to be. Their pictures go when the player has left them: no
 * frame has been drawn for a while, and nobody expects them any more.
 */
import { isCalm } from '../calm.ts';
import { type Context, forgetDrawings, type Light, prepare, setLight } from './canvas.ts';
import { forgetPictures, loadPictures, picture } from './pictures.ts';

/** A scene without a frame for this long has closed, ms. */
const CLOSED = 1500;
/** So long after it was expected for the last time a scene does not come, ms. An open sheet expects it at every render. */
const LEFT = 4000;
/** A scene waits for its pictures no longer than this, ms. */
const PATIENCE = 3000;
/** Pictures that did not come are asked for again after this, ms. */
const RETRY = 3000;
const MOST_DENSITY = 2;

export interface Scene {
  name: string;
  /** Everything that its frames draw with. */
  pictures: readonly string[];
  light: Partial<Light>;
  /** Pixels of its surface at most; larger ones are drawn less finely. */
  mostPixels?: number;
}

interface Wanted {
  scene: Scene;
  /** Monotonic ms of its first and its last frame, and of the last request for its pictures. */
  first: number;
  last: number;
  asked: number;
}

const showing = new Map<string, Wanted>();
/** Scenes without a frame so far, one for each that expects something. */
const ahead = new Map<string, Wanted>();
/** The scene whose light falls on the figures. */
let lit = '';
let watching: ReturnType<typeof setInterval> | undefined;

/** Lets go of these scenes' pictures, but for those that others need. */
function forget(scenes: Scene[]): void {
  const needed = new Set([...showing.values(), ...ahead.values()].flatMap(({ scene }) => scene.pictures));
  forgetPictures(scenes.flatMap(({ pictures }) => pictures).filter((name) => !needed.has(name)));
}

function close(): void {
  const now = performance.now();
  const closed: Scene[] = [];
  for (const [list, patience] of [
    [showing, CLOSED],
    [ahead, LEFT],
  ] as const)
    for (const [key, { scene, last }] of list) {
      if (now - last <= patience) continue;
      list.delete(key);
      closed.push(scene);
    }
  forget(closed);
  if (!showing.size && lit) {
    lit = '';
    forgetDrawings();
  }
  if (showing.size || ahead.size) return;
  clearInterval(watching);
  watching = undefined;
}

/** Whether everything is there that the scene is drawn with; what is not is asked for. */
function gather(wanted: Wanted): boolean {
  const now = performance.now();
  wanted.last = now;
  watching ??= setInterval(close, CLOSED);
  const { pictures } = wanted.scene;
  if (pictures.every(picture)) return true;
  if (now - wanted.asked >= RETRY) {
    wanted.asked = now;
    // What does not come is left out of the scene, and asked for again.
    loadPictures([...pictures]).catch(() => undefined);
  }
  return false;
}

const begins = (scene: Scene): Wanted => {
  const now = performance.now();
  return { scene, first: now, last: now, asked: -Infinity };
};

/** Unpacks what comes next, so that a fight opens on its ground: the scene that the open sheet leads to, or a siege. */
export function expectScene(scene: Scene, by: 'sheet' | 'siege' = 'sheet'): void {
  const before = ahead.get(by);
  const next = before?.scene.name === scene.name ? before : begins(scene);
  ahead.set(by, next);
  gather(next);
  if (before && before !== next) forget([before.scene]);
}

/** The scene still waits for its pictures: a still picture may stand in its place. */
export function isComing({ name, pictures }: Scene): boolean {
  const show = showing.get(name);
  return !pictures.every(picture) && (!show || performance.now() - show.first <= PATIENCE);
}

/** Answers whether the scene can be played: its pictures are there, or it has waited for them long enough. */
function attend(scene: Scene): boolean {
  const show = showing.get(scene.name) ?? begins(scene);
  showing.set(scene.name, show);
  return gather(show) || performance.now() - show.first > PATIENCE;
}

interface Stage {
  c: Context;
  /** CSS pixels; the context draws in them. */
  w: number;
  h: number;
  /** The player wants little motion: what only moves stays away. */
  calm: boolean;
  /** Before this only the ground is drawn: nobody fights in the void. */
  ready: boolean;
}

/** Begins a frame of a scene; nothing while its canvas has no size. */
export function begin(canvas: HTMLCanvasElement, scene: Scene): Stage | null {
  const { clientWidth: w, clientHeight: h } = canvas;
  if (w < 1 || h < 1) return null;
  const density = Math.min(MOST_DENSITY, devicePixelRatio || 1, Math.sqrt((scene.mostPixels ?? Infinity) / (w * h)));
  const [width, height] = [Math.round(w * density), Math.round(h * density)];
  if (canvas.width !== width) canvas.width = width;
  if (canvas.height !== height) canvas.height = height;
  const ready = attend(scene);
  prepare(density);
  if (lit !== scene.name) {
    lit = scene.name;
    setLight(scene.light);
  }
  const c = canvas.getContext('2d', { alpha: false })!;
  c.setTransform(width / w, 0, 0, height / h, 0, 0);
  c.globalAlpha = 1;
  c.globalCompositeOperation = 'source-over';
  c.lineCap = 'round';
  c.lineJoin = 'round';
  // Stamps are cut at their size already.
  c.imageSmoothingQuality = 'low';
  return { c, w, h, calm: isCalm(), ready };
}
