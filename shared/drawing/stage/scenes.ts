/**
 * The scenes that are on the screen. A scene's pictures come with its first frame, and go when no frame has been drawn
 * for a while: the player has left it.
 */
import { isCalm } from '../calm.ts';
import { type Context, forgetDrawings, type Light, prepare, setLight } from './canvas.ts';
import { forgetPictures, loadPictures, picture } from './pictures.ts';

/** A scene without a frame for this long has closed, ms. */
const CLOSED = 1500;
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

interface Showing {
  scene: Scene;
  /** Monotonic ms of its first and its last frame, and of the last request for its pictures. */
  first: number;
  last: number;
  asked: number;
}

const showing = new Map<string, Showing>();
/** The scene whose light falls on the figures. */
let lit = '';
let watching: ReturnType<typeof setInterval> | undefined;

function close(): void {
  const now = performance.now();
  const closed = [...showing.values()].filter(({ last }) => now - last > CLOSED);
  for (const { scene } of closed) showing.delete(scene.name);
  const needed = new Set([...showing.values()].flatMap(({ scene }) => scene.pictures));
  for (const { scene } of closed) forgetPictures(scene.pictures.filter((name) => !needed.has(name)));
  if (showing.size) return;
  clearInterval(watching);
  watching = undefined;
  lit = '';
  forgetDrawings();
}

/** Answers whether the scene can be played: its pictures are there, or it has waited for them long enough. */
function attend(scene: Scene): boolean {
  const now = performance.now();
  let show = showing.get(scene.name);
  if (!show) showing.set(scene.name, (show = { scene, first: now, last: now, asked: -Infinity }));
  show.last = now;
  watching ??= setInterval(close, CLOSED);
  if (scene.pictures.every(picture)) return true;
  if (now - show.asked >= RETRY) {
    show.asked = now;
    // What does not come is left out of the scene, and asked for again.
    loadPictures([...scene.pictures]).catch(() => undefined);
  }
  return now - show.first > PATIENCE;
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
