/** Headquarters, cities and everything else that stands on a sector. */
import { theme } from '../../ground/lookups.ts';
import { objectiveTile, regionOf } from '../../ground/geography.ts';
import type { Tile, TileKind } from '../../ground/records.ts';
import { PASSAGES } from '../../territory/passages/tables.ts';
import { REGIONS } from '../../territory/season/tables.ts';
import { clamp } from '../../../../shared/drawing/canvas.ts';
import { sheet, sheetFailed } from '../../../../shared/drawing/sheets.ts';
import type { Grid } from '../../../../shared/drawing/sheets.ts';
import { visible } from './canvas-state.ts';
import type { BoardView, Paint } from './canvas-state.ts';
import { dot, ellipse, font, GOLD, ICE, INK, label, pennant, RED } from '../../../../shared/drawing/map-signs.ts';
import { noise } from '../../../../shared/arithmetic.ts';
import { biome, DESERT, islet, SNOW, WATER } from './ground.ts';
import { foundation, landmark, spires } from './monuments.ts';
import { place } from './places.ts';
import { hqArt, icon, mapSprite, teamSprite } from '../../../../shared/drawing/map-sprites.ts';
import { districtIndex, icons, scaleLandmark } from './cells.ts';

/** Pixels a sector from which the map shows every detail. */
export const LARGE = 43;
/**
 * Pixels a sector below which minor sites go altogether, save those where something happens.
 */
const SMALLEST_SITE = 19;
/** Below it, rings would be all that one sees. */
const FAR = 32;
/** Pixels a sector from which no site is left out. */
export const PHONE_DETAIL = 63;

/**
 * Landmarks stand in the middle of their sector, are drawn over minor sites and are never thinned
 * out.
 */
export const major = (tile: Pick<Tile, 'kind'>): boolean => tile.kind === 'base' || objectiveTile(tile);

/** A Varrow sector without a Varrow neighbour. */
export function outpost(v: Pick<BoardView, 'tiles' | 'w'>, { id, x, owner }: Tile): boolean {
  if (owner !== 'ai') return false;
  const { tiles, w } = v;
  // Ids run row by row, so the sides need the edge checks: on a board 10 wide, sector 20 opens a
  // row and sector 19 closes the one before. Above and below, an id off the board finds no tile,
  // which `?.` absorbs. Diagonal neighbours do not count.
  const beside = (x > 0 && tiles[id - 1]!.owner === 'ai') || (x < w - 1 && tiles[id + 1]!.owner === 'ai');
  return !beside && tiles[id - w]?.owner !== 'ai' && tiles[id + w]?.owner !== 'ai';
}

/** Minor sites that the map leaves out at this scale, unless something happens there. */
export function thinned(v: BoardView, tile: Tile, s: number, wall: boolean): boolean {
  // Depends on sector and season alone, so a site does not flicker between paints. The limits
  // below only fall as the scale grows: zooming in adds sites and takes none away.
  const seed = noise(371 * tile.id + v.season);
  const { owner } = tile;
  // Free land with a seed of 0.8 shows its site at 50 pixels a sector, but loses it at 43, where
  // the limit is 0.88. A projector skips this rule and shows all sites above `LARGE`.
  if (!wall && !owner && s < PHONE_DETAIL && seed < 0.72) return true;
  if (s > LARGE) return false;
  if (s < SMALLEST_SITE) return true;
  if (!owner) return seed < 0.88;
  // Outposts stay down to `SMALLEST_SITE`, whatever their seed.
  return owner === 'ai' ? seed < 0.4 && !outpost(v, tile) : seed < 0.45;
}

/** Sectors where something happens that concerns the player. */
export function relevant({ v, me, selected }: Pick<Paint, 'v' | 'me' | 'selected'>): Set<number> {
  // A copy, so the additions below leave the snapshot's targets alone. Without a seat, as on a
  // projector, it starts empty.
  const sectors = new Set(me?.targets);
  for (const { tile } of v.marches) sectors.add(tile);
  for (const { tile } of v.battles) sectors.add(tile);
  // With nothing selected this is -1 by default, which matches no sector.
  return sectors.add(selected);
}

/** The sectors on which the season's passages stand, in their middle. */
export const passagesOf = ({ tarrowen }: BoardView): Set<number> =>
  new Set(tarrowen?.paths?.routes.map(({ tile }) => tile));

/** Those of the given sectors on which something is seen to stand. */
export function built(paint: Paint, tiles: readonly Tile[]): Tile[] {
  const { v, g, wall, palette } = paint;
  const happening = relevant(paint);
  const passages = passagesOf(v);
  return tiles.filter((tile) => {
    if (passages.has(tile.id)) return true;
    // A base needs an owner with a colour in the palette; other landmarks stand even when nobody
    // holds them.
    if (major(tile)) return tile.kind !== 'base' || palette.has(tile.owner!);
    return happening.has(tile.id) || !thinned(v, tile, g.s, wall);
  });
}

/** Draws the sites of the given sectors, which come row by row: nearer art covers farther art. */
export function sites(paint: Paint, tiles: readonly Tile[]): void {
  const passages = passagesOf(paint.v);
  // Landmarks wait for a second pass, so that minor sites in nearer rows cannot cover them. A
  // passage is dealt with first, even on a sector that counts as major.
  const landmarks: Tile[] = [];
  for (const tile of tiles) {
    if (passages.has(tile.id)) passage(paint, tile);
    else if (major(tile)) landmarks.push(tile);
    else site(paint, tile);
  }
  for (const tile of landmarks) site(paint, tile);
}

function passage({ c, g, v, palette, state }: Paint, tile: Tile): void {
  const { s } = g;
  const u = g.x + (tile.x + 0.5) * s;
  const f = g.y + (tile.y + 0.5) * s;
  // The mark lies on the ground, so it has to come before the art.
  if (state.marked.targets.has(tile.id)) target(c, u, f, 0.9 * s, s);
  const season = theme(v);
  const { color } = PASSAGES[season];
  // Two digits of opacity are appended, so the table's colours must be written as six-digit hex.
  ellipse(c, u, f + 0.19 * s, 0.43 * s, 0.15 * s, `${color}7a`);
  ellipse(c, u, f + 0.16 * s, 0.36 * s, 0.12 * s, '#061122af');
  c.beginPath();
  // Angles run clockwise from the right on a canvas: this is the lower, nearer half of the rim, a
  // little short at both ends. Both strokes use this one path, the ink wider than the colour.
  c.ellipse(u, f + 0.17 * s, 0.41 * s, 0.14 * s, 0, 0.18, Math.PI - 0.18);
  c.lineWidth = Math.max(1, 0.066 * s);
  c.strokeStyle = INK;
  c.stroke();
  c.lineWidth = Math.max(0.7, 0.036 * s);
  c.strokeStyle = color;
  c.stroke();

  const gates = sheet('passages');
  if (gates) {
    const h = 1.15 * s;
    const cell = gates.width / PASSAGES.length;
    // The sheet is a single row with one cell for each entry of `PASSAGES`, in the same order. At
    // 80 pixels a sector the picture is 92 high and 69 wide, with 56% of its height above the
    // middle of the sector.
    c.drawImage(gates, season * cell, 0, cell, gates.height, u - 0.375 * h, f - 0.56 * h, 0.75 * h, h);
  } else {
    // Stands in whenever the sheet is not there, be it late or failed.
    c.font = font(0.57 * s);
    c.textAlign = 'center';
    c.textBaseline = 'middle';
    c.fillStyle = color;
    c.fillText('◆', u, f);
  }
  const owner = tile.owner && palette.get(tile.owner);
  if (owner) pennant(c, u + 0.22 * s, f - 0.44 * s, 0.42 * s, owner);
  if (s <= LARGE) return;
  dot(c, u - 0.31 * s, f + 0.26 * s, 0.19 * s, INK);
  icon(c, icons[tile.kind], u - 0.31 * s, f + 0.26 * s, 0.3 * s);
}

/** The levels of fortified sectors; no night falls on them. */
export function ranks(paint: Paint): void {
  const { c, g, v } = paint;
  const { x, y, s } = g;
  if (s <= LARGE) return;
  // Cheap tests first; `built` then drops sectors whose site is thinned out, so that no level
  // hangs over bare ground. `drawWorld` calls this after `air`, which keeps the night off the
  // figures.
  const near = v.tiles.filter((tile) => tile.level > 1 && visible(g, x + tile.x * s, y + tile.y * s, s));
  for (const tile of built(paint, near)) {
    const [u, f] = [x + (tile.x + 0.81) * s, y + (tile.y + 0.21) * s];
    // The size follows the scale within limits: 50 pixels a sector give 10 instead of 9, 80 give
    // 14.4, 100 give 16 instead of 18.
    label(c, String(tile.level), u, f, clamp(0.18 * s, 10, 16), GOLD);
  }
}

/** Other pictures of a kind, in green country; everywhere else it has one. */
const VARIANTS: Partial<Record<TileKind, readonly (readonly [sheet: Grid, cell: number])[]>> = {
  farm: [
    ['outskirts', 3],
    ['village', 4],
  ],
  mine: [['outskirts', 4]],
  relay: [
    ['outskirts', 5],
    ['outskirts', 10],
  ],
  ruins: [
    ['outskirts-lost', 1],
    ['outskirts-lost', 11],
  ],
};

/** Marks the ground of a sector that the seat may attack now. */
function target(c: Paint['c'], u: number, f: number, r: number, s: number): void {
  // Strokes the current path, so the fill and both rings share one ellipse.
  const line = (width: number, color: string) => {
    c.lineWidth = width;
    c.strokeStyle = color;
    c.stroke();
  };
  c.beginPath();
  c.ellipse(u, f + 0.2 * r, 0.58 * r, 0.36 * r, 0, 0, 2 * Math.PI);
  // Without rings the fill has to carry the mark alone, hence its greater opacity from afar.
  c.fillStyle = s < FAR ? '#ffcf3ecc' : '#ffcf3e4d';
  c.fill();
  if (s < FAR) return;
  // Ink first, as an edge for the gold: at a radius of 60 it is 6.6 wide and the gold 3.9, which
  // leaves 1.35 on either side.
  line(Math.max(3, 0.11 * r), INK);
  line(Math.max(1.8, 0.065 * r), GOLD);
}

/**
 * Draws from the ground up: islet, target mark, foundation or shadow, picture, then spires and
 * pennant. Each layer covers those before it, so the order matters.
 */
function site(paint: Paint, tile: Tile): void {
  const { c, g, v, me, palette, commanders } = paint;
  const { s } = g;
  const { id, kind } = tile;
  const large = s > LARGE;
  const strategic = major(tile);
  const size = noise(371 * id + v.season);
  const targeted = paint.state.marked.targets.has(id);
  // Nobody's land recedes: what is held or can be taken stands out.
  const weight = tile.owner || targeted ? 0.62 : 0.5;
  // At 80 pixels a sector and a `size` of 0.5, a held site measures 80 × (0.62 + 0.07) = 55.2 and
  // a free one 45.6. Up to `LARGE` the variation gives way to a fixed 0.06.
  const r = strategic ? scaleLandmark(s, kind) : s * (weight + (large ? 0.14 * size : 0.06));
  // `roadNetwork` starts its spurs at the same offset; a shift made only here would part sites
  // from their roads.
  const [dx, dy] = strategic ? [0, 0] : place(tile);
  const u = g.x + (tile.x + 0.5 + dx) * s;
  const f = g.y + (tile.y + 0.5 + dy) * s;
  const seed = 17 * id + 149 * v.season;
  const region = regionOf(v, tile);
  const hq = commanders.get(tile.owner!)?.hq ?? 1;
  const color = palette.get(tile.owner!);
  const ground = biome(v, tile, () => region);

  const pictures = strategic ? 'capitals' : 'districts-map';
  // A failed sheet does not stop here: it goes on to the icon or the drawn landmark further down.
  if (!sheet(pictures) && !sheetFailed(pictures)) {
    // On their way: until then a point for what matters, and nothing for the rest.
    if (!strategic) return;
    dot(c, u, f, clamp(0.16 * r, 5, 10), '#fff');
    dot(c, u, f, clamp(0.12 * r, 3.6, 7.5), color ?? GOLD);
    return;
  }

  if (ground === WATER) islet(c, u, f + 0.17 * r, 1.07 * r, seed);
  if (targeted) target(c, u, f, r, s);
  if (strategic) {
    const accent = kind === 'core' ? GOLD : kind === 'base' ? (color ?? ICE) : REGIONS[region]!.color;
    foundation(c, u, f, r, accent, kind === 'core');
  } else ellipse(c, u, f + 0.26 * r, 0.38 * r, 0.125 * r, '#09151e8a');

  // Holds the sheet itself once all conditions are met. On a projector `me` is null, so the seat's
  // base looks like anybody else's.
  const early = kind === 'base' && me && tile.owner === me.id && hq < 3 && sheet('outpost/hq');
  if (early) {
    const h = (r * early.height) / early.width;
    // The foot stays at 0.39 r below the middle, whatever the picture's proportions.
    c.drawImage(early, u - r / 2, f + 0.39 * r - h, r, h);
    pennant(c, u + 0.19 * r, f - 0.52 * r, 0.53 * r, color!);
    return;
  }

  const lift = f - 0.035 * r;
  let drawn: boolean;
  if (kind === 'base') drawn = teamSprite(c, 'capitals', hqArt(hq), color!, u, lift, r);
  else if (strategic) drawn = mapSprite(c, 'capitals', region, u, lift, r);
  else {
    const row = ground === SNOW ? 1 : ground === DESERT ? 2 : 0;
    // Six cells a row, one row for each kind of country: index 2 on snow is cell 2 + 6 = 8.
    const cell = (districtIndex[kind] ?? 4) + 6 * row;
    const others = row || ground === WATER ? undefined : VARIANTS[kind];
    // The ordinary picture takes one share of the draw. For a farm with two variants, 0.2 gives
    // index -1 and so no variant, 0.5 gives the first and 0.9 the second.
    const other = others?.[Math.floor(noise(seed + 5) * (others.length + 1)) - 1];
    const flip = noise(seed) > 0.5;
    // A variant that cannot be drawn falls back to the ordinary cell.
    drawn =
      (other !== undefined && mapSprite(c, ...other, u, f, r, flip)) ||
      mapSprite(c, 'districts-map', cell, u, f, r, flip);
  }
  if (!drawn && !icon(c, icons[kind], u, f, r)) landmark(c, kind, u, f, r, color ?? ICE);

  if (kind === 'base' && hq >= 18) spires(c, u, f, r);
  // `realms` leaves outposts out of the coloured land, so this pennant, at least 14 pixels in
  // size, has to show who holds them. Other minor sites fly one only above level 1.
  if (outpost(v, tile)) pennant(c, u + 0.19 * r, f - 0.52 * r, Math.max(14, 0.65 * r), RED);
  else if (color && (strategic || tile.level > 1)) pennant(c, u + 0.19 * r, f - 0.52 * r, 0.53 * r, color);
}
