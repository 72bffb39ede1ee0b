import type { LaneObject } from '../../battles/lane/rules.ts';
import { FALL } from '../../battles/lane/tables.ts';
import { through } from '../../battles/road/rules.ts';
import { clamp, type Context } from '../../../../shared/drawing/canvas.ts';
import { glow } from '../town/drawing.ts';
import { recede, shownX, shownY } from './depth.ts';
import { type LaneFrame, progress } from './frame.ts';
import { cloud, pool } from './marks.ts';
import { bar, drawing, figure, lay, number, signs } from './stamps.ts';
import { CHANGE, DROP, THUD } from './tables.ts';

/** A gate's colours: its light, its panel from top to bottom, its posts from the sun to the shade, its crystals. */
interface Look {
  light: string;
  panel: readonly [string, string, string];
  post: readonly [string, string, string];
  band: string;
  stone: string;
}

const GOOD: Look = {
  light: '#6affff',
  panel: ['#1fb3bd', '#0e7f8c', '#075560'],
  post: ['#fffaf0', '#e6d2ac', '#a58a64'],
  band: '#f2b63c',
  stone: '#7dfcff',
};
const BAD: Look = {
  light: '#ff8171',
  panel: ['#b93a2e', '#8a2620', '#5a1512'],
  post: ['#8a7486', '#5c4a60', '#2f2336'],
  band: '#3a2c40',
  stone: '#ff5a46',
};
const GOLD = '#ffe46a';

const POST_SHARE = 1.24;
/** Room around a prepared gate for its light and shadow, and above it for its crown. */
const MARGIN = 16;
const CROWN = 14;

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

/** 0 for a gate of the other half, 1 for one that the column will cross, 2 when it is charged too. */
type Rank = 0 | 1 | 2;

/** A post in the sun: a foot of stone, two bands, a crystal or a spike on top. */
function post(c: Context, x: number, top: number, wide: number, tall: number, look: Look, good: boolean): void {
  const shine = (left: number, width: number): CanvasGradient => {
    const round = c.createLinearGradient(left, 0, left + width, 0);
    round.addColorStop(0, look.post[1]);
    round.addColorStop(0.25, look.post[0]);
    round.addColorStop(0.62, look.post[1]);
    round.addColorStop(1, look.post[2]);
    return round;
  };
  const block = (y: number, height: number, extra: number, colour: string | null, radius = 2.5) => {
    c.beginPath();
    c.roundRect(x - wide / 2 - extra, y, wide + 2 * extra, height, radius);
    c.fillStyle = colour ?? shine(x - wide / 2 - extra, wide + 2 * extra);
    c.fill();
    c.lineWidth = 1.2;
    c.strokeStyle = '#2a1c34b0';
    c.stroke();
  };
  block(top, tall, 0, null);
  block(top + tall - 9, 10, 3, null);
  for (const y of [top + 0.2 * tall, top + 0.72 * tall]) block(y, 4.5, 1.5, look.band, 1.5);
  // The crown.
  block(top - 2, 5, 2.5, look.band, 2);
  c.beginPath();
  if (good) {
    c.moveTo(x, top - CROWN);
    c.lineTo(x + 5, top - 7);
    c.lineTo(x, top - 1);
    c.lineTo(x - 5, top - 7);
  } else {
    c.moveTo(x + 1, top - CROWN);
    c.lineTo(x + 5, top - 1);
    c.lineTo(x - 5, top - 1);
  }
  c.closePath();
  c.fillStyle = look.stone;
  c.fill();
  c.strokeStyle = '#2a1c34';
  c.stroke();
  c.beginPath();
  c.moveTo(x - (good ? 0 : -0.6), top - CROWN + 2);
  c.lineTo(x - 3.4, top - (good ? 7 : 2));
  c.lineTo(x, top - (good ? 6 : 2));
  c.closePath();
  c.fillStyle = '#ffffffb0';
  c.fill();
}

/** Two posts with a heavy panel between them, hung from a beam; `open` leaves the panel out. */
function paintGate(c: Context, width: number, height: number, good: boolean, rank: Rank, open = false): void {
  const look = good ? GOOD : BAD;
  const tall = POST_SHARE * height;
  const left = MARGIN;
  const crown = MARGIN + CROWN;
  const top = crown + (tall - height) / 2;
  const foot = crown + tall;
  const thick = clamp(0.2 * height, 8, 14);
  const radius = 5;
  const unit = c.getTransform().a || 1;

  // What it throws on the road: its own light, and shadow to the right.
  if (rank && !open) pool(c, left + width / 2, foot + 1, width / 2 + 6, MARGIN, look.light, 0.6);
  c.save();
  c.filter = `blur(${2 * unit}px)`;
  c.globalAlpha = 0.45;
  c.fillStyle = '#1c1830';
  for (const x of open ? [left, left + width] : [left]) {
    c.beginPath();
    c.moveTo(x - thick / 2, foot - 4);
    c.lineTo(x + (open ? thick : width), foot - 4);
    c.lineTo(x + (open ? thick + 6 : width + 7), foot + 6);
    c.lineTo(x + 4, foot + 6);
    c.fill();
  }
  c.restore();

  if (!open) {
    c.shadowColor = look.light;
    c.shadowBlur = (rank ? 15 : 7) * unit;
    c.fillStyle = look.panel[2];
    c.beginPath();
    c.roundRect(left, top, width, height, radius);
    c.fill();
    c.shadowBlur = 0;

    // The panel's thickness shows below.
    const fill = c.createLinearGradient(0, top, 0, top + height);
    fill.addColorStop(0, look.panel[0]);
    fill.addColorStop(0.55, look.panel[1]);
    fill.addColorStop(1, look.panel[2]);
    c.save();
    c.beginPath();
    c.roundRect(left, top, width, height - 5, radius);
    c.fillStyle = fill;
    c.fill();
    c.clip();
    if (good) {
      // Light runs over the enamel.
      c.fillStyle = '#ffffff26';
      c.beginPath();
      c.moveTo(left, top);
      c.lineTo(left + 0.62 * width, top);
      c.lineTo(left + 0.4 * width, top + height);
      c.lineTo(left, top + height);
      c.fill();
    } else {
      c.strokeStyle = '#2a060630';
      c.lineWidth = 9;
      for (let x = left - height; x < left + width; x += 22) {
        c.beginPath();
        c.moveTo(x, top + height);
        c.lineTo(x + height, top);
        c.stroke();
      }
    }
    c.restore();
    c.lineWidth = 2;
    c.strokeStyle = look.light;
    c.beginPath();
    c.roundRect(left, top, width, height - 5, radius);
    c.stroke();
    if (rank) {
      c.beginPath();
      c.roundRect(left + 5, top + 4.5, width - 10, height - 14, 3);
      c.lineWidth = 3;
      c.strokeStyle = rank === 2 ? GOLD : '#ffffff';
      c.stroke();
    }
    // Rivets hold it.
    c.fillStyle = good ? '#ffe9b0' : '#c98a80';
    for (const x of [left + thick / 2 + 5, left + width - thick / 2 - 5])
      for (const y of [top + 6, top + height - 11]) {
        c.beginPath();
        c.arc(x, y, 1.6, 0, 7);
        c.fill();
      }
  }

  // The beam.
  const beam = c.createLinearGradient(0, top - 6, 0, top + 4);
  beam.addColorStop(0, look.post[0]);
  beam.addColorStop(1, look.post[2]);
  c.beginPath();
  c.roundRect(left - thick / 2 - 3, top - 6, width + thick + 6, 9, 3);
  c.fillStyle = beam;
  c.fill();
  c.lineWidth = 1.2;
  c.strokeStyle = '#2a1c34b0';
  c.stroke();

  for (const x of [left + thick / 4, left + width - thick / 4]) post(c, x, crown, thick, tall, look, good);
}

/** Names of the looks, so that a frame makes no text. */
const NAMES = {
  good: ['good', 'good aligned', 'good charged', 'good open'],
  bad: ['bad', 'bad aligned', 'bad charged', 'bad open'],
} as const;

const OPEN = 3;

const heightOf = ({ s }: LaneFrame): number => clamp(64 * s, 38, 88);

/** Stamps a prepared gate with its middle at (x, y). */
function raise(f: LaneFrame, good: boolean, rank: Rank | typeof OPEN, x: number, y: number): void {
  const width = 0.44 * f.w;
  const height = heightOf(f);
  const fullWidth = width + 2 * MARGIN;
  const fullHeight = POST_SHARE * height + 2 * MARGIN + CROWN;
  const open = rank === OPEN;
  const art = drawing(NAMES[good ? 'good' : 'bad'][rank], fullWidth, fullHeight, (paint) =>
    paintGate(paint, width, height, good, open ? 0 : rank, open),
  );
  lay(f.c, art, x - fullWidth / 2, y - (POST_SHARE * height) / 2 - MARGIN - CROWN);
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

export function gate(f: LaneFrame, o: LaneObject): void {
  const { c, w, h } = f;
  const x = o.x * w;
  const y = middle(f, o);
  const height = heightOf(f);
  const aligned = isAligned(f, o);

  recede(f, progress(f, o));
  if (isStarred(f, o)) glow(c, x, y, 0.27 * w, '#ffd84a', 0.8);
  raise(f, isGood(o.value), !aligned ? 0 : o.charged ? 2 : 1, x, y);
  const thud = (ageOf(f, o) - DROP) / THUD;
  if (thud >= 0 && thud < 1) dust(f, x, progress(f, o) * h + 0.6 * height, 0.22 * w, thud);

  if (o.crate) {
    glow(c, x, y + 0.85 * height, 0.6 * height, '#ff9a3c', 0.9);
    figure(c, 'trail-kit', 6, x, y + 0.85 * height, 0.95 * height);
  }
  if (o.beacon) {
    glow(c, x, y + 0.85 * height, 0.6 * height, '#ffd84a', 0.9);
    figure(c, 'supplies', 4, x, y + 0.85 * height, 0.95 * height);
  }
  if (o.goal) {
    bar(c, x, y + 0.5 * height + 7, 0.35 * w, 7, (o.charge ?? 0) / o.goal, o.charged ? GOLD : '#6affff');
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
    raise(f, isGood(value), crossed ? OPEN : 0, x * f.w, (y + FALL * (f.t - at)) * f.h);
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
    glow(c, x, y, 44 * s, '#ffdd6d');
    figure(c, 'trail-kit', 6, x, y, 56 * s);
  }
  c.globalAlpha = 1;
}
