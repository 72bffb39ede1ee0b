/** What the ground of the town shows: land, paving, streets, yards, scenery and outskirts. */
import type { Plot } from '../../../numbers/town-plots.ts';
import type { Context } from '../../../../../shared/drawing/canvas.ts';
import { isWhole, sheet } from '../../../../../shared/drawing/sheets.ts';
import { cover, coverCell } from '../../sky/covers.ts';
import { PRISMS, RAIN, SNOW } from '../../../../../shared/drawing/season-land.ts';
import { diamond, rand, sprite } from '../drawing.ts';
import { project, type WorldPoint, type WorldRect } from '../grid.ts';
import type { CityScene, Decor, Yard } from '../scene.ts';
import { citadel, fallen, forest, landscape, reachesForest } from './landscape.ts';
import { outerGround, type OuterLot } from './outskirts.ts';
import { apron, layPaths, road } from './paving.ts';
import { crystals, isMirrored, type Mirrored, mirroredIn, snowyPaving, snowyStreets, wetGround } from './seasons.ts';
import { clipToSight } from './walls.ts';

const EARS = ['#f2c14e', '#ffdc7a', '#d99a35'];
let crops: { stems: Path2D; ears: Path2D[] } | undefined;

/** Seven rows of twenty stalks with three ears each, around the origin. */
function sow(): { stems: Path2D; ears: Path2D[] } {
  const stems = new Path2D();
  const ears = EARS.map(() => new Path2D());
  for (let row = 0; row < 7; row++) {
    for (let column = 0; column < 20; column++) {
      const n = column + 20 * row;
      const a = 4 * column - 38;
      const b = 12 * row - 36;
      const x = a - b;
      const y = 0.625 * (a + b);
      const top = y - 11 - 7 * rand(n + 117);
      stems.moveTo(x, y);
      stems.lineTo(x, top);
      const ear = ears[Math.floor(3 * rand(n + 31))]!;
      for (const [dx, dy] of [
        [0, -1],
        [-1.8, 2],
        [1.8, 3.5],
      ] as const) {
        ear.moveTo(x + dx + 1.5, top + dy);
        ear.ellipse(x + dx, top + dy, 1.5, 2.7, 0, 0, 2 * Math.PI);
      }
    }
  }
  return { stems, ears };
}

/** The mill's field or the barracks' parade square. The soldiers on it are drawn at every paint. */
function yard(c: Context, { id, ...cell }: Yard): void {
  const { x, y } = project(cell.x, cell.y);
  if (id === 'barracks') {
    diamond(c, x, y + 2, 1.65, '#4b4038', '#2f2a2a59');
    diamond(c, x, y - 1, 1.54, '#cbb893', '#f6ead0');
    diamond(c, x, y - 1, 1.39, '#bda680', '#c9563f', 3);
    return;
  }
  crops ??= sow();
  c.save();
  c.translate(x, y);
  diamond(c, 0, 0, 1.47, '#7a5232', '#5b3b25', 4);
  c.lineWidth = 1.4;
  c.strokeStyle = '#7f9a3c';
  c.stroke(crops.stems);
  crops.ears.forEach((ear, i) => {
    c.fillStyle = EARS[i]!;
    c.fill(ear);
  });
  c.restore();
}

/** What rain leaves of the colours of earth and sand. */
const SODDEN = '#b4c0cf';

/** Trees, crates and the like; the plot in hand gets room around it. */
function scenery(
  c: Context,
  decor: readonly Decor[],
  rect: WorldRect,
  ghost: WorldPoint | undefined,
  snowy: boolean,
): void {
  const seen = decor.filter(
    ({ x, y }) =>
      x > rect.left - 90 &&
      x < rect.right + 90 &&
      y > rect.top - 90 &&
      y < rect.bottom + 90 &&
      !(ghost && Math.abs(x - ghost.x) < 140 && Math.abs(y - ghost.y) < 100),
  );
  c.fillStyle = '#1c18302b';
  for (const { x, y, size } of seen) {
    c.beginPath();
    c.ellipse(x + 0.18 * size, y + 0.08 * size, 0.42 * size, 0.12 * size, -0.18, 0, 2 * Math.PI);
    c.fill();
  }
  for (const { x, y, prop, size } of seen) {
    sprite(c, 'props', prop, x, y - 0.36 * size, size);
    if (snowy) coverCell(c, 'snow', 'props', prop, x, y - 0.36 * size, size);
  }
}

/** All that decides how the ground looks. */
export interface Soil {
  scene: CityScene;
  era: number;
  /** The plot in hand; scenery makes way for it. */
  placement: Plot | null | undefined;
  /** All outskirts. */
  lots: readonly OuterLot[];
  /** The view reaches the forest, so its picture is wanted. */
  woods: boolean;
  /** The season whose traces lie on the ground; -1 for none. */
  season: number;
  /** What wet stone mirrors. */
  houses: readonly Mirrored[];
}

const CITADEL = 1;
const PROPS = 2;
const FOREST = 4;
/** Snow comes in two pictures that cover most of the ground. */
const FALLEN = 8;
/** Wet stone mirrors the houses, all of them at once. */
const MIRRORED = 16;
const FIRST_LOT = 32;
/** The snow on the outskirts' districts, each in a bit of its own. */
const FIRST_WHITE = FIRST_LOT << 12;

/** Whether the pictures are there that cover most of the ground. */
export const landed = ({ woods }: Soil): boolean => [citadel(), sheet('props'), !woods || forest()].every(Boolean);

/** Which pictures of a part of the ground are there, one bit each; asking starts their loading. */
export function picturesOf({ lots, woods, season, houses }: Soil, rect: WorldRect): number {
  let bits = (citadel() ? CITADEL : 0) | (sheet('props') ? PROPS : 0);
  if (woods && reachesForest(rect) && forest()) bits |= FOREST;
  if (season === SNOW && fallen() && cover('snow', 'props')) bits |= FALLEN;
  if (season === RAIN && mirroredIn(houses, rect).every(isMirrored)) bits |= MIRRORED;
  for (const lot of lots) {
    const { x, y } = lot.point;
    const seen = x + 102 > rect.left && x - 102 < rect.right && y + 51 > rect.top && y - 153 < rect.bottom;
    if (!seen) continue;
    if (isWhole(lot.sheet)) bits |= FIRST_LOT << lot.i;
    if (season === SNOW && cover('snow', lot.sheet)) bits |= FIRST_WHITE << lot.i;
  }
  return bits;
}

/** Draws a part of the ground, at `k` pixels a world unit, with those of its pictures that are there. */
export function drawGround(c: Context, soil: Soil, pictures: number, rect: WorldRect, k: number): void {
  const { scene, era, placement, lots, season, houses } = soil;
  const snowy = season === SNOW;
  landscape(c, citadel(), pictures & FOREST ? forest() : null, rect, k, snowy);
  const paths = (scene.groundPaths ??= layPaths(scene.sites, scene.paths));
  c.save();
  clipToSight(c);
  apron(c, paths);
  if (snowy) snowyPaving(c, paths);
  road(c, paths, era);
  if (snowy) snowyStreets(c, paths);
  if (season === RAIN) wetGround(c, scene, paths, houses, rect);
  if (!placement) {
    for (const place of scene.yards) {
      yard(c, place);
      const { x, y } = project(place.x, place.y);
      if (snowy) diamond(c, x, y - 1, 1.39, place.id === 'mill' ? '#f4f8ffa6' : '#eef4ff8c');
      if (season !== RAIN) continue;
      c.globalCompositeOperation = 'multiply';
      diamond(c, x, y, 1.65, SODDEN);
      c.globalCompositeOperation = 'source-over';
    }
  }
  if (season === PRISMS) crystals(c, scene, rect);
  scenery(c, scene.decor, rect, placement ? project(placement.x, placement.y) : undefined, snowy);
  c.restore();
  outerGround(c, lots, rect, snowy);
}
