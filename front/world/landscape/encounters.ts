/** Wandering creatures, convoys, villages and finds; depots; the pack at the frontier. */
import { clamp } from '../../../shared/drawing/canvas.ts';
import type { Encounter } from '../../snapshot.ts';
import type { Crossing, MapCamera } from '../map/rules.ts';
import { SECTOR_WIDTH } from '../../ground/geometry.ts';
import { encounterSprite, remaining } from '../../ground/position.ts';
import { glow, spot, stamp } from './atlas.ts';
import { corners } from './borders.ts';
import { looks, takeRoom } from './labels.ts';
import { DETAILS_FROM, ellipse, groundRing, NAVY, near, type Stage } from './stage.ts';
import { noise } from './places.ts';
import { mint } from './tables.ts';

/** Colour of what the player has already served. */
const DONE = '#b2c6d3';
const ICE = '#98ecff';
const PEACH = '#ffb27a';
/** Seconds that a creature takes to the edge of its sector, and from there to its new ground. */
const WALK = 25;
/** How far from its point the edge lies, in units. */
const TO_EDGE = 9.9;

/** Remembers the last move of each creature, so that it walks into its new sector whenever the next snapshot comes. */
export function noteCrossings(camera: MapCamera, encounters: Encounter[]): void {
  const before = camera.crossings;
  camera.crossings = new Map(
    encounters.map(({ id, sector, nextSector, moveAt }): [string, Crossing] => {
      const old = before?.get(id);
      if (old?.sector === sector) return [id, old];
      const arrival = old?.nextSector === sector ? (old.moveAt ?? null) : null;
      return [id, { sector, nextSector, moveAt, arrival, direction: old ? Math.sign(sector - old.sector) : 0 }];
    }),
  );
}

type Walker = Pick<Encounter, 'kind' | 'mine' | 'sector' | 'nextSector' | 'moveAt'>;

/** A creature's pixels from its point, and the way it looks; `seconds` is 0 when nothing may move. */
export function patrol(e: Walker, seconds: number, z: number): { x: number; y: number; direction: number } {
  const direction = Math.sign((e.nextSector ?? e.sector) - e.sector);
  if (e.mine || z < DETAILS_FROM || !direction || e.kind !== 'creature') return { x: 0, y: 0, direction };
  const phase = 0.8 * (seconds % 86_400) + e.sector;
  const exit = seconds && e.moveAt ? clamp(1 - (e.moveAt / 1000 - seconds) / WALK, 0, 1) : 0;
  return {
    x: z * (1.45 * Math.cos(phase) * (1 - exit) + TO_EDGE * direction * exit),
    y: 0.48 * z * Math.sin(2 * phase),
    direction: exit > 0.12 ? direction : -Math.sign(Math.sin(phase)),
  };
}

/** Where a creature will go: a dotted way with arrows. */
function forecast({ c, t }: Stage, x: number, y: number, end: number, color: string): void {
  if (end === x) return;
  const d = Math.sign(end - x);
  c.lineCap = c.lineJoin = 'round';
  c.beginPath();
  c.moveTo(x, y);
  c.lineTo(end, y);
  c.globalAlpha = 0.5;
  c.lineWidth = 6;
  c.strokeStyle = NAVY;
  c.stroke();
  c.globalAlpha = 1;
  c.setLineDash([4, 9]);
  c.lineDashOffset = -14 * t;
  c.lineWidth = 2.6;
  c.strokeStyle = color;
  c.stroke();
  c.setLineDash([]);
  for (const [width, ink] of [
    [5, NAVY],
    [2.5, color],
  ] as const) {
    c.beginPath();
    for (const share of [0.25, 0.5, 0.75]) {
      const u = x + (end - x) * share;
      c.moveTo(u - 4 * d, y - 5);
      c.lineTo(u + 3 * d, y);
      c.lineTo(u - 4 * d, y + 5);
    }
    c.lineWidth = width;
    c.strokeStyle = ink;
    c.stroke();
  }
  ellipse(c, end, y, 8, 5, `${color}50`, color, 2);
}

function encounter(stage: Stage, e: Encounter): void {
  const { c, scene, X, Y, z, t, clock, calm, ratio, hits, labels } = stage;
  const o = patrol(e, calm ? 0 : clock / 1000, z);
  const creature = e.kind === 'creature';
  const crossing = scene.c.crossings?.get(e.id);
  if (creature && !e.mine && !calm && z >= DETAILS_FROM && crossing?.arrival) {
    const enter = clamp(1 - (clock - crossing.arrival) / (WALK * 1000), 0, 1);
    o.x = o.x * (1 - enter) - crossing.direction * TO_EDGE * z * enter;
    if (enter > 0.12) o.direction = crossing.direction;
  }
  const [x, y] = [X(e.x) + o.x, Y(e.y) + o.y];
  const [sheet, cell, tint] = encounterSprite(e);
  const moves = creature && !e.mine && !!e.nextSector && (e.moveAt ?? 0) > clock;
  if (moves && z >= DETAILS_FROM) {
    const end = X(e.x + SECTOR_WIDTH * (e.nextSector! - e.sector));
    if (near(stage, (x + end) / 2, Y(e.y), 12 * z + 100)) forecast(stage, x, Y(e.y) + z, end, tint);
    if (z >= 7 && near(stage, end, Y(e.y), 60))
      labels.push({
        text: `${end > x ? '→' : '←'} ${e.nextSector} · ${remaining(e.moveAt!, clock)}`,
        x: end,
        y: Y(e.y) - 20,
        size: 11.5,
        look: looks.event,
        priority: 2.2,
        target: e.nextSector,
      });
  }
  if (!near(stage, x, y, 95, 100)) return;

  const color = e.mine ? DONE : tint;
  const target = { event: e.id };
  if (z < DETAILS_FROM) {
    const dot = clamp(2 + 1.3 * z, 3, 5.4);
    ellipse(c, x, y, dot, dot, color, NAVY, 1.4);
    hits.push({ x, y, w: 24, h: 24, id: target });
    return;
  }
  const boss = e.kind === 'boss';
  const r = boss ? clamp(6.2 * z, 30, 104) : clamp(4.2 * z, 18, 78);
  const pulse = Math.sin(2 * t + e.sector);
  if (!e.mine) glow(c, x, y + 0.05 * r, 0.9 * r, tint, 0.3);
  const rx = r * (0.6 + (e.mine ? 0 : 0.03 * pulse));
  groundRing(c, x, y + 0.27 * r, rx, 0.24 * r, color, 2.2);
  if (boss && !e.mine) {
    const f = calm ? 0.4 : (0.55 * t) % 1;
    c.globalAlpha = 1 - f;
    ellipse(c, x, y + 0.27 * r, r * (0.56 + 0.56 * f), r * (0.24 + 0.24 * f), null, color, 2.4);
    c.globalAlpha = 1;
  }
  spot(c, x + 0.04 * r, y + 0.3 * r, 0.46 * r, 0.17 * r, '#1c1830', 0.8);
  const stride = moves && !calm ? Math.sin(8 * t + e.sector) : 0;
  if (stride)
    for (let i = 0; i < 3; i++) {
      const k = (1.6 * t + i / 3) % 1;
      const size = r * (0.06 + 0.08 * k);
      const dx = -o.direction * r * (0.2 + 0.38 * k);
      spot(c, x + dx, y + r * (0.28 - 0.19 * k), size * 1.3, size, '#f3dfb4', 0.7 * (1 - k));
    }
  c.save();
  c.translate(x, y - 2 + 1.6 * pulse - Math.abs(stride) * 0.065 * r);
  if (stride) c.rotate(0.055 * stride);
  if (e.mine) c.globalAlpha = 0.75;
  stamp(c, sheet, cell, 0, 0, r * (sheet === 'mobs' || sheet === 'titans' ? 1.2 : 1.05), ratio, o.direction < 0);
  c.restore();

  hits.push({ x, y, w: Math.max(44, r, 3 * z), h: Math.max(44, r), id: target });
  if (!e.mine) labels.push(takeRoom(x, y, 0.36 * r, 0.36 * r, boss ? 6.75 : 4.45));
  labels.push({
    text: e.mine ? `✓ ${e.name}` : boss ? `Géant · ${e.progress}/${e.goal}` : e.name,
    x,
    y: y - 0.56 * r - 11,
    otherY: y + 0.5 * r + 12,
    size: boss ? 13.5 : 12,
    look: e.mine ? looks.quiet : boss ? looks.foe : creature ? looks.event : looks.find,
    priority: e.mine ? 1.5 : boss ? 6.8 : 4.5,
    target,
  });
}

export function encounters(stage: Stage): void {
  for (const e of stage.scene.s.world!.encounters) encounter(stage, e);
}

/** Crates that a defended frontier opened. */
export function depots(stage: Stage): void {
  const { c, scene, X, Y, z, t, clock, ratio, hits, labels } = stage;
  const { depots: list, frontier: pack } = scene.s.world!;
  for (const { sector, until, mine } of list) {
    const place = scene.sites[sector - 1];
    if (!place || until <= clock) continue;
    // It keeps clear of the pack and its sign.
    const side = pack?.sector === sector && pack.x > place.x ? -1 : 1;
    const [x, y] = [X(place.x + 5.4 * side), Y(place.y + 4)];
    if (!near(stage, x, y, 70 + 5 * z, 70)) continue;
    const color = mine ? '#bee6d6' : '#ffcf55';
    const target = { depot: sector };
    if (z < DETAILS_FROM) {
      ellipse(c, x, y, 5, 5, color, NAVY, 1.6);
      hits.push({ x, y, w: 22, h: 22, id: target });
      continue;
    }
    const r = clamp(3.6 * z, 24, 52);
    const lift = mine ? 0 : 2 * Math.sin(2 * t);
    if (!mine) glow(c, x, y, 0.85 * r, '#ffd860', 0.5);
    spot(c, x, y + 0.34 * r, 0.5 * r, 0.18 * r, '#1c1830', 0.75);
    stamp(c, 'ui-icons', 5, x, y + lift, r, ratio);
    hits.push({ x, y, w: Math.max(44, r), h: Math.max(44, r), id: target });
    labels.push({
      text: mine ? '✓ Dépôt' : 'Provisions',
      x,
      y: y + 0.55 * r + 10,
      size: 11.5,
      look: mine ? looks.quiet : looks.gold,
      priority: mine ? 1.4 : 4.2,
      target,
    });
  }
}

/** The pack that crosses a border, and once it is beaten the way that it fled. */
export function frontier(stage: Stage): void {
  const { c, scene, X, Y, z, t, clock, calm, ratio, hits, labels } = stage;
  const pack = scene.s.world!.frontier;
  const held = pack && scene.sites[pack.sector - 1];
  const source = pack && scene.sites[pack.source - 1];
  if (!pack || !held || !source || pack.end <= clock) return;
  const [x, y] = [X(pack.x), Y(pack.y)];
  if (!near(stage, x, y, 25 * z + 100)) return;
  const color = pack.done ? mint : ICE;
  const target = { event: pack.id };
  if (z < DETAILS_FROM) {
    ellipse(c, x, y, 10, 10, pack.done ? '#127a68' : '#c23322', color, 2.4);
    c.font = '800 14px Bricolage, sans-serif';
    c.textAlign = 'center';
    c.textBaseline = 'middle';
    c.fillStyle = '#fff';
    c.fillText(pack.done ? '✓' : '!', x, y + 1);
    hits.push({ x, y, w: 32, h: 32, id: target });
    return;
  }
  const r = clamp(6.4 * z, 42, 92);
  const tint = pack.done ? mint : PEACH;
  c.save();
  c.translate(X(0), Y(0));
  c.scale(z, z);
  c.lineCap = c.lineJoin = 'round';
  const marks = corners(pack.sector);
  for (const [width, ink] of [
    [4.6, `${NAVY}b0`],
    [2.4, tint],
  ] as const) {
    c.lineWidth = width / z;
    c.strokeStyle = ink;
    c.stroke(marks);
  }
  c.restore();

  const [a, b] = pack.done ? [held, source] : [source, held];
  const long = Math.hypot(b.x - a.x, b.y - a.y) * z;
  c.save();
  c.translate(X(a.x), Y(a.y));
  c.rotate(Math.atan2(b.y - a.y, b.x - a.x));
  for (const [width, ink] of [
    [11, `${NAVY}70`],
    [6, `${color}80`],
  ] as const) {
    c.beginPath();
    c.moveTo(0.14 * long, 0);
    c.lineTo(0.84 * long, 0);
    c.lineWidth = width;
    c.strokeStyle = ink;
    c.stroke();
  }
  const count = Math.max(3, Math.round(long / 29));
  c.beginPath();
  for (let i = 0; i < count; i++) {
    const p = long * (0.14 + (0.7 * (i + ((0.72 * t) % 1))) / count);
    c.moveTo(p - 3, -4);
    c.lineTo(p + 1, 0);
    c.lineTo(p - 3, 4);
  }
  c.lineWidth = 2.5;
  c.strokeStyle = '#f2fdff';
  c.stroke();
  c.restore();

  if (!pack.done && z >= 6) {
    const [dx, dy] = [x - X(source.x), y - Y(source.y)];
    const upright = Math.abs(dy) > Math.abs(dx);
    for (let i = 0; i < 3; i++) {
      const u = ((calm ? 0 : 0.19 * t) + i / 3 + 0.19) % 1;
      const p = 0.12 + 0.58 * u;
      const side = (i === 1 ? -0.85 : 0.85) * z;
      const [px, py] = [
        x - dx * (1 - p) + (upright ? side : 0),
        y - dy * (1 - p) + (upright ? 0 : side) + (calm ? 0 : 1.5 * Math.sin(7 * t + i)),
      ];
      const size = clamp(3 * z, 20, 40);
      c.globalAlpha = Math.min(1, 7 * u, 8 * (1 - u));
      spot(c, px, py + 0.3 * size, 0.4 * size, 0.14 * size, '#1c1830', 0.7);
      stamp(c, 'mobs', 4, px, py, size, ratio, dx < 0);
      c.globalAlpha = 1;
    }
  }
  glow(c, x, y, 0.96 * r, color, 0.55);
  groundRing(c, x, y + 0.33 * r, 0.52 * r, 0.18 * r, color, 2.2);
  for (let i = 0; i < 14; i++) {
    const angle = 2.4 * i + 0.35 * t;
    const far = r * (0.41 + 0.14 * noise(i));
    ellipse(c, x + Math.cos(angle) * far, y + 0.42 * r * Math.sin(angle), 1.3, 2.5, '#f2fdff');
  }
  const lift = 2 * Math.sin(2 * t);
  if (pack.done) stamp(c, 'ui-icons', 3, x, y + lift, r * 0.85, ratio);
  else stamp(c, 'titans', 1, x, y + lift, r * 1.1, ratio, X(source.x) > x + 1);
  hits.push({ x, y, w: r, h: r, id: target });
  labels.push(takeRoom(x, y, 0.34 * r, 0.34 * r, 7.95));
  const side = pack.y > held.y ? 1 : -1;
  labels.push({
    text: pack.done ? 'Frontière défendue' : `Défendre · ${pack.progress}/${pack.goal}`,
    x,
    y: y + side * (0.54 * r + 14),
    otherY: y - side * (0.54 * r + 14),
    size: 13.5,
    look: pack.done ? looks.ally : looks.ice,
    priority: 8,
    target,
  });
}
