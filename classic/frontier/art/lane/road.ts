import type { Hazard } from '../../battles/elite/rules.ts';
import type { LaneBattleView } from '../../battles/lane/rules.ts';
import { clamp, type Context } from '../../../../shared/drawing/canvas.ts';
import { recede, shownX, shownY } from './depth.ts';
import type { LaneFrame } from './frame.ts';
import { drawing, shine, signs, spread, stampCell, stampExact } from './stamps.ts';
import { HORIZON, type Land, LANDS, NEAR_FROM, TITAN_ROUTES } from './tables.ts';

/** Cells of the routes touch their neighbours; this much of their edges stays away. */
const TRIM = 2;

/** Colours of fury, shield, troops and haste. */
const SUPPLY = ['#ff7046', '#44c9ff', '#65ff94', '#c488ff'];
const DROP_PACE = 0.32;

const WARNING = 1.55;
const WARNING_WIDTH = 0.38;
const FLASH = 0.6;
const DASH = [9, 7];
const SOLID: number[] = [];
const DANGER = [
  [5, '#a3180f'],
  [2.5, '#fff1ec'],
] as const;

/** The road's look: a cell of the routes, or −1 for the common one. */
export const routeOf = ({ expedition, titan }: LaneBattleView): number =>
  expedition ? expedition.region : titan ? (TITAN_ROUTES[titan.index] ?? -1) : -1;

export const landOf = ({ b }: LaneFrame): Land => LANDS[routeOf(b) + 1]!;

/** The cell of a road's picture. */
export function cellOf(img: ImageBitmap, route: number): DOMRect {
  if (route < 0) return new DOMRect(0, 0, img.width, img.height);
  const width = img.width / 3;
  const height = img.height / 2;
  const left = (route % 3) * width + TRIM;
  const top = Math.floor(route / 3) * height + TRIM;
  return new DOMRect(left, top, width - 2 * TRIM, height - 2 * TRIM);
}

/** That light changes slowly: it needs few pixels. */
const SOFT = 4;

/** Light over the half on which the column stands: it marks the gates that it will cross. */
export function chosenHalf({ c, w, h, x, line }: LaneFrame): void {
  const width = w / 2;
  const tall = Math.min(h, line / 0.82);
  const light = drawing('half', width / SOFT, tall / SOFT, (paint) => {
    paint.scale(1 / SOFT, 1 / SOFT);
    const fade = paint.createLinearGradient(0, 0, 0, tall);
    fade.addColorStop(HORIZON, '#6affff00');
    fade.addColorStop(0.82, '#6affff4d');
    fade.addColorStop(1, '#6affff00');
    paint.fillStyle = fade;
    paint.fillRect(0, 0, width, tall);
    const sides = paint.createLinearGradient(0, 0, width, 0);
    sides.addColorStop(0, '#0000');
    sides.addColorStop(0.2, '#000');
    sides.addColorStop(0.8, '#000');
    sides.addColorStop(1, '#0000');
    paint.globalCompositeOperation = 'destination-in';
    paint.fillStyle = sides;
    paint.fillRect(0, 0, width, tall);
  });
  spread(c, light, x < w / 2 ? 0 : w / 2, 0, width, tall);
}

/** The supply crate that falls on the solo fronts. */
export function supplyDrop(f: LaneFrame): void {
  const { c, w, h, s, b, t, ahead } = f;
  const drop = b.expedition?.drop;
  if (!drop) return;
  const down = drop.y + DROP_PACE * ahead;
  const x = drop.x * w;
  const y = down * h + 3 * Math.sin(6 * t);
  const radius = clamp(51 * s, 31, 72);
  recede(f, down);
  shine(c, x, y, 1.25 * radius, SUPPLY[drop.kind]!, 0.85);
  stampCell(c, 'supplies', drop.kind, x, y, 1.3 * radius);
  c.restore();
}

/** Height of the box in which an obstacle lands, and how far above it its sign stands. */
const BOX = 100;
const SIGN = 65;

/** An obstacle on its way, and the box in which it will land. */
export function obstacle(f: LaneFrame): void {
  const { c, w, h, s, b, t, line } = f;
  const hazard = b.expedition?.road?.obstacle;
  if (!hazard) return;
  const { x, y, end, radius } = hazard;
  const left = (end - radius) * w;
  const top = line - (BOX / 2) * s;
  c.globalAlpha = 0.22 + 0.09 * Math.sin(15 * t);
  c.fillStyle = '#ff3b2f';
  c.fillRect(left, top, 2 * radius * w, BOX * s);
  c.globalAlpha = 1;
  c.setLineDash(DASH);
  c.beginPath();
  c.rect(left, top, 2 * radius * w, BOX * s);
  c.moveTo(shownX(f, x, y), shownY(f, y));
  c.lineTo(end * w, line);
  // Seen on light roads and on dark ones.
  for (const [width, color] of DANGER) {
    c.lineWidth = width;
    c.strokeStyle = color;
    c.stroke();
  }
  c.setLineDash(SOLID);
  signs(c, '!', end * w, top - SIGN * s, 34 * s, '#ffd9d2');
  recede(f, y);
  boulder(c, x * w, y * h, 2 * radius * w, hazard, t);
  c.restore();
}

function boulder(c: Context, x: number, y: number, width: number, { kind }: Hazard, t: number): void {
  shine(c, x, y, 0.62 * width, '#ff7a3c', 0.6);
  const height = (kind === 1 ? 1.7 : 1.22) * 0.5 * width;
  if (kind !== 1) {
    stampCell(c, 'hazards', kind, x, y, width, height);
    return;
  }
  c.save();
  c.translate(x, y);
  c.rotate(5 * t);
  stampCell(c, 'hazards', kind, 0, 0, width, height);
  c.restore();
}

/** What the last obstacle, or a charged gate, has done. */
export function roadFlash({ c, w, s, b, t, line }: LaneFrame): void {
  const flash = b.expedition?.road?.flash;
  const age = flash ? t - flash.at : -1;
  if (!flash || age < 0 || age >= FLASH) return;
  const x = flash.x * w;
  const rest = 1 - age / FLASH;
  const color = flash.kind === 'impact' ? '#ff5a46' : flash.kind === 'charge' ? '#ffd84a' : '#7cffae';
  shine(c, x, line, 100 * s, color, 0.75 * rest);
  c.globalAlpha = rest;
  const sign = flash.kind === 'impact' ? '!' : flash.kind === 'charge' ? '↑' : '✓';
  signs(c, sign, x, line - (30 + 50 * (1 - rest)) * s, 40 * s, color);
  c.globalAlpha = 1;
}

/** The strip that a guardian or titan is about to strike: striped, for whoever sees no red. */
export function strikeWarning({ c, w, h, s, b }: LaneFrame): void {
  const warning = b.titan?.warning ?? b.expedition?.warning;
  if (!warning) return;
  const width = WARNING_WIDTH * w;
  const left = warning.x * w - width / 2;
  const near = 1 - clamp(warning.left / WARNING, 0, 1);
  const danger = drawing('danger', width, h, (q) => {
    q.fillStyle = '#ff8a2b';
    q.fillRect(0, 0, width, h);
    q.strokeStyle = '#c2281c';
    q.lineWidth = 17 * s;
    for (let y = -width; y < h + width; y += 46 * s) {
      q.beginPath();
      q.moveTo(0, y + width / 2);
      q.lineTo(width / 2, y);
      q.lineTo(width, y + width / 2);
      q.stroke();
    }
    // It comes out of the distance.
    const far = q.createLinearGradient(0, HORIZON * h, 0, NEAR_FROM * h);
    far.addColorStop(0, '#0000');
    far.addColorStop(1, '#000');
    q.globalCompositeOperation = 'destination-in';
    q.fillStyle = far;
    q.fillRect(0, 0, width, h);
  });
  c.globalAlpha = 0.17 + 0.3 * near;
  stampExact(c, danger, left, 0);
  c.globalAlpha = 0.9;
  c.fillStyle = '#ffd08a';
  const edge = 2 + 2 * near;
  for (const x of [left, left + width - edge]) c.fillRect(x, 0.2 * h, edge, h);
  c.globalAlpha = 1;
  signs(c, '!', warning.x * w, 0.65 * h, (44 + 14 * near) * s, '#fff2d8');
}
