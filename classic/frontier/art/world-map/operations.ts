/** Every march and battle of the map: its route, its badge, its escort and its label. */
import { tileOf } from '../../ground/lookups.ts';
import type { LaneBattleView } from '../../battles/lane/rules.ts';
import type { PublicMarch } from '../../engine/snapshots.ts';
import { position } from '../../events/freight/road.ts';
import type { Tile } from '../../ground/records.ts';
import { convoyPoint } from '../../territory/convoy/path.ts';
import { clamp, type Context } from '../../../../shared/drawing/canvas.ts';
import { labels, spread } from './badges.ts';
import { along, marchPosition, operationKey, path } from './camera.ts';
import type { MarchPath } from './camera.ts';
import { visible } from './canvas-state.ts';
import type { Paint } from './canvas-state.ts';
import { breaches, captionSize, caravan, headquartersCaptions, sectorCaptions, titan, waves } from './captions.ts';
import { CYAN, GOLD, ICE, INK, label, RED, ring } from '../../../../shared/drawing/map-signs.ts';
import { escort, marker } from './markers.ts';
import { MANNERS, MARCHING } from './orders.ts';
import { isOverview, name } from './overview.ts';
import type { Item } from './orders.ts';
import { major } from './sites.ts';
import { scaleLandmark } from './cells.ts';
import { coords, digSite, radarSignals } from './status.ts';

const PAD = 35;

function itemOf(paint: Paint, order: PublicMarch | LaneBattleView, march: PublicMarch | null): Item {
  const kind = march?.kind ?? 'battle';
  const key = operationKey(order);
  return {
    key,
    kind,
    manner: MANNERS[kind] ?? MARCHING,
    order,
    march,
    way: null,
    x: 0,
    y: 0,
    color: paint.palette.get(order.id) ?? GOLD,
    angle: 0,
    selected: key === paint.follow,
    varrow: order.id === 'ai',
    size: 0,
  };
}

const collator = new Intl.Collator();
/** The followed order first: only captions can push it away. */
const byRank = (a: Item, b: Item): number =>
  Number(b.selected) - Number(a.selected) || (a.key === b.key ? 0 : collator.compare(a.key, b.key));

export function operations(paint: Paint): void {
  const { c, g, v, state } = paint;
  const items: Item[] = [];
  // All routes before any marker: a long one must not cross another order's vehicle.
  for (const march of v.marches) {
    const item = route(paint, march);
    if (item && visible(g, item.x, item.y, PAD)) items.push(item);
  }
  for (const battle of v.battles) {
    const tile = v.tiles[battle.tile];
    if (!tile) continue;
    const item = itemOf(paint, battle, null);
    [item.x, item.y] = coords(paint, tile);
    if (visible(g, item.x, item.y, PAD)) items.push(item);
  }
  items.sort(byRank);

  state.hits = [];
  state.bases = [];
  state.transit = null;
  state.occupied.count = 0;
  radarSignals(paint);
  digSite(paint);
  breaches(paint);
  titan(paint);
  caravan(paint);
  headquartersCaptions(paint);
  sectorCaptions(paint);

  spread(paint, items);
  const figures = escort(paint, items);
  const fs = captionSize(paint);
  waves(paint);
  const write = isOverview(paint) ? name : label;
  for (const { x, y, w, h, text, color } of state.bases) write(c, text, x + w / 2, y + h / 2, fs, color);
  for (const item of items) marker(paint, item);
  labels(paint, items);
  state.hits.push(...figures);
}

/** Draws the way of a march. Returns nothing when it has no place on the board. */
function route(paint: Paint, march: PublicMarch): Item | null {
  const { g, v, now, t } = paint;
  const way = path(v, march);
  const at = way && marchPosition(v, march, now);
  if (!at) return null;
  const item = itemOf(paint, march, march);
  item.way = way;
  item.x = g.x + at.x * g.s;
  item.y = g.y + at.y * g.s;
  const turn = 4 - 8 * at.p;
  item.angle = Math.atan2(way.dy + way.by * turn, way.dx + way.bx * turn);

  const { convoy } = v.tarrowen ?? {};
  if (march.kind === 'intercept') {
    const contact = march.contact!;
    const meeting = position(v, march, Math.max(now + 0.25, contact));
    const spot = meet(paint, item, meeting, now < contact, RED);
    if (now < contact) ring(paint.c, spot.x, spot.y, clamp(0.28 * g.s, 6, 17), RED, 2);
  } else if (march.kind === 'convoy' && convoy) {
    const arrival = march.arrival!;
    const meeting = convoyPoint(v, convoy, Math.max(now + 0.25, arrival));
    meet(paint, item, meeting, now < arrival, march.escort ? CYAN : RED);
  } else if (item.manner.line !== 'none') journey(paint, item, way, march, t);
  return item;
}

/** The straight dashes of a march that meets a moving target. */
function meet(
  { c, g, t }: Paint,
  item: Item,
  meeting: { x: number; y: number },
  ahead: boolean,
  color: string,
): { x: number; y: number } {
  const x = g.x + meeting.x * g.s;
  const y = g.y + meeting.y * g.s;
  item.angle = Math.atan2(y - item.y, x - item.x);
  if (!ahead) return { x, y };
  c.beginPath();
  c.moveTo(item.x, item.y);
  c.lineTo(x, y);
  c.strokeStyle = INK;
  c.lineWidth = 4;
  c.stroke();
  c.setLineDash([6, 5]);
  c.lineDashOffset = -20 * t;
  c.strokeStyle = color;
  c.lineWidth = 2.5;
  c.stroke();
  c.setLineDash([]);
  return { x, y };
}

/** Dashes of the lines, and the gaps behind them. */
const DASHES = { flowing: [11, 6], sparse: [4, 9], waiting: [2, 11], meeting: [11, 6], none: [] };
/** Width of strangers' lines from afar, as a share of others. */
const THIN = 0.42;

/** Start, handle and end. */
type Curve = [[x: number, y: number], [x: number, y: number], [x: number, y: number]];

/** Dashes along a curve that have moved on by so many pixels. One by one: a dashed curve costs several times as much. */
function dashes(c: Context, [a, b, d]: Curve, dash: number, gap: number, moved: number): void {
  let u = 0;
  const on = (length: number): [x: number, y: number] => {
    const v = 1 - u;
    u += length / (2 * Math.hypot(v * (b[0] - a[0]) + u * (d[0] - b[0]), v * (b[1] - a[1]) + u * (d[1] - b[1])) || 1);
    u = Math.min(1, u);
    const at = (i: 0 | 1): number => (1 - u) ** 2 * a[i] + 2 * u * (1 - u) * b[i] + u * u * d[i];
    return [at(0), at(1)];
  };
  const line = (length: number): void => {
    c.beginPath();
    c.moveTo(...on(0));
    c.lineTo(...on(length));
    c.stroke();
  };
  const first = moved % (dash + gap);
  // This one has only partly come out of the start.
  if (first > gap) line(first - gap);
  on(Math.min(first, gap));
  while (u < 1) {
    line(dash);
    on(gap);
  }
}

/** The curved guide from start to destination, and the ring that marks the destination. */
function journey(paint: Paint, item: Item, way: MarchPath, march: PublicMarch, t: number): void {
  const { c, g, v } = paint;
  const { s } = g;
  const { selected, color, manner } = item;
  const faint = !selected && item.order.id !== paint.me?.id && isOverview(paint);
  const share = faint ? THIN : 1;
  const to = tileOf(v, march.tile);
  const x = g.x + (way.x + way.dx) * s;
  const y = g.y + (way.y + way.dy) * s;
  const farLeft = Math.min(x, x - way.dx * s) - Math.abs(way.bx * s);
  const farTop = Math.min(y, y - way.dy * s) - Math.abs(way.by * s);
  const farRight = Math.max(x, x - way.dx * s) + Math.abs(way.bx * s);
  const farBottom = Math.max(y, y - way.dy * s) + Math.abs(way.by * s);
  if (farRight < -PAD || farBottom < -PAD || farLeft > g.w + PAD || farTop > g.h + PAD) return;

  const start = march.returnX === undefined ? leaving(way, clearance(tileOf(v, march.from), s), 0, 1) : 0;
  const end = leaving(way, clearance(to, s), 1, start);
  if (start < end) {
    const a = along(way, start);
    const b = along(way, end);
    const turn = 4 - 8 * start;
    const half = (end - start) / 2;
    const curve: Curve = [
      [g.x + a.x * s, g.y + a.y * s],
      [g.x + (a.x + (way.dx + way.bx * turn) * half) * s, g.y + (a.y + (way.dy + way.by * turn) * half) * s],
      [g.x + b.x * s, g.y + b.y * s],
    ];
    c.beginPath();
    c.moveTo(...curve[0]);
    c.quadraticCurveTo(...curve[1], ...curve[2]);
    c.lineCap = 'butt';
    c.strokeStyle = faint ? '#0812238c' : INK;
    c.lineWidth = (selected ? 7 : 4) * share;
    c.stroke();
    c.strokeStyle = `${color}80`;
    c.lineWidth = (selected ? 6 : 3) * share;
    c.stroke();
    // Dashes run towards the destination.
    c.strokeStyle = selected ? ICE : (manner.color ?? color);
    c.lineWidth = (selected ? 3.5 : 2.6) * share;
    const [dash = 0, gap = 0] = DASHES[manner.line].map((length) => length * (faint ? 0.6 : 1));
    dashes(c, curve, dash, gap, manner.line === 'waiting' ? 0 : 33 * t);
    c.lineCap = 'round';
  }
  if (faint) return;
  const r = major(to) ? 0.5 * scaleLandmark(s, to.kind) : clamp(0.5 * s, 10, 40);
  ring(c, x, y, r * (1 + 0.25 * (t % 1)), color, 2);
}

/** The room, in sectors, that guides leave around a landmark. */
const clearance = (tile: Tile, s: number): number => (major(tile) ? (0.38 * scaleLandmark(s, tile.kind)) / s : 0);

const HALVINGS = 12;

/** Where a way leaves the circle around one of its ends, as a fraction of the way; `limit` is beyond the circle. */
function leaving(way: MarchPath, radius: number, from: 0 | 1, limit: number): number {
  if (!radius) return from;
  const centre = along(way, from);
  let inside: number = from;
  let outside = limit;
  for (let i = 0; i < HALVINGS; i++) {
    const middle = (inside + outside) / 2;
    const { x, y } = along(way, middle);
    if (Math.hypot(x - centre.x, y - centre.y) < radius) inside = middle;
    else outside = middle;
  }
  return inside;
}
