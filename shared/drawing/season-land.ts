/** What seasons leave on any land of the game: snow, puddles, crystals and the light that they throw. */
import { noise } from '../arithmetic.ts';
import { type Context, offscreen } from './canvas.ts';
import { CONTINENT, firstSight, type Tiny } from './tiny-lands.ts';

/** Places of three seasons among the four; the first one has embers. */
export const [RAIN, SNOW, PRISMS] = [1, 2, 3] as const;

/** A flat pond with a soft outline; the same at every paint. */
export function puddle(path: Path2D, x: number, y: number, seed: number, size: number): void {
  const corners = Array.from({ length: 9 }, (_, i) => {
    const angle = (i / 9) * 2 * Math.PI;
    const r = size * (0.55 + 0.6 * noise(seed + 7 * i));
    return [x + 1.5 * r * Math.cos(angle), y + 0.62 * r * Math.sin(angle)] as const;
  });
  corners.forEach(([px, py], i) => {
    const [nx, ny] = corners[(i + 1) % 9]!;
    if (!i) {
      const [lx, ly] = corners[8]!;
      path.moveTo((lx + px) / 2, (ly + py) / 2);
    }
    path.quadraticCurveTo(px, py, (px + nx) / 2, (py + ny) / 2);
  });
  path.closePath();
}

/** The colours of a ray behind a prism. */
const SPECTRUM = ['#ff5a7a', '#ffa24d', '#ffe96b', '#6df09a', '#56d8ff', '#7d8cff', '#d37dff'];

const RAY = 256;
let rays: HTMLCanvasElement | undefined;

/** The light behind a prism, which stands at the left edge's middle: drawn once, since each colour is a gradient. */
function spectrum(): HTMLCanvasElement {
  if (rays) return rays;
  const c = offscreen(RAY, RAY);
  SPECTRUM.forEach((color, i) => {
    const ray = c.createRadialGradient(0, RAY / 2, 0.06 * RAY, 0, RAY / 2, RAY);
    ray.addColorStop(0, `${color}00`);
    ray.addColorStop(0.16, color);
    ray.addColorStop(0.5, `${color}b0`);
    ray.addColorStop(1, `${color}00`);
    c.fillStyle = ray;
    c.beginPath();
    c.moveTo(0, RAY / 2);
    c.arc(0, RAY / 2, RAY, 0.12 * (i - 3.5), 0.12 * (i - 2.25));
    c.fill();
  });
  return (rays = c.canvas);
}

/** Light that a prism at (x, y) throws over the ground, `reach` far and to the upper right, where shadows fall. */
export function crystalLight(c: Context, x: number, y: number, reach: number, strength: number): void {
  c.save();
  c.translate(x, y);
  c.transform(1, -0.3, 0.15, 0.62, 0, 0);
  // Pale stone takes colour by losing the others, dark grass by gaining it.
  for (const [mode, share] of [
    ['multiply', 0.5],
    ['hard-light', 0.75],
  ] as const) {
    c.globalCompositeOperation = mode;
    c.globalAlpha = share * strength;
    c.drawImage(spectrum(), 0, -reach / 2, reach, reach);
  }
  c.restore();
}

/** One shard, its foot at (x, y). */
function shard(c: Context, x: number, y: number, w: number, h: number, lean: number, hue: number): void {
  const [top, shoulder] = [y - h, y - 0.72 * h];
  const face = (color: string, ...corners: number[]): void => {
    c.fillStyle = color;
    c.beginPath();
    for (let i = 0; i < corners.length; i += 2) c.lineTo(corners[i]!, corners[i + 1]!);
    c.fill();
  };
  const [l, m, r] = [x - w, x - 0.15 * w, x + w];
  const k = lean * h;
  face(`hsl(${hue} 90% 84%)`, l, y - 2, m, y + 3, m + 0.8 * k, shoulder + 4, l + 0.8 * k, shoulder);
  face(`hsl(${hue + 14} 74% 62%)`, m, y + 3, r, y - 2, r + 0.8 * k, shoulder, m + 0.8 * k, shoulder + 4);
  face('#ffffffe8', l + 0.8 * k, shoulder, m + 0.8 * k, shoulder + 4, x + k, top);
  face(`hsl(${hue + 24} 90% 80%)`, m + 0.8 * k, shoulder + 4, r + 0.8 * k, shoulder, x + k, top);
}

/** A group of three, its foot at (x, y). */
export function crystal(c: Context, x: number, y: number, size: number, seed: number): void {
  const hue = [186, 268, 312][Math.floor(seed) % 3]!;
  shard(c, x - 9 * size, y - 2, 5 * size, 24 * size, -0.22, hue);
  shard(c, x + 10 * size, y - 1, 5 * size, 21 * size, 0.26, hue + 30);
  shard(c, x, y + 3, 8 * size, 44 * size, 0.04, hue);
}

/** The white of snow on a colour of the painted land, six digits and two of opacity: none on water, nor on white mountains. */
export function snowOn(r: number, g: number, b: number): string {
  if (b > r + 20 || Math.min(r, g, b) > 175) return 'f4f8ff00';
  return g > r - 12 ? 'f4f8ffd0' : 'f4f8ff80';
}

let winter: Tiny | undefined;

function drifts(): Tiny {
  if (winter) return winter;
  const colors = CONTINENT.palette.match(/.{6}/g)!.map((hex) => {
    const [r, g, b] = [0, 2, 4].map((at) => parseInt(hex.slice(at, at + 2), 16)) as [number, number, number];
    return snowOn(r, g, b);
  });
  return (winter = { ...CONTINENT, palette: colors.join(''), digits: 8 });
}

/** What other seasons do to land and sea as a whole. */
const COATS: Partial<Record<number, [mode: GlobalCompositeOperation, color: string]>> = {
  [RAIN]: ['multiply', '#b3c2cf'],
  [PRISMS]: ['soft-light', '#b58cf052'],
};

/** Lays a season on a painted land that covers this rectangle; `snow` is a picture of where snow lies, the continent's if left out. */
export function seasonOnLand(
  c: Context,
  season: number,
  x: number,
  y: number,
  w: number,
  h: number,
  snow = (): HTMLCanvasElement => firstSight(drifts()),
): void {
  const coat = COATS[season];
  if (season === SNOW) {
    c.imageSmoothingQuality = 'low';
    for (const [mode, strength] of [
      ['saturation', 0.75],
      ['overlay', 0.75],
      ['screen', 0.42],
    ] as const) {
      c.globalCompositeOperation = mode;
      c.globalAlpha = strength;
      c.drawImage(snow(), x, y, w, h);
    }
  } else if (coat) {
    [c.globalCompositeOperation, c.fillStyle] = coat;
    c.fillRect(x, y, w, h);
  }
  c.globalCompositeOperation = 'source-over';
  c.globalAlpha = 1;
}

/** The size of a map's largest crystals; a town's are twice as tall. */
const LARGEST = 0.55;
/** Places in a sector where something may lie. */
const SPOTS = [0, 1, 2];

/** Water in a hollow of the ground, which shows through; the sky lies on its far shore. */
function pool(c: Context, water: Path2D, s: number): void {
  c.save();
  c.lineWidth = Math.max(1, 0.018 * s);
  c.strokeStyle = '#16243f4d';
  c.stroke(water);
  c.fillStyle = '#86a9cc94';
  c.fill(water);
  c.clip(water);
  c.translate(0, 0.008 * s);
  c.lineWidth = Math.max(0.7, 0.01 * s);
  c.strokeStyle = '#e4f1ff80';
  c.stroke(water);
  c.restore();
}

/** Which share of these places has a crystal, and how far a crystal of full size throws its light. */
interface Crystals {
  share: number;
  reach: number;
}
const MANY: Crystals = { share: 0.13, reach: 130 };
/** For maps on which small things must be told apart. */
export const FEW: Crystals = { share: 0.043, reach: 65 };

/** Puddles or crystals on the free ground of a map's sector, whose middle is (x, y) and whose side is `s`. */
export function seasonInSector(
  c: Context,
  season: number,
  id: number,
  x: number,
  y: number,
  s: number,
  { share, reach } = MANY,
): void {
  if (season !== RAIN && season !== PRISMS) return;
  for (const k of SPOTS) {
    const seed = 311 * id + 17 * k;
    if (noise(seed) > (season === RAIN ? 0.6 : share)) continue;
    // The middle belongs to what stands there.
    const angle = 6.28 * noise(seed + 1);
    const [u, f] = [x + 0.42 * s * Math.cos(angle), y + 0.4 * s * Math.sin(angle)];
    if (season === PRISMS) {
      const size = Math.min(LARGEST, 0.0085 * s) * (0.7 + 0.6 * noise(seed + 2));
      crystalLight(c, u, f, reach * size, 0.9);
      crystal(c, u, f, size, 1000 * noise(seed + 3));
      continue;
    }
    const water = new Path2D();
    puddle(water, u, f, seed, s * (0.045 + 0.05 * noise(seed + 2)));
    pool(c, water, s);
  }
}
