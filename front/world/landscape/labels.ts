/** Names and countdowns: all of a frame ask for room here, and whoever matters less gives way. */
import { clamp, type Context, offscreen } from '../../../shared/drawing/canvas.ts';
import { font, labelWidth } from '../../../shared/drawing/map-signs.ts';
import type { MapTarget } from './scene.ts';
import type { Stage } from './stage.ts';

/** Ground, letters and inner line of a sign; without a ground, letters stand on a dark rim of their own. */
export interface Look {
  fill?: string;
  ink: string;
  line?: string;
}

export const looks = {
  own: { fill: '#1d4a9c', ink: '#fff', line: '#ffffffc8' },
  gold: { fill: '#ffc533', ink: '#221a05', line: '#fff3c8' },
  ally: { fill: '#127a68', ink: '#fff', line: '#b6ffeb' },
  foe: { fill: '#c23322', ink: '#fff', line: '#ffd3c8' },
  quiet: { fill: '#33425ee6', ink: '#e9f1ff', line: '#ffffff60' },
  event: { fill: '#6a2bb5', ink: '#fff', line: '#e6ccff' },
  find: { fill: '#7d5410', ink: '#fff', line: '#ffdf9a' },
  ice: { fill: '#14648c', ink: '#fff', line: '#b8efff' },
} satisfies Record<string, Look>;

export interface Label {
  text: string;
  /** Middle. */
  x: number;
  y: number;
  /** Height of the letters. */
  size: number;
  look: Look;
  /** The highest is served first. */
  priority: number;
  target?: MapTarget;
  /** Heights where it may also stand when its place is taken, the best first. */
  elsewhere?: readonly number[];
  /** Not a label but a figure that only takes its room: half its width, half its height. */
  figure?: readonly [number, number];
  /** A pointer below it, towards the ground. */
  pointer?: boolean;
}

/** Priority of flags and besiegers: whoever fights for a land sees them before strangers' names. */
export const FOUGHT_FOR = 3.5;

/** Keeps less important labels off a figure. */
export const takeRoom = (x: number, y: number, a: number, b: number, priority: number): Label => ({
  text: '',
  x,
  y,
  size: 0,
  look: { ink: '' },
  priority,
  figure: [a, b],
});

/** Where a tap finds something: its middle and its whole width and height. */
export interface HitBox {
  x: number;
  y: number;
  w: number;
  h: number;
  id: MapTarget;
}

const GAP = 3;
const PAD = 0.62;

/** Digits are about as wide as each other: a countdown is measured once. */
const widthOf = (c: Context, text: string, size: number): number =>
  labelWidth(c, text.replace(/\d/g, '0'), size) - 1.2 * size;

function write(c: Context, { text, size, look, pointer }: Label, x: number, y: number, w: number, h: number): void {
  const [left, top] = [x - w / 2, y - h / 2];
  c.textAlign = 'center';
  c.textBaseline = 'middle';
  c.lineJoin = 'round';
  if (look.fill) {
    c.fillStyle = '#0c1b4060';
    c.beginPath();
    c.roundRect(left, top + 2, w, h, 6);
    c.fill();
    c.fillStyle = look.fill;
    c.beginPath();
    c.roundRect(left, top, w, h, 6);
    if (pointer) {
      c.moveTo(x - 7, top + h - 0.5);
      c.lineTo(x, top + h + 9);
      c.lineTo(x + 7, top + h - 0.5);
    }
    c.fill();
    c.strokeStyle = look.line!;
    c.lineWidth = 1.2;
    c.beginPath();
    c.roundRect(left + 2, top + 2, w - 4, h - 4, 4.5);
    c.stroke();
  }
  c.font = font(size, 750);
  if (!look.fill) {
    c.strokeStyle = '#0d1a3ad0';
    c.lineWidth = size * 0.28;
    c.strokeText(text, x, y + size * 0.06);
  }
  c.fillStyle = look.ink;
  c.fillText(text, x, y + size * 0.06);
}

/** Room for shadow, rim and pointer round a label that is kept as a picture. */
const RIM = 12;
const MOST = 500;
const COUNTDOWN = /\d:\d\d/;
const kept = new Map<string, HTMLCanvasElement>();

/** Outlined letters cost a frame dearly, so whatever does not count down is drawn once and stamped. */
function sign(c: Context, { label, x, y, w, h }: Placed, ratio: number): void {
  const { text, size, look } = label;
  if (COUNTDOWN.test(text)) return write(c, label, x, y, w, h);
  const key = `${text}|${size.toFixed(1)}|${look.fill}${look.ink}|${ratio}`;
  let stamp = kept.get(key);
  if (!stamp) {
    const q = offscreen(Math.ceil((w + 2 * RIM) * ratio), Math.ceil((h + 2 * RIM) * ratio));
    q.scale(ratio, ratio);
    write(q, label, w / 2 + RIM, h / 2 + RIM, w, h);
    if (kept.size >= MOST) kept.delete(kept.keys().next().value!);
    kept.set(key, (stamp = q.canvas));
  }
  // On whole pixels, or the letters blur.
  const snap = (n: number): number => Math.round(n * ratio) / ratio;
  const [left, top] = [snap(x - w / 2 - RIM), snap(y - h / 2 - RIM)];
  c.drawImage(stamp, left, top, stamp.width / ratio, stamp.height / ratio);
}

interface Placed {
  label: Label;
  x: number;
  y: number;
  w: number;
  h: number;
  /** False when all its places are taken: then it leaves. */
  fits: boolean;
  outside: boolean;
  /** How much of it is to be seen, 0 to 1. */
  strength: number;
}

/** Room between a name and the edge of the map, px. */
const EDGE = 5;

/** A name stays whole as long as what it belongs to is in view, and then leaves with it. */
function keepWhole(x: number, w: number, width: number): number {
  const reach = w / 2 + EDGE;
  return x + clamp(reach - x, 0, reach) - clamp(x + reach - width, 0, reach);
}

/** Looks for a place for each label, the most important first. */
function arrange({ c, labels, width, height, plates = [] }: Stage): Placed[] {
  labels.sort((a, b) => b.priority - a.priority);
  const taken = [...plates];
  const found: Placed[] = [];
  for (const label of labels) {
    const { text, size, look, elsewhere = [], figure } = label;
    if (figure) {
      const [a, b] = figure;
      taken.push({ left: label.x - a, right: label.x + a, top: label.y - b, bottom: label.y + b });
      continue;
    }
    const w = widthOf(c, text, size) + (look.fill ? 2 * PAD * size : 2);
    const h = size * (look.fill ? 1.72 : 1.2);
    const x = keepWhole(label.x, w, width);
    const [left, right] = [x - w / 2, x + w / 2];
    const free = (y: number): boolean =>
      !taken.some(
        (q) => left < q.right + GAP && right > q.left - GAP && y - h / 2 < q.bottom + GAP && y + h / 2 > q.top - GAP,
      );
    const y = [label.y, ...elsewhere].find(free);
    // Those just outside take part, so that nothing appears or vanishes when a name crosses the edge.
    if (y !== undefined) taken.push({ left, right, top: y - h / 2, bottom: y + h / 2 });
    const outside = right < 0 || left > width || label.y + h < 0 || label.y - h > height;
    found.push({ label, x, y: y ?? label.y, w, h, fits: y !== undefined, outside, strength: 1 });
  }
  return found;
}

/** How long a name takes to appear where another one or a plate gave way, or to leave, ms. */
const FADE = 220;
/** The names' strengths in the last frame, by what they belong to. */
let strengths = new Map<string, number>();
let drawn = 0;
let fading = false;

/** Some names are still appearing or leaving: each frame counts. */
export const isFading = (): boolean => fading;

const nameOf = ({ text, priority, target }: Label): string =>
  `${priority} ${target === undefined ? text : typeof target === 'number' ? target : Object.values(target)[0]}`;

/** Lets names come and go softly, and answers those that are to be seen. */
function fade(placed: readonly Placed[], calm: boolean): Placed[] {
  const now = performance.now();
  const step = calm ? 1 : (now - drawn) / FADE;
  const before = strengths;
  drawn = now;
  strengths = new Map();
  for (const one of placed) {
    let name = nameOf(one.label);
    // Several armies may march on one land.
    while (strengths.has(name)) name += '+';
    if (!one.outside) one.strength = clamp((before.get(name) ?? 0) + (one.fits ? step : -step), 0, 1);
    strengths.set(name, one.strength);
  }
  const seen = placed.filter(({ outside, strength }) => !outside && strength);
  fading = seen.some(({ strength }) => strength < 1);
  return seen;
}

/** Draws as many labels as fit, and notes where they can be tapped. */
export function placeLabels(stage: Stage): void {
  const { c, hits, ratio, calm } = stage;
  const seen = fade(arrange(stage), calm);
  for (const { label, x, y, w, h, fits } of seen) {
    const { target } = label;
    if (fits && target !== undefined) hits.push({ x, y, w: Math.max(w, 40), h: Math.max(h, 24), id: target });
  }
  // Whoever leaves lies below.
  for (const one of seen.sort((a, b) => Number(a.fits) - Number(b.fits))) {
    c.globalAlpha = one.strength;
    sign(c, one, ratio);
  }
  c.globalAlpha = 1;
}
