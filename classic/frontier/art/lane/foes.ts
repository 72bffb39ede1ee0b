import type { LaneObject } from '../../battles/lane/rules.ts';
import { FALL, GUARDIAN_FALL, HEAVY_POWER } from '../../battles/lane/tables.ts';
import { clamp } from '../../../../shared/drawing/canvas.ts';
import { glow } from '../town/drawing.ts';
import { follow, type LaneFrame } from './frame.ts';
import { routeOf } from './road.ts';
import { bar, figure, number } from './stamps.ts';

const COLUMN_RADIUS = 70;
const GUARDIAN_RADIUS = 132;
const TITAN_RADIUS = 162;
/** A final guardian is larger. */
const FINAL = 1.23;
const LEAST_FIGURES = 4;
const MOST_FIGURES = 18;

const MARKS = [0.32, 0.66];
/** Under the battle's progress, which lies over the road's upper edge. */
const LOWEST_TOP = 32;

const TITAN_LIGHT = ['#ff7030', '#62dbff', '#d189ff'];
const SHELL = '#a95cff';
const RED = '#f0483a';

/** A struck foe flinches for this long, s, and by that much of the unit. */
const FLINCH = 0.13;
const FLINCH_WAY = 5;

/** 1 when a shot has just hit this foe, falling to 0. */
function struck({ b, t }: LaneFrame, o: LaneObject): number {
  const { shot } = b;
  const age = shot ? t - shot.at : -1;
  if (!shot || age < 0 || age > FLINCH || Math.abs(shot.x - o.x) > 0.06 || Math.abs(shot.y - o.y) > 0.12) return 0;
  return 1 - age / FLINCH;
}

/** A column of enemies: a wedge that thins out as its strength falls. */
export function column(f: LaneFrame, o: LaneObject): void {
  const { c, w, h, s, t, ahead } = f;
  const place = follow(f, o);
  const x = place.x * w;
  const flinch = struck(f, o);
  const y = (o.y + ahead * (o.speed ?? FALL)) * h + 3 * Math.sin(12 * t + o.x) - FLINCH_WAY * s * flinch;
  const full = clamp(o.maxHp / 3, LEAST_FIGURES, MOST_FIGURES);
  const figures = Math.ceil((full * o.hp) / o.maxHp);
  const route = routeOf(f.b);
  const mobs = f.b.expedition !== undefined;

  const rows = Math.floor(Math.sqrt(figures - 1));
  for (let row = rows; row >= 0; row--) {
    const first = row * row;
    const count = Math.min(figures, (row + 1) * (row + 1)) - first;
    for (let k = 0; k < count; k++) {
      const j = first + k;
      const large = j % 4 === 3;
      const fx = x + (k - (count - 1) / 2) * 19 * s;
      const fy = y + (18 - 18 * row) * s + 1.6 * s * Math.sin(11 * t + 2.1 * j);
      if (mobs) {
        const size = (large ? 45 : 36) * s;
        figure(c, 'mobs', 2 * route + Number(large), fx, fy - 0.2 * size, size, 1.2 * size, true);
      } else figure(c, 'units', large ? 5 : 4, fx, fy - 7 * s, 37 * s, 44 * s, true);
    }
  }
  if (flinch > 0) glow(c, x, y, 46 * s, '#fff1c2', 0.4 * flinch);
  place.barX = x;
  place.barY = y - (18 * rows + 26) * s;
}

/** How strong a foe still is, over whatever stands before it. */
export function health(f: LaneFrame, o: LaneObject): void {
  const { c, s, b } = f;
  if (o.kind === 'boss' && b.expedition?.boss) return finalHealth(f, o);
  const { barX, barY } = follow(f, o);
  const width = 0.94 * s * (o.kind === 'boss' ? (b.titan ? TITAN_RADIUS : GUARDIAN_RADIUS) : COLUMN_RADIUS);
  bar(c, barX, barY, width, Math.max(6, 7 * s), o.hp / o.maxHp, RED);
  number(c, o.hp, barX, barY - 3 * s, Math.max(14, 17 * s), '#ffffff');
}

export function guardian(f: LaneFrame, o: LaneObject): void {
  const { c, w, h, s, t, b, ahead } = f;
  const { expedition: run, titan } = b;
  const place = follow(f, o);
  const flinch = struck(f, o);
  const x = place.x * w;
  const fall = run || titan ? place.y : o.y + GUARDIAN_FALL * ahead;
  const y = fall * h - FLINCH_WAY * s * flinch;
  const radius = (titan ? TITAN_RADIUS : GUARDIAN_RADIUS) * s * (run?.boss ? FINAL : 1);
  const armored = titan?.armored ?? run?.armored ?? false;
  const breath = f.motion ? 1 + 0.015 * Math.sin(3 * t) : 1;

  const light = titan ? TITAN_LIGHT[titan.index]! : armored ? SHELL : '#ff9a3c';
  if (titan || run) glow(c, x, y, 0.9 * radius, light, 0.55);
  const size = 1.2 * radius;
  if (titan) figure(c, 'titans', titan.index, x, y, size, size * breath, true);
  else if (run) figure(c, 'wardens', run.region, x, y, size, size * breath, true);
  else figure(c, 'units', b.power >= HEAVY_POWER ? 7 : 6, x, y, size, size * breath, true);
  if (flinch > 0) glow(c, x, y, 0.5 * radius, '#fff1c2', 0.45 * flinch);
  if (armored) {
    c.globalAlpha = 0.34;
    c.fillStyle = SHELL;
    c.beginPath();
    c.ellipse(x, y, 0.62 * radius, 0.62 * radius, 0, 0, 2 * Math.PI);
    c.fill();
    c.globalAlpha = 0.9;
    c.lineWidth = 2.5;
    c.strokeStyle = '#ecd6ff';
    c.stroke();
    c.globalAlpha = 1;
  }
  place.barX = x;
  place.barY = Math.max(LOWEST_TOP, y - 0.62 * radius);
}

/** A final guardian's strength stands at the top, with the marks at which it regroups. */
function finalHealth({ c, w, s, b }: LaneFrame, o: LaneObject): void {
  const width = Math.min(0.62 * w, 330);
  const height = Math.max(14, 16 * s);
  bar(c, w / 2, LOWEST_TOP, width, height, o.hp / o.maxHp, b.expedition?.armored ? SHELL : RED);
  c.fillStyle = '#fff6e2';
  for (const mark of MARKS) c.fillRect(w / 2 + (mark - 0.5) * width - 1, LOWEST_TOP - 1, 2, height + 2);
  number(c, o.hp, w / 2, LOWEST_TOP + height / 2, Math.max(14, 17 * s), '#ffffff');
}
