/**
 * The scenes that are on the screen. A scene's pictures come with its first frame if its sheet has not unpacked them
 * already, and go when no frame has been drawn for a while: the player has left it.
 */
import { isCalm } from '../calm.ts';
import { type Context, forgetDrawings, type Light, prepare, setLight } from './canvas.ts';
import { keepPictures, picture } from './pictures.ts';

/** A scene without a frame for this long has closed, ms. */
const CLOSED = 1500;
/** A scene waits for its pictures no longer than this, ms. */
const PATIENCE = 3000;
const MOST_DENSITY = 2;

export interface Scene {
  name: string;
  /** Everything that its frames draw with. */
  pictures: readonly string[];
  light: Partial<Light>;
  /** Pixels of its surface at most; larger ones are drawn less finely. */
  mostPixels?: number;
}

/** The scenes on the screen: monotonic ms of their first and their last frame. */
const showing = new Map<string, { first: number; last: number }>();
/** The scene whose light falls on the figures. */
let lit = '';
let watching: ReturnType<typeof setInterval> | undefined;

function close(): void {
  const now = performance.now();
  for (const [name, { last }] of showing) {
    if (now - last <= CLOSED) continue;
    showing.delete(name);
    keepPictures(name, []);
  }
  if (showing.size) return;
  clearInterval(watching);
  watching = undefined;
  lit = '';
  forgetDrawings();
}

/** The scene still waits for its pictures: a still picture may stand in its place. */
export function isComing({ name, pictures }: Scene): boolean {
  const show = showing.get(name);
  return !pictures.every(picture) && (!show || performance.now() - show.first <= PATIENCE);
}

/** Answers whether the scene can be played: its pictures are there, or it has waited for them long enough. */
function attend({ name, pictures }: Scene): boolean {
  const now = performance.now();
  const show = showing.get(name) ?? { first: now, last: now };
  show.last = now;
  showing.set(name, show);
  watching ??= setInterval(close, CLOSED);
  return keepPictures(name, pictures) || now - show.first > PATIENCE;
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
