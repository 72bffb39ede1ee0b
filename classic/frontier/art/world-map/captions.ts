/**
 * The map's captions, and the signs that must keep clear of them. Each one claims its room; later ones move or go. A
 * caption also stands for its sector when tapped.
 */
import { WAVES } from '../../events/breach/tables.ts';
import { tileOf } from '../../ground/lookups.ts';
import { regionOf } from '../../ground/geography.ts';
import { convoyPoint } from '../../territory/convoy/path.ts';
import { REGIONS } from '../../territory/season/tables.ts';
import { clamp } from '../../../../shared/drawing/canvas.ts';
import { sheet } from '../../../../shared/drawing/sheets.ts';
import { visible } from './canvas-state.ts';
import type { Caption, Paint } from './canvas-state.ts';
import {
  brackets,
  claim,
  CYAN,
  dot,
  glow,
  GOLD,
  ICE,
  INK,
  label,
  labelHeight,
  labelWidth,
  overlaps,
  RED,
  ring,
} from '../../../../shared/drawing/map-signs.ts';
import { vehicle } from '../../../../shared/drawing/map-sprites.ts';
import { scaleLandmark } from './cells.ts';
import { coords } from './status.ts';

/** The size of the captions' text at this scale. */
export const captionSize = ({ g, wall }: Paint): number => clamp(0.24 * g.s, wall ? 13 : 10, wall ? 22 : 17);

/** A caption centred on x, kept within the canvas. */
function caption(paint: Paint, text: string, tile: number, color: string, x: number, y: number): Caption {
  // The callers that need the box's height to place it pass 0 for y and set `box.y` afterwards.
  const fs = captionSize(paint);
  const w = labelWidth(paint.c, text, fs);
  // On a canvas 400 pixels wide, a caption 80 wide centred on 390 would start at 350 and is pulled
  // back to 320.
  return { x: clamp(x - w / 2, 0, paint.g.w - w), y, w, h: labelHeight(fs), tile, text, color };
}

/**
 * Does not look for a clash itself: the titan and the convoy add theirs regardless, while
 * headquarters and cities ask `blocked` first.
 */
function add({ state }: Paint, box: Caption): void {
  state.bases.push(box);
  claim(state.occupied, box.x, box.y, box.w, box.h);
}

const blocked = ({ state }: Paint, { x, y, w, h }: Caption): boolean => overlaps(state.occupied, x, y, w, h);

/** Portals that the Varrow pour out of. Their waves are written by `waves`, above the pointers of the badges. */
export function breaches(paint: Paint): void {
  const { c, t, state } = paint;
  const fs = captionSize(paint);
  for (const { x, y, r } of portals(paint)) {
    ring(c, x, y, r + 3 * Math.sin(4 * t), '#ca83ff', 3);
    // Keeps a strip free around the very point where `waves` writes later, so both must use the
    // same height, y - r - 12. Captions placed in between already avoid a text that is not drawn
    // yet.
    claim(state.occupied, x - 48, y - r - 12 - 0.83 * fs, 96, 1.66 * fs);
  }
}

export function waves(paint: Paint): void {
  const fs = captionSize(paint);
  for (const { x, y, r, wave } of portals(paint)) label(paint.c, `◆ ${wave}/${WAVES}`, x, y - r - 12, fs, '#f2d4ff');
}

function portals(paint: Paint): { x: number; y: number; r: number; wave: number }[] {
  const { g, v } = paint;
  const r = clamp(0.58 * g.s, 16, 82);
  // Ring and number both come from this list, so they agree on place and radius; a breach whose
  // sector is not in the snapshot gets neither.
  return v.breaches
    .filter(({ tile }) => v.tiles[tile])
    .map(({ tile, wave }) => {
      const [x, y] = coords(paint, tileOf(v, tile));
      return { x, y, r, wave };
    });
}

export function titan(paint: Paint): void {
  const { c, g, v, t, wall, lang, state } = paint;
  const tile = v.titan?.active && v.tiles[v.titan.tile];
  if (!tile) return;
  const { index, max, hp: life } = v.titan;
  const { s } = g;
  const [x, y] = coords(paint, tile);
  const r = clamp(1.85 * s, wall ? 46 : 31, 180);
  if (!visible(g, x, y, 1.6 * r)) return;

  glow(c, x, y, r, '#ff7dd5a5');
  // Grows from 0.4 to 0.58 of the radius within a second, then starts again.
  ring(c, x, y, r * (0.4 + 0.18 * (t % 1)), '#ff7dd5', 2);
  const species = sheet('titans');
  if (species) {
    // The sheet holds three species side by side, and `index` picks the column.
    const w = species.width / 3;
    const top = y - 0.75 * r + 0.035 * r * Math.sin(2 * t);
    c.drawImage(species, index * w, 0, w, species.height, x - 0.5 * r, top, r, r);
  }
  // The inner maximum keeps a `max` of 0 from dividing by zero. The caption rounds up, so a share
  // of 0.004 still reads 1%.
  const hp = clamp(life / Math.max(1, max), 0, 1);
  c.fillStyle = INK;
  c.fillRect(x - 0.435 * r - 2, y + 0.23 * r - 2, 0.87 * r + 4, 9);
  c.fillStyle = '#ff7dd5';
  c.fillRect(x - 0.435 * r, y + 0.23 * r, 0.87 * r * hp, 5);

  const named = wall || s > 26;
  const text = `${named ? `${v.titan[lang]} · ` : ''}${Math.ceil(100 * hp)}%`;
  const box = caption(paint, text, tile.id, '#ffd9f3', x, 0);
  // A city below keeps its own caption's place.
  const crowded = v.tarrowen?.sites.some((id) => {
    const site = tileOf(v, id);
    // Only sites less than 2.4 sectors farther down count, and only near the caption's width: at
    // 40 pixels a sector, a caption 120 wide minds those within 100 pixels to either side.
    return site.y > tile.y && site.y - tile.y < 2.4 && Math.abs(site.x - tile.x) * s < box.w / 2 + s;
  });
  const above = y - 0.76 * r - box.h;
  // Goes above the figure only if it fits under the canvas's top edge; otherwise it hangs below
  // the life bar.
  box.y = clamp(crowded && above > 0 ? above : y + 0.23 * r + 9, 0, g.h - box.h);
  add(paint, box);
  // The figure claims its own body as well, so that captions added later do not cover it.
  claim(state.occupied, x - 0.42 * r, y - 0.72 * r, 0.84 * r, r);
}

const STEPS = 28;

/** The season's supply convoy and its road. */
export function caravan(paint: Paint): void {
  const { c, g, v, now, wall, lang, state } = paint;
  const convoy = v.tarrowen?.convoy;
  if (!convoy || !v.tiles[convoy.from] || !v.tiles[convoy.tile]) return;
  const { depart, end, tile, owner, standings } = convoy;
  c.beginPath();
  // Equal steps of time, not of distance. The first `lineTo` on an empty path merely sets its
  // start.
  for (let i = 0; i <= STEPS; i++) {
    const point = convoyPoint(v, convoy, depart + ((end - depart) * i) / STEPS);
    c.lineTo(g.x + point.x * g.s, g.y + point.y * g.s);
  }
  c.strokeStyle = INK;
  c.lineWidth = 5;
  c.stroke();
  c.setLineDash([9, 4]);
  // Runs on play time, so the dashes move towards the destination only while that clock advances.
  c.lineDashOffset = -14 * now;
  c.strokeStyle = GOLD;
  c.lineWidth = 2.8;
  c.stroke();
  // The context is shared: without this reset the ring around the vehicle would be dashed too.
  c.setLineDash([]);

  const point = convoyPoint(v, convoy, now);
  const x = g.x + point.x * g.s;
  const y = g.y + point.y * g.s;
  const r = clamp(0.71 * g.s, wall ? 21 : 14, 48);
  // Out of view, the road stays drawn, but the vehicle claims no room and sets no caption or
  // marker.
  if (!visible(g, x, y, 2 * r)) return;
  glow(c, x, y, 2.1 * r, '#ffc643ad');
  dot(c, x, y, r, INK);
  ring(c, x, y, r, GOLD, 2.5);
  const west = tileOf(v, convoy.from).x > tileOf(v, tile).x;
  vehicle(c, 0, x, y + 0.6 * Math.sin(9 * now), 1.92 * r, west);

  const escort = standings.find(({ id }) => id === owner)?.points ?? 0;
  // Takes the first entry that is not the owner's; further rivals do not count in the bar.
  const rival = standings.find(({ id }) => id !== owner)?.points ?? 0;
  c.fillStyle = RED;
  c.fillRect(x - r, y + 0.94 * r, 2 * r, 5);
  c.fillStyle = CYAN;
  // Cyan covers the escort's share of the red bar: 30 points against 10 fill three quarters. With
  // no points at all it stays red.
  c.fillRect(x - r, y + 0.94 * r, (2 * r * escort) / Math.max(1, escort + rival), 5);
  claim(state.occupied, x - r - 2, y - r - 2, 2 * r + 4, 2 * r + 8);

  const left = Math.max(0, Math.ceil(end - now));
  // 125 seconds left read 2:05.
  const clock = `${Math.floor(left / 60)}:${String(left % 60).padStart(2, '0')}`;
  const box = caption(paint, `${lang === 'en' ? 'Convoy' : 'Convoi'} ${clock}`, tile, GOLD, x, 0);
  box.y = clamp(y - r - box.h - 4, 0, g.h - box.h);
  add(paint, box);
  state.transit = { x, y, r, tile };
}

export function headquartersCaptions(paint: Paint): void {
  const { g, v, me, wall, lang } = paint;
  const size = scaleLandmark(g.s, 'base');
  const short = g.s < 18 && !wall;
  for (const { id, name, home, hq, bot, color } of v.players) {
    const tile = v.tiles[home];
    if (!tile) continue;
    const [x, y] = coords(paint, tile);
    if (!visible(g, x, y, size)) continue;
    // Without a seat `me` is null and no player matches, so a projector stars nobody.
    const own = id === me?.id;
    const full = `${own ? '★ ' : bot ? '◆ ' : ''}${name} · ${hq}`;
    // Takes a whole code point, so that a name starting with an emoji is not cut in half; an empty
    // name gives a question mark.
    const initial = own ? (lang === 'en' ? '★ Me' : '★ Moi') : String.fromCodePoint(name.codePointAt(0) ?? 63);
    const box = caption(paint, short ? initial : full, home, color || ICE, x, 0);
    box.y = y + 0.41 * size - 0.22 * box.h;
    // One move down is all it gets. If that place is taken too, the caption is dropped, and with
    // it its tap area, so players earlier in the list have precedence.
    if (blocked(paint, box)) box.y += Math.max(0.46 * size, box.h);
    if (!blocked(paint, box)) add(paint, box);
  }
}

/** Cities and the capital: whose region they rule, and who fights for them. */
export function sectorCaptions(paint: Paint): void {
  const { c, g, v, now, wall, lang } = paint;
  const { s } = g;
  const compact = s < 21 && !wall;
  for (const id of v.tarrowen?.sites ?? []) {
    const tile = tileOf(v, id);
    // The titan's caption already stands for this sector.
    if (v.titan?.active && v.titan.tile === id) continue;
    const size = scaleLandmark(s, tile.kind);
    const [x, y] = coords(paint, tile);
    if (!visible(g, x, y, size)) continue;
    const capital = tile.kind === 'core';
    const area = REGIONS[regionOf(v, tile)]!;
    const offensive = v.cities?.wars.find((war) => war.tile === id);
    const contested = offensive !== undefined || v.tarrowen.wars.some(({ front }) => front === id);
    // Drawn before the caption looks for room, so a contested city stays marked even when its name
    // is dropped.
    if (contested) brackets(c, x, y, Math.max(0.72 * s, 12), GOLD);

    let text = compact ? area.short : (capital ? '♛ ' : '') + area[lang];
    if (contested) text = `⚔ ${text}`;
    if (offensive && !compact) {
      const { phase, turns, end } = offensive;
      // `turns` holds those already played: with one done and 12.3 seconds left, the text ends in
      // 2/3 · 13s.
      const turn = phase === 'fight' ? `${turns.length + 1}/3 · ` : '';
      text += ` · ${turn}${Math.max(0, Math.ceil(end - now))}s`;
    }
    const box = caption(paint, text, id, capital || contested ? GOLD : area.color, x, 0);
    box.y = y + 0.41 * size - 0.22 * box.h;
    // Moves above the site, where headquarters captions move down; if that is blocked as well, the
    // city goes unnamed.
    if (blocked(paint, box)) box.y = y - 0.56 * size - box.h;
    if (!blocked(paint, box)) add(paint, box);
  }
}
