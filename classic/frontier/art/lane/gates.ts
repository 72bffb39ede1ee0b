import type { LaneObject } from '../../battles/lane/rules.ts';
import { FALL } from '../../battles/lane/tables.ts';
import { through } from '../../battles/road/rules.ts';
import { clamp, type Context } from '../../../../shared/drawing/canvas.ts';
import { glow, stamp } from '../town/drawing.ts';
import type { LaneFrame } from './frame.ts';
import { bar, drawing, figure, number, signs } from './stamps.ts';

interface Look {
  light: string;
  glass: string;
  shade: string;
}

const GOOD: Look = { light: '#6affff', glass: '#0c7a86', shade: '#075560' };
const BAD: Look = { light: '#ff8171', glass: '#8f2a24', shade: '#611a17' };
const POST = '#fff6e2';
const POST_SHADE = '#d9c39a';
const GOLD = '#ffe46a';

const POST_SHARE = 1.24;
/** Room around a prepared gate for its light. */
const MARGIN = 14;

/** A gate charges while the column stands within this distance. */
const CHARGE_REACH = 0.19;
const CHARGE_DASH = [4, 12];
const CHARGE_PACE = 180;
const SOLID: number[] = [];

const CROSSING = 0.76;
const CONFETTI = 20;

const isGood = ({ value }: LaneObject): boolean => value[0] === '+' || value[0] === '×';

/** 0 for a gate of the other half, 1 for one that the column will cross, 2 when it is charged too. */
type Rank = 0 | 1 | 2;

/** Two posts with coloured glass between them. */
function paintGate(c: Context, width: number, height: number, { light, glass, shade }: Look, rank: Rank): void {
  const tall = POST_SHARE * height;
  const left = MARGIN;
  const top = MARGIN + (tall - height) / 2;
  const radius = Math.min(11, height / 4);

  c.shadowColor = light;
  c.shadowBlur = (rank ? 16 : 9) * (c.getTransform().a || 1);
  c.fillStyle = glass;
  c.beginPath();
  c.roundRect(left, top, width, height, radius);
  c.fill();
  c.shadowBlur = 0;

  const fill = c.createLinearGradient(0, top, 0, top + height);
  fill.addColorStop(0, `${glass}f2`);
  fill.addColorStop(1, shade);
  c.fillStyle = fill;
  c.fill();
  // A band of light on the glass.
  c.save();
  c.clip();
  c.fillStyle = '#ffffff1f';
  c.fillRect(left, top, width, 0.34 * height);
  c.restore();
  c.lineWidth = 2.5;
  c.strokeStyle = light;
  c.stroke();
  if (rank) {
    c.beginPath();
    c.roundRect(left + 4.5, top + 4.5, width - 9, height - 9, Math.max(2, radius - 4));
    c.lineWidth = 3;
    c.strokeStyle = rank === 2 ? GOLD : '#ffffff';
    c.stroke();
  }

  const post = clamp(0.13 * height, 5, 10);
  for (const x of [left - post / 2, left + width - post / 2]) {
    c.fillStyle = '#0c1b4040';
    c.fillRect(x + 2, MARGIN + 3, post, tall);
    c.fillStyle = POST;
    c.beginPath();
    c.roundRect(x, MARGIN, post, tall, post / 2);
    c.fill();
    c.fillStyle = POST_SHADE;
    c.fillRect(x + 0.62 * post, MARGIN + post / 2, 0.3 * post, tall - post);
  }
}

/** Names of the six looks, so that a frame makes no text. */
const NAMES: Record<'good' | 'bad', [string, string, string]> = {
  good: ['good', 'good aligned', 'good charged'],
  bad: ['bad', 'bad aligned', 'bad charged'],
};

export function gate(f: LaneFrame, o: LaneObject): void {
  const { c, w, h, s, b } = f;
  const x = o.x * w;
  const y = (o.y + f.ahead * (o.speed ?? FALL)) * h;
  const width = 0.44 * w;
  const height = clamp(64 * s, 38, 88);
  const aligned = b.x < 0.5 === o.x < 0.5;
  const good = isGood(o);
  const rank: Rank = !aligned ? 0 : o.charged ? 2 : 1;

  const starred = o.rich && b.expedition?.type === 'gates';
  if (starred) glow(c, x, y, 0.62 * width, '#ffd84a', 0.8);
  const fullWidth = width + 2 * MARGIN;
  const fullHeight = POST_SHARE * height + 2 * MARGIN;
  const art = drawing(NAMES[good ? 'good' : 'bad'][rank], fullWidth, fullHeight, (paint) =>
    paintGate(paint, width, height, good ? GOOD : BAD, rank),
  );
  stamp(c, art, x - fullWidth / 2, y - fullHeight / 2, fullWidth, fullHeight);

  const size = 0.46 * height;
  signs(c, o.value, x, y - 0.17 * height, size, '#ffffff', 0.9 * width);
  const after = through(b.count, o.value, b.gateBonus);
  number(c, after, x, y + 0.26 * height, Math.max(16, 0.34 * height), aligned ? '#fff3a8' : '#cfe6ff', '→ ');

  if (starred) signs(c, '★', x, y - 0.78 * height, 0.62 * height, GOLD);
  if (o.crate) {
    glow(c, x, y + 0.85 * height, 0.6 * height, '#ff9a3c', 0.9);
    figure(c, 'trail-kit', 6, x, y + 0.85 * height, 0.95 * height);
  }
  if (o.beacon) {
    glow(c, x, y + 0.85 * height, 0.6 * height, '#ffd84a', 0.9);
    figure(c, 'supplies', 4, x, y + 0.85 * height, 0.95 * height);
  }
  if (o.goal) charge(f, o, o.goal, x, y, width, height);
}

function charge(f: LaneFrame, o: LaneObject, goal: number, x: number, y: number, width: number, height: number): void {
  const { c, t, motion, line } = f;
  const below = y + 0.5 * height + 7;
  bar(c, x, below, 0.8 * width, 7, (o.charge ?? 0) / goal, o.charged ? GOLD : '#6affff');
  if (o.charged) return;
  signs(c, `↑${o.upgrade}`, x + 0.3 * width, y - 0.62 * height, 0.3 * height, GOLD);
  if (Math.abs(o.x * f.w - f.x) >= CHARGE_REACH * f.w || y >= line - height) return;
  c.strokeStyle = GOLD;
  c.lineWidth = 3;
  c.lineCap = 'round';
  c.setLineDash(CHARGE_DASH);
  c.lineDashOffset = motion ? -((CHARGE_PACE * t) % 16) : 0;
  c.beginPath();
  c.moveTo(f.x, line - 20 * f.s);
  c.lineTo(x, below + 7);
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
