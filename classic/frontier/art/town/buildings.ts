import { signs, ornaments } from './activity.ts';
import { constructionSite } from './construction-site.ts';
import { type Context, diamond, offscreen, stage } from './drawing.ts';
import { isMonument } from '../../progression/landmarks/rules.ts';
import { model, tierOf } from './models.ts';
import { monument } from './places.ts';
import type { Plot, TownPaint } from './renderer.ts';
import { construction } from './tasks.ts';

/** Fills a canvas with a building's picture; false while its sheet is on the way. */
export function drawBuilding(canvas: HTMLCanvasElement, id: string, level = 1): boolean {
  const { c, w, h } = stage(canvas);
  return model(c, id, level, w / 2, h / 2, Math.min(w, h));
}

/** The plinth's picture: pixels a unit, its size and the plot's middle in units. */
const PLINTH = { ratio: 2, w: 300, h: 190, x: 138, y: 92 };

const STONE = [
  { light: '#ecdcb9', dark: '#b3936b', side: '#7d6045', trim: '#d8a94f' },
  { light: '#a9b8d4', dark: '#5a6b8e', side: '#35425f', trim: '#ffcf55' },
  { light: '#a6e3df', dark: '#3f8a95', side: '#22525f', trim: '#6ff6f0' },
];

const plinths: (HTMLCanvasElement | undefined)[] = [];

function drawPlinth(tier: 0 | 1 | 2): HTMLCanvasElement {
  const c = offscreen(PLINTH.w * PLINTH.ratio, PLINTH.h * PLINTH.ratio);
  const { light, dark, side, trim } = STONE[tier];
  c.scale(PLINTH.ratio, PLINTH.ratio);
  c.translate(PLINTH.x, PLINTH.y);
  // The building's shadow falls to the upper right.
  diamond(c, 35, -12, 1.76, '#1c183021');
  diamond(c, 20, -5, 1.85, '#1c183029');
  diamond(c, 0, 9, 1.93, '#1c183040');
  diamond(c, 0, 5, 1.9, side);
  const top = c.createLinearGradient(-90, -50, 90, 50);
  top.addColorStop(0, light);
  top.addColorStop(1, dark);
  diamond(c, 0, 0, 1.9, top);
  diamond(c, 0, 0, 1.84, undefined, trim, 2.2);
  diamond(c, 0, 0, 1.69, '#ffffff1f', '#1c183038', 1.2);
  c.fillStyle = trim;
  for (const [x, y] of [
    [0, -70],
    [112, 0],
    [0, 70],
    [-112, 0],
  ]) {
    for (let i = 0; i <= tier; i++) {
      c.beginPath();
      const along = (i - tier / 2) * 7;
      c.ellipse(x + (x ? 0 : along), y + (x ? along * 0.62 : 0), 2.4, 1.7, 0, 0, 2 * Math.PI);
      c.fill();
    }
  }
  const contact = c.createRadialGradient(0, 0, 10, 0, 0, 108);
  contact.addColorStop(0, '#1c183066');
  contact.addColorStop(1, '#1c183000');
  c.scale(1, 0.625);
  c.fillStyle = contact;
  c.beginPath();
  c.arc(0, 0, 108, 0, 2 * Math.PI);
  c.fill();
  return c.canvas;
}

/** The stone base of a building with the shadows around it. */
function foundation(c: Context, x: number, y: number, level: number): void {
  const tier = tierOf(level);
  c.drawImage((plinths[tier] ??= drawPlinth(tier)), x - PLINTH.x, y - PLINTH.y, PLINTH.w, PLINTH.h);
}

/** One plot with all that stands and happens on it. */
export function district(paint: TownPaint, plot: Plot): void {
  const { c, town, t, now, detail } = paint;
  const { id, x, y, ghost } = plot;
  if (isMonument(id)) {
    monument(paint, plot);
    return;
  }
  const level = town.buildings?.[id] ?? 0;
  const job = ghost ? undefined : construction(town, id);
  const size = id === 'hq' ? 267 : level >= 8 ? 225 : 235;
  foundation(c, x, y, level);
  if (job) constructionSite(c, id, x, y, size, level, job, t, now, detail);
  else model(c, id, level, x, y + 73 - size / 2, size);
  if (!detail && !job) return;
  const site = { c, id, x, y, town, t, level, job, detail };
  ornaments(site);
  signs(site);
}
