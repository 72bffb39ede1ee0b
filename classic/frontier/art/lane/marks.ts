/** Dust, blows, and domes of light: what many things on the road raise or wear. Prepared once, then stamped. */
import type { Context } from '../../../../shared/drawing/canvas.ts';
import { stamp } from '../town/drawing.ts';
import type { LaneFrame } from './frame.ts';
import { drawing, stampExact } from './stamps.ts';

/** A light or a shadow that lies on the ground, in a box of this width and height around (x, y). */
export function pool(c: Context, x: number, y: number, rx: number, ry: number, color: string, alpha = 1): void {
  const soft = c.createRadialGradient(0, 0, 0, 0, 0, 1);
  soft.addColorStop(0, color);
  soft.addColorStop(0.5, `${color}a0`);
  soft.addColorStop(1, `${color}00`);
  c.save();
  c.translate(x, y);
  c.scale(rx, ry);
  c.globalAlpha = alpha;
  c.fillStyle = soft;
  c.fillRect(-1, -1, 2, 2);
  c.restore();
}

/** Up to this breadth, CSS pixels, and without round joins, WebKit draws a closed line for a fifth of the price. */
const BROADEST = 10;

/** A line around (x, y); a broad one is two lines side by side. */
export function oval(c: Context, x: number, y: number, rx: number, ry: number, width: number, color: string): void {
  const parts = width > BROADEST ? 2 : 1;
  c.lineWidth = width / parts;
  c.lineJoin = 'miter';
  c.strokeStyle = color;
  for (let i = 0; i < parts; i++) {
    const out = parts > 1 ? (i - 0.5) * c.lineWidth : 0;
    c.beginPath();
    c.ellipse(x, y, Math.max(0, rx + out), Math.max(0, ry + out), 0, 0, 2 * Math.PI);
    c.closePath();
    c.stroke();
  }
}

/** A cloud of dust; leaves the opacity at 1. */
export function cloud({ c }: LaneFrame, x: number, y: number, r: number, alpha: number): void {
  const art = drawing('cloud', 40, 24, (q) => pool(q, 20, 12, 20, 12, '#f8e4c0', 0.8));
  c.globalAlpha = alpha;
  stamp(c, art, x - r, y - 0.6 * r, 2 * r, 1.2 * r);
  c.globalAlpha = 1;
}

/** A blow that is seen: a star with a white heart, turned differently each time. */
export function star({ c, t }: LaneFrame, x: number, y: number, r: number, alpha: number): void {
  const art = drawing('star', 64, 64, (q) => {
    q.translate(32, 32);
    for (const [far, near, color] of [
      [31, 11, '#ff9a2e'],
      [26, 9, '#ffe27a'],
      [18, 7, '#ffffff'],
    ] as const) {
      q.beginPath();
      for (let i = 0; i < 18; i++) {
        const a = (i * Math.PI) / 9;
        const reach = i % 2 ? near : far * (0.7 + 0.15 * ((i * 5) % 3));
        q.lineTo(Math.cos(a) * reach, Math.sin(a) * reach);
      }
      q.fillStyle = color;
      q.fill();
    }
  });
  c.save();
  c.translate(x, y);
  c.rotate(Math.floor(9 * t) * 1.3);
  c.globalAlpha = Math.min(1, 1.6 * alpha);
  stamp(c, art, -r, -r, 2 * r, 2 * r);
  c.restore();
}

/** A dome of light around (x, y): clear in its middle, bright at its rim, with a gleam from the sun. */
export function dome(c: Context, x: number, y: number, width: number, height: number, color: string): void {
  const art = drawing(color, width, height, (q) => {
    q.scale(width / 2, height / 2);
    q.translate(1, 1);
    const glass = q.createRadialGradient(0, 0.1, 0.25, 0, 0, 0.96);
    glass.addColorStop(0, `${color}14`);
    glass.addColorStop(0.7, `${color}40`);
    glass.addColorStop(0.92, `${color}b0`);
    glass.addColorStop(0.96, '#f0f6ffe8');
    glass.addColorStop(1, `${color}00`);
    q.fillStyle = glass;
    q.fillRect(-1, -1, 2, 2);
    q.strokeStyle = '#ffffffc0';
    q.lineCap = 'round';
    q.lineWidth = 0.045;
    for (const [from, to] of [
      [3.5, 4.4],
      [4.55, 4.7],
    ] as const) {
      q.beginPath();
      q.arc(0, 0, 0.8, from, to);
      q.stroke();
    }
  });
  stampExact(c, art, x - width / 2, y - height / 2);
}
