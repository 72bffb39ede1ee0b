/** The whole land on one small picture: the mini-map, and what a fast drag shows before the ground is painted. */
import { type Context, offscreen } from '../../../shared/drawing/canvas.ts';
import { seasonOnLand } from '../../../shared/drawing/season-land.ts';
import { sheet } from '../../../shared/drawing/sheets.ts';
import { coast, reachesOut, SEA } from '../../../shared/drawing/shores.ts';
import { CONTINENT, firstSight } from '../../../shared/drawing/tiny-lands.ts';
import { encounterSprite } from './encounter-sprite.ts';
import type { Area } from './mosaic.ts';
import type { Frame } from './stage.ts';
import type { Domain, Scene } from './scene.ts';
import { gold, mint } from './tables.ts';

/**
 * The map measures 500 units each way. The full picture holds 2 pixels per unit, the mini-map
 * 0.42.
 */
const UNITS = 500;
const SIDE = 1000;
const MINI = 210;
const NAVY = '#101729';

/** By season. */
const pictures: ({ canvas: HTMLCanvasElement; domains?: Domain[]; layer: string; land: boolean } | undefined)[] = [];

/** The continent in a season, and its owners. */
function farLand(scene: Scene, light: boolean, season: number): HTMLCanvasElement {
  const image = light ? null : sheet('continent');
  const { layer } = scene.c;
  const domains = layer === 'political' ? scene.domains : undefined;
  const known = pictures[season];
  // Domains are compared by identity, so a new array repaints the picture even if its contents are
  // equal. Once the continent's sheet yields an image, land changes too and the first rough sight
  // is replaced.
  if (known && known.domains === domains && known.layer === layer && known.land === !!image) return known.canvas;
  // What only the mini-map shows may be small.
  const side = season === scene.season ? SIDE : SIDE / 2;
  const c = offscreen(side, side);
  c.scale(side / UNITS, side / UNITS);
  c.imageSmoothingQuality = 'high';
  c.fillStyle = '#73883e';
  c.fillRect(0, 0, UNITS, UNITS);
  if (!light) c.drawImage(image ?? firstSight(CONTINENT), 0, 0, UNITS, UNITS);
  // The season goes on before the owners, so their colours are not altered by it.
  seasonOnLand(c, season, 0, 0, UNITS, UNITS);
  for (const { color, outline } of domains ?? []) {
    c.save();
    // The clip keeps colour and border inside the outline: of the 6 units of line, the inner 3
    // show, and neighbours do not paint over each other. Restoring lifts it for the thin dark
    // line, which straddles the edge.
    c.clip(outline);
    c.fillStyle = color;
    c.globalAlpha = 0.4;
    c.fillRect(0, 0, UNITS, UNITS);
    c.globalAlpha = 1;
    c.strokeStyle = color;
    c.lineWidth = 6;
    c.stroke(outline);
    c.restore();
    c.strokeStyle = `${NAVY}90`;
    c.lineWidth = 1;
    c.stroke(outline);
  }
  pictures[season] = { canvas: c.canvas, domains, layer, land: !!image };
  return c.canvas;
}

/** A part of it, in map units. */
export function paintFarLand(c: Context, scene: Scene, area: Area, light: boolean): void {
  const { left, top, right, bottom } = area;
  if (light) {
    c.fillStyle = SEA;
    c.fillRect(left, top, right - left, bottom - top);
  } else if (reachesOut(area)) coast(c, area, 1);
  // Cuts the area to the map: from left = -40 to right = 120, x is 0 and w is 120. An area wholly
  // outside ends with no width or height and is left at the sea.
  const inside = (n: number): number => Math.min(UNITS, Math.max(0, n));
  const [x, y] = [inside(left), inside(top)];
  const [w, h] = [inside(right) - x, inside(bottom) - y];
  if (w <= 0 || h <= 0) return;
  const land = farLand(scene, light, light ? 0 : scene.season);
  // Read from the picture itself, because a season's picture may have been made at full or half
  // size: k is 2 or 1.
  const k = land.width / UNITS;
  c.drawImage(land, x * k, y * k, w * k, h * k, x, y, w, h);
}

/**
 * Draws a disc with an optional dark rim. The rim is stroked before the fill, so its inner half is
 * covered: an edge of 4 shows 2 units.
 */
function dot(c: Context, x: number, y: number, r: number, fill: string, edge = 0): void {
  c.beginPath();
  // An angle of 7 exceeds a full turn, which closes the circle.
  c.arc(x, y, r, 0, 7);
  if (edge) {
    c.lineWidth = edge;
    c.strokeStyle = NAVY;
    c.stroke();
  }
  c.fillStyle = fill;
  c.fill();
}

export function miniMap(scene: Scene, { width, height, z }: Frame, light: boolean): void {
  const { mini, c: camera, s, places } = scene;
  // Assigning a canvas size wipes the canvas even when the value is the same, hence the check.
  if (mini.width !== MINI) mini.width = MINI;
  if (mini.height !== MINI) mini.height = MINI;
  const c = mini.getContext('2d')!;
  // Sets the scale outright instead of multiplying it, since the same canvas is painted again and
  // again. The land then covers the previous picture entirely.
  c.setTransform(MINI / UNITS, 0, 0, MINI / UNITS, 0, 0);
  // Under snow all countries would look alike here.
  c.drawImage(farLand(scene, light, 0), 0, 0, UNITS, UNITS);
  for (const { regional, royal, t } of places) if (regional || royal) dot(c, t.x, t.y, royal ? 9 : 5, '#fff3d6', 4);
  if (camera.layer === 'infection')
    for (const { t } of places) {
      const level = scene.threat(t);
      // The dot grows with the threat: level 60 gives a radius of 8.
      if (level > 0) dot(c, t.x, t.y, 5 + 0.05 * level, '#a64df0');
    }
  const { path = [] } = camera;
  if (path.length && camera.layer === 'political') {
    for (const [lineWidth, color] of [
      [12, '#4a3206'],
      [7, gold],
    ] as const) {
      c.beginPath();
      for (const id of path) c.lineTo(places[id - 1]!.t.x, places[id - 1]!.t.y);
      c.lineWidth = lineWidth;
      c.strokeStyle = color;
      c.lineJoin = c.lineCap = 'round';
      c.stroke();
    }
    // The set merges start and goal when the path has a single stop, or ends where it began.
    for (const id of new Set([path[0]!, path.at(-1)!])) dot(c, places[id - 1]!.t.x, places[id - 1]!.t.y, 13, gold, 5);
  }
  if (scene.mine) for (const q of scene.cities) if (q.alliance === scene.mine.id) dot(c, q.x, q.y, 8, mint, 3);
  for (const e of s.world.encounters) if (!e.mine) dot(c, e.x, e.y, 6, encounterSprite(e)[2]);
  const { frontier, home } = s.world;
  if (frontier)
    for (const [lineWidth, color] of [
      [8, NAVY],
      [5, frontier.done ? mint : '#ff9a4a'],
    ] as const) {
      c.beginPath();
      c.arc(frontier.x, frontier.y, 18, 0, 7);
      c.lineWidth = lineWidth;
      c.strokeStyle = color;
      c.stroke();
    }
  // Painted after the other dots, so the player's home stays on top of them.
  dot(c, home.x, home.y, 11, gold, 5);
  // The part in view, half a screen to each side of the camera, kept 3 units inside the map so
  // that the frame stays in sight: 800 pixels at z 4 are 200 units, and camera x 60 gives 3 to
  // 160.
  const [left, top] = [Math.max(3, camera.x - width / z / 2), Math.max(3, camera.y - height / z / 2)];
  const [right, bottom] = [Math.min(497, camera.x + width / z / 2), Math.min(497, camera.y + height / z / 2)];
  for (const [lineWidth, color] of [
    [11, NAVY],
    [6, '#fff'],
  ] as const) {
    c.lineWidth = lineWidth;
    c.strokeStyle = color;
    c.strokeRect(left, top, right - left, bottom - top);
  }
}
