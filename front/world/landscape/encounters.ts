/** Wandering creatures, convoys, villages and finds; depots. */
import { clamp } from '../../../shared/drawing/canvas.ts';
import type { Grid } from '../../../shared/drawing/sheets.ts';
import type { Encounter } from '../../snapshot.ts';
import type { Crossing, MapChoices } from '../choices.ts';
import { SECTOR_WIDTH } from '../../ground/geometry.ts';
import { remaining } from '../../ground/position.ts';
import { cutout, gleam, spot } from './atlas.ts';
import { encounterSprite } from './encounter-sprite.ts';
import { gift, giftPlace } from './gift.ts';
import { looks, takeRoom } from './labels.ts';
import { isWater } from './water.ts';
import { DETAILS_FROM, ellipse, groundRing, NAVY, near, type Stage } from './stage.ts';

/** Colour of what the player has already served. */
const DONE = '#b2c6d3';
/** Seconds that a creature takes to the edge of its sector, and from there to its new ground. */
const WALK = 25;
/** How far from its point the edge lies, in units. */
const TO_EDGE = 9.9;

/** Remembers the last move of each creature, so that it walks into its new sector whenever the next snapshot comes. */
export function noteCrossings(choices: MapChoices, encounters: Encounter[]): void {
  // On the first snapshot there is nothing to compare with, so each entry gets no arrival and
  // direction 0, and no creature walks in. Encounters that are gone from the new list drop out, as
  // the map is built afresh.
  const before = choices.crossings;
  choices.crossings = new Map(
    encounters.map(({ id, sector, nextSector, moveAt }): [string, Crossing] => {
      const old = before?.get(id);
      // While the sector stays the same the old entry is handed on whole. A fresh one would lose
      // the arrival and cut the walk short.
      if (old?.sector === sector) return [id, old];
      // Only a creature that went where it was announced walks in. Its arrival is the announced
      // moment, not that of the snapshot: if the snapshot comes 5 s late, 20 of the 25 s of
      // walking are left.
      const arrival = old?.nextSector === sector ? (old.moveAt ?? null) : null;
      return [id, { sector, nextSector, moveAt, arrival, direction: old ? Math.sign(sector - old.sector) : 0 }];
    }),
  );
}

interface Spot {
  x: number;
  y: number;
  /** −1 looks left. */
  direction: number;
}

type Walker = Pick<Encounter, 'kind' | 'mine' | 'sector' | 'nextSector' | 'moveAt'>;

/** A creature's pixels from its point, and the way it looks; `seconds` is 0 when nothing may move. */
export function patrol(e: Walker, seconds: number, z: number): Spot {
  // 0 when no next sector is known or it is the same one; such a creature stands still on its
  // point.
  const direction = Math.sign((e.nextSector ?? e.sector) - e.sector);
  if (e.mine || z < DETAILS_FROM || !direction || e.kind !== 'creature') return { x: 0, y: 0, direction };
  // The sector shifts the phase, so that creatures in different sectors do not sway in step.
  const phase = 0.8 * (seconds % 86_400) + e.sector;
  // Share of the way to the edge, from 0 to 1. `moveAt` is in ms and `seconds` is not: 10 s before
  // the move it is 1 − 10 / 25 = 0.6, which puts the creature 5.94 units out, with 0.4 of its sway
  // left.
  const exit = seconds && e.moveAt ? clamp(1 - (e.moveAt / 1000 - seconds) / WALK, 0, 1) : 0;
  // Cosine across and the sine of twice the phase down make a flat figure of eight. The cosine's
  // slope is −sin(phase), so its sign turns the creature the way it is going until it sets out for
  // the edge.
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
  // A broad dark line at half strength goes below, so that the dots can be read on any ground.
  c.globalAlpha = 0.5;
  c.lineWidth = 6;
  c.strokeStyle = NAVY;
  c.stroke();
  c.globalAlpha = 1;
  c.setLineDash([4, 9]);
  // The falling offset moves the dots from the creature towards its goal, 14 px a second.
  c.lineDashOffset = -14 * t;
  c.lineWidth = 2.6;
  c.strokeStyle = color;
  c.stroke();
  // The arrows need solid lines, and a dash pattern would otherwise stay set for whatever is drawn
  // next.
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
  // The two digits added to the colour are its opacity, so `color` has to be a hex colour of six
  // digits.
  ellipse(c, end, y, 8, 5, `${color}50`, color, 2);
}

/** Where a creature is at this moment, and which way it looks: on its ground, leaving it, or coming in over the border. */
function walk({ scene, X, Y, z, clock, calm }: Stage, e: Encounter): Spot {
  // Calm passes 0 seconds, which holds the creature at one fixed point of its round.
  const { x, y, direction } = patrol(e, calm ? 0 : clock / 1000, z);
  const here = { x: X(e.x) + x, y: Y(e.y) + y, direction };
  const crossing = scene.c.crossings?.get(e.id);
  if (e.kind !== 'creature' || e.mine || calm || z < DETAILS_FROM || !crossing?.arrival) return here;
  // 1 at the arrival, 0 when the 25 s are over: 10 s after it, 0.6 of the way in is still ahead.
  const enter = clamp(1 - (clock - crossing.arrival) / (WALK * 1000), 0, 1);
  // It starts at the edge on the side that it came from, hence the minus: from sector 12 to 13 the
  // direction is 1, and it begins 9.9 units left of its new point. Its sway grows as the rest of
  // the way shrinks.
  return {
    x: X(e.x) + x * (1 - enter) - crossing.direction * TO_EDGE * z * enter,
    y: here.y,
    direction: enter > 0.12 ? crossing.direction : direction,
  };
}

/** The way that a creature will go, and when. */
function announce(stage: Stage, e: Encounter, x: number, tint: string): void {
  // The caller must have made sure that `nextSector` and `moveAt` are set. `x` is where the
  // creature walks now, so the way grows shorter as it leaves.
  const { X, Y, z, clock, labels } = stage;
  const [end, y] = [X(e.x + SECTOR_WIDTH * (e.nextSector! - e.sector)), Y(e.y)];
  // Judged by its middle with a margin that grows with the zoom, as the way can cross the view
  // while both its ends lie outside.
  if (near(stage, (x + end) / 2, y, 12 * z + 100)) forecast(stage, x, y + z, end, tint);
  if (z < 7 || !near(stage, end, y, 60)) return;
  labels.push({
    text: `${end > x ? '→' : '←'} ${e.nextSector} · ${remaining(e.moveAt!, clock)}`,
    x: end,
    y: y - 20,
    size: 11.5,
    look: looks.event,
    priority: 2.2,
    target: e.nextSector,
  });
}

function encounter(stage: Stage, e: Encounter): void {
  const { z, clock, hits } = stage;
  const at = walk(stage, e);
  const { x, y } = at;
  const tint = encounterSprite(e)[2];
  // Once the time of the move has passed, the way is no longer shown, even if the next snapshot is
  // still to come.
  const moves = e.kind === 'creature' && !e.mine && !!e.nextSector && (e.moveAt ?? 0) > clock;
  // Before the test of the creature's own place, since its goal may be in view when it is not.
  if (moves && z >= DETAILS_FROM) announce(stage, e, x, tint);
  if (!near(stage, x, y, 95, 100)) return;
  const color = e.mine ? DONE : tint;
  if (z < DETAILS_FROM) {
    hits.push({ x, y, w: 24, h: 24, id: { event: e.id } });
    // Giants are seen from everywhere.
    if (e.kind === 'boss') {
      // `FAR_GIANT` is declared further down; that works because this runs only after the whole
      // module has been evaluated.
      stage.labels.push(takeRoom(x, y, 0.45 * FAR_GIANT, 0.45 * FAR_GIANT, 6.9));
      return figure(stage, e, at, FAR_GIANT, false);
    }
    const dot = clamp(2 + 1.3 * z, 3, 5.4);
    ellipse(stage.c, x, y, dot, dot, color, NAVY, 1.4);
    return;
  }
  // Grows with the zoom between two limits: at zoom 10 a giant gets 62 px and the others 42.
  // Ground, picture, title and touch area all derive from it.
  const r = e.kind === 'boss' ? clamp(6.2 * z, 30, 104) : clamp(4.2 * z, 18, 78);
  if (e.kind !== 'creature' && isWater(e.x, e.y)) sandbank(stage, x, y + 0.27 * r, 0.8 * r);
  floor(stage, e, at, r, color);
  figure(stage, e, at, r, moves);
  title(stage, e, at, r);
}

/** What waits in the sea has washed up on a sandbank. */
function sandbank({ c }: Stage, x: number, y: number, r: number): void {
  // The widest goes first, so that each smaller one leaves a rim of the one below.
  for (const [share, color] of [
    [1.2, '#e9fff870'],
    [1.08, '#f6fffb'],
    [1, '#f2dba6'],
  ] as const)
    ellipse(c, x, y, share * r, 0.5 * share * r, color);
}

/** Rings on the ground say from afar whether there is still something to win. */
function floor({ c, t, calm }: Stage, e: Encounter, { x, y }: Spot, r: number, color: string): void {
  if (!e.mine) gleam(c, x, y + 0.05 * r, 0.9 * r, color, 0.3);
  const pulse = e.mine ? 0 : 0.03 * Math.sin(2 * t + e.sector);
  groundRing(c, x, y + 0.27 * r, r * (0.6 + pulse), 0.24 * r, color, 2.2);
  if (e.kind !== 'boss' || e.mine) return;
  // The ring spreads from 0.56 to 1.12 of `r` about every 1.8 s and fades to nothing on the way,
  // so its restart is not seen. Calm holds it at 0.4.
  const f = calm ? 0.4 : (0.55 * t) % 1;
  c.globalAlpha = 1 - f;
  ellipse(c, x, y + 0.27 * r, r * (0.56 + 0.56 * f), r * (0.24 + 0.24 * f), null, color, 2.4);
  c.globalAlpha = 1;
}

/** Size of a giant from afar, px. */
const FAR_GIANT = 21;

/** Figures leave their cells some air: how much larger these are drawn. */
const AIR: Partial<Record<Grid, number>> = { giants: 1.4, mobs: 1.2 };

function figure({ c, t, calm, ratio }: Stage, e: Encounter, at: Spot, r: number, moves: boolean): void {
  const { x, y, direction } = at;
  const [sheet, cell] = encounterSprite(e);
  spot(c, x + 0.04 * r, y + 0.3 * r, 0.46 * r, 0.17 * r, '#1c1830', 0.8);
  const stride = moves && !calm ? Math.sin(8 * t + e.sector) : 0;
  if (stride)
    for (let i = 0; i < 3; i++) {
      // Three puffs of dust, a third of a round apart, drift back against the direction, growing
      // and fading as `k` nears 1.
      const k = (1.6 * t + i / 3) % 1;
      const size = r * (0.06 + 0.08 * k);
      const dx = -direction * r * (0.2 + 0.38 * k);
      spot(c, x + dx, y + r * (0.28 - 0.19 * k), size * 1.3, size, '#f3dfb4', 0.7 * (1 - k));
    }
  c.save();
  // The stride counts without its sign, so the body rises twice in each swing, once for each step.
  c.translate(x, y - 2 + 1.6 * Math.sin(2 * t + e.sector) - Math.abs(stride) * 0.065 * r);
  if (stride) c.rotate(0.055 * stride);
  if (e.mine) c.globalAlpha = 0.75;
  cutout(c, sheet, cell, 0, 0, r * (AIR[sheet] ?? 1.05), ratio, direction < 0);
  c.restore();
}

function title({ z, hits, labels }: Stage, e: Encounter, { x, y }: Spot, r: number): void {
  const boss = e.kind === 'boss';
  const target = { event: e.id };
  // At least 44 px each way, so that small pictures can still be hit with a finger.
  hits.push({ x, y, w: Math.max(44, r, 3 * z), h: Math.max(44, r), id: target });
  if (!e.mine) labels.push(takeRoom(x, y, 0.36 * r, 0.36 * r, boss ? 6.75 : 4.45));
  labels.push({
    text: e.mine ? `✓ ${e.name}` : boss ? `Géant · ${e.progress}/${e.goal}` : e.name,
    x,
    y: y - 0.56 * r - 11,
    elsewhere: [y + 0.5 * r + 12],
    size: boss ? 13.5 : 12,
    look: e.mine ? looks.quiet : boss ? looks.foe : e.kind === 'creature' ? looks.event : looks.find,
    priority: e.mine ? 1.5 : boss ? 6.8 : 4.5,
    target,
  });
}

export function encounters(stage: Stage): void {
  for (const e of stage.scene.s.world.encounters) encounter(stage, e);
}

/** Crates that a defended frontier opened. */
export function depots(stage: Stage): void {
  const { c, scene, X, Y, z, t, clock, hits, labels } = stage;
  const { depots: list, frontier: pack } = scene.s.world;
  for (const { id, sector, until, mine } of list) {
    const site = scene.sites[sector - 1];
    // Sectors count from 1, the list of sites from 0. A depot disappears at its end without
    // waiting for a snapshot.
    if (!site || until <= clock) continue;
    const place = giftPlace(site, sector, pack);
    const [x, y] = [X(place.x), Y(place.y)];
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
    if (!mine) gleam(c, x, y, 0.85 * r, '#ffd860', 0.5);
    // The shadow keeps its place while the gift bobs above it.
    spot(c, x, y + 0.34 * r, 0.5 * r, 0.18 * r, '#1c1830', 0.75);
    gift(stage, id, x, y + lift, r);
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
