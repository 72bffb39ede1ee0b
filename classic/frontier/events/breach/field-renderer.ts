/** The ground before the wall, and who walks on it. */
import { clamp } from '../../../../shared/drawing/canvas.ts';
import { type Context, figure, gleam, lay, layer, mood, soft, still } from '../../../../shared/drawing/stage/canvas.ts';
import { bar, dust, groundRing, noise, plaque } from '../../../../shared/drawing/stage/marks.ts';
import { picture } from '../../../../shared/drawing/stage/pictures.ts';
import { bursts, closed } from './ending.ts';
import type { BreachEnemy } from './records.ts';
import type { Shot } from './renderer.ts';
import { END, LANES, REGIONS } from './tables.ts';

export const ICE = '#94eaff';
export const CYAN = '#5ef7ff';
export const GOLD = '#ffd268';
export const RED = '#ff6042';

/** The portals' light, by difficulty. */
const PORTALS = ['#bd66ff', '#ff5f85', '#ffb34b'];

/** Seconds in which an enemy may strike the wall. */
const SOON = 2.1;

/** The enemy is close to the wall, or will be at once. */
export const urgent = (y: number, speed: number): boolean => y > 0.72 || (y > 0.38 && (1 - y) / speed < SOON);

// The place.

/** Share of the picture's width left and right of its three lanes, and of the woods at either edge. */
const MARGIN = 0.058;
const WOODS = 0.095;
/** Pixels in which a wide field's road and woods go over into each other. */
const VERGE = 16;

/** Woods between the roads of a wide field, from the lane's outer edge inwards, every second strip mirrored. */
function woods(c: Context, image: ImageBitmap, x: number, width: number, h: number, right: boolean): void {
  const { width: iw, height: ih } = image;
  const strip = Math.max(10, 0.094 * h);
  const from = right ? (1 - WOODS) * iw : 0;
  for (let at = 0, k = 0; at < width; at += strip, k++) {
    const part = Math.min(strip, width - at);
    const cut = (WOODS * iw * part) / strip;
    c.save();
    c.translate(right ? x + width - at : x + at, 0);
    // The strip begins at the outer edge and runs towards the road.
    c.scale(right ? -1 : 1, 1);
    if (k % 2) {
      c.translate(part, 0);
      c.scale(-1, 1);
    }
    c.drawImage(image, from, 0, cut, ih, 0, 0, part + 0.5, h);
    c.restore();
  }
  const shade = c.createLinearGradient(right ? x + width : x, 0, right ? x : x + width, 0);
  shade.addColorStop(0, '#101c34d8');
  shade.addColorStop(1, '#101c3418');
  c.fillStyle = shade;
  c.fillRect(x, 0, width, h);
}

function paintPlace(c: Context, { w, h, lane, road, wall, wide }: Shot, image: ImageBitmap | undefined): void {
  if (!image) {
    const dusk = c.createLinearGradient(0, 0, 0, h);
    dusk.addColorStop(0, '#4a2b78');
    dusk.addColorStop(0.2, '#9c7a72');
    dusk.addColorStop(0.4, '#cda972');
    c.fillStyle = dusk;
    c.fillRect(0, 0, w, h);
    c.fillStyle = '#d9c6a0';
    c.fillRect(0, wall, w, h - wall);
    return;
  }
  const { width: iw, height: ih } = image;
  const span = (1 - 2 * MARGIN) * iw;
  if (!wide) c.drawImage(image, MARGIN * iw, 0, span, ih, 0, 0, w, h);
  else
    for (let k = 0; k < LANES; k++) {
      const side = (lane - road) / 2;
      const x = k * lane;
      woods(c, image, x, side, h, false);
      woods(c, image, x + lane - side, side, h, true);
      const from = MARGIN * iw + (span * k) / LANES;
      const scale = span / LANES / road;
      // What stands beside the road goes over into the woods: no tree ends at a straight line.
      for (let i = Math.min(VERGE, Math.floor(side)); i > 0; i--) {
        c.globalAlpha = 1 - i / (VERGE + 1);
        c.drawImage(image, from - i * scale, 0, scale, ih, x + side - i, 0, 1, h);
        c.drawImage(image, from + (road + i) * scale, 0, scale, ih, x + side + road + i, 0, 1, h);
      }
      c.globalAlpha = 1;
      c.drawImage(image, from, 0, span / LANES, ih, x + side, 0, road + 1, h);
    }
  mood(c, w, h, { from: '#ffeaa8', x: 0, y: 0.3, alpha: 0.4, dark: 0.55, frame: '#22144c' });
}

/** The ground and the wall without anybody. */
export function place(shot: Shot): HTMLCanvasElement {
  const image = picture('breach');
  return layer(image ? 'breach' : 'breach dusk', shot.w, shot.h, (q) => paintPlace(q, shot, image));
}

export function backdrop(shot: Shot): void {
  const { c, b, w, h, lane, t, toX, calm } = shot;
  c.drawImage(place(shot), 0, 0, w, h);
  if (!picture('breach')) return;
  const color = PORTALS[b.tier - 1]!;
  const r = Math.min(0.29 * lane, 0.106 * h);
  const y = 0.069 * h;
  const pulse = calm ? 0.5 : 0.5 + 0.5 * Math.sin(3 * t);
  for (let k = 0; k < LANES; k++) {
    if (closed(shot, k)) continue;
    gleam(c, toX(k), y, 1.45 * r, color, 0.34 + 0.24 * pulse, 0.75);
    if (calm) continue;
    for (let i = 0; i < 10; i++) {
      // Sparks are drawn into the portal.
      const left = 1 - ((0.4 * t + noise(i + 10 * k)) % 1);
      const angle = 0.63 * i + 2.4 * t * (1.3 - left);
      gleam(c, toX(k) + Math.cos(angle) * r * left, y + Math.sin(angle) * r * 0.5 * left, 4, '#ffe9ff', 0.8 * left);
    }
  }
}

/** Shares of the wall's strength below which more of it burns. */
const BURNING = [0.72, 0.45, 0.22];

export function fires(shot: Shot): void {
  const { c, b, scale, wall, toX, t, calm } = shot;
  const part = b.hp / b.max;
  const count = 2 * BURNING.filter((limit) => part <= limit).length;
  for (let i = 0; i < count; i++) {
    const x = toX(i % LANES, i < LANES ? -0.36 : 0.36);
    const y = wall + (8 + 4 * Math.sin(i)) * scale;
    const size = (13 + 4 * noise(i)) * scale;
    soft(c, x, y, size, size * 0.4, '#1c1830', 0.7);
    gleam(c, x, y - size * 0.5, size * (1.7 + (calm ? 0 : 0.25 * noise(Math.floor(11 * t) + i))), '#ff8a2a', 0.6);
    for (let k = 0; k < 3 && !calm; k++) {
      const rise = (0.33 * t + k / 3 + noise(i)) % 1;
      soft(
        c,
        x + 5 * rise * scale,
        y - size * (1 + 2.6 * rise),
        size * (0.3 + 0.5 * rise),
        size * (0.3 + 0.4 * rise),
        '#352b45',
        0.4 * (1 - rise),
        true,
      );
    }
    // Flames change their shape about eleven times a second.
    const step = calm ? i : Math.floor(11 * t) + i;
    lay(c, flame(size, step % 4), x, y - size * 0.6);
  }
}

const flame = (size: number, shape: number) =>
  still(`flame ${Math.round(size)} ${shape}`, size * 1.8, size * 2.6, (q) => {
    for (const [k, fill] of [
      [1, '#ff5a1f'],
      [0.66, '#ffa52e'],
      [0.36, '#fff0a8'],
    ] as const) {
      const [r, tall] = [size * 0.5 * k, size * (1.5 + 0.4 * noise(shape + 3)) * k];
      const lean = (noise(shape) - 0.5) * r;
      const foot = size * 0.7;
      q.fillStyle = fill;
      q.beginPath();
      q.moveTo(lean, foot - tall);
      q.quadraticCurveTo(r * 1.5, foot - tall * 0.35, r * 0.8, foot);
      q.quadraticCurveTo(0, foot + r * 0.4, -r * 0.8, foot);
      q.quadraticCurveTo(-r * 1.5, foot - tall * 0.3, lean, foot - tall);
      q.fill();
    }
  });

/** Light over a whole lane, strongest at the wall. */
const wash = (width: number, height: number, color: string) =>
  layer(`wash ${color}`, width, height, (q) => {
    const down = q.createLinearGradient(0, 0, 0, height);
    down.addColorStop(0, `${color}00`);
    down.addColorStop(1, `${color}a8`);
    q.fillStyle = down;
    q.fillRect(0, 0, width, height);
    const edge = q.createLinearGradient(0, 0, 0, height);
    edge.addColorStop(0, '#ffffff00');
    edge.addColorStop(1, '#ffffffb0');
    q.fillStyle = edge;
    for (const x of [0, width - 2]) q.fillRect(x, 0, 2, height);
  });

const chevron = () =>
  still('chevron', 20, 16, (q) => {
    for (const [width, stroke] of [
      [6, '#7a1c10'],
      [3.6, GOLD],
    ] as const) {
      q.lineWidth = width;
      q.strokeStyle = stroke;
      q.lineCap = q.lineJoin = 'round';
      q.beginPath();
      q.moveTo(-5.5, -3);
      q.lineTo(0, 3);
      q.lineTo(5.5, -3);
      q.stroke();
    }
  });

/** The viewer's lane is cyan, a lane in danger red with arrows to the wall. */
export function lights({ c, own, danger, road, portal, wall, toX, toY, scale, t, calm }: Shot): void {
  const [width, height] = [road * 0.9, wall - portal];
  for (let k = 0; k < LANES; k++) {
    if (!danger[k] && k !== own) continue;
    c.globalAlpha = danger[k] ? 0.9 : 0.6;
    c.drawImage(wash(width, height, danger[k] ? '#ff3018' : '#3fdcff'), toX(k) - width / 2, portal, width, height);
    for (let i = 0; i < 5 && danger[k]; i++) {
      c.globalAlpha = calm ? 0.8 : 0.45 + 0.5 * Math.max(0, Math.sin(5 * t - i));
      for (const side of [-0.38, 0.38]) lay(c, chevron(), toX(k, side), toY(0.66) + 14 * scale * i);
    }
    c.globalAlpha = 1;
  }
}

// Enemies.

/** How an enemy is shown, between what the snapshots tell. */
export interface Track {
  /** Progress shown, and the frame time of that. */
  y: number;
  at: number;
  /** Place beside the middle of the road, as a share of its width. */
  slot: number;
  /** Frame time at which it was first seen. */
  since: number;
}

/** An enemy in this frame. */
export interface Walker {
  e: BreachEnemy;
  x: number;
  /** Where its feet are. */
  y: number;
  /** The figure's height. */
  size: number;
  progress: number;
}

/** Enemies this close behind the first of a group walk beside it, in these places. */
const GROUP = 0.16;
const PLACES = [0, -0.255, 0.255];

/** Progress between two snapshots that is not glided over. */
const JUMP = 0.12;

/** Cells of beasts that float: common ones, and guardians from this one on. */
const FLYING = [6, 10];
const FLYING_GUARD = 3;
const flies = ({ boss, kind }: BreachEnemy): boolean => (boss ? kind % REGIONS >= FLYING_GUARD : FLYING.includes(kind));

/** A figure is cut once in this share of the road's width, and grows as it comes nearer. */
const HEIGHT = { guard: 0.74, common: 0.39 };
const LOW = { guard: 0.235, common: 0.129 };
const LOW_WIDE = { guard: 0.3, common: 0.17 };

export const heightOf = ({ road, h, wide }: Shot, boss: boolean): number => {
  const kind = boss ? 'guard' : 'common';
  return Math.min(road * HEIGHT[kind], h * (wide ? LOW_WIDE : LOW)[kind]);
};

/** Where everybody walks: side by side when they would hide each other. */
function walk(shot: Shot): Walker[] {
  const { b, memory, frozen, now, t, toX, toY, calm, farthest } = shot;
  const { tracks } = memory;
  const groups = b.barriers.map(() => ({ lead: Infinity, count: 0 }));
  const nearFirst = b.enemies.toSorted((one, other) => other.y - one.y);
  const walkers = nearFirst.map((e): Walker => {
    const group = groups[e.lane]!;
    if (group.lead - e.y > GROUP || group.lead === Infinity) Object.assign(group, { lead: e.y, count: 0 });
    const place = e.boss ? 0 : PLACES[group.count % PLACES.length]!;
    group.count += 1;
    const aim = place || e.boss ? place : 0.17 * (noise(e.id) - 0.5);

    const target = frozen ? e.y : clamp(e.y + e.speed * (now - b.time), 0, farthest);
    const track = tracks.get(e.id) ?? { y: target, at: t, slot: aim, since: t };
    const dt = clamp(t - track.at, 0, 0.24);
    const far = frozen || Math.abs(target - track.y) > JUMP;
    track.y = far ? target : track.y + (target - track.y) * (1 - Math.exp(-23 * dt));
    track.slot += (aim - track.slot) * (1 - Math.exp(-13 * dt));
    track.at = t;
    tracks.set(e.id, track);

    const progress = track.y;
    const grown = (0.84 + 0.19 * progress) * clamp(0.55 + 5 * progress, 0, 1);
    const size = heightOf(shot, e.boss) * grown;
    const sway = frozen || calm ? 0 : 0.023 * size * swing(e, t);
    return { e, x: toX(e.lane, track.slot) + sway, y: toY(progress), size, progress };
  });
  const here = new Set(b.enemies.map(({ id }) => id));
  for (const id of tracks.keys()) if (!here.has(id)) tracks.delete(id);
  return walkers;
}

const swing = ({ id, kind }: BreachEnemy, t: number): number => Math.sin(t * (kind % 2 ? 7 : 10) + 1.7 * id);

/** Seconds for which a struck enemy is pale. */
const PALE = 0.1;

function wasHit({ b, now, toY }: Shot, { e, y, size }: Walker): boolean {
  return b.effects.some(
    (x) =>
      x.kind === 'hit' &&
      x.lane === e.lane &&
      now - x.at >= 0 &&
      now - x.at < PALE &&
      Math.abs(toY(x.y) - y) < 0.6 * size,
  );
}

const crystal = (size: number) =>
  still(`ice ${Math.round(size)}`, size, size * 1.6, (q) => {
    const [r, tall] = [size * 0.3, size * 0.7];
    for (const [side, fill] of [
      [-1, '#e9fcff'],
      [1, '#8fdcff'],
    ] as const) {
      q.fillStyle = fill;
      q.beginPath();
      q.moveTo(0, -tall);
      q.lineTo(side * r, -tall * 0.3);
      q.lineTo(side * r * 0.7, tall);
      q.lineTo(0, tall);
      q.fill();
    }
  });

function beast(shot: Shot, walker: Walker): void {
  const { c, frozen, t, calm } = shot;
  const { e, x, y, size, progress } = walker;
  const pressing = !frozen && urgent(progress, e.speed);
  const beat = frozen || calm ? 0 : swing(e, t);
  const [sheet, cell] = e.boss ? (['wardens', e.kind % REGIONS] as const) : (['mobs', e.kind] as const);
  // Whoever's picture could not be had is still seen coming.
  if (e.boss || pressing || frozen || !picture(sheet)) {
    const color = frozen ? ICE : pressing ? RED : PORTALS[0]!;
    gleam(c, x, y, size * 0.62, color, 0.5, 0.4);
    groundRing(c, x, y, size * 0.44, size * 0.15, e.boss && !frozen ? GOLD : color, { fill: 0.18 });
  }
  if (beat > 0.5 && !flies(e)) dust(c, x, y + 2, size * 0.6, { count: 2, dir: noise(e.id) - 0.5, alpha: 0.5, t });

  const full = Math.round(heightOf(shot, e.boss) * 1.03);
  const lift = (flies(e) ? 0.14 * full : 0) + Math.max(0, beat) * 0.05 * full;
  const k = size / full;
  if (picture(sheet)) {
    c.save();
    c.translate(x, y);
    c.scale(k, k);
    const flash = bursts(shot, e) ? 0.9 : wasHit(shot, walker) ? 0.55 : frozen ? 0.22 : 0;
    figure(c, sheet, cell, 0, 0, full, { flip: !e.boss && e.id % 2 === 1, tilt: 0.034 * beat, lift, flash });
    c.restore();
  }
  if (!frozen) return;
  gleam(c, x, y - size * 0.4, size * 0.6, ICE, 0.4);
  for (const side of [-1, 1]) lay(c, crystal(size * 0.3), x + side * size * 0.36, y - size * 0.14);
}

const crown = (size: number) =>
  still(`crown ${Math.round(size)}`, size * 1.4, size * 1.2, (q) => {
    q.fillStyle = GOLD;
    q.strokeStyle = '#101729';
    q.lineWidth = size * 0.14;
    q.lineJoin = 'round';
    q.beginPath();
    const [r, tall] = [size * 0.5, size * 0.36];
    q.moveTo(-r, tall);
    for (const [x, y] of [
      [-1, -0.7],
      [-0.45, 0],
      [0, -1],
      [0.45, 0],
      [1, -0.7],
      [1, 1],
    ] as const)
      q.lineTo(x * r, y * tall);
    q.closePath();
    q.stroke();
    q.fill();
  });

/** Above the head, where it hides nobody's face. */
function life(shot: Shot, { e, x, y, size, progress }: Walker): void {
  const { c, scale, frozen } = shot;
  const pressing = !frozen && urgent(progress, e.speed);
  const part = e.hp / e.max;
  if (!e.boss && part >= 0.995 && !pressing) return;
  const top = Math.max(8, y - size * (flies(e) ? 1.24 : 1.08) - 7 * scale);
  const width = (e.boss ? 68 : 28) * scale;
  bar(c, x, top, width, (e.boss ? 6.5 : 4) * scale, part, e.boss ? '#ffc533' : pressing ? RED : '#ff8a4a');
  if (e.boss) lay(c, crown(13 * scale), x - width / 2 - 9 * scale, top + 3 * scale);
}

/** Draws the enemies, the farthest first. */
export function foes(shot: Shot): void {
  const walkers = walk(shot);
  shot.walkers = walkers;
  for (const walker of walkers.toReversed()) beast(shot, walker);
  if (shot.end && shot.age > END.crash) return;
  for (const walker of walkers.toReversed()) life(shot, walker);
}

// Barriers.

const screen = (width: number, height: number) =>
  still(`barrier ${Math.round(width)} ${Math.round(height)}`, width + 6, height + 6, (q) => {
    const [left, top] = [-width / 2, -height / 2];
    const box = (): void => {
      q.beginPath();
      q.roundRect(left, top, width, height, 6);
    };
    const up = q.createLinearGradient(0, top, 0, -top);
    up.addColorStop(0, `${CYAN}20`);
    up.addColorStop(1, `${CYAN}c0`);
    box();
    q.fillStyle = up;
    q.fill();
    q.save();
    q.clip();
    q.strokeStyle = '#ffffff80';
    q.lineWidth = 1.2;
    const r = height * 0.36;
    for (let row = 0; row < 3; row++)
      for (let x = left - r; x < -left + 2 * r; x += r * 1.73) {
        q.beginPath();
        for (let i = 0; i < 6; i++) {
          const angle = (Math.PI / 3) * (i + 0.5);
          q.lineTo(x + (row % 2) * r * 0.87 + Math.cos(angle) * r, top + row * r * 1.5 + Math.sin(angle) * r);
        }
        q.closePath();
        q.stroke();
      }
    q.restore();
    box();
    q.strokeStyle = '#eaffff';
    q.lineWidth = 2;
    q.stroke();
  });

export function barriers({ c, b, road, wall, h, scale, toX, t, calm }: Shot): void {
  const height = Math.min(27 * scale, 0.065 * h);
  const width = 0.91 * road;
  const bottom = wall - 0.18 * height;
  b.barriers.forEach((points, k) => {
    if (points <= 0) return;
    const [x, y] = [toX(k), bottom - height / 2];
    gleam(c, x, bottom, width * 0.6, CYAN, 0.45, 0.25);
    lay(c, screen(width, height), x, y);
    if (!calm) {
      const sweep = ((t / 2.1 + k / 3) % 1) - 0.5;
      soft(c, x + sweep * width * 0.8, y, height * 0.5, height * 0.5, '#ffffff', 0.6 * (1 - 2 * Math.abs(sweep)));
    }
    plaque(c, `${Math.ceil(points)}`, x - width / 2 + 15 * scale, y, 10 * scale, '#0f6c96');
  });
}
