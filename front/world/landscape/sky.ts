/** Time of day, lamps, weather and the shadows of clouds: one sky for everybody, read from the server's clock. */
import { flurry } from '../../../classic/frontier/art/sky/renderer.ts';
import { clamp, type Context, offscreen } from '../../../shared/drawing/canvas.ts';
import { citySky, type SkyState } from '../../../shared/drawing/daylight.ts';
import { sheet } from '../../../shared/drawing/sheets.ts';
import { gleam, spot } from './atlas.ts';
import { near, type Stage } from './stage.ts';
import { noise } from './places.ts';
import { CITIES_FROM, citySize, SITES_FROM, siteSize } from './sizes.ts';

/** How a season's weather moves, CSS pixels a second, and the area that each of its particles has to itself. */
const WEATHER = [
  { dx: -19, dy: -22, color: '#ffcc64', room: 13_900 },
  { dx: -47, dy: 330, color: '#c6efff', room: 8800 },
  { dx: 13, dy: 36, color: '#fff', room: 13_900 },
  { dx: -9, dy: -12, color: '#e2baff', room: 13_900 },
];
const RAIN = 1;
const MOST_PARTICLES = 132;

const wrap = (v: number, m: number): number => ((v % m) + m) % m;
const skyOf = ({ scene, clock }: Stage): SkyState => citySky(scene.s.war?.season ?? 1, clock / 1000);

type Ink = readonly [red: number, green: number, blue: number];

/** The night from the upper left to the lower right corner: colour, and how much it hides. */
const NIGHTS: [at: number, ink: Ink, alpha: number][] = [
  [0, [18, 30, 93], 0.49],
  [0.6, [47, 40, 108], 0.32],
  [1, [4, 18, 63], 0.58],
];
/** Morning comes from the left, evening from the right. */
const MORNING: Ink = [255, 197, 97];
const EVENING: Ink = [244, 106, 56];
const [IN_THE_MORNING, IN_THE_EVENING] = [0.25, 0.26];

/** The light of the hour on a tiny picture that is stretched over the map, made anew when it has changed visibly. */
const WASH = 48;
let wash: { key: string; c: Context } | undefined;

function washOf({ dark, dawn, dusk }: SkyState): HTMLCanvasElement {
  const key = [dark, dawn, dusk].map((n) => n.toFixed(2)).join(' ');
  if (wash?.key === key) return wash.c.canvas;
  const c = wash?.c ?? offscreen(WASH, WASH);
  c.clearRect(0, 0, WASH, WASH);
  const night = c.createLinearGradient(0, 0, WASH, WASH);
  for (const [at, ink, alpha] of NIGHTS) night.addColorStop(at, `rgb(${ink.join(' ')} / ${alpha * dark})`);
  c.fillStyle = night;
  c.fillRect(0, 0, WASH, WASH);
  const glowing = c.createLinearGradient(0, 0, WASH, 0);
  glowing.addColorStop(0, `rgb(${MORNING.join(' ')} / ${IN_THE_MORNING * dawn})`);
  glowing.addColorStop(1, `rgb(${EVENING.join(' ')} / ${IN_THE_EVENING * dusk})`);
  c.fillStyle = glowing;
  c.fillRect(0, 0, WASH, WASH);
  wash = { key, c };
  return c.canvas;
}

/** What the night keeps of red, green and blue: it turns the wash's grey into deep blue, and leaves the map readable. */
const NIGHT = [0.46, 0.6, 0.94];

/** A colour as that light shows it at a point: for what moves on land that already lies in it. */
export function lit(stage: Stage, color: Ink, x: number, y: number): string {
  const { dark, dawn, dusk } = skyOf(stage);
  const across = clamp(x / stage.width, 0, 1);
  const along = (across + clamp(y / stage.height, 0, 1)) / 2;
  const [[from, ink, alpha], [to, nextInk, nextAlpha]] =
    along < NIGHTS[1]![0] ? [NIGHTS[0]!, NIGHTS[1]!] : [NIGHTS[1]!, NIGHTS[2]!];
  const mix = (a: number, b: number, share: number): number => a + (b - a) * share;
  const k = (along - from) / (to - from);
  const glowing = mix(IN_THE_MORNING * dawn, IN_THE_EVENING * dusk, across);
  const parts = color.map((part, i) => {
    const washed = mix(part, mix(ink[i]!, nextInk[i]!, k), mix(alpha, nextAlpha, k) * dark);
    const seen = mix(washed, mix(MORNING[i]!, EVENING[i]!, across), glowing) * mix(1, NIGHT[i]!, dark);
    // In steps, so that stamps of it can be kept.
    return Math.min(255, 8 * Math.round(seen / 8))
      .toString(16)
      .padStart(2, '0');
  });
  return `#${parts.join('')}`;
}

/** The light of the hour on all that stands still. */
export function daylight(stage: Stage): void {
  const { c, width, height } = stage;
  const state = skyOf(stage);
  if (state.dark + state.dawn + state.dusk > 0.01) c.drawImage(washOf(state), 0, 0, width, height);
  if (state.dark > 0.01) {
    c.globalCompositeOperation = 'multiply';
    c.fillStyle = `rgb(${NIGHT.map((left) => 255 * (1 - state.dark * (1 - left))).join(' ')})`;
    c.fillRect(0, 0, width, height);
    c.globalCompositeOperation = 'source-over';
  }
}

/** Pixels a unit from which lands are near enough to be known by their flags. */
const FLAGGED_FROM = 5;

/** From afar the night would hide whose land is whose, so the alliances' colours shine a little. */
export function ownersByNight(stage: Stage): void {
  const { c, scene, X, Y, z } = stage;
  const strength = skyOf(stage).dark * clamp((FLAGGED_FROM - z) / 2, 0, 1);
  if (strength < 0.02 || scene.c.layer !== 'political') return;
  c.save();
  c.translate(X(0), Y(0));
  c.scale(z, z);
  c.lineWidth = 4 / z;
  for (const { color, outline } of scene.domains) {
    c.save();
    c.clip(outline);
    c.fillStyle = c.strokeStyle = color;
    c.globalAlpha = 0.2 * strength;
    c.fill(outline);
    c.globalAlpha = 0.85 * strength;
    c.stroke(outline);
    c.restore();
  }
  c.restore();
}

export function weather(stage: Stage): void {
  const { c, width, height, clock, calm } = stage;
  if (calm) return;
  const state = skyOf(stage);
  const { dx, dy, color, room } = WEATHER[state.id]!;
  const t = (clock / 1000) % 86_400;
  const count = Math.min(MOST_PARTICLES, Math.ceil((width * height) / room));
  c.fillStyle = c.strokeStyle = color;
  c.lineWidth = 1.1;
  for (let i = 0; i < count; i++) {
    const x = wrap(233.7 * i + t * dx + 8 * Math.sin(t + i), width + 20) - 10;
    const y = wrap(157.3 * i + t * dy * (1 + 0.11 * (i % 4)), height + 20) - 10;
    flurry(c, state.id, i, 0.5 + 0.12 * (i % 5), x, y);
    c.fillStyle = color;
    c.globalAlpha = 0.28 + 0.39 * (0.5 + 0.5 * Math.sin(1.8 * t + i));
    c.beginPath();
    if (state.id === RAIN) {
      c.moveTo(x, y);
      c.lineTo(x - 2, y + 12);
      c.stroke();
    } else {
      c.arc(x, y, 1 + 0.42 * (i % 3), 0, 7);
      c.fill();
    }
  }
  c.globalAlpha = 1;
  // The weather leaves it high, at which soft light and ready-cut pictures cost several times as much and look the same.
  c.imageSmoothingQuality = 'low';
}

/** Lamps are drawn for pictures of at least this size. */
const LIT_FROM = 34;

/**
 * Windows and braziers push the night back: a lamp for every site, and soft light around whatever is inhabited. They light up
 * with their buildings, of which the picture shows `built`, 0 to 1.
 */
export function lamps(stage: Stage, seen: number[], built: number): void {
  const { c, scene, X, Y, z } = stage;
  const { lamps: weight } = skyOf(stage);
  if (weight < 0.1 || !built) return;
  const strength = weight * built;
  const lamp = (x: number, y: number, size: number, id: number, site = false): void => {
    if (size < LIT_FROM || !near(stage, x, y, size)) return;
    const flicker = stage.calm ? 1 : 0.94 + 0.06 * Math.sin(5 * stage.t + id);
    gleam(c, x, y + 0.12 * size, 0.66 * size, '#ff8a1e', 0.34 * strength * flicker, 0.66);
    if (site) gleam(c, x, y + 0.12 * size, 0.2 * size, '#ffdc6a', 0.85 * strength);
    else gleam(c, x, y + 0.14 * size, 0.22 * size, '#ffcf70', 0.42 * strength * flicker, 0.8);
  };
  for (const id of seen) {
    const p = scene.places[id - 1]!;
    const towns = scene.towns[id]!;
    if ((z >= SITES_FROM || p.major) && sheet(p.art[0])) lamp(X(p.x), Y(p.y), siteSize(scene, p, z), id, true);
    if (z < CITIES_FROM || !sheet('capitals')) continue;
    for (const q of towns) {
      const friend = q.id === scene.player || (!!scene.mine && q.alliance === scene.mine.id);
      if (q.hq) lamp(X(q.x), Y(q.y), citySize(z, friend), q.id);
    }
  }
}

const CLOUDS = 9;
/** Cloud shadows repeat after so many map units, and drift by so many a second. */
const CLOUD_ROOM = 260;
const DRIFT = 0.6;

export function clouds(stage: Stage): void {
  const { c, scene, z, t, width, height } = stage;
  // From afar, shadows without a cloud look like stains.
  const strength = clamp((z - 3) / 3, 0, 1);
  if (!strength) return;
  const room = CLOUD_ROOM * z;
  for (let i = 0; i < CLOUDS; i++) {
    const r = room * (0.09 + 0.09 * noise(i + 40));
    const x0 = wrap((noise(i) * CLOUD_ROOM + DRIFT * t - scene.c.x) * z + width / 2 + r, room) - r;
    const y0 = wrap((noise(i + 9) * CLOUD_ROOM + DRIFT * 0.3 * t - scene.c.y) * z + height / 2 + r, room) - r;
    for (let x = x0; x < width + r; x += room)
      for (let y = y0; y < height + r; y += room) {
        spot(c, x, y, r, r * 0.6, '#14305a', 0.22 * strength);
        spot(c, x + r * 0.5, y + r * 0.2, r * 0.7, r * 0.45, '#14305a', 0.17 * strength);
      }
  }
}
