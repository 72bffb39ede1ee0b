/**
 * What all canvases draw with. Town, lane, maps and stage have further words of their own, and each means one thing
 * everywhere: `glow` covers with a colour, `gleam` adds light.
 */

export type Context = CanvasRenderingContext2D;

const GLOW_SIZE = 128;
const MAX_GLOWS = 250;

export { clamp } from '../arithmetic.ts';

/** An off-screen surface for things that are drawn once and stamped. */
export function offscreen(width: number, height: number): Context {
  const canvas = document.createElement('canvas');
  canvas.width = width;
  canvas.height = height;
  return canvas.getContext('2d')!;
}

const glows = new Map<string, HTMLCanvasElement>();

/** Light that fades from the centre outwards. For colours from a fixed set, since each one's picture is kept. */
export function glowStamp(color: string): HTMLCanvasElement {
  const known = glows.get(color);
  if (known) return known;
  const half = GLOW_SIZE / 2;
  const c = offscreen(GLOW_SIZE, GLOW_SIZE);
  c.fillStyle = color;
  c.fillRect(0, 0, GLOW_SIZE, GLOW_SIZE);
  const fade = c.createRadialGradient(half, half, 0, half, half, half);
  fade.addColorStop(0, '#000f');
  fade.addColorStop(1, '#0000');
  c.globalCompositeOperation = 'destination-in';
  c.fillStyle = fade;
  c.fillRect(0, 0, GLOW_SIZE, GLOW_SIZE);
  if (glows.size >= MAX_GLOWS) glows.delete(glows.keys().next().value!);
  glows.set(color, c.canvas);
  return c.canvas;
}
