/**
 * Everything on the map that stands still: ground, sectors and their owners, roads, sites and cities. Painted a square at a
 * time, in pixels a unit from the map's corner.
 */
import type { Context } from '../../../shared/drawing/canvas.ts';
import { closeLand } from '../../../shared/drawing/close-land.ts';
import { seasonInSector, seasonOnLand } from '../../../shared/drawing/season-land.ts';
import { sheet } from '../../../shared/drawing/sheets.ts';
import { hqArt } from '../../../shared/drawing/map-sprites.ts';
import { type CityPlace, COLUMNS, SECTOR_HEIGHT, SECTOR_WIDTH, SECTORS } from '../../ground/geometry.ts';
import { cutout, spot } from './atlas.ts';
import { cellPath, net } from './borders.ts';
import { ground } from './ground.ts';
import type { Area } from './mosaic.ts';
import { noise, type SitePlace } from './places.ts';
import { roads } from './roads.ts';
import { cityColor, type Scene } from './scene.ts';
import { CITIES_FROM, SITES_FROM, citySize, siteSize } from './sizes.ts';
import { CLIMATE_COLUMN, gold, INDUSTRIES } from './tables.ts';
import { terrainName } from './terrain.ts';
import { isWater, waterKnown } from './water.ts';

const NAVY = '#101729';
const SHADOW = '#1c1830';
/**
 * Pixels a unit from which roads are drawn.
 */
const ROADS_FROM = 2.4;
/** Pixels a unit from which puddles and crystals lie on the land. */
const TRACES_FROM = 3;
/**
 * Width and height of the whole map in units, for the season's layer over all of it.
 */
const UNITS = 500;
const OWN_LIVERY = '#3672e8';

/** The sectors that an area touches, row by row. */
export function* sectorsIn({ left, top, right, bottom }: Area, margin = 0): Generator<number> {
  // Rows count from 0, so this is the index of the lowest one.
  const last = SECTORS / COLUMNS - 1;
  const between = (n: number, most: number): number => Math.min(most, Math.max(0, Math.floor(n)));
  const [c0, c1] = [left - margin, right + margin].map((x) => between(x / SECTOR_WIDTH, COLUMNS - 1));
  const [r0, r1] = [top - margin, bottom + margin].map((y) => between(y / SECTOR_HEIGHT, last));
  // Clamping alone would turn an area wholly left of the map or above it into the first column or
  // row.
  if (right + margin < 0 || bottom + margin < 0) return;
  // Ids start at 1 in the top left corner and run along the row, which is why `places` is read at
  // `id - 1`.
  for (let row = r0!; row <= r1!; row++)
    for (let column = c0!; column <= c1!; column++) yield 1 + column + COLUMNS * row;
}

/** Draws in map units; `line` turns pixels into them. */
function inUnits(c: Context, z: number, draw: (line: (pixels: number) => number) => void): void {
  // Scale, line ends and whatever `draw` changes are undone afterwards, so callers go on in
  // pixels. At 4 pixels a unit, `line(2)` is 0.5 units.
  c.save();
  c.scale(z, z);
  c.lineJoin = c.lineCap = 'round';
  draw((pixels) => pixels / z);
  c.restore();
}

/** A tint that deepens towards a ribbon; each alliance paints inside its own border, so both stay visible. */
function owners(c: Context, area: Area, z: number, scene: Scene): void {
  // A set, because a generator runs dry after one pass and each domain asks again.
  const here = new Set(sectorsIn(area, 3));
  inUnits(c, z, (line) => {
    for (const { color, outline, sectors, id } of scene.domains) {
      if (!sectors.some((sector) => here.has(sector))) continue;
      const own = id === scene.mine?.id;
      // From afar the tint has to carry alone.
      const far = Math.max(0, Math.min(1, (3.2 - z) / 2));
      // 2.2 units wide, but held between 3.4 and 9 pixels: 3.4 pixels at z 1, 6.6 at z 3, 9 at z
      // 10. The clip below hides the outer half.
      const ribbon = Math.max(line(3.4), Math.min(line(9), 2.2));
      c.save();
      c.clip(outline);
      c.fillStyle = color;
      c.globalAlpha = (own ? 0.17 : 0.2) + 0.2 * far;
      c.fillRect(area.left, area.top, area.right - area.left, area.bottom - area.top);
      c.strokeStyle = color;
      // Widths in units, laid over each other: near the border all four add up, further in only
      // the widest still reaches. Half of each is clipped away, so the 13 tints 6.5 units inwards.
      for (const [width, alpha] of [
        [13, 0.07],
        [9.5, 0.08],
        [6.5, 0.1],
        [4, 0.13],
      ] as const) {
        c.globalAlpha = alpha;
        // From afar the ribbon outgrows the narrow strokes: at z 1 it is 3.4 units, which raises
        // the 4 to 4.76 so that a soft edge still shows beside it.
        c.lineWidth = Math.max(width, ribbon * 1.4);
        c.stroke(outline);
      }
      c.globalAlpha = 1;
      c.lineWidth = ribbon;
      c.stroke(outline);
      if (z > 1.5) {
        c.globalAlpha = 0.72;
        c.strokeStyle = '#fff';
        c.lineWidth = ribbon * 0.3;
        c.stroke(outline);
      }
      // Lifts the clip, so that the dark line lies on both sides of the border and the next domain
      // is not cut by this one.
      c.restore();
      c.globalAlpha = 0.75;
      c.strokeStyle = NAVY;
      c.lineWidth = Math.min(line(2.2), 0.6);
      c.stroke(outline);
      c.globalAlpha = 1;
    }
  });
}

/**
 * Violet clouds over infected sites, and coloured cells for the chosen site or, in the infection
 * layer, for each site listed. Clouds are drawn in pixels, cells in map units.
 */
function infection(c: Context, area: Area, z: number, scene: Scene): void {
  const { sites = [], choice } = scene.s.war?.outbreak ?? {};
  const layer = scene.c.layer === 'infection';
  for (const { id, level, shield, sealed } of sites) {
    const place = scene.places[id - 1];
    if (!place) continue;
    const { x, y } = place.t;
    // A cloud at level 100 has a radius of 9 + 11 = 20 units; with a smaller margin it would break
    // off at the seam between two squares.
    if (x < area.left - 20 || x > area.right + 20 || y < area.top - 20 || y > area.bottom + 20) continue;
    const safe = id === choice;
    if (!level && !safe && !shield && !sealed && !layer) continue;
    const strength = level / 100;
    if (strength) {
      // Level 50 gives a radius of 14.5 units and an opacity of about 0.4, or 0.71 in the
      // infection layer.
      const r = z * (9 + 11 * strength);
      spot(c, x * z, y * z, r, r * 0.9, '#8a2be2', (layer ? 0.75 : 0.42) * (0.45 + strength));
    }
    if (!layer && !safe) continue;
    // The choice outranks the level: a chosen site is green even when infected. Otherwise violet
    // deepens with the level, 0.375 at 50, and level 0 is teal.
    const [fill, edge, alpha] = safe
      ? ['#4be08a', '#b8ffd0', 0.26]
      : level
        ? ['#7a25c9', '#d7a6ff', 0.2 + 0.35 * strength]
        : ['#1fa7a0', '#8ff0e6', 0.16];
    inUnits(c, z, (line) => {
      c.globalAlpha = alpha as number;
      c.fillStyle = fill as string;
      c.fill(cellPath(id));
      c.globalAlpha = 0.9;
      c.strokeStyle = edge as string;
      c.lineWidth = line(safe ? 3 : 1.2);
      c.stroke(cellPath(id));
      c.globalAlpha = 1;
    });
  }
}

/**
 * Something to be drawn once all are sorted. Position and size are in pixels, already multiplied
 * by the scale; either `site` or `city` is set.
 */
interface Item {
  x: number;
  y: number;
  size: number;
  site?: SitePlace;
  city?: CityPlace;
}

/**
 * Which block of six cells on the districts sheet suits the land. The names have to match those of
 * `terrainName` letter for letter, or the site gets block 0.
 */
const climate = (p: SitePlace): number => {
  const country = terrainName(p.t);
  return country === 'Montagne enneigée' ? 1 : country === 'Désert' ? 2 : 0;
};

/**
 * Tries pictures from the most particular to the plainest: `cutout` answers whether it drew one,
 * and the first success ends the search. A golden dot remains if none did.
 */
function drawSite(c: Context, p: SitePlace, x: number, y: number, size: number, ratio: number): void {
  const [id, cell] = p.art;
  const industry = Object.hasOwn(INDUSTRIES, p.name) ? INDUSTRIES[p.name]![id] : undefined;
  if (industry !== undefined && cutout(c, 'industries', industry, x, y, size, ratio)) return;
  const column = id === 'world' ? CLIMATE_COLUMN[cell] : undefined;
  // Column 2 in the desert is cell 2 * 6 + 2 = 14.
  if (column !== undefined && cutout(c, 'districts-map', climate(p) * 6 + column, x, y, size * 1.1, ratio)) return;
  if (cutout(c, id, cell, x, y, size, ratio)) return;
  c.fillStyle = gold;
  c.beginPath();
  c.arc(x, y, 4, 0, 7);
  c.fill();
}

function drawCity(c: Context, scene: Scene, q: CityPlace, x: number, y: number, size: number, ratio: number): void {
  const own = q.id === scene.player;
  const color = own ? gold : cityColor(scene, q);
  c.beginPath();
  c.ellipse(x, y + 0.2 * size, 0.5 * size, 0.25 * size, 0, 0, 7);
  // Two more hex digits add an opacity of about 0.28, so the colour has to be written as #rrggbb.
  c.fillStyle = `${color}48`;
  c.fill();
  c.strokeStyle = color;
  c.lineWidth = Math.max(1.2, size * 0.028);
  c.stroke();
  // The player's own capital wears blue although its ring is gold; others wear the colour of their
  // ring.
  if (q.hq) cutout(c, 'capitals', hqArt(q.hq), x, y, size, ratio, false, own ? OWN_LIVERY : color);
  else cutout(c, 'village', 1, x, y, size * 0.9, ratio);
}

const SHORE = 20;

/** Whoever builds in the sea heaps up sand first. */
function islet(c: Context, x: number, y: number, r: number, seed: number, ratio: number): void {
  // The waves run two and three times round the circle, so point 20 falls on point 0 and the shore
  // closes. The seed is the id, so neighbouring squares paint matching halves of one islet.
  const at = (i: number, reach: number): [number, number] => {
    const angle = (i / SHORE) * 2 * Math.PI;
    // An uneven shore, the same at every scale.
    const far = reach * (0.96 + 0.09 * Math.sin(2 * angle + seed) + 0.06 * Math.sin(3 * angle + 2 * seed));
    return [x + Math.cos(angle) * far, y + Math.sin(angle) * far * 0.66];
  };
  // From the largest to the smallest, each covering the middle of the one before.
  for (const [share, color] of [
    [1.34, '#d8fbf248'],
    [1.2, '#e9fff880'],
    [1.1, '#f6fffb'],
    [1.02, '#f6e0ae'],
    [0.82, '#e3ca8e'],
  ] as const) {
    c.beginPath();
    for (let i = 0; i < SHORE; i++) {
      const [px, py] = at(i, r * share);
      const [qx, qy] = at(i + 1, r * share);
      if (i) c.quadraticCurveTo(px, py, (px + qx) / 2, (py + qy) / 2);
      else c.moveTo((px + qx) / 2, (py + qy) / 2);
    }
    // The curve began halfway between points 0 and 1; bending round point 0 brings it back there
    // without a corner.
    const [px, py] = at(0, r * share);
    const [qx, qy] = at(1, r * share);
    c.quadraticCurveTo(px, py, (px + qx) / 2, (py + qy) / 2);
    c.fillStyle = color;
    c.fill();
  }
  if (noise(seed) > 0.45) cutout(c, 'wilds', 2, x - r * 0.86, y - r * 0.32, r * 0.62, ratio);
  if (noise(seed + 5) > 0.6) cutout(c, 'wilds', 2, x + r * 0.84, y - r * 0.2, r * 0.52, ratio);
}

/**
 * Small dots are painted while the sectors are gone through, so they lie beneath all pictures,
 * which wait in `items` until they are sorted.
 */
function standing(c: Context, area: Area, z: number, ratio: number, scene: Scene): void {
  const items: Item[] = [];
  const add = (item: Item): void => {
    // Shadows and islets reach a little further than the picture itself.
    const reach = 0.95 * item.size;
    const { x, y } = item;
    if (x + reach < area.left * z || x - reach > area.right * z) return;
    if (y + reach > area.top * z && y - reach < area.bottom * z) items.push(item);
  };
  // Neighbours may reach into this area: 40 pixels' worth of units, at least 14. At z 2 that is 20
  // units.
  for (const id of sectorsIn(area, Math.max(14, 40 / z))) {
    const p = scene.places[id - 1];
    const towns = scene.towns[id]!;
    if (p) {
      if (z >= SITES_FROM || p.major) add({ x: p.x * z, y: p.y * z, size: siteSize(scene, p, z), site: p });
      else if (z >= 1.5) {
        c.fillStyle = '#fff3c4b0';
        c.strokeStyle = '#5b3f2470';
        c.lineWidth = 1;
        c.beginPath();
        c.arc(p.x * z, p.y * z, 1.5, 0, 7);
        c.fill();
        c.stroke();
      }
    }
    for (const q of towns) {
      const own = q.id === scene.player;
      const friend = own || (!!scene.mine && q.alliance === scene.mine.id);
      // The player's own city has its picture at every scale. Friends shrink to a dot that never
      // goes away, strangers to a smaller one that vanishes below 1.5.
      if (z >= CITIES_FROM || own) add({ x: q.x * z, y: q.y * z, size: citySize(z, friend), city: q });
      else if (friend || z >= 1.5) {
        c.fillStyle = cityColor(scene, q);
        c.strokeStyle = `${NAVY}b0`;
        c.lineWidth = 1;
        c.beginPath();
        c.arc(q.x * z, q.y * z, friend ? 4 : 1.6, 0, 7);
        c.fill();
        if (friend) c.stroke();
      }
    }
  }
  const wet = waterKnown();
  // By the foot, not the middle, so that nearer things cover those behind: y 100 with size 40
  // counts as 114 and is drawn after y 105 with size 10, which counts as 108.5.
  items.sort((a, b) => a.y + 0.35 * a.size - b.y - 0.35 * b.size);
  for (const { x, y, size, site, city } of items) {
    if (wet && isWater(x / z, y / z))
      islet(c, x, y + 0.14 * size, size * (city ? 0.56 : 0.66), city ? city.id : site!.t.id, ratio);
    // Over the islet but under the picture.
    spot(c, x + 0.08 * size, y + 0.24 * size, 0.58 * size, 0.3 * size, SHADOW, 0.62);
    if (city) drawCity(c, scene, city, x, y, size, ratio);
    else if (site) drawSite(c, site, x, y, size, ratio);
  }
}

/** The sheets whose arrival changes the picture. */
const SHEETS = ['continent', 'capitals', 'districts-map', 'industries', 'landmarks', 'outskirts', 'village', 'world'];
/** Which of them are there, as a text of ones and noughts. */
export const picturesReady = (): string => SHEETS.map((id) => (sheet(id) ? 1 : 0)).join('');

/**
 * Paints from the ground upwards, so the order of calls is the order of layers. Scale and
 * smoothing stay changed, so the caller has to save and restore the context. With `light`, the
 * close land and the season's traces are left out.
 */
export function paintLand(c: Context, area: Area, z: number, ratio: number, scene: Scene, light: boolean): void {
  c.imageSmoothingQuality = 'medium';
  c.scale(ratio, ratio);
  ground(c, area, z, ratio, scene.season, light);
  if (!light) {
    closeLand(c, area, z, ratio);
    seasonOnLand(c, scene.season, 0, 0, UNITS * z, UNITS * z);
  }
  if (z > 1.2)
    inUnits(c, z, (line) => {
      c.strokeStyle = '#fffbe6';
      c.globalAlpha = 0.2;
      c.lineWidth = Math.min(line(1.2), 0.3);
      c.stroke(net());
      c.globalAlpha = 1;
    });
  infection(c, area, z, scene);
  if (scene.c.layer === 'political') owners(c, area, z, scene);
  // The last argument stays 1 up to z 9 and then falls, to 0.5 at z 36. The wide margin brings in
  // roads of sectors further off.
  if (z >= ROADS_FROM) inUnits(c, z, () => roads(c, scene.places, sectorsIn(area, 26), Math.min(1, Math.sqrt(9 / z))));
  if (!light && z >= TRACES_FROM)
    for (const id of sectorsIn(area, 14)) {
      const { x, y } = scene.places[id - 1]!.t;
      seasonInSector(c, scene.season, id, x * z, y * z, SECTOR_WIDTH * z);
    }
  // Everything that stands was cut for its size.
  c.imageSmoothingQuality = 'low';
  standing(c, area, z, ratio, scene);
}
