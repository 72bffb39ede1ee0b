/** Landmarks on their plots and the astrolabe's terrace outside the walls. */
import { SITE } from '../../progression/astrolabe/tables.ts';
import { ids } from '../../progression/plaza/tables.ts';
import { draw } from '../astrolabe.ts';
import type { Context } from '../../../../shared/drawing/canvas.ts';
import { sheet } from '../../../../shared/drawing/sheets.ts';
import { cover, coverCell } from '../sky/covers.ts';
import { SNOW } from '../../../../shared/drawing/season-land.ts';
import { box, diamond, glow, loopWork, sprite } from './drawing.ts';
import { softHouse } from './first-houses.ts';
import { addHit, project } from './grid.ts';
import { badge } from './labels.ts';
import { plotPicture } from './plot-pictures.ts';
import type { Plot, TownPaint } from './renderer.ts';
import { progress } from './tasks.ts';

const GOLD = '#ffd45c';
const CYAN = '#5ff4ff';

/** The picture of a landmark, whose middle lies so far above its plot's. */
export const monumentPicture = (id: string, rank: number) =>
  ({ sheet: 'landmarks', cell: (ids as string[]).indexOf(id), size: 184 + 7 * rank, up: 41 }) as const;

/** A landmark grows with its rank, 1 to 5, and so do the lights around it. */
export function monument({ c, view, town, t, detail, season }: TownPaint, { id, x, y }: Plot): void {
  // A landmark without a known rank counts as 0 and gets no circling lights.
  const rank = town.plaza?.levels[id] ?? 0;
  const white = season === SNOW && !!cover('snow', 'landmarks');
  // The picture is redrawn only when this key changes, so everything the callback reads must be in
  // it. When the sheet arrives, "3 true false false" becomes "3 true true false", and the soft
  // house gives way to the real picture.
  plotPicture(c, view, id, `${rank} ${!!detail} ${!!sheet('landmarks')} ${white}`, x, y, (still) => {
    diamond(still, 0, 7, 1.87, '#2b2740');
    diamond(still, 0, 0, 1.85, '#57526b', rank === 5 ? '#ffcf55' : '#b8a878', 4);
    diamond(still, 0, 0, 1.6, '#6a6480', '#ffffff26', 1.5);
    if (detail) glow(still, 0, -47, 77 + 6 * rank, rank === 5 ? GOLD : CYAN, 0.55);
    const picture = monumentPicture(id, rank);
    const { sheet: art, cell, size, up } = picture;
    if (!sprite(still, art, cell, 0, -up, size)) softHouse(still, picture, season === SNOW);
    if (white) coverCell(still, 'snow', art, cell, 0, -up, size);
  });
  // The lights move with t, so they are drawn at every paint and stay out of the stored picture.
  if (!detail) return;
  for (let j = 0; j < rank; j++) {
    // Spreads the lights evenly, a quarter turn apart at rank 4; one round takes about 12 seconds.
    // The ellipse is centred 41 units up, like the picture itself.
    const angle = 0.52 * t + (2 * Math.PI * j) / rank;
    glow(c, x + 91 * Math.cos(angle), y - 41 + 46 * Math.sin(angle), 9, GOLD);
  }
}

const terracePoint = project(SITE.x, SITE.y);

/**
 * Also the name of its stored picture, which the renderer keeps whenever it drops those of far
 * plots.
 */
export const ASTROLABE = 'astrolabe';
/** What it covers with its terrace and its light, in world units. */
const TERRACE = { left: 156, right: 156, top: 231, bottom: 106 };
/** While it is built, it is drawn anew this many times. */
const STAGES = 50;

/** The astrolabe on its terrace. Returns what its badge needs, which yields to the buildings'. */
export function terrace(paint: TownPaint): (() => void) | undefined {
  const { c, view, town, options, t } = paint;
  const { w, h, x: ox, y: oy, s } = view.projection;
  const level = town.astrolabe?.level ?? 0;
  const job = town.astrolabe?.job;
  // Screen position, for the visibility check and the badge; the drawing below works in world
  // units.
  const x = ox + s * terracePoint.x;
  const y = oy + s * terracePoint.y;
  if (!job && !level) return undefined;
  // Out of view there is neither a badge nor a tap area, since both come from the returned
  // function. The margins are a little wider than TERRACE.
  if (x + 166 * s < 0 || x - 166 * s > w || y + 110 * s < 0 || y - 280 * s > h) return undefined;
  // Without play seconds the job is measured at its own start.
  const done = job ? progress(job, options.gameTime ?? job.start) : 1;
  const art = sheet('observatory');
  c.save();
  c.translate(terracePoint.x, terracePoint.y);
  // Runs from 0.5 to 0.98, with 0.74 at half time. Rounding to steps matters because the value is
  // part of the picture's key: unrounded, it would force a new picture at nearly every paint.
  const opacity = job ? 0.5 + (0.48 * Math.round(STAGES * done)) / STAGES : 1;
  const still = (q: Context) => {
    pavement(q, level === 6 ? GOLD : CYAN);
    // Only the building is see-through; the pavement is already down. The layer is reused, so its
    // alpha has to go back to 1 afterwards.
    q.globalAlpha = opacity;
    draw(q, art, job ? level + 1 : level, 0, 56, 234);
    q.globalAlpha = 1;
  };
  // A finished job still gives 0.98, never 1, so the opacity also tells the key whether the
  // current or the next level is shown. The point is 0, 0 because the context has been moved to
  // the terrace.
  plotPicture(c, view, ASTROLABE, `${level} ${opacity} ${!!art}`, 0, 0, still, TERRACE);
  if (job) scaffold(c, t);
  else if (level >= 3) orbit(c, t, level);
  c.restore();
  // Called by the renderer after the context is restored and the buildings have their badges,
  // hence the screen pixels. The tap area is added even when clear leaves out the badge, and its
  // size never falls below 34.
  return () => {
    const hit = addHit(view, 'astrolabe', x, y - 60 * s, Math.max(34, 218 * s));
    if (!options.clear) badge(paint, { hit, icon: 'astrolabe', x, y: y + 85 * s, level, job });
  };
}

function pavement(c: Context, tone: string): void {
  c.lineCap = 'round';
  c.beginPath();
  c.moveTo(0, -129);
  c.lineTo(0, -63);
  for (const [width, color] of [
    [30, '#3b3340'],
    [20, '#dcc39a'],
  ] as const) {
    // The same path is stroked twice, wide and dark, then narrower and light, which leaves a
    // border of 5 units on each side.
    c.lineWidth = width;
    c.strokeStyle = color;
    c.stroke();
  }
  diamond(c, 0, 7, 2.35, '#4a3f4c');
  diamond(c, 0, 0, 2.35, '#d9c6a2', '#ffcf55', 3);
  diamond(c, 0, 0, 2.12, '#efe2c8', '#b9a27a80', 1.5);
  glow(c, 0, -75, 155, tone, 0.41);
}

function scaffold(c: Context, t: number): void {
  c.lineWidth = 4;
  c.strokeStyle = '#b07c48';
  c.beginPath();
  for (const side of [-1, 1]) {
    c.moveTo(104 * side, 6);
    c.lineTo(104 * side, -105);
    c.moveTo(69 * side, 22);
    c.lineTo(69 * side, -91);
    for (const height of [0, -39, -78]) {
      c.moveTo(104 * side, height);
      c.lineTo(69 * side, height + 14);
    }
  }
  c.stroke();
  for (let j = 0; j < 12; j++) {
    // Each spark rises with f and fades at both ends: unlit at y = 6 for f = 0, brightest at -54
    // for f = 0.5, unlit again at -114 for f = 1.
    const f = loopWork(0.4 * t + j / 6);
    const side = j < 6 ? -1 : 1;
    glow(c, side * (86 + 13 * Math.sin(5 * j)), 6 - 120 * f, 5, '#ffdc7a', Math.sin(Math.PI * f));
  }
}

function orbit(c: Context, t: number, level: number): void {
  for (let i = 0; i < level; i++) {
    const angle = 0.42 * t + (2 * Math.PI * i) / level;
    const x = 118 * Math.cos(angle);
    // The cosine term tilts the ring: its right end lies at y = -122, its left end at -46.
    const y = -84 + 44 * Math.sin(angle) - 38 * Math.cos(angle);
    glow(c, x, y, 12, level === 6 ? GOLD : CYAN);
    box(c, x - 1.5, y - 1.5, 3, 3, 1.5, '#fff');
  }
}
