/** The districts along the four roads around the walls. */
import type { Commander } from '../../../ground/records.ts';
import { access } from '../../../progression/outskirts/rules.ts';
import { ROAD_LENGTH, SITES } from '../../../progression/outskirts/tables.ts';
import type { Context } from '../../../../../shared/drawing/canvas.ts';
import type { Grid } from '../../../../../shared/drawing/sheets.ts';
import { coverCell } from '../../sky/covers.ts';
import { diamond, glow, lettering, loopWork, rand, sprite } from '../drawing.ts';
import { addHit, project, type WorldPoint, type WorldRect } from '../grid.ts';
import { badge } from '../labels.ts';
import { citizen } from '../life/figures.ts';
import type { Town, TownPaint } from '../renderer.ts';

/** Pictogram of each district. */
const ICONS = 'refinery train hospital tree quarry radar power airfield barracks anchor lab walltower'.split(' ');
const POINTS = SITES.map((site) => project(site.x, site.y));

/** A district as it is drawn. */
export interface OuterLot {
  /** Its index. */
  i: number;
  /** Its middle in world units. */
  point: WorldPoint;
  /** 0 while occupied, else 1 to 5. */
  level: number;
  /** It is being restored. */
  working: boolean;
  /** Where its picture is. */
  sheet: Grid;
}

function picture(level: number): Grid {
  if (level === 0) return 'outskirts-lost';
  return level >= 4 ? 'outskirts-elite' : 'outskirts';
}

export function outerLots({ outskirts }: Town): OuterLot[] {
  if (!outskirts) return [];
  return POINTS.map((point, i) => {
    const level = outskirts.levels[i] ?? 0;
    return { i, point, level, working: outskirts.job?.site === i, sheet: picture(level) };
  });
}

/** The roads, dark edges first so that the districts' stretches join. */
function roads(c: Context, lots: readonly OuterLot[]): void {
  for (const [width, freed, lost] of [
    [21, '#6d5537', '#4f4537'],
    [15, '#e3cb9d', '#7f715c'],
    [1.7, '#fff6dd', '#a39781'],
  ] as const) {
    c.lineWidth = width;
    c.setLineDash(width < 2 ? [7, 12] : []);
    for (const { i, point, level } of lots) {
      // Roads along a wall of constant y run to the lower right, the others to the lower left.
      const dx = [-4, 34].includes(SITES[i]!.y) ? 1 : -1;
      const from = i % ROAD_LENGTH === 0 ? -65 : -160;
      const to = i % ROAD_LENGTH === ROAD_LENGTH - 1 ? 65 : 160;
      c.strokeStyle = level ? freed : lost;
      c.beginPath();
      c.moveTo(point.x + dx * from, point.y + 0.625 * from);
      c.lineTo(point.x + dx * to, point.y + 0.625 * to);
      c.stroke();
    }
  }
  c.setLineDash([]);
}

/** Shade, body and light of bushes and of stones. */
const BUSH = ['#2c5f33', '#4f9a48', '#7cc05a'];
const STONE = ['#3d3739', '#6d6560', '#8f8678'];
const FROSTED = ['#7f96b8', '#dbe6f8', '#ffffff'];

const undergrowth: (Path2D[] | undefined)[] = [];

/** What grows or lies around a district: one outline for each tone. */
function scatter(i: number): Path2D[] {
  const paths = BUSH.map(() => new Path2D());
  const middle = POINTS[i]!;
  for (let k = 0; k < 22; k++) {
    const angle = 2 * Math.PI * rand(100 * i + k);
    const x = middle.x + 110 * Math.cos(angle);
    const y = middle.y + 63 * Math.sin(angle);
    const rx = 3 + 7 * rand(k + 1);
    const ry = 3 + 4 * rand(k + 2);
    for (const [n, size, rise] of [
      [0, 1, 0],
      [1, 0.9, 0.2],
      [2, 0.45, 0.6],
    ] as const) {
      paths[n]!.moveTo(x + rx * size, y - rise * ry);
      paths[n]!.ellipse(x, y - rise * ry, rx * size, ry * size, 0, 0, 2 * Math.PI);
    }
  }
  return paths;
}

/** Draws the districts into the ground; `rect` is the part of the town that the ground covers. */
export function outerGround(c: Context, lots: readonly OuterLot[], rect: WorldRect, snowy: boolean): void {
  c.lineCap = 'butt';
  roads(c, lots);
  for (const lot of lots) {
    const { x, y } = lot.point;
    (undergrowth[lot.i] ??= scatter(lot.i)).forEach((path, tone) => {
      c.fillStyle = (snowy ? FROSTED : lot.level ? BUSH : STONE)[tone]!;
      c.fill(path);
    });
    diamond(c, x, y, 1.5, lot.level ? '#cdb68c' : '#5a5148', lot.working ? '#5ff4ff' : '#2b2730', 3);
    if (x + 102 < rect.left || x - 102 > rect.right || y + 51 < rect.top || y - 153 > rect.bottom) continue;
    if (snowy) diamond(c, x, y, 1.46, '#eef4ff8c');
    sprite(c, lot.sheet, lot.i, x, y - 51, 202);
    if (snowy) coverCell(c, 'snow', lot.sheet, lot.i, x, y - 51, 202);
  }
}

/** The marker over a district stays legible from afar, CSS pixels. */
const SMALLEST_SIGN = 16;

/** People and smoke on the districts. */
export function outerLife({ c, t, detail }: TownPaint, lots: readonly OuterLot[]): void {
  for (const { i, point, level, working } of lots) {
    const { x, y } = point;
    if (detail && level) {
      const f = Math.sin(0.41 * t + i);
      const dx = Math.cos(0.41 * t + i) < 0 ? -1 : 1;
      const walker = { x: x + 47 * f, y: y + 42 + 22 * f, dx, dy: dx, moving: true, seed: i, size: 31 };
      citizen(c, { ...walker, citizen: working ? 2 : i % 4 }, t, detail);
      if (level >= 4) glow(c, x, y - 83, 28 + 5 * f, '#ffd45c');
    }
    if (detail && !level) {
      for (let k = 0; k < 4; k++) {
        const f = loopWork(0.22 * t + k / 4 + 0.13 * i);
        glow(c, x + 24 + 20 * f, y - 80 - 105 * f, 1.6 * (5 + 14 * f), '#2c2933', 0.55 * (1 - f));
      }
    }
  }
}

/** What calls over the districts, also at night: one can be freed, or its works go on. */
export function outerSigns({ c, view, options, town, t }: TownPaint, lots: readonly OuterLot[]): void {
  const { x: ox, y: oy, s } = view.projection;
  const size = Math.max(38 * s, SMALLEST_SIGN);
  for (const { i, point, level, working } of lots) {
    const open = !level && !!town.buildings && access(town as Commander, i);
    if (!working && !open) continue;
    const x = ox + point.x * s;
    const y = oy + (point.y - 168 + 6 * Math.sin(3 * t + i)) * s;
    const color = working ? '#5ff4ff' : '#ffd45c';
    glow(c, x, y, 0.92 * size, color, 0.8);
    lettering(c, working ? '⚒' : '!', x, y, size, color);
    // It hangs well above the body that can be tapped.
    if (!options.placement) addHit(view, `out${i}`, x, y, Math.max(32, 1.5 * size));
  }
}

/** Makes the visible districts tappable and labels them. */
export function outerBadges(paint: TownPaint, lots: readonly OuterLot[]): void {
  const { view, options, detail, town } = paint;
  const { x: ox, y: oy, s } = view.projection;
  for (const { i, point, level, working } of lots) {
    const x = ox + point.x * s;
    const hit = addHit(view, `out${i}`, x, oy + (point.y - 47) * s, Math.max(32, 185 * s));
    if (options.clear || !(detail || working)) continue;
    const job = working ? town.outskirts?.job : null;
    badge(paint, { hit, icon: ICONS[i]!, x, y: oy + (point.y + 53) * s, level, job });
  }
}
