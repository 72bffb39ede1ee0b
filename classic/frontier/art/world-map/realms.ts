/** Who holds what: soft colour on the land, a ribbon along the border, and the line where enemies meet. */
import { tileOf } from '../../ground/lookups.ts';
import { sideOf } from '../../ground/sides.ts';
import { type Borders, borders } from '../../../../shared/drawing/borders.ts';
import { clamp, type Context } from '../../../../shared/drawing/canvas.ts';
import type { Paint } from './canvas-state.ts';
import { INK } from '../../../../shared/drawing/map-signs.ts';
import { isOverview } from './overview.ts';
import { outpost } from './sites.ts';

/** How far borders leave the ruler, in sectors. */
const SWAY = 0.055;

/** Sectors that belong together; everything in sector coordinates. */
interface Land {
  color: string;
  outline: Path2D;
  left: number;
  top: number;
  right: number;
  bottom: number;
}

export interface Realms {
  /** The Varrow's, then every commander's. */
  holdings: (Land & { own: boolean; varrow: boolean })[];
  /** What alliances hold together, in their leaders' colours; the seat's own comes last. */
  frontiers: (Land & { own: boolean })[];
  /** Where the seat's side touches somebody else's land. */
  front: Path2D | null;
}

let lines: { key: string; net: Borders } | null = null;

/** The lines between the sectors of a board. */
export function netOf({ w, h }: Paint['v']): Borders {
  const key = `${w}/${h}`;
  if (lines?.key !== key) lines = { key, net: borders(w, h, 1, 1, SWAY) };
  return lines.net;
}

export function realms({ v, me, palette, commanders }: Paint): Realms {
  const net = netOf(v);
  const leaders = new Map(v.alliances.map(({ id, leader }) => [id, leader]));
  const held = new Map<string, number[]>();
  const joint = new Map<string, number[]>();
  const put = (map: Map<string, number[]>, key: string, id: number): void => {
    const list = map.get(key);
    if (list) list.push(id);
    else map.set(key, [id]);
  };
  const sideAt = (id: number): string | null => {
    const owner = v.tiles[id]?.owner;
    if (!owner) return null;
    return owner === 'ai' ? owner : (sideOf(commanders.get(owner)) ?? null);
  };
  const mine = sideOf(me);
  const front = new Path2D();
  let met = false;
  for (const tile of v.tiles) {
    const { id, owner } = tile;
    if (!owner || !palette.has(owner) || outpost(v, tile)) continue;
    put(held, owner, id);
    const side = sideAt(id)!;
    if (owner !== 'ai') put(joint, side, id);
    if (!mine || side !== mine) continue;
    const around = [id - v.w, tile.x < v.w - 1 ? id + 1 : -1, id + v.w, tile.x > 0 ? id - 1 : -1];
    around.forEach((other, which) => {
      const theirs = sideAt(other);
      if (!theirs || theirs === mine) return;
      net.addSide(front, id, which);
      met = true;
    });
  }
  const land = (ids: number[], color: string): Land => {
    const xs = ids.map((id) => tileOf(v, id).x);
    const ys = ids.map((id) => tileOf(v, id).y);
    return {
      color,
      outline: net.outline(ids),
      left: Math.min(...xs),
      top: Math.min(...ys),
      right: Math.max(...xs) + 1,
      bottom: Math.max(...ys) + 1,
    };
  };
  // Neighbours' lines overlap a little: their order must not depend on who holds what.
  const byName = ([a]: [string, number[]], [b]: [string, number[]]): number => (a < b ? -1 : 1);
  const holdings = [...held].sort(byName).map(([owner, ids]) => ({
    ...land(ids, palette.get(owner)!),
    own: owner === me?.id,
    varrow: owner === 'ai',
  }));
  const frontiers = [...joint].sort(byName).map(([side, ids]) => {
    const owner = tileOf(v, ids[0]!).owner!;
    return { ...land(ids, palette.get(leaders.get(side) ?? owner) ?? palette.get(owner)!), own: side === mine };
  });
  holdings.sort((a, b) => Number(b.varrow) - Number(a.varrow));
  frontiers.sort((a, b) => Number(a.own) - Number(b.own));
  return { holdings, frontiers, front: met ? front : null };
}

const VARROW_SOIL = '#701257';
const VARROW_EDGE = '#f0405f';
/** Strokes along the inside of a border, from the widest: the colour deepens towards it. */
const DEPTH = [0.72, 0.56, 0.42, 0.29, 0.17];

export function drawRealms(c: Context, paint: Paint, { holdings, frontiers, front }: Realms): void {
  const { g } = paint;
  const { s } = g;
  // Lines sway and are wide: they reach a little beyond their sectors.
  const reach = 0.25;
  const [left, top] = [-g.x / s - reach, -g.y / s - reach];
  const [right, bottom] = [left + g.w / s + 2 * reach, top + g.h / s + 2 * reach];
  const seen = (land: Land): boolean =>
    land.left < right && land.right > left && land.top < bottom && land.bottom > top;
  const px = 1 / s;
  c.save();
  c.translate(g.x, g.y);
  c.scale(s, s);
  c.lineJoin = c.lineCap = 'round';

  /** Strokes the inner half of a line only, so that neighbours keep their own. */
  const inside = (land: Land, draw: () => void): void => {
    c.save();
    c.clip(land.outline);
    draw();
    c.restore();
  };
  const stroke = (path: Path2D, color: string, width: number, alpha = 1): void => {
    c.globalAlpha = alpha;
    c.strokeStyle = color;
    c.lineWidth = width;
    c.stroke(path);
    c.globalAlpha = 1;
  };

  if (isOverview(paint)) {
    // Flat colours and a light rim.
    const area = (land: Land, color: string, alpha: number): void => {
      c.globalAlpha = alpha;
      c.fillStyle = color;
      c.fill(land.outline);
      c.globalAlpha = 1;
    };
    for (const land of holdings) if (land.varrow) area(land, '#5a2350', 0.3);
    for (const land of holdings) if (!land.varrow) area(land, land.color, land.own ? 0.72 : 0.58);
    for (const land of holdings) if (!land.varrow) stroke(land.outline, '#ffffff', px, 0.5);
    for (const land of frontiers) {
      stroke(land.outline, '#12253f', (land.own ? 5.5 : 3.6) * px, 0.85);
      stroke(land.outline, land.own ? '#ffffff' : land.color, (land.own ? 3 : 1.6) * px);
    }
    c.restore();
    return;
  }
  // From afar the colour has to carry alone.
  const far = clamp((46 - s) / 26, 0, 1);
  for (const land of holdings) {
    if (!seen(land)) continue;
    const { outline, varrow, own } = land;
    const color = varrow ? VARROW_SOIL : land.color;
    c.globalAlpha = (varrow ? 0.24 : own ? 0.13 : 0.15) + (varrow ? 0.06 : own ? 0.3 : 0.13) * far;
    c.fillStyle = color;
    c.fill(outline);
    c.globalAlpha = 1;
    if (varrow) {
      inside(land, () => {
        for (const width of DEPTH) stroke(outline, color, width, 0.075);
        stroke(outline, VARROW_EDGE, Math.max(2.4 * px, 0.05), 0.85);
      });
    } else {
      stroke(outline, INK, 2.4 * px, 0.3);
      stroke(outline, color, 1.2 * px, 0.8);
    }
  }
  for (const land of frontiers) {
    if (!seen(land)) continue;
    const { outline, color, own } = land;
    const ribbon = clamp(0.2, (own ? 6 : 4.4) * px, (own ? 17 : 12) * px);
    inside(land, () => {
      for (const width of DEPTH) stroke(outline, color, width + ribbon, own ? 0.11 : 0.075);
      stroke(outline, color, ribbon);
      if (own || s > 40) stroke(outline, '#fff', ribbon * (own ? 0.42 : 0.24), own ? 0.95 : 0.55);
    });
    stroke(outline, INK, clamp(0.03, px, 2 * px), 0.8);
  }
  if (front) {
    // The front line: barrier tape over the border.
    const width = clamp(0.085, 2.4 * px, 7 * px);
    c.lineCap = 'butt';
    stroke(front, INK, width + 2 * px);
    stroke(front, '#fff4e0', width);
    c.setLineDash([0.125, 0.125]);
    stroke(front, '#e8263f', width);
    c.setLineDash([]);
  }
  c.restore();
}
