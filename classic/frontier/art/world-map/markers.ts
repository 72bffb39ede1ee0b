/** The badge that stands for an order, and the figures that march behind it. */
import { clamp } from '../../../../shared/drawing/canvas.ts';
import type { Context } from '../../../../shared/drawing/canvas.ts';
import { sheet, sheetFailed } from '../../../../shared/drawing/sheets.ts';
import { BEAD } from './badges.ts';
import { along } from './camera.ts';
import { visible } from './canvas-state.ts';
import type { Hit, Paint } from './canvas-state.ts';
import {
  brackets,
  claim,
  CYAN,
  dot,
  ellipse,
  font,
  glow,
  GOLD,
  ICE,
  INK,
  overlaps,
  pennant,
  polygon,
  RED,
  ring,
  shield,
} from '../../../../shared/drawing/map-signs.ts';
import { noise } from '../../../../shared/arithmetic.ts';
import { defending, transport } from './orders.ts';
import type { Item } from './orders.ts';
import { icon, square, teamSprite, vehicle } from '../../../../shared/drawing/map-sprites.ts';
import { ARMY_ICON, icons } from './cells.ts';

/**
 * Paints each order as a badge and, for escorted orders, rows of figures trailing along its curved
 * way. The operations function calls escort first, when captions have claimed their room in
 * state.occupied, then marker for each item, so badges lie over figures. In marker the order's
 * manner and the loaded pictures decide the base plate, emblem chooses what stands on it, and
 * onTheMove takes the orders no earlier case caught. Items must already carry the place and size
 * the fan-out gives them.
 */
const TURN = 2 * Math.PI;
/** With more orders on the screen, each shows a single row of figures. */
const CROWD = 14;

/** Draws the figures behind every badge. Those of different orders may overlap each other, but no caption. */
export function escort(paint: Paint, items: readonly Item[]): Hit[] {
  const figures: Hit[] = [];
  const columns = sheet('columns-map');
  if (!columns) return figures;
  const crowded = items.length > CROWD;
  for (const item of items) {
    if (item.manner.escorted && !item.varrow) column(paint, item, columns, crowded, figures);
  }
  // Claimed only after the last column: doing it inside the loop would let one order's figures
  // block those of the next.
  for (const { x, y, w, h } of figures) claim(paint.state.occupied, x, y, w, h);
  return figures;
}

/**
 * The march and way assertions hold because only manners built from MARCHING are escorted. A
 * battle has its own manner without that flag, and route sets the way of each march it returns.
 */
function column(paint: Paint, item: Item, columns: ImageBitmap, crowded: boolean, figures: Hit[]): void {
  const { c, g, t, now, state } = paint;
  const { color, selected, size, key, way } = item;
  const march = item.march!;
  const close = g.s > 53 || selected;
  const rows = crowded && !selected ? 1 : close ? 3 : 2;
  const unit = clamp(size * (close ? 0.59 : 0.52), 11, 38);
  // Length of the straight way in pixels, which turns pixel distances into fractions of the way.
  // At least 1, since it is a divisor.
  const stride = Math.max(1, Math.hypot(way!.dx, way!.dy) * g.s);
  const p = clamp((now - march.start) / Math.max(0.001, march.end - march.start), 0, 1);
  const cargo = transport(item);

  for (let row = rows; row > 0; row--) {
    // Each row trails the badge by a fixed pixel distance. With size 40, unit 23.6, stride 200 and
    // p 0.25, rows 1 to 3 lie 28.9, 45 and 61 pixels back, giving u of about 0.11, 0.03 and -0.06.
    // The third has not left the start yet and is skipped, while the loop goes on to the nearer
    // rows.
    const u = p - (0.41 * size + unit * (0.53 + 0.68 * (row - 1))) / stride;
    if (u < 0) continue;
    const at = along(way!, u);
    // Runs from 4 at the start through 0 halfway to -4 at the end, so the bend first adds to the
    // heading and then reverses. The route function uses the same formula for the badge's angle.
    const turn = 4 - 8 * u;
    const dx = way!.dx + way!.bx * turn;
    const dy = way!.dy + way!.by * turn;
    const d = Math.hypot(dx, dy) || 1;
    const rear = row === 3;
    // Rows 1 and 2 are pairs, set off at right angles to the heading; the third row is a single
    // vehicle on the line itself.
    for (let side = rear ? 0 : -1; side <= 1; side += 2) {
      const x = g.x + at.x * g.s - (side * 0.37 * unit * dy) / d;
      const y = g.y + at.y * g.s + (side * 0.37 * unit * dx) / d;
      const box = { x: x - 0.32 * unit, y: y - 0.39 * unit, w: 0.64 * unit, h: 0.78 * unit, key };
      // A figure that would touch a caption is dropped, not moved. Figures accepted earlier in
      // this pass are not in state.occupied yet.
      if (!visible(g, x, y, unit) || overlaps(state.occupied, box.x, box.y, box.w, box.h)) continue;
      const step = 9 * t + row + 0.7 * side;
      // The rear vehicle uses the order's own cell, except that 1 becomes 0. The others cycle
      // through cells 4 to 7: at t = 1, row 1, side 1, step is 10.7 and the cell is 4 + 10 % 4 =
      // 6. Row and side shift the step so that the figures do not move in unison.
      const cell = rear ? (cargo === 1 ? 0 : cargo) : 4 + (Math.floor(step) % 4);
      ellipse(c, x, y + 0.3 * unit, 0.31 * unit, 0.11 * unit, '#08122399');
      c.fillStyle = color;
      c.fillRect(x - 0.22 * unit, y + 0.38 * unit, 0.44 * unit, Math.max(1.2, 0.06 * unit));
      teamSprite(c, 'columns-map', cell, color, x, y + 0.025 * unit * Math.sin(Math.PI * step), unit, dx < 0);
      figures.push(box);
      if (rear) break;
    }
  }
}

/** Draws an order's badge where the fan-out has put it. */
export function marker(paint: Paint, item: Item): void {
  const { c, t } = paint;
  const { x, y, size, color, selected, varrow, manner, kind } = item;
  const r = 0.48 * size;
  // Nothing stands in for a vehicle whose picture is on its way.
  if (size === BEAD || (!sheet('columns-map') && !sheetFailed('columns-map'))) {
    // The dark disc reaches 1.4 pixels beyond the coloured one and forms its rim.
    const point = Math.min(r, 7);
    dot(c, x, y, point + 1, '#0a1a2fcc');
    dot(c, x, y, point - 0.4, color);
    return;
  }
  const busy = manner.marker === 'working' || manner.marker === 'fighting';
  const moving = manner.marker === 'moving';
  const columns = sheet('columns-map');
  // Freight and intercept orders can get this flat base too, although emblem draws them from
  // another sheet. If the sheet has failed, columns is null and the round badge below takes over.
  const rolling = moving && !varrow && kind !== 'convoy' && columns !== null;

  if (busy) commotion(c, x, y, r, color, manner.marker === 'fighting', t);
  if (moving) dust(c, item, t);
  if (rolling) {
    glow(c, x, y, 1.5 * r, color);
    ellipse(c, x, y + 0.19 * r, 0.98 * r, 0.77 * r, '#0a1424d8');
    c.beginPath();
    c.ellipse(x, y + 0.19 * r, 0.98 * r, 0.77 * r, 0, 0, TURN);
    c.strokeStyle = color;
    c.lineWidth = selected ? 5 : 3;
    c.stroke();
  } else {
    dot(c, x, y, r, '#0a1424e8');
    ring(c, x, y, r, color, selected ? 4 : 2.5);
  }
  if (selected) brackets(c, x, y, 1.36 * r, ICE);
  emblem(paint, item, r, rolling ? columns : null);
  if (!varrow) number(c, item, r);
}

/** Light, a widening ring and rising sparks over fights and harvests. */
function commotion(c: Context, x: number, y: number, r: number, color: string, fight: boolean, t: number): void {
  glow(c, x, y, 1.8 * r, fight ? '#ff5a2fcc' : '#ffd84aaa');
  ring(c, x, y, r * (1 + 0.33 * ((1.2 * t) % 1)), color, 2);
  for (let i = 0; i < 8; i++) {
    // Sparks are spaced 0.27 of a cycle apart. Over one cycle each climbs from 0.35 r below the
    // centre to 1.05 r above it while shrinking.
    const phase = (1.3 * t + 0.27 * i) % 1;
    const spark = i % 2 ? GOLD : fight ? '#ff7a45' : ICE;
    const radius = Math.max(0.3, 0.13 * r * (1 - phase));
    dot(c, x + r * (noise(i) - 0.5), y + r * (0.35 - 1.4 * phase), radius, spark);
  }
}

const MOTES = 12;

function dust(c: Context, { x, y, size, angle }: Item, t: number): void {
  const [dx, dy] = [Math.cos(angle), Math.sin(angle)];
  c.fillStyle = '#f1d797';
  for (let i = 0; i < MOTES; i++) {
    // Age runs from 0 at the badge to 1 at the tail. At size 40 and age 0.5 a mote is 17.2 pixels
    // behind, has a radius of 4.4 and an opacity of 0.32.
    const age = (1.6 * t + noise(i)) % 1;
    const back = 0.86 * size * age;
    const aside = (noise(i + 36) - 0.5) * size * age * 0.7;
    c.globalAlpha = 0.64 * (1 - age);
    c.beginPath();
    c.arc(x - dx * back - dy * aside, y - dy * back + dx * aside, size * (0.06 + 0.1 * age), 0, TURN);
    c.fill();
  }
  // Without this reset the badge painted next would be nearly transparent.
  c.globalAlpha = 1;
}

function number(c: Context, { x, y, size, color, order }: Item, r: number): void {
  const b = clamp(0.235 * size, 8, 15);
  const u = x - 0.7 * r;
  const f = y + 0.64 * r;
  dot(c, u, f, b + 1.5, INK);
  dot(c, u, f, b, color);
  c.font = font(Math.round(1.48 * b), 900);
  c.textAlign = 'center';
  c.textBaseline = 'middle';
  c.fillStyle = INK;
  // Armies count from 0 but are shown from 1; an order without an army shows 1.
  c.fillText(String((order.army ?? 0) + 1), u, f + 0.06 * b);
}

/**
 * The order of the tests matters: a guard's manner is also posted, so its shield must be chosen
 * before the pennant.
 */
function emblem(paint: Paint, item: Item, r: number, columns: ImageBitmap | null): void {
  const { c } = paint;
  const { x, y, size, kind, march, manner } = item;
  const west = Math.cos(item.angle) < 0;
  if (manner.marker === 'fighting') swords(c, x, y, r);
  else if (manner.marker === 'working') harvest(paint, item, r);
  else if (kind === 'guard') shield(c, x, y, 0.8 * r, CYAN);
  else if (manner.marker === 'posted') {
    pennant(c, x - 0.33 * r, y - 0.55 * r, 1.7 * r, defending(item) ? CYAN : GOLD);
  } else if (kind === 'freight' || kind === 'intercept') {
    const hunter = kind === 'intercept';
    square(c, 'freight', hunter ? 5 : (march!.grade ?? 0), x, y, 1.04 * size, west);
    ring(c, x, y, 0.98 * r, hunter ? RED : GOLD, 2);
  } else if (kind === 'convoy') {
    vehicle(c, march!.escort ? 1 : 2, x, y, 0.85 * size, west);
    ring(c, x, y, 0.94 * r, march!.escort ? CYAN : RED, 1.6);
  } else onTheMove(paint, item, r, columns, west);
}

/** Two crossed swords. */
function swords(c: Context, x: number, y: number, r: number): void {
  for (const side of [-1, 1]) {
    const blade = (from: number, to: number) => {
      c.beginPath();
      c.moveTo(x - side * from * r, y + from * r);
      c.lineTo(x + side * to * r, y - to * r);
      c.stroke();
    };
    c.strokeStyle = INK;
    c.lineWidth = 0.34 * r;
    blade(0.55, 0.6);
    c.strokeStyle = ICE;
    c.lineWidth = 0.17 * r;
    blade(0.22, 0.6);
    c.strokeStyle = GOLD;
    // The negative end stops the gold short of the centre, on the hilt's side, so it covers only
    // the handle.
    blade(0.55, -0.34);
    c.beginPath();
    c.moveTo(x - side * 0.5 * r, y + 0.08 * r);
    c.lineTo(x - side * 0.08 * r, y + 0.5 * r);
    c.stroke();
  }
}

/** The gatherers' icon, how much of their work is done, and a crate. */
function harvest({ c, now }: Paint, { x, y, size, march }: Item, r: number): void {
  icon(c, ARMY_ICON, x, y, 0.79 * size);
  const { start, end } = march!;
  // With start 100, end 300 and now 150 this is 0.25, and the arc runs from the top clockwise to
  // three o'clock. The lower bound avoids dividing by zero.
  const done = clamp((now - start) / Math.max(0.01, end - start), 0, 1);
  c.beginPath();
  c.arc(x, y, 0.97 * r, -TURN / 4, -TURN / 4 + done * TURN);
  c.strokeStyle = GOLD;
  c.lineWidth = 4;
  c.stroke();
  const side = 0.42 * r;
  c.beginPath();
  c.roundRect(x + 0.38 * r - side / 2, y - 0.49 * r - side / 2, side, side, 0.12 * side);
  c.fillStyle = GOLD;
  c.fill();
  c.strokeStyle = INK;
  c.lineWidth = Math.max(1, 0.07 * r);
  c.stroke();
}

/**
 * Pairs of x and y in shares of the badge size, pointing right so that rotating by the angle aims
 * it. At size 40 the tip is 31.2 pixels from the centre and the barbs start 18.4 out, by the
 * badge's rim.
 */
const ARROW = [0.78, 0, 0.46, 0.17, 0.53, 0, 0.46, -0.17];

/** A marching army: its vehicle under its flag, or an icon without the pictures, and where it is headed. */
function onTheMove(paint: Paint, item: Item, r: number, columns: ImageBitmap | null, west: boolean): void {
  const { c, t } = paint;
  const { x, y, size, color, kind, varrow, angle } = item;
  const bounce = 0.6 * Math.sin(13 * t);
  if (columns) {
    const cell = transport(item);
    const back = west ? 0.52 * r : -0.52 * r;
    pennant(c, x + back, y - 1.32 * r, 0.87 * r, color, 0.06 * r * Math.sin(5 * t));
    // Cell 3 sways slowly by a share of r; the other vehicles shake quickly by 0.6 pixels.
    const lift = cell === 3 ? 0.12 * r * Math.sin(4 * t) : bounce;
    teamSprite(c, 'columns-map', cell, color, x, y - 0.08 * r - lift, 1.05 * size, west);
  } else icon(c, varrow ? icons.monster : ARMY_ICON, x, y + bounce, 0.84 * size);

  c.save();
  c.translate(x, y);
  c.rotate(angle);
  polygon(c, 0, 0, size, ARROW);
  // The path keeps its rotated points after the restore, so it can be stroked and filled here.
  // Filling last hides the inner half of the outline.
  c.restore();
  c.strokeStyle = INK;
  c.lineWidth = 2;
  c.stroke();
  c.fillStyle = color;
  c.fill();

  if (kind === 'reinforce' || defending(item)) shield(c, x + 0.62 * r, y - 0.55 * r, 0.53 * r, CYAN);
  if (kind === 'gather') {
    dot(c, x + 0.57 * r, y - 0.62 * r, 0.25 * r, GOLD);
    ring(c, x + 0.57 * r, y - 0.62 * r, 0.25 * r, INK, Math.max(1, 0.07 * r));
  }
}
