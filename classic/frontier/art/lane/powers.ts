import type { LaneBattleView } from '../../battles/lane/rules.ts';
import type { LaneCast } from '../../battles/powers/rules.ts';
import type { PowerKind } from '../../battles/powers/tables.ts';
import { clamp, type Context } from '../../../../shared/drawing/canvas.ts';
import { loopWork } from '../town/drawing.ts';
import { shownX, shownY } from './depth.ts';
import { dome, oval } from './marks.ts';
import { number, shine, stampCell } from './stamps.ts';
import { ray } from './support.ts';

/** Where the overlay is drawn: the surface, the column, the unit and the shown battle time. */
interface EffectsLayout {
  w: number;
  h: number;
  x: number;
  /** The contact line. */
  line: number;
  s: number;
  t: number;
  motion: boolean;
}

const COLORS: Record<PowerKind, string> = {
  wave: '#b493ff',
  strike: '#ffba51',
  shield: '#60dfff',
  heal: '#72ffab',
  fury: '#ff7545',
  haste: '#ffec72',
};
/** Cells of the crests. */
const CRESTS: PowerKind[] = ['wave', 'shield', 'heal', 'strike', 'fury', 'haste'];

const CAST = 1.05;
const STREAKS = 9;
const SPIKES = 8;
const IMPACT = 0.69;
const PICKUP = 1;
const SPARK = 5;
/** Amounts move away from what was hit, towards the road's middle, and rise; in the lane's unit. */
const BESIDE = { from: 29, to: 43 };
const RISE = { moving: 39, calm: 12 };
/** Those of hits at the horizon begin lower, so that they rise into no edge and over no final guardian's strength. */
const HIGHEST = { free: 52, guarded: 84 };
/** Of amounts that would cover each other, the newest stands lowest and the others make room above it, in text sizes. */
const LEADING = 0.8;

/** What hero powers do to the battle, over everything else on the road. */
export function effects(c: Context, b: LaneBattleView, layout: EffectsLayout): void {
  barrier(c, b, layout);
  if (b.hasteUntil > layout.t) buff(c, COLORS.haste, layout);
  if (b.furyUntil > layout.t) buff(c, COLORS.fury, layout);
  if (b.cast) lastCast(c, b.cast, layout);
  impacts(c, b, layout);
  pickup(c, b, layout);
}

/** Pieces that fly apart and fall, every third of them white. Lines in one path would cost WebKit twice as much. */
function sparks(
  c: Context,
  x: number,
  y: number,
  radius: number,
  f: number,
  count: number,
  color: string,
  s: number,
): void {
  c.lineWidth = 2.4 * s;
  c.lineCap = 'round';
  for (let pass = 0; pass < 2; pass++) {
    c.strokeStyle = pass ? '#ffffff' : color;
    for (let j = 0; j < count; j++) {
      if ((j % 3 === 0) !== (pass === 1)) continue;
      const angle = 2.39996 * j;
      const reach = radius * f * (0.45 + (0.55 * ((13 * j) % 17)) / 17);
      const dx = Math.cos(angle);
      const dy = Math.sin(angle);
      const px = x + dx * reach;
      const py = y + dy * reach + 0.32 * radius * f * f;
      c.beginPath();
      c.moveTo(px, py);
      c.lineTo(px + dx * SPARK, py + dy * SPARK);
      c.stroke();
    }
  }
  c.lineCap = 'butt';
}

function barrier(c: Context, { barrier: amount }: LaneBattleView, { w, x, line, s, t, motion }: EffectsLayout): void {
  if (amount <= 0) return;
  const radius = Math.max(25, 68 * s);
  c.globalAlpha = motion ? 0.85 + 0.15 * Math.sin(4 * t) : 1;
  dome(c, x, line, 2.08 * radius, 1.52 * radius, COLORS.shield);
  c.globalAlpha = 1;
  const at = Math.min(w - 24, x + 1.02 * radius);
  number(c, amount, at, line - 0.42 * radius, Math.max(15, 18 * s), COLORS.shield, '+');
}

function buff(c: Context, color: string, { x, line, s, t, motion }: EffectsLayout): void {
  shine(c, x, line + 8 * s, 82 * s, color, 0.5);
  if (!motion) return;
  c.strokeStyle = color;
  c.lineWidth = 3 * s;
  c.lineCap = 'round';
  for (let j = 0; j < STREAKS; j++) {
    const f = loopWork(1.5 * t + 0.618 * j);
    const dx = ((j * 7) % STREAKS) - 4;
    const y = line + (56 - 110 * f) * s;
    c.globalAlpha = 0.8 * Math.sin(Math.PI * f);
    c.beginPath();
    c.moveTo(x + dx * 12 * s, y);
    c.lineTo(x + dx * 12 * s, y - 17 * s);
    c.stroke();
  }
  c.lineCap = 'butt';
  c.globalAlpha = 1;
}

function lastCast(c: Context, cast: LaneCast, layout: EffectsLayout): void {
  const { h, x, line, s, t, motion } = layout;
  const age = t - cast.at;
  if (age < 0 || age >= CAST) return;
  const f = age / CAST;
  const color = COLORS[cast.kind];
  c.globalAlpha = 1 - f;
  shine(c, x, line, 88 * s, color);
  if (cast.style || cast.bonus) laurels(c, cast, layout);

  if (cast.kind === 'strike' || cast.kind === 'wave') {
    const tx = shownX(layout, cast.x, cast.y);
    const ty = shownY(layout, cast.y);
    if (cast.kind === 'wave') {
      const far = (motion ? Math.sqrt(f) : 0.45) * h;
      oval(c, x, line, far, far, 9 * s, color);
      oval(c, x, line, far, far, 2.5 * s, '#ffffff');
    }
    if (f < 0.42) ray(c, x, line - 24 * s, tx, ty, (x < tx ? -38 : 38) * s, 22 * s, color);
    shine(c, tx, ty, 74 * s, color);
    if (motion) sparks(c, tx, ty, 112 * s, f, 28, color, s);
  } else {
    const far = (motion ? 40 + 78 * f : 55) * s;
    oval(c, x, line, far, far, 5 * s, color);
    if (motion) sparks(c, x, line, 104 * s, f, 18, color, s);
  }
  c.globalAlpha = 1;
}

/** Marks of a hero's journey: a ring with spikes, doubled and crested at the second rank, and what a relay added. */
function laurels(c: Context, cast: LaneCast, { w, x, line, s, t, motion }: EffectsLayout): void {
  const second = cast.rank === 2;
  const radius = Math.max(27, 56 * s);
  const turn = motion ? 1.3 * t : 0;
  const color = second ? '#ffd75c' : '#cfe6ff';
  for (const r of second ? [radius, radius + 6] : [radius]) oval(c, x, line, r, r, 2.5, color);
  // The spikes are lines of the same kind.
  c.beginPath();
  for (let j = 0; j < SPIKES; j++) {
    const angle = turn + (2 * Math.PI * j) / SPIKES;
    c.moveTo(x + Math.cos(angle) * radius, line + Math.sin(angle) * radius);
    c.lineTo(x + Math.cos(angle) * (radius + 13 * s), line + Math.sin(angle) * (radius + 13 * s));
  }
  c.stroke();
  const side = x < w / 2 ? 1 : -1;
  if (second) stampCell(c, 'crests', CRESTS.indexOf(cast.kind), x + side * 84 * s, line - 18 * s, 40 * s);
  if (cast.bonus) number(c, cast.bonus, x, line - 104 * s, Math.max(16, 20 * s), '#ffe06e', '+', '%');
}

/** Where this frame's amounts stand, x and y of each. */
const places: number[] = [];

/** The height at which an amount covers none of the `taken` ones before it; it takes that place. */
function roomFor(x: number, y: number, size: number, taken: number): number {
  for (let i = 0; i < taken; i++)
    if (Math.abs(places[2 * i]! - x) < 1.4 * size && Math.abs(places[2 * i + 1]! - y) < LEADING * size)
      y = places[2 * i + 1]! - LEADING * size;
  places[2 * taken] = x;
  places[2 * taken + 1] = y;
  return y;
}

/** What every hit took, the newest first. */
function impacts(c: Context, b: LaneBattleView, layout: EffectsLayout): void {
  const { w, s, t, motion } = layout;
  let taken = 0;
  for (let i = b.impacts.length - 1; i >= 0; i--) {
    const { at, x, y, amount, dead } = b.impacts[i]!;
    const age = t - at;
    if (age < 0 || age >= IMPACT) continue;
    const f = age / IMPACT;
    const px = shownX(layout, x, y);
    const py = shownY(layout, y);
    c.globalAlpha = 1 - f * f;
    if (dead) {
      shine(c, px, py, 62 * s, '#ff9a3c', 1 - f);
      if (motion) sparks(c, px, py, 86 * s, f, 16, '#ffb45c', s);
    }
    const inwards = x < 0.5 ? 1 : -1;
    const tx = clamp(px + inwards * (BESIDE.from + (BESIDE.to - BESIDE.from) * f) * s, 20, w - 20);
    const size = dead ? Math.max(18, 25 * s) : Math.max(14, 17 * s);
    const from = Math.max(py, (b.expedition?.boss ? HIGHEST.guarded : HIGHEST.free) * s);
    const ty = roomFor(tx, from - (motion ? RISE.moving * f : RISE.calm) * s, size, taken++);
    if (dead) number(c, amount, tx, ty, size, '#ffe06e');
    else number(c, amount, tx, ty, size, '#ffffff');
  }
  c.globalAlpha = 1;
}

/** The colours of the crates by kind stand on their pictures. */
function pickup(c: Context, { expedition: run }: LaneBattleView, { w, line, s, t }: EffectsLayout): void {
  const taken = run?.pickup;
  const f = taken ? (t - taken.at) / PICKUP : -1;
  if (!taken || f < 0 || f >= 1) return;
  c.globalAlpha = 1 - f;
  stampCell(c, 'supplies', taken.kind, taken.x * w, line - (55 + 40 * f) * s, 54 * s);
  c.globalAlpha = 1;
}
