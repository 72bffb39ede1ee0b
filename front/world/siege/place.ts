/** Where a past siege is fought: the ground that favours an order, the fortress that burns, and the flags. */
import type { SiegeOrder } from '../../snapshot.ts';
import { flames, GATES, SHAPE, smoke } from '../../../shared/drawing/stage/blaze.ts';
import { type Context, layer, mood, soft, still } from '../../../shared/drawing/stage/canvas.ts';
import { loadPictures, picture } from '../../../shared/drawing/stage/pictures.ts';
import { ease, endOf, loserOf, type Moment, ramp, roundOf, type Side, timeOf, WIDTH, worn } from './moment.ts';

export const HEIGHT = 352;
export const NAVY = '#101729';
export const COLORS = ['#5be0ff', '#ff8752'] as const;
/** Cell of `arenas` by the order that the ground favours. */
const GROUNDS: Partial<Record<SiegeOrder, number>> = { flank: 0, rush: 1, guard: 2 };
const CASTLE = '/city/hq.png';

/** A land without walls has a palisade; every two levels of fortification are an age further. */
const ageOf = (fort: number): number => Math.min(GATES.length - 1, Math.floor(fort / 2));
const wallsOf = (fort: number): string => `siege-walls-${ageOf(fort)}`;

export const loadPlace = (fort: number): Promise<unknown> =>
  Promise.allSettled(['arenas', wallsOf(fort), CASTLE].map((name) => loadPictures([name])));

/** The walls lie so on the stage that the defenders come out of their gate. */
const WALLS = { left: -24, top: -66, width: 664 };
/** Fires along the wall: where from the gate, and from which strength on. */
const FIRES = [
  [-6, 6, 0],
  [-112, 2, 0.2],
  [64, -2, 0.35],
  [-62, -50, 0.5],
  [-176, -8, 0.65],
  [30, -66, 0.8],
] as const;
const FIRE = 62;

/** Smoke from a seventh of the endurance on, fire from a third. */
const smoking = (m: Moment): number => ramp(worn(m), 0.15, 0.6);
const burning = (m: Moment): number => ramp(worn(m), 0.35, 0.95);
/** Seconds of film, for whatever flickers. */
const clock = (m: Moment): number => 2.8 * (m.round + timeOf(m));

/** `sky` is how much higher than usual the stage is; what stands on the ground keeps its place. */
export function place(c: Context, m: Moment, sky: number): void {
  const height = HEIGHT + sky;
  const { terrain } = roundOf(m);
  const { fort } = m.report;
  const [arenas, walls] = [picture('arenas'), picture(wallsOf(fort))];
  const cell = GROUNDS[terrain] ?? 0;
  const backdrop = layer(`siege ${cell} ${!!arenas} ${wallsOf(fort)} ${!!walls}`, WIDTH, height, (q) => {
    q.fillStyle = '#5d6b80';
    q.fillRect(0, 0, WIDTH, height);
    if (arenas) {
      const [w, h] = [arenas.width / 2, arenas.height / 3];
      // As much of the cell as has the stage's shape.
      const part = Math.min(h, (w * height) / WIDTH);
      const wide = (part * WIDTH) / height;
      const left = (cell % 2) * w + (w - wide) / 2;
      q.drawImage(arenas, left + 1, Math.floor(cell / 2) * h + 1, wide - 2, part - 2, 0, 0, WIDTH, height);
    }
    if (walls) q.drawImage(walls, WALLS.left, WALLS.top + sky, WALLS.width, (WALLS.width * walls.height) / walls.width);
    mood(q, WIDTH, height, { from: '#ffe0a0', alpha: 0.5, dark: 0.45, frame: '#1c1a48' });
    const shade = q.createLinearGradient(0, 0, 0, height);
    shade.addColorStop(0, '#0c1b4088');
    shade.addColorStop(0.32, '#0c1b4000');
    shade.addColorStop(0.8, '#0c1b4000');
    shade.addColorStop(1, '#0c1b4066');
    q.fillStyle = shade;
    q.fillRect(0, 0, WIDTH, height);
  });
  c.drawImage(backdrop, 0, -sky, WIDTH, height);
  if (!walls) return;
  const [gateX, gateY] = GATES[ageOf(fort)]!;
  const [x, y] = [WALLS.left + gateX * WALLS.width, WALLS.top + gateY * WALLS.width * SHAPE];
  const [t, fire] = [clock(m), burning(m)];
  // Smoke rises behind the flames.
  if (smoking(m)) smoke(c, x - 40, y - 20, 240, smoking(m), t);
  for (const [dx, dy, from] of FIRES) flames(c, x + dx, y + dy, FIRE * ramp(fire, from, from + 0.25), t);
}

/** Fires on the headquarters, from its foot, in parts of its size. */
const HOUSE = [
  [-0.16, -0.42, 0],
  [0.14, -0.5, 0.25],
  [0, -0.62, 0.5],
] as const;
const SOOT = 4;

/** The headquarters of a land without a garrison goes black as it burns. */
export function headquarters(c: Context, m: Moment, x: number, y: number, size: number): void {
  soft(c, x, y, 0.5 * size, 0.13 * size, NAVY, 0.6);
  const house = picture(CASTLE);
  const fire = burning(m);
  const soot = Math.round(SOOT * fire);
  if (house) {
    const drawn = still(`headquarters ${soot}`, 1.06 * size, size, (q) => {
      q.drawImage(house, -0.53 * size, -0.5 * size, 1.06 * size, size);
      q.globalCompositeOperation = 'source-atop';
      q.globalAlpha = (0.62 * soot) / SOOT;
      q.fillStyle = '#1d121c';
      q.fillRect(-size, -size, 2 * size, 2 * size);
    });
    c.drawImage(drawn.picture, x - drawn.w / 2, y - 0.93 * size, drawn.w, drawn.h);
  }
  if (smoking(m)) smoke(c, x, y - 0.6 * size, 0.8 * size, 0.7 * smoking(m), clock(m));
  for (const [dx, dy, from] of HOUSE)
    flames(c, x + dx * size, y + dy * size, 0.34 * size * ramp(fire, from, from + 0.3), clock(m));
}

// Flags --------------------------------------------------------------------------------------------------------------

/** In the last round the loser's flag comes down, and on conquered walls the other one goes up. */
export function standards(c: Context, m: Moment): void {
  const end = endOf(m);
  const loser = loserOf(m.report);
  const t = m.settled ? 0 : timeOf(m);
  for (const side of [0, 1] as const) {
    const taken = side === 1 && loser === 1 && end > 0.8;
    const sunk = side !== loser ? 0 : taken ? 1 - ease(ramp(end, 0.82, 0.98)) : ease(ramp(end, 0.64, 0.8));
    standard(c, side, taken ? 0 : side, sunk, t);
  }
}

/** `sunk` is how far the flag has come down its pole, 0 to 1. */
function standard(c: Context, side: Side, owner: Side, sunk: number, t: number): void {
  const wave = (4 - 3 * sunk) * Math.sin(6 * t);
  c.save();
  c.translate(side ? 590 : 50, 175);
  c.scale(side ? -1 : 1, 1);
  c.fillStyle = NAVY;
  c.fillRect(-3, -96, 6, 96);
  c.fillStyle = '#f4ead2';
  c.fillRect(-1.4, -96, 2.4, 94);
  c.beginPath();
  c.arc(0, -100, 5, 0, 7);
  c.fillStyle = '#ffc533';
  c.fill();
  // It hangs when nobody holds it any more.
  c.translate(0, 62 * sunk);
  c.transform(1 - 0.45 * sunk, 0.5 * sunk, 0, 1, 0, 0);
  c.beginPath();
  for (const [px, py] of [
    [1, -91],
    [48, -88 + wave],
    [35, -72],
    [47, -54 + wave],
    [1, -59],
  ] as const)
    c.lineTo(px, py);
  c.closePath();
  c.lineJoin = 'round';
  c.lineWidth = 5;
  c.strokeStyle = NAVY;
  c.stroke();
  c.fillStyle = COLORS[owner];
  c.fill();
  c.translate(20, -74);
  c.rotate(Math.PI / 4);
  c.fillStyle = '#fff';
  c.fillRect(-6, -6, 12, 12);
  c.restore();
}
