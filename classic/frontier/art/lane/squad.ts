import { clamp } from '../../../../shared/drawing/canvas.ts';
import { roadDust, stamp } from '../town/drawing.ts';
import { heroes as heroOrder } from '../town/tables.ts';
import type { LaneFrame } from './frame.ts';
import { oval } from './marks.ts';
import { drawing, number, plate, shine, stampCell } from './stamps.ts';
import { CHANGE, COHORT, MOST_BANNERS } from './tables.ts';

const MOST_FIGURES = 30;
/** Room for one across the road, and between two ranks as a share of it; decorated troops need more. */
const ROOM = { plain: 20, decorated: 23 };
const RANK = { plain: 0.53, decorated: 0.58 };
/** People are taller than wide: sizes are their room across the road. */
const TALL = 1.15;
/** From this many heroes on they stand in two rows. */
const TWO_ROWS = 4;
/** Heroes 0 to 17 have one sheet, the paragons after them another. */
const FIRST_PARAGON = 18;

const CAST = 0.72;
/** Rings under a captain, and arcs under decorated troops, by rank. */
const CAPTAIN = ['', '#ec9860', '#beedff', '#ffdb4e'];
const INSIGNIA = ['', '#ff9755', '#bae6ff', '#ffda54'];

const CHANGE_PACE = 52;
/** Room for three digits, in text sizes: on large screens they need more than the badge's usual width. */
const WIDEST = 2.7;
/** The badge swells for a moment when its number changes, and the ranks jump for joy over a gain. */
const SWELL = 0.28;
const JOY = 0.42;
/** Struck soldiers reel for this long, s, and by that much of the unit. */
const REEL = 0.2;
const REEL_WAY = 7;

/** Branch of a unit by its id: infantry, armour or air. */
const branchOf = (unit: string): 0 | 1 | 2 => (unit.startsWith('air') ? 2 : unit.startsWith('armor') ? 1 : 0);

/** Heroes first, then the troops behind them, row by row. */
export function squad(f: LaneFrame): void {
  const { c, w, s, b, t, x, line, turn, motion } = f;
  const leaders = Math.min(b.heroes.length, b.count);
  const figures = Math.min(MOST_FIGURES, b.count);
  const cols = Math.ceil(Math.sqrt(figures));
  const decorated = b.insignia?.some((level) => level > 0) ?? false;
  const look = decorated ? 'decorated' : 'plain';
  const gap = ROOM[look] * s;
  const half = Math.min(0.46 * w, Math.max((cols * gap) / 2 + 6 * s, (leaders > 1 ? 58 : 28) * s));
  const centre = clamp(x, half, w - half);

  if (motion) roadDust(c, centre, line + 34 * s, s, t, turn, figures);
  for (let i = 0; i < leaders; i++) hero(f, i, leaders, centre);
  troops(f, figures, cols, gap, RANK[look] * gap, half, centre, leaders);
}

function hero(f: LaneFrame, i: number, leaders: number, centre: number): void {
  const { c, s, b, t, line, turn, motion } = f;
  const two = leaders >= TWO_ROWS;
  const front = !two || i < 2;
  const inRow = two ? (front ? 2 : leaders - 2) : leaders;
  const place = front ? i : i - 2;
  const x = centre + (place - (inRow - 1) / 2) * 38 * s;
  const y = line + (two ? (front ? -17 : 12) : -10) * s;

  const id = b.heroes[i]!;
  const age = b.cast?.hero === id ? t - b.cast.at : CAST;
  const casting = age >= 0 && age < CAST ? Math.sin((Math.PI * age) / CAST) : 0;
  shine(c, x, y + 12 * s, 30 * s, casting ? '#6affff' : '#ffd363', casting ? 0.95 : 0.5);
  if (i === 0 && b.captain) oval(c, x, y + 19 * s, 20 * s, 8.4 * s, 3, CAPTAIN[b.captain.rank]!);

  const k = heroOrder.indexOf(id);
  if (k < 0) return;
  const size = (54 + 9 * casting) * s;
  const stride = motion ? Math.sin(13 * t + 2 * i) : 0;
  const squash = 0.025 * stride;
  c.save();
  c.translate(x, y - (9 * casting + 2 * Math.abs(stride)) * s);
  c.rotate(0.15 * turn + 0.03 * stride);
  c.scale(1 + squash, 1 - squash);
  const paragon = k >= FIRST_PARAGON;
  if (paragon) stampCell(c, 'paragon-rear', k - FIRST_PARAGON, 0, 0, size, TALL * size, true, 54 * s);
  else stampCell(c, 'vanguard', k, 0, 0, size, TALL * size, true, 54 * s);
  c.restore();
}

/** 1 when soldiers have just fallen, falling to 0. */
function reeling({ t, delta, changed, motion }: LaneFrame): number {
  const age = t - changed;
  return motion && delta < 0 && age >= 0 && age < REEL ? 1 - age / REEL : 0;
}

function troops(
  f: LaneFrame,
  figures: number,
  cols: number,
  gap: number,
  rowGap: number,
  half: number,
  centre: number,
  leaders: number,
): void {
  const { w, s, b, t, line, turn, motion } = f;
  const { corps } = b;
  const joy = motion && f.delta > 0 ? (t - f.changed) / JOY : -1;
  const top = line + (leaders >= TWO_ROWS ? 41 : leaders ? 24 : 0) * s;
  const hurt = reeling(f);
  if (hurt) shine(f.c, centre, top + rowGap, 70 * s, '#ff5a46', 0.6 * hurt);
  const known = joy >= 0 && joy < 1.6 ? b.count - f.delta : figures;
  let unit = 0;
  let passed = corps[0]?.[1] ?? 0;
  for (let j = 0; j < figures; j++) {
    const row = Math.floor(j / cols);
    const inRow = Math.min(cols, figures - row * cols);
    const sway = motion ? 1.4 * s * Math.sin(11 * t + 1.7 * j) : 0;
    const x =
      clamp(centre - turn * row * 5 * s, half, w - half) +
      ((j % cols) - (inRow - 1) / 2) * gap +
      (row % 2 ? 3 * s : 0) +
      sway;
    // The figure stands for the troop at its share of the contingent.
    const position = ((j + 0.5) / figures) * b.regular;
    while (unit < corps.length && passed <= position) passed += corps[++unit]?.[1] ?? 0;
    // A wave from the first rank to the last.
    const jump = 7 * s * Math.sin(Math.PI * clamp(1.6 * joy - 0.12 * row, 0, 1));
    const y = top + row * rowGap - jump + REEL_WAY * s * hurt;
    // New ones run in from the sides.
    const come = j < known ? 1 : clamp(1.5 * joy - 0.05 * (j - known), 0, 1);
    const aside = (1 - come) * (j % 2 ? 70 : -70) * s;
    if (come > 0) troop(f, corps[unit]?.[0], j, x + aside, y - 22 * s * Math.sin(Math.PI * come));
    if ((j + 1) % cols === 0 || j === figures - 1) banners(f, row, Math.ceil(figures / cols), x, gap * (inRow - 1), y);
  }
}

/** A banner for each cohort, spread over the ranks. */
function banners(f: LaneFrame, row: number, rows: number, right: number, wide: number, y: number): void {
  const { c, s, b, t, motion } = f;
  const all = Math.min(MOST_BANNERS, Math.floor(b.count / COHORT));
  const here = Math.floor(((row + 1) * all) / rows) - Math.floor((row * all) / rows);
  for (let i = 0; i < here; i++) {
    const x = right - wide + ((i + (row % 2 ? 0.7 : 0.3)) / here) * wide;
    const wave = motion ? Math.floor(7 * t + 1.7 * i + row) % 3 : 0;
    const size = 35 * s;
    stamp(c, banner(wave), x - 0.16 * size, y - 1.02 * size, 0.72 * size, 1.2 * size);
  }
}

const banner = (wave: number): HTMLCanvasElement =>
  drawing(['banner 0', 'banner 1', 'banner 2'][wave]!, 36, 60, (q) => {
    q.lineCap = 'round';
    for (const [width, color] of [
      [4.4, '#2a1c34'],
      [2.6, '#c89a5c'],
    ] as const) {
      q.lineWidth = width;
      q.strokeStyle = color;
      q.beginPath();
      q.moveTo(8, 57);
      q.lineTo(8, 6);
      q.stroke();
    }
    const swing = [0, 2.4, -2][wave]!;
    q.beginPath();
    q.moveTo(9, 8);
    q.quadraticCurveTo(18, 6 + swing, 33, 10 - swing);
    q.lineTo(27, 18);
    q.lineTo(33, 28 - swing);
    q.quadraticCurveTo(18, 26 + swing, 9, 29);
    q.closePath();
    const cloth = q.createLinearGradient(8, 0, 34, 0);
    cloth.addColorStop(0, '#1c8f98');
    cloth.addColorStop(0.45, '#35c0c4');
    cloth.addColorStop(1, '#1a7f8a');
    q.fillStyle = cloth;
    q.fill();
    q.lineWidth = 1.6;
    q.strokeStyle = '#123c50';
    q.stroke();
    q.fillStyle = '#ffd24a';
    q.beginPath();
    q.arc(18, 18 + 0.4 * swing, 4, 0, 7);
    q.arc(8, 5, 3, 0, 7);
    q.fill();
  });

/** One soldier: deployed veterans and decorated regiments lend their looks to their branch. */
function troop({ c, s, b }: LaneFrame, unit: string | undefined, j: number, x: number, y: number): void {
  if (!unit) {
    stampCell(c, 'units', j % 4, x, y, 34 * s, TALL * 34 * s, true);
    return;
  }
  const branch = branchOf(unit);
  const machine = branch > 0;
  const flying = branch === 2;
  const veteran = b.specialists?.find(({ role }) => Math.floor(role / 3) === branch);
  if (veteran) {
    const size = (machine ? 39 : 34) * s;
    stampCell(c, 'veterans-rear', veteran.role, x, y - (flying ? 6 * s : 0), size, TALL * size, true);
    return;
  }
  const grade = unit.charCodeAt(unit.length - 1) - 48;
  const level = grade === 6 ? (b.insignia?.[branch] ?? 0) : 0;
  if (level > 0) {
    const width = (machine ? 27 : 24) * s;
    const tier = 3 * branch + level - 1;
    if (stampCell(c, 'prestige', tier, x, y, width, 1.1 * width, true)) {
      c.strokeStyle = INSIGNIA[level]!;
      c.lineWidth = 2;
      c.beginPath();
      c.ellipse(x, y + 11 * s, 9 * s, 4 * s, 0, 0, Math.PI);
      c.stroke();
      if (j % 3 === 0) stampCell(c, 'distinctions', tier, x + 8 * s, y - 10 * s, 11 * s);
      return;
    }
  }
  const size = (machine ? 36 : 32) * s;
  const cell = branch + (grade >= 4 ? 3 : 0);
  stampCell(c, 'column', cell, x, y - (flying ? 5 * s : 0), size, TALL * size, true);
}

/** The badge's tip shows where the column really stands, also when its ranks bunch at an edge. */
function marker({ c, s, x, line }: LaneFrame): void {
  c.fillStyle = '#6affff';
  c.strokeStyle = '#0c1b40';
  c.lineWidth = 2;
  c.beginPath();
  c.moveTo(x, line - 35 * s);
  c.lineTo(x + 7 * s, line - 43 * s);
  c.lineTo(x - 7 * s, line - 43 * s);
  c.closePath();
  c.stroke();
  c.fill();
}

/** How many there are: the number that everything on the road is about. */
export function badge(f: LaneFrame): void {
  const { c, w, s, b, t, x, line, delta, changed, motion } = f;
  const size = Math.max(16, 21 * s);
  const height = size + 10;
  const at = clamp(x, 35, w - 35);
  const y = line - 53 * s;
  const age = t - changed;
  const swell = motion && delta && age >= 0 && age < SWELL ? 1 + 0.22 * Math.sin((Math.PI * age) / SWELL) : 1;
  plate(c, at, y, Math.max(66, WIDEST * size) * swell, height * swell);
  number(c, b.count, at, y, size * swell, '#ffffff');
  marker(f);

  if (!delta || age < 0 || age >= CHANGE) return;
  const rise = line - 82 * s - CHANGE_PACE * age;
  c.globalAlpha = Math.min(1, 4 * (1 - age / CHANGE));
  number(c, Math.abs(delta), at, rise, 1.3 * size, delta > 0 ? '#8bff96' : '#ff8a70', delta > 0 ? '+' : '−');
  c.globalAlpha = 1;
}
