/** The board from afar: a calm picture of who holds what, on which names lie without plates and strangers march in thin lines. */
import type { Context } from '../../../../shared/drawing/canvas.ts';
import type { Paint } from './canvas-state.ts';
import { font, ICE, onInk } from '../../../../shared/drawing/map-signs.ts';

/** Pixels a sector below which a board looks like that. */
const OVERVIEW = 40;

export const isOverview = ({ g, wall }: Pick<Paint, 'g' | 'wall'>): boolean => !wall && g.s < OVERVIEW;

/** A name straight on the land, in a dark halo. */
export function name(c: Context, text: string, x: number, y: number, size: number, color = ICE): void {
  c.font = font(size, 800);
  c.textAlign = 'center';
  c.textBaseline = 'middle';
  c.strokeStyle = '#0a1a2fd9';
  c.lineWidth = 0.34 * size;
  c.strokeText(text, x, y);
  c.fillStyle = onInk(color);
  c.fillText(text, x, y);
}
