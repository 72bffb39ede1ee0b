/**
 * The land that a battle runs through, as one frame shows it. The ground is laid down in bands that are narrower towards
 * the horizon; what stands tall beside the road is stamped upright over it.
 */
import { clamp, type Context } from '../../../../shared/drawing/canvas.ts';
import { sheet } from '../../../../shared/drawing/sheets.ts';
import { rand, stage, stamp } from '../town/drawing.ts';
import { breadth, CYCLE, travelled } from './depth.ts';
import type { LaneFrame } from './frame.ts';
import { gateFoot } from './gates.ts';
import { BAND, BREADTH, ROAD, stripOf } from './ground.ts';
import { landOf, routeOf } from './road.ts';
import { drawing, roadside, spread, stampCell, stampExact } from './stamps.ts';
import { HORIZON, VERGE } from './tables.ts';

const EARTH = '#574c3f';
/** Air around a guardian. */
const DREAD = '#3c1238';

/** The ground between `from` and `to`, out of a land that reaches so far to either side of the road's middle. */
export function ground(f: LaneFrame, from = 0, to = f.w, bottom = f.h, reach = f.w / 2): void {
  const { c, w, h } = f;
  const strip = stripOf(f, 2 * BREADTH * reach);
  if (!strip) {
    c.fillStyle = EARTH;
    c.fillRect(from, 0, to - from, bottom);
    return;
  }
  const length = CYCLE * h;
  const come = travelled(f);
  const { art, fine } = strip;
  // Soft ground needs no smoothing, which would take as long again. Bands that begin at a multiple of their height fit the
  // blocks in which a browser without a graphics chip paints.
  c.imageSmoothingEnabled = false;
  for (let y = BAND * Math.floor((HORIZON * h) / BAND); y < bottom; y += BAND) {
    const at = (((y - come) % length) + length) % length;
    const k = fine / breadth(f, y + BAND / 2);
    const left = art.width / 2 + (from - w / 2) * k;
    c.drawImage(art, left, at * fine, (to - from) * k, BAND * fine, from, y, to - from, BAND);
  }
  c.imageSmoothingEnabled = true;
}

/** Sky, hills and the wood at the road's end: a narrow strip that says where this is. It shifts as the column moves. */
export function horizon(f: LaneFrame, reach = f.w / 2): void {
  const { c, h, w } = f;
  const whole = 2.12 * reach;
  const tall = HORIZON * h + 16;
  const ready = !!sheet(landOf(f).sheet);
  const name = reach > w / 2 ? `far ${ready} ${Math.round(reach)}` : ready ? 'far' : 'bare';
  const art = drawing(name, whole, tall, (q) => paintHorizon(q, f, whole, tall, ready));
  stampExact(c, art, w / 2 - whole / 2 - 0.05 * w * (f.drawX - 0.5), 0);
}

/** Everything is placed from the road's middle, so that a wider horizon goes on where a narrow one ends. */
function paintHorizon(q: Context, f: LaneFrame, whole: number, tall: number, ready: boolean): void {
  const { w, h, s } = f;
  const land = landOf(f);
  const top = HORIZON * h;
  const half = whole / 2;
  q.translate(half, 0);
  const sky = q.createLinearGradient(0, 0, 0, top);
  sky.addColorStop(0, land.sky[0]);
  sky.addColorStop(1, land.sky[1]);
  q.fillStyle = sky;
  q.fillRect(-half, 0, whole, top + 1);
  for (const [k, color] of land.hills.entries()) {
    q.fillStyle = color;
    q.beginPath();
    q.moveTo(-half, top + 1);
    for (let x = -half; x <= half + 5; x += 5) {
      const hill = Math.abs(Math.sin(x / (47 * s) + 2 * k) + 0.4 * Math.sin(x / (19 * s)));
      q.lineTo(x, top * (0.62 + 0.2 * k - (0.3 - 0.1 * k) * hill));
    }
    q.lineTo(half + 5, top + 1);
    q.fill();
  }
  // The land's end lies in the air.
  const end = q.createLinearGradient(0, top - 5, 0, tall);
  end.addColorStop(0, `${land.haze}00`);
  end.addColorStop(0.35, `${land.haze}b0`);
  end.addColorStop(1, `${land.haze}00`);
  q.fillStyle = end;
  q.fillRect(-half, top - 5, whole, tall);
  if (!ready) return;
  const count = Math.ceil(half / (13 * s));
  for (let i = -count; i <= count; i++) {
    const x = (i + 0.7 * rand(i + 0.4)) * 13 * s;
    if (Math.abs(x) < 0.16 * w) continue;
    const landmark = Math.abs(i) % 14 === 9;
    const size = (landmark ? 40 : 26 + 12 * rand(i)) * s;
    const cell = landmark ? VERGE.landmark : i % 3 ? VERGE.plant : VERGE.other;
    roadside(q, land.sheet, cell, x, top + 2 + 5 * rand(i + 2), size, 38 * s);
  }
  q.globalCompositeOperation = 'source-atop';
  q.globalAlpha = 0.3;
  q.fillStyle = land.haze;
  q.fillRect(-half, 0, whole, tall);
}

/** What is the same from left to right needs no breadth, CSS pixels. */
const THIN = 4;

/** Air between us and the far end of the road; whatever comes grows out of it. A guardian brings its own weather. */
export function air(f: LaneFrame, left = 0, width = f.w): void {
  const { c, h, guardian } = f;
  const tall = (guardian ? 0.3 : 0.24) * h;
  const mist = drawing(guardian ? 'storm' : 'air', THIN, tall, (q) => {
    const color = guardian ? DREAD : landOf(f).haze;
    const fade = q.createLinearGradient(0, 0, 0, tall);
    for (const [at, fair, foul] of [
      [0, '18', 'd8'],
      [0.34, '8c', 'a0'],
      [0.5, '64', '64'],
      [1, '00', '00'],
    ] as const)
      fade.addColorStop(at, color + (guardian ? foul : fair));
    q.fillStyle = fade;
    q.fillRect(0, 0, THIN, tall);
  });
  spread(c, mist, left, 0, width, tall);
}

/** What waits behind a guardian, should the column fail: shadows at the horizon, in two ranks. */
export function horde(f: LaneFrame): void {
  const { c, w, h, s, t, b, guardian, motion } = f;
  const id = b.expedition ? 'mobs' : 'units';
  if (!guardian || !sheet(id)) return;
  const tall = 44 * s;
  for (const rank of [0, 1]) {
    const art = drawing(rank ? 'horde' : 'far horde', w, tall, (q) => {
      const count = 9 + 2 * rank;
      for (let i = 0; i < count; i++) {
        const size = (24 + 7 * rank + 5 * rand(i + rank)) * s;
        const large = Number(i % 4 === 1);
        const cell = b.expedition ? 2 * routeOf(b) + large : 6 - large;
        const x = w * (0.5 + (i - (count - 1) / 2) * (0.066 + 0.006 * rank));
        stampCell(q, id, cell, x, tall - (0.62 + 0.1 * rand(i)) * size, size, 1.2 * size);
      }
      q.globalCompositeOperation = 'source-atop';
      q.fillStyle = rank ? `${DREAD}c0` : `${DREAD}90`;
      q.fillRect(0, 0, w, tall);
    });
    const sway = motion ? 2 * s * Math.sin(2.6 * t + 2 * rank) : 0;
    stampExact(c, art, 2 * sway, (HORIZON + 0.03 * (rank + 1)) * h - tall - Math.abs(sway));
  }
}

// What stands beside the road.

/** Trees, and between them a landmark and the stories. Larger ones stand further out. */
const ROW = [0, 3, 1, 0, 2, 1, 4, 0, 1, 5, 0, 1];
const OUT = [0.1, 0.1, 0.12, 0.09, 0.1, 0.09];
const SIZE = [112, 104, 122, 92, 100, 92];

/** `along` the land from 0 to 1, and `out` from the road's middle in widths of the surface. */
interface Standing {
  cell: number;
  along: number;
  out: number;
  size: number;
}

const byDistance = (things: Standing[]): Standing[] => things.toSorted((one, other) => one.along - other.along);

const STANDING = byDistance(
  [-1, 1].flatMap((side) =>
    ROW.map((_, i) => {
      // The right side tells its stories half a round later.
      const cell = ROW[(side < 0 ? i : i + ROW.length / 2) % ROW.length]!;
      const along = (i + (side < 0 ? 0.1 : 0.55) + 0.3 * rand(i + 7 * side)) / ROW.length;
      const out = side * (ROAD / 2 + OUT[cell]! + 0.035 * rand(i + 3 * side));
      return { cell, along, out, size: SIZE[cell]! * (0.92 + 0.2 * rand(i + side)) };
    }),
  ),
);

/** Woods and what lives in them, where no battle will ever come: for wide screens. */
const WILDS = byDistance(
  Array.from({ length: 90 }, (_, i) => {
    const cell = ROW[Math.floor(ROW.length * rand(i + 17))]!;
    return { cell, along: i / 90, out: (i % 2 ? 1 : -1) * (0.84 + rand(i + 3.3)), size: 96 + 34 * rand(i) };
  }),
);

/** Gates overtake what stands beside the road. Within so many units it passes behind them, rather than in one frame. */
const PASSING = 10;

/** How much a thing shows over a gate, 0 to 1: the nearer one hides a part of the other. */
function overGate(f: LaneFrame, foot: number, size: number): number {
  let most = 0;
  for (const o of f.b.objects) {
    if (o.kind !== 'gate') continue;
    const gate = gateFoot(f, o);
    if (foot - size < gate) most = Math.max(most, clamp((foot - gate) / (PASSING * f.s), 0, 1));
  }
  return most;
}

/** Stamps what stands beside the road: first what is behind the gates, later what hides a part of them, or all at once. */
export function verge(f: LaneFrame, inFront?: boolean, things = STANDING): void {
  const { c, w, h, s } = f;
  const { sheet: id } = landOf(f);
  const top = HORIZON * h;
  const length = CYCLE * h;
  const come = travelled(f);
  const first = Math.max(
    0,
    things.findIndex(({ along }) => along * length + come >= length),
  );
  for (let i = 0; i < things.length; i++) {
    // From the horizon down to us.
    const one = things[(i + first) % things.length]!;
    const y = ((one.along * length + come) % length) - 0.02 * h;
    const k = breadth(f, y);
    const size = one.size * s * k;
    if (y < top - 2 || y - 0.9 * size > h) continue;
    const over = inFront === undefined ? 0 : overGate(f, y, size);
    if (inFront ? !over : over === 1) continue;
    c.globalAlpha = clamp((y - top + 4) / (0.05 * h), 0, 1) * (inFront ? over : 1);
    roadside(c, id, one.cell, w / 2 + one.out * w * k, y, size, one.size * s);
  }
  c.globalAlpha = 1;
}

// Life on an empty road: birds that peck until the column is near.

const FLOCKS = [
  { along: 0.12, x: 0.34 },
  { along: 0.38, x: 0.66 },
  { along: 0.61, x: 0.44 },
  { along: 0.86, x: 0.58 },
];
const BIRDS = 5;
/** They fly up below this share of the height, and are gone after that much more. */
const STARTLED = 0.46;
const FLIGHT = 0.34;

const POSES = ['bird', 'bird up', 'bird down', 'bird back', 'bird back up', 'bird back down'];
const WINGS = [0, -6.4, 4.6];

const bird = (pose: number): HTMLCanvasElement =>
  drawing(POSES[pose]!, 18, 16, (c) => {
    const wing = WINGS[pose % WINGS.length]!;
    c.translate(9, 9);
    if (pose >= WINGS.length) c.scale(-1, 1);
    for (const [edge, color] of [
      [2.6, '#2a1c34'],
      [0, '#fbf6ec'],
    ] as const) {
      c.fillStyle = c.strokeStyle = color;
      c.lineWidth = edge;
      c.lineJoin = 'round';
      c.beginPath();
      c.ellipse(0, 0, 4.4, 2.8, 0.2, 0, 7);
      c.moveTo(-5.4, -2.6);
      c.arc(-4, -2.6, 1.9, 0, 7);
      if (wing) {
        c.moveTo(-2, -1);
        c.quadraticCurveTo(1, wing, 7, wing);
        c.quadraticCurveTo(4, 0, 2.4, 0.6);
      } else {
        c.moveTo(3, -0.6);
        c.lineTo(7.6, 1);
        c.lineTo(3, 1.8);
      }
      c.fill();
      if (edge) c.stroke();
    }
    c.fillStyle = '#f08a2c';
    c.fillRect(-7.6, -3, 2.4, 1.3);
  });

export function birds(f: LaneFrame): void {
  const { c, w, h, s, t, motion } = f;
  const length = CYCLE * h;
  const come = travelled(f);
  for (const [flock, { along, x }] of FLOCKS.entries()) {
    const y = ((along * length + come) % length) / h;
    if (y < HORIZON + 0.03 || y > STARTLED + FLIGHT) continue;
    const k = breadth(f, y * h);
    for (let i = 0; i < BIRDS; i++) {
      const fly = motion ? clamp((y - STARTLED - 0.014 * i) / FLIGHT, 0, 1) : 0;
      const side = i % 2 ? 1 : -1;
      const size = 17 * s * k * (1 + 0.5 * fly);
      const px = w * (0.5 + (x - 0.5) * k) + (((i * 7) % 5) - 2) * 11 * s * k + side * 190 * s * fly ** 1.3;
      const py = y * h + ((i * 3) % 4) * 6 * s * k - 150 * s * fly ** 0.8;
      const peck = !fly && motion && (3 * t + i + flock) % 2 < 0.3 ? 1.6 * s : 0;
      const wing = fly ? 1 + (Math.floor(13 * t + i) % 2) : 0;
      c.globalAlpha = 1 - fly ** 3;
      const art = bird(wing + (side > 0 ? WINGS.length : 0));
      stamp(c, art, px - size / 2, py - 0.45 * size + peck, size, 0.9 * size);
    }
  }
  c.globalAlpha = 1;
}

// Wide screens.

const beyond = {} as LaneFrame;

/** From this width on the land beyond has one pixel a CSS pixel: it is dim and soft, and two cost as much as the battle. */
const WIDE = 900;

/** A blow moves the battle's picture by less than this, CSS pixels. */
const HEM = 12;

/** The darkness so far from the battle, CSS pixels. */
const dusk = (far: number): string => `rgb(12 27 64 / ${clamp(far / 700, 0, 0.82)})`;

/**
 * The land goes on around a battle that is narrower than the screen: the same ground and the same trees, darker the further
 * they are from the road. `canvas` lies behind the surface of the battle.
 */
export function surroundings(f: LaneFrame, canvas: HTMLCanvasElement): void {
  const { c, w: width, h: height } = stage(canvas, canvas.clientWidth < WIDE ? 2 : 1);
  const own = f.c.canvas.getBoundingClientRect();
  const whole = canvas.getBoundingClientRect();
  const left = whole.left - own.left;
  const top = whole.top - own.top;
  Object.assign(beyond, f, { c });
  c.translate(-left, -top);
  c.fillStyle = f.guardian ? DREAD : landOf(f).sky[0];
  c.fillRect(left, top, width, HEM - top);
  // Behind the battle nobody sees anything, and there half of the work would be done.
  c.save();
  c.beginPath();
  c.rect(left, top, HEM - left, height);
  c.rect(f.w - HEM, top, left + width - f.w + HEM, height);
  c.clip();
  const reach = Math.max(f.w / 2 - left, left + width - f.w / 2);
  ground(beyond, left, HEM, height + top, reach);
  ground(beyond, f.w - HEM, left + width, height + top, reach);
  horizon(beyond, reach);
  verge(beyond, undefined, WILDS);
  verge(beyond);
  air(beyond, left, width);
  const shade = drawing(`dusk ${Math.round(width)}`, width, 4, (q) => {
    const fade = q.createLinearGradient(0, 0, width, 0);
    const right = width + left - f.w;
    fade.addColorStop(0, dusk(-left));
    fade.addColorStop(clamp(-left / width, 0, 1), dusk(0));
    fade.addColorStop(clamp(1 - right / width, 0, 1), dusk(0));
    fade.addColorStop(1, dusk(right));
    q.fillStyle = fade;
    q.fillRect(0, 0, width, 4);
  });
  spread(c, shade, left, top, width, height);
  c.restore();
}
