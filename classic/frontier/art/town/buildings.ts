/*
 * Paints one plot of the town: a stone base, the building on it and whatever surrounds that
 * building. `district` passes monuments on to `monument`; for the rest it sums up the plot's state
 * in a key and gives `plotPicture` a painter for the still part. Building works, finery and signs
 * follow on top of that picture, and only with detail or a job under way. `drawBuilding` shows a
 * single building in the middle of its own canvas, without base or surroundings.
 */
import { isMonument } from '../../progression/plaza/rules.ts';
import type { Context } from '../../../../shared/drawing/canvas.ts';
import { isWhole, sheet } from '../../../../shared/drawing/sheets.ts';
import { cover, coverCell } from '../sky/covers.ts';
import { SNOW } from '../../../../shared/drawing/season-land.ts';
import { finery, ornaments, signs } from './activity.ts';
import { constructionSite } from './construction-site.ts';
import { diamond, sprite, stage } from './drawing.ts';
import { softHouse } from './first-houses.ts';
import { BUILDING_FOOT, buildingArt, buildingSize, heightOf, model, tierOf } from './models.ts';
import { monument } from './places.ts';
import { PLOT, plotPicture } from './plot-pictures.ts';
import type { Plot, TownPaint } from './renderer.ts';
import { construction } from './tasks.ts';

/** Fills a canvas with a building's picture; false while its sheet is on the way. */
export function drawBuilding(canvas: HTMLCanvasElement, id: string, level = 1): boolean {
  const { c, w, h } = stage(canvas);
  return model(c, id, level, w / 2, h / 2, Math.min(w, h));
}

const STONE = [
  { light: '#ecdcb9', dark: '#b3936b', side: '#7d6045', trim: '#d8a94f' },
  { light: '#a9b8d4', dark: '#5a6b8e', side: '#35425f', trim: '#ffcf55' },
  { light: '#a6e3df', dark: '#3f8a95', side: '#22525f', trim: '#6ff6f0' },
];

/** The stone base of a building, around the origin, with the shadows that fall on it and beside it. */
function foundation(c: Context, tier: 0 | 1 | 2): void {
  const { light, dark, side, trim } = STONE[tier]!;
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
  ] as const) {
    // A corner gets one stud more than the tier's number: tier 2 sets three at −7, 0 and 7, tier 1
    // two at −3.5 and 3.5. They line up sideways at the upper and lower corners, vertically at the
    // outer two.
    for (let i = 0; i <= tier; i++) {
      c.beginPath();
      const along = (i - tier / 2) * 7;
      c.ellipse(x + (x ? 0 : along), y + (x ? along * 0.62 : 0), 2.4, 1.7, 0, 0, 2 * Math.PI);
      c.fill();
    }
  }
  c.save();
  // Squeezes the circle to the 40:64 proportion of `diamond`: a radius of 108 across becomes 67.5
  // up and down.
  c.scale(1, 0.625);
  const contact = c.createRadialGradient(0, 0, 10, 0, 0, 108);
  contact.addColorStop(0, '#1c183066');
  contact.addColorStop(1, '#1c183000');
  c.fillStyle = contact;
  c.beginPath();
  c.arc(0, 0, 108, 0, 2 * Math.PI);
  c.fill();
  c.restore();
}

/** Its shadow and what stands on its corners reach so far above its middle. */
const FOUNDATION = 88;

/** One plot with all that stands and happens on it. */
export function district(paint: TownPaint, plot: Plot): void {
  const { c, view, town, t, now, detail } = paint;
  const { id, x, y, ghost } = plot;
  if (isMonument(id)) {
    monument(paint, plot);
    return;
  }
  const level = town.buildings?.[id] ?? 0;
  const job = ghost ? undefined : construction(town, id);
  const size = buildingSize(id, level);
  const art = buildingArt(id, level);
  const snowy = paint.season === SNOW;
  const close = !!detail || !!job;
  const white = snowy && !!art && !!cover('snow', art.sheet);
  const there = !!art && !!sheet(art.sheet);
  // Holds the states that `house` below depends on. A new condition in that painter belongs here
  // too, or the key stays the same while the picture should change.
  const key = `${level} ${!!job} ${close} ${there} ${there && isWhole(art.sheet)} ${!!sheet('props')} ${snowy} ${white}`;
  // `house` sets the lower edge of the model `BUILDING_FOOT` below the plot's point, so only the
  // rest of its height counts above it.
  const top = there && level ? Math.max(FOUNDATION, heightOf(art) * size - BUILDING_FOOT) : PLOT.top;
  const area = { ...PLOT, top };
  const house = (still: Context): void => {
    foundation(still, tierOf(level));
    if (snowy) diamond(still, 0, 0, 1.86, '#f2f6ffb3');
    // A first construction has no present level to show, so a cell of `props` takes the building's
    // place.
    if (job && !level) sprite(still, 'props', 11, 0, -34, 207);
    else if (art && !there) softHouse(still, art, snowy);
    else {
      model(still, id, level, 0, BUILDING_FOOT - size / 2, size);
      if (white) coverCell(still, 'snow', art.sheet, art.cell, 0, BUILDING_FOOT - size / 2, size);
    }
    if (close) ornaments(still, level);
  };
  plotPicture(c, view, id, key, x, y, house, area);
  if (!close) return;
  if (job) constructionSite(c, view, id, x, y, size, level, job, t, now, detail);
  const site = { c, id, x, y, town, t, level, job, detail };
  finery(site);
  signs(site);
}
