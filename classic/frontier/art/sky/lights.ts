import { type Context, offscreen } from '../../../../shared/drawing/canvas.ts';
import { stamp } from '../town/drawing.ts';
import { cool, facades, palette } from './tables.ts';

/** A building's foot in world units. */
interface LitBuilding {
  id: string;
  x: number;
  y: number;
}

/** Below this scale the town shows no details. */
export const DETAIL = 0.29;
const HALO_SIZE = 96;
const HALO_STOPS: [at: number, alpha: string][] = [
  [0, 'ff'],
  [0.07, 'ee'],
  [0.16, 'a6'],
  [0.36, '4d'],
  [0.65, '16'],
  [1, '00'],
];

const halos = new Map<string, HTMLCanvasElement>();

/** The light around a lamp of this tint, drawn once. */
export function halo(tint: string): HTMLCanvasElement {
  const known = halos.get(tint);
  if (known) return known;
  const half = HALO_SIZE / 2;
  const c = offscreen(HALO_SIZE, HALO_SIZE);
  const light = c.createRadialGradient(half, half, 0, half, half, half);
  for (const [at, alpha] of HALO_STOPS) light.addColorStop(at, tint + alpha);
  c.fillStyle = light;
  c.fillRect(0, 0, HALO_SIZE, HALO_SIZE);
  halos.set(tint, c.canvas);
  return c.canvas;
}

function shine(c: Context, tint: string, x: number, y: number, w: number, h: number): void {
  stamp(c, halo(tint), x - w / 2, y - h / 2, w, h);
}

const lanterns = new Map<string, HTMLCanvasElement>();
/** What a lantern covers around its foot, in world units, and pixels for one of them. */
const LANTERN = { side: 58, above: 68, below: 20, fine: 2 };

/** A street lamp; (x, y) is its foot. */
export function lantern(c: Context, x: number, y: number, tint: string): void {
  const { side, above, below, fine } = LANTERN;
  let art = lanterns.get(tint);
  if (!art) {
    const still = offscreen(2 * side * fine, (above + below) * fine);
    still.scale(fine, fine);
    drawLantern(still, side, above, tint);
    lanterns.set(tint, (art = still.canvas));
  }
  stamp(c, art, x - side, y - above, 2 * side, above + below);
}

function drawLantern(c: Context, x: number, y: number, tint: string): void {
  c.save();
  c.translate(x, y);
  c.scale(0.82, 0.82);
  shine(c, tint, 0, 1, 134, 40);
  const spill = c.createRadialGradient(0, -27, 0, 0, -27, 24);
  spill.addColorStop(0, '#ffd96f7a');
  spill.addColorStop(0.67, '#ffbc4442');
  spill.addColorStop(1, '#ffb73400');
  c.fillStyle = spill;
  c.beginPath();
  c.moveTo(-3, -27);
  c.lineTo(3, -27);
  c.lineTo(17, 0);
  c.lineTo(-17, 0);
  c.fill();
  shine(c, tint, 0, -28, 100, 100);
  c.fillStyle = '#1d2133';
  c.fillRect(-1.3, -25, 2.6, 25);
  c.fillRect(-4, -2.5, 8, 3.5);
  c.fillRect(-3.6, -24.5, 7.2, 1.6);
  c.fillStyle = '#ffd675';
  c.beginPath();
  c.moveTo(-4.6, -32);
  c.lineTo(4.6, -32);
  c.lineTo(3.2, -23);
  c.lineTo(-3.2, -23);
  c.fill();
  c.fillStyle = '#fffbe0';
  c.fillRect(-1.6, -31, 3.2, 7);
  c.fillStyle = '#262b40';
  c.beginPath();
  c.moveTo(-6, -32);
  c.lineTo(0, -40);
  c.lineTo(6, -32);
  c.fill();
  c.globalAlpha *= 0.42;
  shine(c, tint, 0, -27, 46, 46);
  c.restore();
}

/** The light of one building: its window, and close up its lamp, panes and lanterns. */
export function illuminate(c: Context, { id, x, y }: LitBuilding, season: number, detail: boolean): void {
  const hq = id === 'hq';
  const cold = cool.has(id);
  const odd = id.length % 2 === 1;
  const side = odd ? 1 : -1;
  const known = Object.hasOwn(facades, id);
  const [windowX, windowY, lampX, lampY] = known ? facades[id]! : ([24 * side, -23, 0, -48] as const);
  const radius = hq ? 88 : 65;
  const lamp = palette[season]!.lamp;
  c.save();
  c.translate(x, y);
  c.globalAlpha = 0.71;
  const tint = cold ? '#62ecff' : hq ? '#ffdc80' : '#ffae42';
  shine(c, tint, windowX, windowY, 2 * radius, 1.52 * radius);
  if (detail) {
    c.globalAlpha = 0.52;
    shine(c, lamp, lampX, lampY, 88, 64);
    if (known) {
      c.globalAlpha = 0.83;
      c.fillStyle = cold ? '#ccfcff' : '#ffe396';
      const slope = windowX > 0 ? -2 : 2;
      for (let i = 0; i < 3; i++) c.fillRect(windowX + (i - 1) * 7, windowY + (i - 1) * slope, 3.4, 7);
    }
    c.globalAlpha = 1;
    if (hq || !odd) lantern(c, -85, 9, lamp);
    if (hq || odd) lantern(c, 85, 9, lamp);
  }
  c.restore();
}

/** A vehicle of the town: cells 4 to 7 of its sheet show the front, 8 to 11 the back. */
interface LitVehicle {
  size: number;
  citizen: number;
}

/** Head or tail lights of a vehicle that stands at the origin and faces to the right. */
export function vehicleLights(c: Context, { size, citizen }: LitVehicle, strength: number): void {
  if (strength < 0.08) return;
  const ahead = citizen < 8;
  const opacity = c.globalAlpha;
  c.globalAlpha = strength;
  for (const side of [-1, 1]) {
    const x = (ahead ? 0.29 : -0.28) * size + side * 0.092 * size;
    const y = -0.09 * size + side * (ahead ? -0.061 : 0.061) * size;
    shine(c, ahead ? '#fff6bc' : '#ff4429', x, y, 22, 22);
    c.fillStyle = ahead ? '#fffbe1' : '#ff6146';
    c.fillRect(x - 1.35, y - 1, 2.7, 2);
  }
  stamp(c, halo('#ffe696'), 0.11 * size, (ahead ? 0.07 : -0.61) * size, 1.13 * size, 0.45 * size);
  c.globalAlpha = opacity;
}
