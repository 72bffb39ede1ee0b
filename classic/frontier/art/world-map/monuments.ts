/** What stands under and around the painted sites, and the drawn sites for when there is no picture. */
import type { TileKind } from '../../ground/records.ts';
import type { Context } from '../../../../shared/drawing/canvas.ts';
import { dot, ellipse, glow, GOLD, ICE, INK, polygon } from '../../../../shared/drawing/map-signs.ts';

/**
 * Draws with plain canvas paths, in two groups. The foundation and spires work directly in screen
 * pixels, scaled by a radius. A landmark instead moves and scales the canvas to a small fixed
 * frame, sets the outline style and hands over to the drawing of its kind, or to hold when there
 * is none. The helpers block and crystal stroke with whatever style is current, so they rely on
 * that setup.
 */
const TURN = 2 * Math.PI;

/** The ground of a major site. */
export function foundation(c: Context, x: number, y: number, r: number, accent: string, capital: boolean): void {
  // The accent must be a six-digit hex colour, because two digits of opacity are appended to it.
  glow(c, x, y, 0.78 * r, `${accent}77`);
  ellipse(c, x, y + 0.23 * r, 0.43 * r, 0.17 * r, '#0c131dcc');
  if (r < 34) return;
  const circle = (radius: number, color: string, width: number) => {
    c.beginPath();
    c.ellipse(x, y + 0.16 * r, radius, 0.6 * radius, 0, 0, TURN);
    c.lineWidth = width;
    c.strokeStyle = color;
    c.stroke();
  };
  // The dark ring goes under the accent as its border: at r = 100 it is 5 pixels wide against 2.1.
  circle(0.43 * r, '#101923', Math.max(2, 0.05 * r));
  circle(0.43 * r, accent, Math.max(1.5, 0.021 * r));
  if (!capital) return;
  c.setLineDash([0.11 * r, 0.04 * r]);
  circle(0.5 * r, GOLD, Math.max(1.5, 0.022 * r));
  // The dash pattern stays on the context, so later strokes would be broken without this.
  c.setLineDash([]);
}

/**
 * Pairs of x and y in shares of r: at r = 100 the crystal is 9 pixels wide and 18 high, and the
 * glint is a sliver inside it.
 */
const CRYSTAL = [0, -0.09, 0.045, 0, 0, 0.09, -0.045, 0];
const GLINT = [0, -0.062, 0.012, 0, 0, 0.03, -0.018, -0.01];

/** The crystals beside a headquarters of the highest levels. */
export function spires(c: Context, x: number, y: number, r: number): void {
  for (const side of [-1, 1]) {
    const u = x + side * 0.39 * r;
    const f = y + 0.2 * r;
    glow(c, u, f, 0.19 * r, '#51eaff');
    polygon(c, u, f, r, CRYSTAL);
    c.fillStyle = '#51eaff';
    c.fill();
    c.lineWidth = Math.max(1, 0.014 * r);
    c.strokeStyle = INK;
    c.stroke();
    polygon(c, u, f, r, GLINT);
    c.fillStyle = ICE;
    c.fill();
  }
}

function block(c: Context, x: number, y: number, w: number, h: number, color: string): void {
  c.beginPath();
  c.roundRect(x, y, w, h, 2);
  c.fillStyle = color;
  c.fill();
  c.stroke();
}

function crystal(c: Context, x: number, y: number, size: number, color: string): void {
  polygon(c, x, y, size, [0, -1, 0.5, -0.2, 0.3, 0.8, -0.3, 0.8, -0.5, -0.2]);
  c.fillStyle = color;
  c.fill();
  c.stroke();
}

type Drawing = (c: Context, color: string) => void;

/** In a frame of 55 units around the origin. */
const DRAWINGS: Partial<Record<TileKind, Drawing>> = {
  farm(c) {
    ['#d9b04d', '#8dba52', '#c78f3e'].forEach((color, i) => {
      // Fields start at -21, -7 and 7 and are 13 wide, which leaves a gap of one unit between
      // them.
      const x = -21 + 14 * i;
      block(c, x, -9, 13, 22, color);
      c.beginPath();
      for (let y = -4; y < 12; y += 5) {
        c.moveTo(x + 3, y);
        c.lineTo(x + 10, y);
      }
      c.stroke();
    });
  },
  mine(c) {
    crystal(c, -11, 4, 11, '#5fcdea');
    crystal(c, 11, 5, 10, '#5fcdea');
    // The large crystal comes last, so it overlaps the inner edges of the two small ones.
    crystal(c, 0, -1, 16, '#a6f1ff');
  },
  relay(c) {
    block(c, -9, 1, 18, 13, '#8f97a8');
    polygon(c, 0, 0, 1, [-3, 1, 0, -18, 3, 1]);
    c.fillStyle = '#cfd6e2';
    c.fill();
    c.stroke();
    dot(c, 0, -19, 3, GOLD);
    // Set after the last outlined shape, as it would turn later outlines gold. The restore in
    // landmark undoes it.
    c.strokeStyle = GOLD;
    for (const r of [7, 12]) {
      c.beginPath();
      c.arc(0, -19, r, -0.9, 0.9);
      c.stroke();
    }
  },
  core(c) {
    glow(c, 0, -8, 27, '#ffd46caa');
    block(c, -18, -4, 36, 18, '#5f4a8c');
    polygon(c, 0, -13, 13, [0, -1, 0.7, 0, 0, 1, -0.7, 0]);
    c.fillStyle = GOLD;
    c.fill();
    c.stroke();
    polygon(c, 0, -13, 6, [0, -1, 0.7, 0, 0, 1, -0.7, 0]);
    c.fillStyle = ICE;
    c.fill();
  },
  ruins(c) {
    // All three blocks end at y = 13, so the broken walls share one ground line.
    block(c, -18, -3, 10, 16, '#8f8a88');
    block(c, -5, -11, 9, 24, '#a39d96');
    block(c, 7, 3, 12, 10, '#7e7a7b');
  },
};

function hold(c: Context, color: string, flag: boolean): void {
  // Without a flag, two side towers are drawn first and the main block covers their inner edges.
  if (!flag) {
    block(c, -20, -10, 8, 23, color);
    block(c, 12, -10, 8, 23, color);
  }
  block(c, -16, 0, 32, 14, '#b9b0a4');
  block(c, -10, -10, 20, 11, color);
  if (!flag) return;
  c.beginPath();
  c.moveTo(0, -10);
  c.lineTo(0, -25);
  c.stroke();
  polygon(c, 0, -25, 1, [0, 0, 11, 4, 0, 8]);
  c.fillStyle = color;
  c.fill();
  c.stroke();
}

/** Draws a site without any picture, `size` wide. */
export function landmark(c: Context, kind: TileKind, x: number, y: number, size: number, color: string): void {
  c.save();
  c.translate(x, y);
  // Line widths scale along: at size 110 the outline of 1.6 units becomes 3.2 pixels.
  c.scale(size / 55, size / 55);
  c.lineWidth = 1.6;
  c.strokeStyle = INK;
  const draw = DRAWINGS[kind];
  if (draw) draw(c, color);
  else hold(c, color, kind === 'base');
  c.restore();
}
