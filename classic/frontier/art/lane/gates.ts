import type { LaneObject } from '../../battles/lane/rules.ts';
import { FALL } from '../../battles/lane/tables.ts';
import { through } from '../../battles/road/rules.ts';
import { clamp } from '../../../../shared/drawing/canvas.ts';
import { glow } from '../town/drawing.ts';
import { recede, shownX, shownY, sizeAt } from './depth.ts';
import { type LaneFrame, progress } from './frame.ts';
import { CROWN, GOLD, MARGIN, paintGate, POST, type Rank } from './gate-art.ts';
import { cloud } from './marks.ts';
import { drawing, gauge, number, shine, signs, stampCell, stampExact } from './stamps.ts';
import { CHANGE, DROP, THUD } from './tables.ts';

/** A gate charges while the column stands within this distance. */
const CHARGE_REACH = 0.19;
const CHARGE_DASH = [4, 12];
const CHARGE_PACE = 180;
const SOLID: number[] = [];

const CROSSING = 0.76;
const CONFETTI = 20;

/** How far a gate drops into its place where it appears, units and share of the height. */
const DROP_HEIGHT = 30;
const BORN = 0.02;

const isGood = (value: string): boolean => value[0] === '+' || value[0] === '×';
const isStarred = ({ b }: LaneFrame, o: LaneObject): boolean => !!o.rich && b.expedition?.type === 'gates';
const isAligned = ({ b }: LaneFrame, o: LaneObject): boolean => b.x < 0.5 === o.x < 0.5;

/** Names of the looks, so that a frame makes no text. */
const NAMES = {
  good: ['good', 'good aligned', 'good charged', 'good open'],
  bad: ['bad', 'bad aligned', 'bad charged', 'bad open'],
} as const;

const heightOf = ({ s }: LaneFrame): number => clamp(64 * s, 38, 88);

/** Stamps a prepared gate with its middle at (x, y). */
function raise(f: LaneFrame, good: boolean, rank: Rank, x: number, y: number): void {
  const width = 0.44 * f.w;
  const height = heightOf(f);
  const room = width + 2 * MARGIN;
  const art = drawing(NAMES[good ? 'good' : 'bad'][rank], room, POST * height + 2 * MARGIN + CROWN, (paint) =>
    paintGate(paint, width, height, good, rank),
  );
  stampExact(f.c, art, x - room / 2, y - (POST * height) / 2 - MARGIN - CROWN);
}

/** Clouds at the feet of something heavy. */
function dust(f: LaneFrame, x: number, y: number, half: number, part: number): void {
  const { s } = f;
  for (const side of [-1, 1])
    for (let i = 0; i < 3; i++) {
      const out = half + (10 * i - 6 + 16 * part) * s;
      cloud(f, x + side * out, y - (6 * i + 9 * part) * s, (9 + 5 * i + 22 * part) * s, 1 - part);
    }
}

/** How long it has been on the road, battle seconds. */
const ageOf = (f: LaneFrame, o: LaneObject): number =>
  f.motion ? (progress(f, o) - BORN) / (o.speed ?? FALL) : DROP + THUD;

/** Where a gate's middle is, CSS pixels; at first it still hangs above the road. */
function middle(f: LaneFrame, o: LaneObject): number {
  const hanging = Math.max(0, 1 - (ageOf(f, o) / DROP) ** 2);
  return progress(f, o) * f.h - DROP_HEIGHT * f.s * hanging;
}

/** Where the posts of a gate that no longer hangs are shown to stand, CSS pixels. */
export function gateFoot(f: LaneFrame, o: LaneObject): number {
  const y = progress(f, o);
  return shownY(f, y) + 0.5 * POST * heightOf(f) * sizeAt(y);
}

export function gate(f: LaneFrame, o: LaneObject): void {
  const { c, w, h } = f;
  const x = o.x * w;
  const y = middle(f, o);
  const height = heightOf(f);
  const aligned = isAligned(f, o);

  recede(f, progress(f, o));
  if (isStarred(f, o)) shine(c, x, y, 0.27 * w, '#ffd84a', 0.8);
  raise(f, isGood(o.value), !aligned ? 0 : o.charged ? 2 : 1, x, y);
  const thud = (ageOf(f, o) - DROP) / THUD;
  if (thud >= 0 && thud < 1) dust(f, x, progress(f, o) * h + 0.6 * height, 0.22 * w, thud);

  if (o.crate) {
    shine(c, x, y + 0.85 * height, 0.6 * height, '#ff9a3c', 0.9);
    stampCell(c, 'trail-kit', 6, x, y + 0.85 * height, 0.95 * height);
  }
  if (o.beacon) {
    shine(c, x, y + 0.85 * height, 0.6 * height, '#ffd84a', 0.9);
    stampCell(c, 'supplies', 4, x, y + 0.85 * height, 0.95 * height);
  }
  if (o.goal) {
    gauge(c, x, y + 0.5 * height + 7, 0.35 * w, 7, (o.charge ?? 0) / o.goal, o.charged ? GOLD : '#6affff');
    if (!o.charged) signs(c, `↑${o.upgrade}`, x + 0.13 * w, y - 0.62 * height, 0.3 * height, GOLD);
  }
  if (!aligned) promise(f, o, x, y, '#cfe6ff');
  c.restore();
  if (o.goal && !o.charged) charge(f, o, height);
}

/** The lowest line on which a gate's promise can be read: above the heads and the number of the column. */
const READABLE = 102;
const NEWS = 72;

/** What a gate gives, and how many that would make. */
function promise(f: LaneFrame, o: LaneObject, x: number, y: number, color: string): void {
  const { c, w, b } = f;
  const height = heightOf(f);
  signs(c, o.value, x, y - 0.17 * height, 0.46 * height, '#ffffff', 0.36 * w);
  const after = through(b.count, o.value, b.gateBonus);
  number(c, after, x, y + 0.26 * height, Math.max(16, 0.34 * height), color, '→ ');
  if (isStarred(f, o)) signs(c, '★', x, y - 0.92 * height, 0.62 * height, GOLD);
}

/** The promise of the gate ahead stays above the column's heads until it is kept, and gives way to news of its number. */
export function promised(f: LaneFrame, o: LaneObject): void {
  if (!isAligned(f, o)) return;
  const news = f.delta ? (f.t - f.changed) / CHANGE : 1;
  const way = NEWS * clamp(8 * news, 0, 1) * clamp(8 * (1 - news), 0, 1);
  recede(f, progress(f, o));
  promise(f, o, o.x * f.w, Math.min(middle(f, o), f.line - (READABLE + way) * f.s), '#fff3a8');
  f.c.restore();
}

/** Gates that went by leave the picture below. */
export function passedGates(f: LaneFrame): void {
  for (const { x, y, at, value, crossed } of f.passed)
    raise(f, isGood(value), crossed ? 3 : 0, x * f.w, (y + FALL * (f.t - at)) * f.h);
}

/** The column charges the gate before which it stands. */
function charge(f: LaneFrame, o: LaneObject, height: number): void {
  const { c, t, w, s, x, line, motion } = f;
  const y = progress(f, o);
  if (Math.abs(o.x * w - x) >= CHARGE_REACH * w || y * f.h >= line - height) return;
  c.strokeStyle = GOLD;
  c.lineWidth = 3;
  c.lineCap = 'round';
  c.setLineDash(CHARGE_DASH);
  c.lineDashOffset = motion ? -((CHARGE_PACE * t) % 16) : 0;
  c.beginPath();
  c.moveTo(x, line - 20 * s);
  c.lineTo(shownX(f, o.x, y), shownY(f, y) + 0.5 * height + 14);
  c.stroke();
  c.setLineDash(SOLID);
  c.lineDashOffset = 0;
  c.lineCap = 'butt';
}

/** The burst at the gate that the column has just crossed. */
export function crossingArt({ c, b, w, line, s, t, motion }: LaneFrame): void {
  const step = b.crossing;
  const age = step ? t - step.at : -1;
  if (!step || age < 0 || age >= CROSSING) return;
  const f = age / CROSSING;
  const special = step.crate || step.beacon;
  const color = special ? '#ffdd6d' : step.after >= step.before ? '#5ffff1' : '#ff8e7b';
  const x = step.x * w;
  glow(c, x, line, (60 + 70 * f) * s, color, 0.9 * (1 - f));
  c.globalAlpha = 1 - f;
  if (motion) {
    for (let j = 0; j < CONFETTI; j++) {
      const side = j % 2 ? 1 : -1;
      const dx = side * (0.2 * w * (1 - f) + 33 * s * Math.sin(6.7 * j) * f);
      const dy = ((j % 5) - 2) * 11 * s - f * (40 + 12 * (j % 7)) * s + 60 * s * f * f;
      c.fillStyle = j % 3 ? color : '#ffffff';
      c.fillRect(x + dx - 2 * s, line + dy - 4.5 * s, 4 * s, 9 * s);
    }
  }
  if (step.crate) {
    const y = line - (102 + 30 * f) * s;
    shine(c, x, y, 44 * s, '#ffdd6d');
    stampCell(c, 'trail-kit', 6, x, y, 56 * s);
  }
  c.globalAlpha = 1;
}
