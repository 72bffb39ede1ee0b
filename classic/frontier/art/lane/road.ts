import type { Hazard } from '../../battles/elite/rules.ts';
import type { LaneBattleView } from '../../battles/lane/rules.ts';
import { clamp, type Context, offscreen } from '../../../../shared/drawing/canvas.ts';
import { sheet } from '../../../../shared/drawing/sheets.ts';
import { glow, stamp } from '../town/drawing.ts';
import type { LaneFrame } from './frame.ts';
import { drawing, figure, signs } from './stamps.ts';

/** The road under a surface, drawn once for its size. */
interface Strip {
  art: HTMLCanvasElement;
  /** What it was made of and for. */
  source: ImageBitmap;
  cell: number;
}

const EARTH = '#574c3f';
/** The strip is longer than the surface, and runs down this many of its lengths a second. */
const STRIP = 1.25;
const PACE = 0.17;
/** Cells of the routes touch their neighbours; this much of their edges stays away. */
const TRIM = 2;
/**
 * The sheets show much wood beside their road, but here the whole field is played on: its left half is cut from the
 * sheet's left, the right one from the right, upside down, so that no stone lies there twice. Shares of the sheet's width.
 */
const VERGE = 0.19;
const HALF = 0.54;
/** Over this share of the field, one half fades into the other. */
const SEAM = 2 * HALF - 1;
/** Gravel, drawn in the surface's own pixels, keeps an enlarged road sharp: a stone for so many square pixels. */
const GRAVEL = 1500;

/** Roads of the titans' lands. */
const TITAN_ROUTES = [4, 2, 3];

/** Colours of fury, shield, troops and haste. */
const SUPPLY = ['#ff7046', '#44c9ff', '#65ff94', '#c488ff'];
const DROP_PACE = 0.32;

const WARNING = 1.55;
const WARNING_WIDTH = 0.38;
const FLASH = 0.6;
const DASH = [9, 7];
const SOLID: number[] = [];

const strips = new WeakMap<HTMLCanvasElement, Strip>();

/** The road's look: a cell of the routes, or −1 for the common one. */
export const routeOf = ({ expedition, titan }: LaneBattleView): number =>
  expedition ? expedition.region : titan ? (TITAN_ROUTES[titan.index] ?? -1) : -1;

function stripOf({ c }: LaneFrame, route: number): HTMLCanvasElement | null {
  const img = sheet(route < 0 ? 'road' : 'routes');
  if (!img) return null;
  const { canvas } = c;
  const height = Math.round(canvas.height * STRIP);
  const known = strips.get(canvas);
  const fits = known && known.art.width === canvas.width && known.art.height === height;
  if (fits && known.source === img && known.cell === route) return known.art;
  const art = paintStrip(img, cellOf(img, route), canvas.width, height);
  strips.set(canvas, { art, source: img, cell: route });
  return art;
}

function cellOf(img: ImageBitmap, route: number): DOMRect {
  if (route < 0) return new DOMRect(0, 0, img.width, img.height);
  const width = img.width / 3;
  const height = img.height / 2;
  const left = (route % 3) * width + TRIM;
  const top = Math.floor(route / 3) * height + TRIM;
  return new DOMRect(left, top, width - 2 * TRIM, height - 2 * TRIM);
}

function paintStrip(img: ImageBitmap, cell: DOMRect, width: number, height: number): HTMLCanvasElement {
  const strip = offscreen(width, height);
  const half = Math.ceil(HALF * width);
  const draw = (c: Context, from: number) => {
    c.imageSmoothingQuality = 'high';
    c.drawImage(img, cell.x + from * cell.width, cell.y, HALF * cell.width, cell.height, 0, 0, half, height);
  };
  const right = offscreen(half, height);
  right.setTransform(1, 0, 0, -1, 0, height);
  draw(right, 1 - VERGE - HALF);
  right.globalCompositeOperation = 'destination-in';
  const seam = right.createLinearGradient(0, 0, SEAM * width, 0);
  seam.addColorStop(0, '#0000');
  seam.addColorStop(1, '#000');
  right.fillStyle = seam;
  right.fillRect(0, 0, half, height);
  draw(strip, VERGE);
  strip.drawImage(right.canvas, width - half, 0);
  gravel(strip, width, height);
  return strip.canvas;
}

function gravel(c: Context, width: number, height: number): void {
  const count = (width * height) / GRAVEL;
  for (let j = 0; j < count; j++) {
    const x = (0.06 + 0.88 * ((j * 0.618034) % 1)) * width;
    const y = ((j * 0.754878) % 1) * height;
    const size = 1 + ((7 * j) % 5) * 0.45;
    c.fillStyle = '#2a180a33';
    c.fillRect(x + 0.4 * size, y + 0.5 * size, 1.5 * size, size);
    c.fillStyle = j % 3 ? '#fff8e855' : '#4a36222e';
    c.fillRect(x, y, 1.5 * size, size);
  }
}

/** The road streams down. Every other copy of the strip is mirrored, so that their edges meet. */
export function ground(f: LaneFrame): void {
  const { c, w, h, t, motion } = f;
  const strip = stripOf(f, routeOf(f.b));
  if (!strip) {
    c.fillStyle = EARTH;
    c.fillRect(0, 0, w, h);
    return;
  }
  const length = STRIP * h;
  const phase = motion ? (PACE * t) % 2 : 0;
  for (let j = -2; j <= 1; j++) {
    const top = (phase + j) * length;
    if (top >= h || top + length <= 0) continue;
    if (j % 2) {
      c.save();
      c.translate(0, 2 * top + length);
      c.scale(1, -1);
    }
    stamp(c, strip, 0, top, w, length);
    if (j % 2) c.restore();
  }
}

/** Light over the half on which the column stands: it marks the gates that it will cross. */
export function chosenHalf({ c, w, h, x, line }: LaneFrame): void {
  const light = drawing('half', 64, 128, (paint) => {
    const fade = paint.createLinearGradient(0, 0, 0, 128);
    fade.addColorStop(0, '#6affff00');
    fade.addColorStop(0.82, '#6affff4d');
    fade.addColorStop(1, '#6affff00');
    paint.fillStyle = fade;
    paint.fillRect(0, 0, 64, 128);
    // Soft sides.
    const sides = paint.createLinearGradient(0, 0, 64, 0);
    for (const [at, opacity] of [
      [0, '00'],
      [0.12, 'ff'],
      [0.88, 'ff'],
      [1, '00'],
    ] as const)
      sides.addColorStop(at, `#000000${opacity}`);
    paint.globalCompositeOperation = 'destination-in';
    paint.fillStyle = sides;
    paint.fillRect(0, 0, 64, 128);
  });
  stamp(c, light, x < w / 2 ? 0 : w / 2, 0, w / 2, Math.min(h, line / 0.82));
}

/** Gates and columns come out of the distance instead of from an edge. */
export function haze({ c, w, h }: LaneFrame): void {
  const mist = drawing('haze', 8, 64, (paint) => {
    const fade = paint.createLinearGradient(0, 0, 0, 64);
    fade.addColorStop(0, '#eaf3ffe6');
    fade.addColorStop(0.35, '#eaf3ff80');
    fade.addColorStop(1, '#eaf3ff00');
    paint.fillStyle = fade;
    paint.fillRect(0, 0, 8, 64);
  });
  stamp(c, mist, 0, 0, w, 0.15 * h);
}

/** The supply crate that falls on the solo fronts. */
export function supplyDrop({ c, w, h, s, b, t, ahead }: LaneFrame): void {
  const drop = b.expedition?.drop;
  if (!drop) return;
  const x = drop.x * w;
  const y = (drop.y + DROP_PACE * ahead) * h + 3 * Math.sin(6 * t);
  const radius = clamp(51 * s, 31, 72);
  glow(c, x, y, 1.25 * radius, SUPPLY[drop.kind]!, 0.85);
  figure(c, 'supplies', drop.kind, x, y, 1.3 * radius);
}

/** An obstacle on its way, and the box in which it will land. */
export function obstacle({ c, w, h, s, b, t, line }: LaneFrame): void {
  const hazard = b.expedition?.road?.obstacle;
  if (!hazard) return;
  const { x, y, end, radius } = hazard;
  const left = (end - radius) * w;
  const top = line - 50 * s;
  c.globalAlpha = 0.22 + 0.09 * Math.sin(15 * t);
  c.fillStyle = '#ff3b2f';
  c.fillRect(left, top, 2 * radius * w, 100 * s);
  c.globalAlpha = 1;
  c.strokeStyle = '#ffb3a6';
  c.lineWidth = 2;
  c.setLineDash(DASH);
  c.strokeRect(left, top, 2 * radius * w, 100 * s);
  c.beginPath();
  c.moveTo(x * w, y * h);
  c.lineTo(end * w, line);
  c.stroke();
  c.setLineDash(SOLID);
  signs(c, '!', end * w, line - 65 * s, 34 * s, '#ffd9d2');
  boulder(c, x * w, y * h, 2 * radius * w, hazard, t);
}

function boulder(c: Context, x: number, y: number, width: number, { kind }: Hazard, t: number): void {
  glow(c, x, y, 0.62 * width, '#ff7a3c', 0.6);
  const height = (kind === 1 ? 1.7 : 1.22) * 0.5 * width;
  if (kind !== 1) {
    figure(c, 'hazards', kind, x, y, width, height);
    return;
  }
  c.save();
  c.translate(x, y);
  c.rotate(5 * t);
  figure(c, 'hazards', kind, 0, 0, width, height);
  c.restore();
}

/** What the last obstacle, or a charged gate, has done. */
export function roadFlash({ c, w, s, b, t, line }: LaneFrame): void {
  const flash = b.expedition?.road?.flash;
  const age = flash ? t - flash.at : -1;
  if (!flash || age < 0 || age >= FLASH) return;
  const x = flash.x * w;
  const rest = 1 - age / FLASH;
  const color = flash.kind === 'impact' ? '#ff5a46' : flash.kind === 'charge' ? '#ffd84a' : '#7cffae';
  glow(c, x, line, 100 * s, color, 0.75 * rest);
  c.globalAlpha = rest;
  const sign = flash.kind === 'impact' ? '!' : flash.kind === 'charge' ? '↑' : '✓';
  signs(c, sign, x, line - (30 + 50 * (1 - rest)) * s, 40 * s, color);
  c.globalAlpha = 1;
}

/** The strip that a guardian or titan is about to strike. */
export function strikeWarning({ c, w, h, s, b }: LaneFrame): void {
  const warning = b.titan?.warning ?? b.expedition?.warning;
  if (!warning) return;
  const left = (warning.x - WARNING_WIDTH / 2) * w;
  const near = 1 - clamp(warning.left / WARNING, 0, 1);
  c.globalAlpha = 0.17 + 0.3 * near;
  c.fillStyle = '#ff8a2b';
  c.fillRect(left, 0, WARNING_WIDTH * w, h);
  c.globalAlpha = 1;
  c.strokeStyle = '#ffd08a';
  c.lineWidth = 2 + 2 * near;
  c.strokeRect(left, -4, WARNING_WIDTH * w, h + 8);
  signs(c, '!', warning.x * w, 0.65 * h, (44 + 14 * near) * s, '#fff2d8');
}
