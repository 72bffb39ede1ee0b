/** The map's signs on headquarters and sectors: shields, threats, targets, provinces, orders, finds and calls. */
import { markerStyle } from '../../alliance/room/rules.ts';
import type { Tile } from '../../ground/records.ts';
import type { BoardSite } from '../../territory/provinces/board.ts';
import { draw } from '../astrolabe.ts';
import { clamp } from '../../../../shared/drawing/canvas.ts';
import type { Context } from '../../../../shared/drawing/canvas.ts';
import { sheet, sheetFailed } from '../../../../shared/drawing/sheets.ts';
import { visible } from './canvas-state.ts';
import type { Paint } from './canvas-state.ts';
import {
  brackets,
  CYAN,
  dot,
  glow,
  GOLD,
  ICE,
  INK,
  inked,
  label,
  polygon,
  RED,
  ring,
  shield,
} from '../../../../shared/drawing/map-signs.ts';
import { noise } from '../../../../shared/arithmetic.ts';
import { netOf } from './realms.ts';
import { mapSprite } from '../../../../shared/drawing/map-sprites.ts';
import { scaleLandmark } from './cells.ts';

/**
 * Draws the signs that lie over the ground. Each exported painter takes the same Paint, looks
 * sectors up by id in `v.tiles`, skips ids without a tile, and turns the rest into canvas points
 * through `coords`. Sizes follow the scale `g.s`, mostly clamped so that signs stay readable from
 * afar and modest close up. The painters keep nothing between calls: movement comes from `t`
 * alone. They share the canvas context, so whoever lowers `globalAlpha` must set it back to 1 for
 * the next.
 */
const TURN = 2 * Math.PI;
/** Pixels a sector below which its borders are too fine to be followed. */
const SMALL = 24;

/** The canvas point of a sector's centre. */
export const coords = ({ g }: Paint, { x, y }: Pick<Tile, 'x' | 'y'>): [number, number] => [
  g.x + (x + 0.5) * g.s,
  g.y + (y + 0.5) * g.s,
];

/** What surrounds each headquarters: its astrolabe, satellites, shield, and who comes for it. */
export function baseStatus(paint: Paint): void {
  const { c, g, v, t, now } = paint;
  const r = clamp(0.57 * g.s, 10, 90);
  for (const { home, astrolabe, hq, shieldUntil } of v.players) {
    const tile = v.tiles[home];
    if (!tile) continue;
    const [x, y] = coords(paint, tile);
    // The margin of 2r is there for the medallion and the shield, which sit off centre and can
    // show while the sector itself is just outside the view.
    if (!visible(g, x, y, 2 * r)) continue;
    if (astrolabe > 0) discWonder(c, astrolabe, x - 0.86 * r, y - 0.62 * r, clamp(0.93 * r, 14, 51), t);
    if (hq >= 23) satellites(c, x, y, scaleLandmark(g.s, 'base'), t);
    if (shieldUntil > now) {
      inked(c, () => c.arc(x, y, r, 0, TURN), 5, CYAN, 2.4);
      shield(c, x + 0.76 * r, y - 0.72 * r, clamp(0.39 * r, 7, 16), CYAN);
    }
  }
  // Runs after the loop, so that warnings lie over the signs of all headquarters, neighbours
  // included.
  threats(paint);
}

/** The astrolabe as a medallion; each stage has its dot on the rim. */
function discWonder(c: Context, stage: number, x: number, y: number, size: number, t: number): void {
  // Nothing is drawn while the picture is still loading; once it is there, or has failed for good,
  // the medallion appears.
  if (!sheet('observatory') && !sheetFailed('observatory')) return;
  const rim = 0.59 * size;
  dot(c, x, y, rim, '#172034f2');
  ring(c, x, y, rim, stage === 6 ? GOLD : '#a29970', 1.2);
  draw(c, sheet('observatory'), stage, x, y + 0.48 * size, 0.9 * size);
  for (let i = 0; i < stage; i++) {
    // The dots lie evenly about the bottom of the rim when all six are there: from 0.5 to 2.6
    // radians, with y pointing down. Fewer stages fill it from the right.
    const angle = 0.5 + 0.42 * i;
    dot(c, x + Math.cos(angle) * rim, y + Math.sin(angle) * rim, Math.max(0.95, 0.048 * size), GOLD);
  }
  if (stage === 6) dot(c, x + Math.cos(t) * rim, y + Math.sin(t) * rim, Math.max(1.5, 0.06 * size), '#ffffc4');
}

function satellites(c: Context, x: number, y: number, size: number, t: number): void {
  // Two satellites half a turn apart on one flat ellipse, so they are always opposite each other.
  for (const phase of [t, t + Math.PI]) {
    const u = x + Math.cos(phase) * 0.46 * size;
    const f = y - 0.2 * size + Math.sin(phase) * 0.17 * size;
    glow(c, u, f, 0.14 * size, '#93fffff0');
    dot(c, u, f, Math.max(1.3, 0.022 * size), ICE);
  }
}

/**
 * The numbers are ranks: `threats` compares them, so a later phase needs a higher one.
 */
const PHASES = { forming: 1, march: 2, siege: 3 };
const SPARKS = 19;

/** The most advanced rally against each headquarters. */
function threats(paint: Paint): void {
  const { c, g, v, t } = paint;
  if (!v.rallies.length) return;
  const worst = new Map<number, number>();
  // Several rallies on one sector leave a single sign. With one forming (1) and one in siege (3),
  // the larger, 3, is kept, whatever their order.
  for (const { tile, phase } of v.rallies) worst.set(tile, Math.max(worst.get(tile) ?? 0, PHASES[phase]));
  const r = clamp(0.76 * g.s, 18, 115);
  for (const [id, phase] of worst) {
    const tile = v.tiles[id];
    if (!tile) continue;
    const [x, y] = coords(paint, tile);
    if (!visible(g, x, y, 2 * r)) continue;
    const color = phase === PHASES.forming ? GOLD : RED;
    // Runs from 0 to 1 about every 1.28 units of `t`. The ring grows and fades with it: at 0.5 it
    // has 1.225r and half its strength.
    const wave = (0.78 * t) % 1;
    // The suffix is an alpha of about a fifth, which works only while both colours are six-digit
    // hex.
    glow(c, x, y, 1.7 * r, `${color}32`);
    c.globalAlpha = 1 - wave;
    ring(c, x, y, r * (1 + 0.45 * wave), color, 4);
    c.globalAlpha = 1;
    brackets(c, x, y, r, color);
    if (phase === PHASES.siege) sparks(c, x, y, r, t);
  }
}

function sparks(c: Context, x: number, y: number, r: number, t: number): void {
  for (let i = 0; i < SPARKS; i++) {
    // `noise` spreads the sparks' ages and directions. It has to give the same value for the same
    // `i` in every frame, or they would jump about instead of flying.
    const age = (0.85 * t + noise(i + 20)) % 1;
    const angle = TURN * noise(i + 48);
    const [dx, dy] = [Math.cos(angle), Math.sin(angle)];
    // Over its life a spark moves from 0.75r to 1.45r outwards, while `rise` lifts it by up to
    // 0.35r and its line gets thinner.
    const from = r * (0.75 + 0.7 * age);
    const rise = 0.35 * age * r;
    c.beginPath();
    c.moveTo(x + dx * from, y + dy * from - rise);
    c.lineTo(x + dx * (from + 0.13 * r), y + dy * (from + 0.13 * r) - rise);
    c.strokeStyle = i % 2 ? GOLD : ICE;
    c.lineWidth = Math.max(0.1, 3 * (1 - age));
    c.stroke();
  }
}

export function provinceSites(paint: Paint): void {
  const { g, v } = paint;
  for (const province of v.provinces?.sites ?? []) {
    const tile = v.tiles[province.tile];
    if (!tile) continue;
    const [x, y] = coords(paint, tile);
    if (visible(g, x, y, g.s)) provinceSite(paint, province, tile, x, y);
  }
}

function provinceSite({ c, g, palette, state }: Paint, province: BoardSite, tile: Tile, x: number, y: number): void {
  const { kind, level, left, linked, reserve } = province;
  const { s } = g;
  const active = linked && !reserve;
  // Grey for a site that is unlinked or in reserve, gold while something is left, then its owner's
  // colour, or ICE if the palette has none.
  const color = !active ? '#9a9a9a' : left > 0 ? GOLD : (palette.get(tile.owner!) ?? ICE);
  // Small scales, and a sheet that is not ready, get a plain dot in the same colour. This returns
  // before the alpha is touched.
  if (s < 19 || !sheet('provinces')) {
    dot(c, x + 0.24 * s, y + 0.24 * s, 3, INK);
    dot(c, x + 0.24 * s, y + 0.24 * s, 2, color);
    return;
  }
  const r = Math.min(0.39 * s, 58);
  // It stands on the sign that this sector may be attacked.
  if (state.marked.targets.has(tile.id)) inked(c, () => c.arc(x, y, r + 3, 0, TURN), 7, GOLD, 3.5);
  c.globalAlpha = !active ? 0.55 : level > 0 ? 1 : 0.68;
  // Three discs, each smaller than the last, leave a coloured ring two pixels wide between dark
  // ones.
  dot(c, x, y, r, INK);
  dot(c, x, y, r - 1, color);
  dot(c, x, y, r - 3, INK);
  // Frames advance by four a level: kind 2 at level 3 is 2 + 4 × 2 = 10. Level 0 borrows the
  // picture of level 1 and differs by its paleness. A fifth kind would run into the next level's
  // frames.
  mapSprite(c, 'provinces', kind + 4 * Math.max(0, level - 1), x, y, 1.85 * r);
  // The first that holds wins: a site in reserve shows that sign even when it is unlinked too.
  const glyph = reserve ? 'Ⅱ' : !linked ? '×' : left > 0 ? '⚒' : '';
  if (glyph) label(c, glyph, x + 0.65 * r, y + 0.46 * r, Math.max(13, 0.6 * r), color);
  c.globalAlpha = 1;
}

const CHEVRONS = { won: '#7bffcc', moving: '#ffdc76' } as Record<string, string | undefined>;

/** Both sectors of each joint order, in their lower left corners: the province and the dig have the others. */
export function jointChevrons(paint: Paint): void {
  const { c, g, v } = paint;
  const d = clamp(0.16 * g.s, 3.2, 11);
  for (const { legs, held } of v.tarrowen?.joint ?? []) {
    if (legs.length !== 2 || held !== undefined) continue;
    for (const leg of legs) {
      const tile = v.tiles[leg.tile];
      if (!tile) continue;
      const [u, f] = coords(paint, tile);
      if (!visible(g, u, f, g.s)) continue;
      const [x, y] = [u - 0.28 * g.s, f + 0.32 * g.s];
      c.beginPath();
      // Both chevrons go into one path, which is stroked twice: wide and dark, then narrow in the
      // state's colour. A `beginPath` between the strokes would lose the second.
      for (const k of [-0.9, -0.1]) {
        c.moveTo(x + k * d, y + 0.58 * d);
        c.lineTo(x + (k + 0.6) * d, y);
        c.lineTo(x + k * d, y - 0.58 * d);
      }
      c.strokeStyle = '#151522';
      c.lineWidth = Math.max(3.6, 0.68 * d);
      c.stroke();
      c.strokeStyle = CHEVRONS[leg.state] ?? '#ff997e';
      c.lineWidth = Math.max(1.6, 0.34 * d);
      c.stroke();
    }
  }
}

/** The one chosen sector: corners in the colour of what can be done, on its own borders. */
export function selectedSector(paint: Paint): void {
  const { c, g, v, selected } = paint;
  const tile = v.tiles[selected];
  if (!tile) return;
  const { s } = g;
  const [x, y] = coords(paint, tile);
  if (!visible(g, x, y)) return;
  glow(c, x, y, Math.max(0.75 * s, 14), '#fff3b05b');
  if (s < SMALL) {
    brackets(c, x, y, Math.max(0.5 * s, 8), GOLD);
    return;
  }
  // The corners are measured in sectors, not pixels, hence the scaling by `s`. Line widths are
  // scaled along and so divided by `s` first: at 60 pixels a sector, 4.5 / 60 comes out as 4.5
  // pixels.
  const corners = netOf(v).corners(selected);
  const width = clamp(0.075 * s, 3.5, 9);
  c.save();
  c.translate(g.x, g.y);
  c.scale(s, s);
  c.lineWidth = (width + 4) / s;
  c.strokeStyle = INK;
  c.stroke(corners);
  c.lineWidth = width / s;
  c.strokeStyle = '#ffc233';
  c.stroke(corners);
  c.restore();
}

/** The radar's kind of the lost observatory. */
const OBSERVATORY = 5;

export function radarSignals(paint: Paint): void {
  const { c, g, v, me, t } = paint;
  const { s } = g;
  if (!me || s <= 16) return;
  const r = clamp(0.14 * s, 6, 13);
  for (const offer of me.radarBoard?.offers ?? []) {
    const tile = v.tiles[offer.tile];
    if (!tile) continue;
    const [u, f] = coords(paint, tile);
    if (!visible(g, u, f, 25)) continue;
    const [x, y] = [u + 0.25 * s, f - 0.27 * s];
    const color = offer.kind === OBSERVATORY ? '#ffda58' : '#67ffce';
    dot(c, x, y, r, '#062737');
    ring(c, x, y, r, color, 1.8);
    // The sweep sets no colour or width of its own and takes what the context holds after `ring`.
    c.beginPath();
    c.moveTo(x, y);
    c.lineTo(x + Math.cos(2 * t) * r, y + Math.sin(2 * t) * r);
    c.stroke();
    dot(c, x - 0.32 * r, y - 0.22 * r, 2.1, color);
  }
}

export function digSite(paint: Paint): void {
  const { c, g, v } = paint;
  // Without a dig the index is -1, which finds no tile, and nothing is drawn.
  const tile = v.tiles[v.digTile ?? -1];
  if (!tile) return;
  const r = clamp(0.22 * g.s, 8, 19);
  const [u, f] = coords(paint, tile);
  const [x, y] = [u - 0.24 * g.s, f - 0.2 * g.s];
  dot(c, x, y, r, '#522c14');
  ring(c, x, y, r, '#ffcb6b', 2);
  c.beginPath();
  c.moveTo(x - 0.45 * r, y + 0.46 * r);
  c.lineTo(x + 0.3 * r, y - 0.3 * r);
  c.moveTo(x - 0.35 * r, y - 0.57 * r);
  c.quadraticCurveTo(x + 0.43 * r, y - 0.5 * r, x + 0.56 * r, y + 0.34 * r);
  c.strokeStyle = '#ffdd84';
  c.lineWidth = 0.18 * r;
  c.stroke();
}

/** Calls of the alliance's room: the newest on each sector. */
export function roomCalls(paint: Paint): void {
  const { c, g, v, me } = paint;
  const markers = me?.room?.markers;
  if (!markers?.length) return;
  const { s } = g;
  const r = clamp(0.16 * s, 3, 11);
  const called = new Set<number>();
  for (const { tile: id, kind, until, ready } of markers) {
    const tile = v.tiles[id];
    // The first live call in the list takes the sector, so the list must come newest first.
    // Expired ones do not claim it: at time 60, a call until 50 is passed over and a later entry
    // until 80 shows.
    if (!tile || until <= v.time || called.has(id)) continue;
    called.add(id);
    const [u, f] = coords(paint, tile);
    if (!visible(g, u, f, s)) continue;
    const [x, y] = [u - 0.29 * s, f - 0.28 * s];
    const [shape, color] = markerStyle(kind);
    // Unknown shapes become diamonds. `polygon` leaves its path current for the stroke and the
    // fill; filling last hides the inner half of the outline.
    polygon(c, x, y, r, SHAPES[shape] ?? DIAMOND);
    c.strokeStyle = INK;
    c.lineWidth = Math.max(2, 0.55 * r);
    c.stroke();
    c.fillStyle = color;
    c.fill();
    if (!ready.length || s < 30) continue;
    dot(c, x + r, y + r, 0.72 * r, INK);
    dot(c, x + r, y + r, 0.45 * r, '#6effae');
  }
}

/**
 * Flat pairs of x and y in units of the radius, y pointing down.
 */
const DIAMOND = [0, -1, 1, 0, 0, 1, -1, 0];
const SHAPES: Record<string, number[] | undefined> = {
  '■': [-0.8, -0.8, 0.8, -0.8, 0.8, 0.8, -0.8, 0.8],
  '▲': [0, -1, 1, 0.8, -1, 0.8],
};
