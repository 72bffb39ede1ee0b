/** Finds room for the orders' badges and labels where many armies meet. */
import { clamp } from '../../../../shared/drawing/canvas.ts';
import type { Paint } from './canvas-state.ts';
import {
  claim,
  dot,
  INK,
  inked,
  label,
  labelHeight,
  labelWidth,
  overlaps,
} from '../../../../shared/drawing/map-signs.ts';
import { defending, type Item } from './orders.ts';
import { isOverview, name } from './overview.ts';

/** Half of the side of the smallest place that can be tapped. */
const TOUCH = 8;
const TRIES = 49;
/** Tries in each ring around the true place. */
const RING = 12;
const GOLDEN_ANGLE = 2.39996;
/** The size of strangers' orders from afar. */
export const BEAD = 8;
/** Pixels a sector from which garrisons stand beside what they guard. */
const CLOSE = 30;
/** Pixels a sector from which garrisons are named, also on small screens that are zoomed in this far. */
const GUARDS_NAMED = 130;
const GUARDS_NAMED_ZOOM = 7;

/** Fans the badges out around their true places, which stay marked by a pointer. */
export function spread(paint: Paint, items: readonly Item[]): void {
  const { c, g, me, wall, state } = paint;
  const { occupied, hits } = state;
  for (const item of items) {
    const { x, y, color } = item;
    // Garrisons stand small around their headquarters instead of hiding it.
    const far = isOverview(paint) && !item.selected && item.order.id !== me?.id;
    const guard = item.kind === 'guard' && !item.selected && g.s > CLOSE;
    item.size = far ? BEAD : clamp(0.84 * g.s, wall ? 31 : 23, item.selected ? 68 : 54) * (guard ? 0.66 : 1);
    const w = 1.17 * item.size;
    const half = w / 2;
    for (let n = guard ? 1 : 0; n < TRIES; n++) {
      const reach = Math.ceil(n / RING) * w;
      item.x = clamp(x + Math.cos(GOLDEN_ANGLE * n) * reach, half, g.w - half);
      item.y = clamp(y + Math.sin(GOLDEN_ANGLE * n) * reach, half, g.h - half);
      if (!overlaps(occupied, item.x - half, item.y - half, w, w)) break;
    }
    if (!guard && !far && Math.hypot(item.x - x, item.y - y) > 2) {
      const pointer = () => {
        c.moveTo(x, y);
        c.lineTo(item.x, item.y);
      };
      inked(c, pointer, 4, color, 2);
      dot(c, x, y, 4, INK);
      dot(c, x, y, 2.5, color);
    }
    claim(occupied, item.x - half, item.y - half, w, w);
    // A finger needs more room than a bead takes.
    const reach = Math.max(half, TOUCH);
    hits.push({ x: item.x - reach, y: item.y - reach, w: 2 * reach, h: 2 * reach, key: item.key });
  }
}

/** Writes whose order it is and how long it takes, wherever there is room beside the badge. */
export function labels(paint: Paint, items: readonly Item[]): void {
  const { c, g, me, wall, state } = paint;
  const { occupied, hits } = state;
  for (const item of items) {
    const faint = isOverview(paint) && !item.selected;
    const size = wall ? 14 : faint && item.order.id !== me?.id ? 9 : 11;
    const h = labelHeight(size);
    // Garrisons stand beside the name of what they guard.
    const from = item.kind === 'guard' && g.zoom < GUARDS_NAMED_ZOOM ? GUARDS_NAMED : 0;
    if (!wall && !item.selected && g.s < from) continue;
    const text = labelText(paint, item);
    const w = labelWidth(c, text, size);
    if (w > g.w) continue;
    const r = 0.66 * item.size + 4;
    for (let side = 0; side < 4; side++) {
      const x = item.x + (side === 2 ? r + w / 2 : side === 3 ? -r - w / 2 : 0);
      const y = item.y + (side === 0 ? -r - h / 2 : side === 1 ? r + h / 2 : 0);
      const left = clamp(x - w / 2, 0, g.w - w);
      const top = y - h / 2;
      if (top < 0 || top + h > g.h || overlaps(occupied, left, top, w, h)) continue;
      const { color, selected, key } = item;
      if (faint) name(c, text, left + w / 2, y, size, color);
      else label(c, text, left + w / 2, y, size, selected ? INK : color, selected ? color : INK);
      claim(occupied, left, top, w, h);
      hits.push({ x: left, y: top, w, h, key });
      break;
    }
  }
}

function labelText({ commanders, lang, now }: Paint, item: Item): string {
  const { order, march, manner, kind, varrow } = item;
  const name = commanders.get(order.id)?.name ?? 'Varrow';
  const who = varrow ? name : `${name} ${(order.army ?? 0) + 1}`;
  if (kind === 'guard') return `${who}  ·  ${lang === 'en' ? 'Guard' : 'Garnison'}`;
  const left = march ? march.end - now : 'duration' in order ? order.duration - order.t : 0;
  const tag = kind === 'cityMarch' && defending(item) ? '+' : manner.tag;
  return `${who}  ·  ${tag ? `${tag} ` : ''}${Math.max(0, Math.ceil(left))}s`;
}
