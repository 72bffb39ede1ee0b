/** The town before its pictures have come: its own land, streets and houses, out of focus. */
import { isMonument } from '../../progression/plaza/rules.ts';
import { type Context, offscreen } from '../../../../shared/drawing/canvas.ts';
import { firstSight } from '../../../../shared/drawing/tiny-lands.ts';
import { SNOW } from '../../../../shared/drawing/season-land.ts';
import { diamond } from './drawing.ts';
import { firstHouse } from './first-houses.ts';
import { addPlotHit } from './grid.ts';
import { CITADEL, DOTS, FRESH_SNOW, MEADOW } from './ground/landscape.ts';
import { apron, layPaths, road } from './ground/paving.ts';
import { snowyPaving } from './ground/seasons.ts';
import { clipToSight } from './ground/walls.ts';
import { tint } from './air.ts';
import { buildingArt } from './models.ts';
import { monumentPicture } from './places.ts';
import type { TownPaint } from './renderer.ts';
import type { CityScene } from './scene.ts';

/** Pixels for one of the view: so few that stretching them puts all out of focus. */
const SOFT = 0.12;

interface Sketch {
  key: string;
  layer: Context;
}

const sketches = new WeakMap<HTMLCanvasElement, Sketch>();

function houses(c: Context, { town, season }: TownPaint, scene: CityScene): void {
  const snowy = season === SNOW;
  for (const { id, x, y } of scene.plots.toSorted((a, b) => a.y - b.y)) {
    diamond(c, x, y + 5, 1.9, '#7d6045');
    diamond(c, x, y, 1.9, snowy ? '#eef2fb' : '#d8c6a4');
    const level = town.buildings?.[id] ?? 0;
    const art = isMonument(id) ? monumentPicture(id, 1) : level > 0 && buildingArt(id, level);
    if (art) firstHouse(c, art, x, y, snowy);
  }
}

/** Shows the town out of focus; its houses open already. It is drawn once: the page has better things to do meanwhile. */
export function sketchTown(paint: TownPaint, scene: CityScene, era: number): void {
  const { c, view, season, options } = paint;
  const { w, h, x, y, s } = view.projection;
  const key = `${w} ${h} ${x} ${y} ${s} ${season} ${scene.sig}`;
  let sketch = sketches.get(c.canvas);
  if (sketch?.key !== key) {
    const layer = offscreen(Math.ceil(w * SOFT), Math.ceil(h * SOFT));
    sketches.set(c.canvas, (sketch = { key, layer }));
    layer.scale(SOFT, SOFT);
    layer.fillStyle = MEADOW;
    layer.fillRect(0, 0, w, h);
    layer.save();
    layer.translate(x, y);
    layer.scale(s, s);
    layer.drawImage(firstSight(DOTS), CITADEL.x, CITADEL.y, CITADEL.w, CITADEL.h);
    if (season === SNOW) {
      layer.fillStyle = FRESH_SNOW;
      layer.fillRect(-x / s, -y / s, w / s, h / s);
    }
    const paths = (scene.groundPaths ??= layPaths(scene.sites, scene.paths));
    clipToSight(layer);
    apron(layer, paths);
    if (season === SNOW) snowyPaving(layer, paths);
    road(layer, paths, era);
    houses(layer, paint, scene);
    layer.restore();
    if (options.sky) tint(layer, w, h, options.sky);
  }
  c.clearRect(0, 0, w, h);
  c.drawImage(sketch.layer.canvas, 0, 0, w, h);
  for (const plot of scene.plots) addPlotHit(view, plot);
}

/** The town itself stands. */
export const forgetSketch = (canvas: HTMLCanvasElement): boolean => sketches.delete(canvas);
